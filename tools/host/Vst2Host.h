/*
 * Presents a VST 2.4 plug-in as a Host, so that the common checks and tools needn't know the
 * format. Most of it becomes calls to the effect, and what the interface lacks does nothing. The
 * checks of the interface itself can go past this and call the effect directly.
 */
#pragma once

#include "host/Host.h"
#include "host/Library.h"
#include "platform/vst2/Effect.h"
#include "platform/vst2/Records.h"

class Vst2Host : public Host {
public:
    explicit Vst2Host(const std::string& path);
    ~Vst2Host() override;

    std::string GetFormat() const override { return "VST 2.4"; }
    void SetUp(double sampleRate, int maxFrames, bool sideChain) override;
    void Process(float** inputs, float** outputs, int frames, std::span<const MidiMessage> midi) override;
    int GetLatency() override { return effect->latency; }

    // The interface has single precision, so a value set as 0.1 comes back as about 0.1000000015.
    double GetValue(uint32_t id) override { return effect->getParameter(effect, (int32_t)id); }
    void SetValue(uint32_t id, double value) override;
    // Nothing waits to be applied, since SetValue reaches the effect at once.
    void ApplyValues() override {}
    std::string GetText(uint32_t id, double value) override;
    std::optional<double> ParseText(uint32_t id, const std::string& text) override;

    std::vector<uint8_t> SaveState() override;
    void LoadState(const std::vector<uint8_t>& state) override;

    EditorSize GetEditorSize() override;
    bool OpenEditor(uintptr_t window, EventLoop& loop) override;
    void ResizeEditor(EditorSize) override {} // the interface knows no such call
    void CloseEditor() override;

    // For checks of the interface itself.
    Vst2::Effect* GetEffect() const { return effect; }
    const Library& GetLibrary() const { return library; }
    // The meaning of index, value, data and the answer depends on op.
    intptr_t Call(Vst2::EffectOp op, int index = 0, intptr_t value = 0, void* data = nullptr,
                  float option = 0) const
    {
        return effect->dispatch(effect, op, index, value, data, option);
    }
    std::string GetCallText(Vst2::EffectOp op, int index = 0) const;
    static intptr_t Answer(Vst2::Effect*, Vst2::HostOp, int32_t index, intptr_t value, void* data,
                           float option);

private:
    void SendMidi(std::span<const MidiMessage> midi);
    void Stop();

    // Stands before the other members and so is destroyed after them.
    Library library;
    Vst2::Effect* effect = nullptr;
    // Lent to the plug-in by address when it asks for the time.
    Vst2::TimeInfo time = {};
    bool running = false;
    EventLoop* editorLoop = nullptr; // while it is open
};
