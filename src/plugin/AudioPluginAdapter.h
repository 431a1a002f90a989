#pragma once

#include <cstdint>

// What the plug-in tells the host adapter that owns it.
class OxAudioPluginAdapter {
public:
    // Edits of the user's. Those between BeginEdit and EndEdit are one, as when a knob is held.
    virtual void BeginEdit(int /*index*/) {}
    virtual void SendAutomation(int index, double value) = 0; // 0..1
    virtual void EndEdit(int /*index*/) {}

    virtual void SendValue(int /*index*/) {} // the value has changed without an edit
    virtual void SendAllValues() {}          // a preset was loaded, for instance
    // Something has moved a target of its own. When that was the user, the host hears of it after the drag.
    // Any thread, with any lock held.
    virtual void SendMovedValue(int /*index*/) {}
    // A value that the processing writes as automation, told after each block and again by the window's
    // thread. Hosts of one interface take it there, those of the other here, as an edit that lasts until it
    // is off.
    virtual void SendBlockValue(int /*index*/) {}
    virtual void WriteAutomation(int /*index*/, bool /*on*/) {}
    virtual void SendBypassAutomation(bool /*on*/) {}
    virtual void GenerateMIDIEvent(int offset, const uint8_t* message) = 0; // four bytes
    virtual void ReportLatency() {}
    virtual bool ChangeEditorSize(int /*width*/, int /*height*/) { return false; } // false: it stays

protected:
    ~OxAudioPluginAdapter() = default;
};
