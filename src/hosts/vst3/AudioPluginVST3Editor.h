/*
 * Connects the host's window, run loop, sizes and keys to the adapter's editor. Once attached has
 * opened the editor, the run loop's callbacks drive Serve until removed unregisters them and
 * closes it.
 */
#pragma once

#include "hosts/vst3/AudioPluginVST3Adapter.h"
#include "platform/vst3/View.h"

// A view of the editor. Hosts make many and attach one.
class OxAudioPluginVST3Adapter::OxEditor final : public Vst3::IPlugView,
                                                 public Vst3::IEventHandler,
                                                 public Vst3::ITimerHandler {
public:
    explicit OxEditor(OxAudioPluginVST3Adapter& adapter);
    OxEditor(const OxEditor&) = delete;

    Vst3::Result queryInterface(const Vst3::Id& id, void** object) override;
    uint32_t addRef() override { return ++references; }
    uint32_t release() override;

    Vst3::Result isPlatformTypeSupported(const char* type) override;
    Vst3::Result attached(void* parent, const char* type) override;
    Vst3::Result removed() override;
    Vst3::Result onWheel(float) override { return Vst3::False; }
    Vst3::Result onKeyDown(char16_t character, int16_t key, int16_t modifiers) override;
    Vst3::Result onKeyUp(char16_t character, int16_t key, int16_t modifiers) override;
    Vst3::Result getSize(Vst3::Rect* size) override;
    Vst3::Result onSize(Vst3::Rect* size) override;
    Vst3::Result onFocus(Vst3::Bool) override { return Vst3::False; }
    Vst3::Result setFrame(Vst3::IPlugFrame* newFrame) override;
    Vst3::Result canResize() override { return Vst3::Ok; }
    Vst3::Result checkSizeConstraint(Vst3::Rect* size) override;

    // The timer does the same work as the descriptor, since it is the only drive when the
    // descriptor is not watched.
    void onFDIsSet(int) override { Serve(); }
    void onTimer() override { Serve(); }

    bool ChangeSize(int width, int height); // asks the host

private:
    // Private, so that a view ends only through release.
    ~OxEditor();

    Vst3::Result ForwardKey(bool down, int key, char16_t character);
    bool FindRunLoop();
    void Serve();

    // Starts at 1 for the caller of createView, who must release it.
    std::atomic<uint32_t> references = 1;
    Vst3::Reference<Vst3::IComponent> component; // keeps the adapter
    OxAudioPluginVST3Adapter& adapter;
    Vst3::Reference<Vst3::IPlugFrame> frame;
    Vst3::Reference<Vst3::IRunLoop> runLoop; // while attached, which the frame may not outlast
    // Set during a size change from either side, so that ChangeSize called within it does not ask
    // the host again.
    bool resizing = false;
    OxHostedEditor::Size given; // by the host
};
