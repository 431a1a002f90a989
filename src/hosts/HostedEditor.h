#pragma once

#include "gui/Control.h"

class OxAudioPlugin;

// Keeps the windows of all editors still: some hosts serve them in one thread, and load states or delete
// plug-ins in another. In time it goes on without, since the one may be waiting for the other.
class OxEditorAccess {
public:
    explicit OxEditorAccess(int patience = 3000); // milliseconds
    OxEditorAccess(const OxEditorAccess&) = delete;
    ~OxEditorAccess();
    explicit operator bool() const { return held; }

private:
    const bool held;
};

// The plug-in's editor in the window of a host, whichever interface that speaks. The editor itself stays when
// the window closes. For the GUI thread.
class OxHostedEditor {
public:
    using Size = OxControl::Point;

    explicit OxHostedEditor(OxAudioPlugin& plugin) : plugin(plugin) {}
    OxHostedEditor(const OxHostedEditor&) = delete;
    ~OxHostedEditor() { Close(); }

    bool GetSize(Size& size); // false when there can't be an editor
    bool Open(uintptr_t hostWindow);
    void Close();
    bool IsOpen() const { return isOpen; }
    void SetSize(Size size);
    Size GetMinimalSize();
    bool ForwardKey(bool down, int virtualKey, char16_t character);

    static int GetDescriptor(); // readable when Serve has something to do
    static void Serve();        // windows, posted events and timers of all editors; never waits
    // Whether this thread is in a handler of an editor. A host that hears of large changes then may wait for
    // a thread that waits for the windows.
    static bool IsServing();
    // In any editor. What follows the user's hand is told to hosts when it lets go: what they record of it
    // would later be in the way.
    static bool IsDragging();

private:
    OxAudioPlugin& plugin;
    bool isOpen = false;
};
