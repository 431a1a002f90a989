#pragma once

#include <cstdint>

// What the plug-in tells the host adapter that owns it.
class OxAudioPluginAdapter {
public:
    virtual void SendAutomation(int index, double value) = 0; // 0..1
    virtual void SendBypassAutomation(bool /*on*/) {}
    virtual void GenerateMIDIEvent(int offset, const uint8_t* message) = 0; // four bytes
    virtual void ReportLatency() {}
    virtual bool ChangeEditorSize(const int* /*size*/) { return false; } // width, height

protected:
    ~OxAudioPluginAdapter() = default;
};
