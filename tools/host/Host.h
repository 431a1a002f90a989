#pragma once

#include "host/EventLoop.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

struct Parameter {
    uint32_t id = 0;
    std::string name;
    std::string units;
    int stepCount = 0;
    double defaultValue = 0;
    bool automatable = true;
    bool bypass = false;
};

struct MidiMessage {
    int offset = 0; // samples from the start of the block
    uint8_t bytes[3] = {};
};

// One instance of a plug-in, in either format, used as hosts use it. Values of parameters are 0…1.
class Host {
public:
    static std::unique_ptr<Host> Load(const std::string& path); // throws std::runtime_error
    static bool IsVst3(const std::string& path);
    virtual ~Host() = default;

    virtual std::string GetFormat() const = 0;
    const std::string& GetName() const { return name; }
    const std::string& GetVendor() const { return vendor; }

    // Channels of all buses in use, in order.
    int GetInputCount() const { return inputCount; }
    int GetOutputCount() const { return outputCount; }

    // Restarts the processing. The side-chain can be left off in VST3 only.
    virtual void SetUp(double sampleRate, int maxFrames, bool sideChain = false) = 0;
    virtual void Process(float** inputs, float** outputs, int frames,
                         std::span<const MidiMessage> midi = {}) = 0;
    virtual int GetLatency() = 0;

    const std::vector<Parameter>& GetParameters() const { return parameters; }
    const Parameter* FindParameter(const std::string& text) const; // null: none; throws if it fits several
    virtual double GetValue(uint32_t id) = 0;
    virtual void SetValue(uint32_t id, double value) = 0; // takes effect with the next block; any thread
    virtual void ApplyValues() = 0;                       // at once, while nothing is processed
    virtual std::string GetText(uint32_t id, double value) = 0;
    std::string GetText(uint32_t id) { return GetText(id, GetValue(id)); }
    virtual std::optional<double> ParseText(uint32_t id, const std::string& text) = 0; // none: unreadable

    virtual std::vector<uint8_t> SaveState() = 0;
    virtual void LoadState(const std::vector<uint8_t>& state) = 0;

    // The editor in a window of the caller's, whose thread serves the loop. A size of 0 means that there is
    // none.
    struct EditorSize {
        int width = 0, height = 0;
    };
    virtual EditorSize GetEditorSize() = 0;
    virtual bool OpenEditor(uintptr_t window, EventLoop& loop) = 0;
    virtual void ResizeEditor(EditorSize size) = 0; // after the window
    virtual void CloseEditor() = 0;
    std::function<void(EditorSize)> onEditorResized; // by the plug-in: the window has to follow

    // Called directly before and after the plug-in processes a block.
    void (*beforeBlock)() = nullptr;
    void (*afterBlock)() = nullptr;

protected:
    std::string name;
    std::string vendor;
    std::vector<Parameter> parameters;
    int inputCount = 0;
    int outputCount = 0;
};

// Throws a message that tells which values would do.
double ParseValue(Host& host, const Parameter& parameter, const std::string& text);
