/*
 * Declares the calls between a host and an effect's editor, each interface with the id it is asked
 * for by. The host gives the view a frame and a parent window, and the view asks the frame for
 * another size. A run loop calls handlers back for descriptors and timers. Both sides may be built
 * by different compilers, so the order of the virtual methods is binding: it fixes their slots in
 * the vtable.
 */
#pragma once

#include "platform/vst3/Records.h"

// The editor of a VST3 effect and what the host's window offers to it.
namespace Vst3 {

constexpr char EditorView[] = "editor";
constexpr char X11Window[] = "X11EmbedWindowID"; // the parent is the window's id

class IPlugFrame;

class IPlugView : public FUnknown {
public:
    static constexpr Id IID{0x5BC32507, 0xD06049EA, 0xA6151B52, 0x2B755B29};

    virtual Result isPlatformTypeSupported(const char* type) = 0;
    virtual Result attached(void* parent, const char* type) = 0;
    virtual Result removed() = 0;
    virtual Result onWheel(float distance) = 0;
    virtual Result onKeyDown(char16_t character, int16_t key, int16_t modifiers) = 0;
    virtual Result onKeyUp(char16_t character, int16_t key, int16_t modifiers) = 0;
    virtual Result getSize(Rect* size) = 0;
    virtual Result onSize(Rect* size) = 0;
    virtual Result onFocus(Bool state) = 0;
    virtual Result setFrame(IPlugFrame* frame) = 0;
    virtual Result canResize() = 0;
    virtual Result checkSizeConstraint(Rect* size) = 0;

protected:
    // Protected and not virtual: deleting through the interface doesn't compile, since the
    // reference count of FUnknown ends the object, and a virtual one would add slots to the
    // vtable.
    ~IPlugView() = default;
};

// Calls the view's onSize before it returns.
class IPlugFrame : public FUnknown {
public:
    static constexpr Id IID{0x367FAF01, 0xAFA94693, 0x8D4DA2A0, 0xED0882A3};

    virtual Result resizeView(IPlugView* view, Rect* size) = 0;

protected:
    ~IPlugFrame() = default;
};

class IEventHandler : public FUnknown {
public:
    static constexpr Id IID{0x561E65C9, 0x13A0496F, 0x813A2C35, 0x654D7983};

    virtual void onFDIsSet(int descriptor) = 0;

protected:
    ~IEventHandler() = default;
};

class ITimerHandler : public FUnknown {
public:
    static constexpr Id IID{0x10BDD94F, 0x41424774, 0x821FAD8F, 0xECA72CA9};

    virtual void onTimer() = 0;

protected:
    ~ITimerHandler() = default;
};

class IRunLoop : public FUnknown {
public:
    static constexpr Id IID{0x18C35366, 0x97764F1A, 0x9C5B8385, 0x7A871389};

    virtual Result registerEventHandler(IEventHandler* handler, int descriptor) = 0;
    // Names the handler alone, without a descriptor, so it can't tell apart several registrations
    // of one handler.
    virtual Result unregisterEventHandler(IEventHandler* handler) = 0;
    virtual Result registerTimer(ITimerHandler* handler, uint64_t milliseconds) = 0;
    virtual Result unregisterTimer(ITimerHandler* handler) = 0;

protected:
    ~IRunLoop() = default;
};

} // namespace Vst3
