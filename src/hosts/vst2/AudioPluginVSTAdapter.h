#pragma once

#include "core/ByteBuffer.h"
#include "core/Lock.h"
#include "hosts/HostTime.h"
#include "hosts/HostedEditor.h"
#include "hosts/LibraryUse.h"
#include "hosts/PendingValues.h"
#include "platform/vst2/Effect.h"
#include "platform/vst2/Records.h"
#include "plugin/AudioPluginAdapter.h"

#include <atomic>
#include <memory>

namespace Vst2 {

// Stands between a VST 2.4 host and the plug-in that it owns. Deletes itself when the host closes it.
class OxAudioPluginVSTAdapter final : public ::OxAudioPluginAdapter {
public:
    OxAudioPluginVSTAdapter(HostCallback host, OxAudioPlugin* plugin);
    OxAudioPluginVSTAdapter(const OxAudioPluginVSTAdapter&) = delete;
    ~OxAudioPluginVSTAdapter();

    Effect* GetEffect() { return &effect; }

    void BeginEdit(int index) override;
    void SendAutomation(int index, double value) override;
    void EndEdit(int index) override;
    void SendValue(int index) override { pendingValues.Add(index); }
    void SendAllValues() override;
    void SendMovedValue(int index) override;
    void WriteAutomation(int index, bool on) override;
    void GenerateMIDIEvent(int offset, const uint8_t* message) override;
    void ReportLatency() override;
    bool ChangeEditorSize(int width, int height) override;

private:
    static OxAudioPluginVSTAdapter& Get(Effect* effect) { return *(OxAudioPluginVSTAdapter*)effect->object; }
    static intptr_t Dispatch(Effect* effect, EffectOp op, int32_t index, intptr_t value, void* data,
                             float option);
    static void SetParameter(Effect* effect, int32_t index, float value);
    static float GetParameter(Effect* effect, int32_t index);
    template <bool Replacing>
    static void Process(Effect* effect, float** inputs, float** outputs, int32_t frames)
    {
        Get(effect).PerformProcessing(inputs, outputs, frames, Replacing);
    }

    intptr_t CallHost(HostOp op, int32_t index = 0, intptr_t value = 0, void* data = nullptr,
                      float option = 0)
    {
        return host ? host(&effect, op, index, value, data, option) : 0;
    }
    void SetupChannels();
    bool IsGuiThread() const;
    void Automate(int index, double value);
    void AutomateAsEdit(int index, double value);
    void TellValue(int index);
    void TellMovedValues();
    intptr_t Answer(EffectOp op, int32_t index, intptr_t value, void* data, float option);
    bool ParseParameter(int32_t index, const char* text);
    void Open();
    void SetSampleRate(double rate);
    void Resume();
    bool GetPinProperties(const OxStringList& names, int32_t index, PinProperties& pin) const;
    int CanDo(const char* text) const;
    bool SetSpeakerArrangement(const Arrangement* input, const Arrangement* output);
    float GetOldValue(int index) const;
    void StoreOldValues(const OxStoreContext& context);
    bool TakeOldValue(int index, float value);
    bool IsEditAhead(int index) const;
    intptr_t GetChunk(void** data);
    bool GetEditorRect(Rect** rect);
    bool OpenEditor(uintptr_t hostWindow);
    void ServeEditor();
    void CloseEditor();

    const TimeInfo* GetTime(int32_t flags) { return (const TimeInfo*)CallHost(HostOp::GetTime, 0, flags); }
    void TakePosition(const TimeInfo& time);
    void PrepareProcessing();
    void TellChanges();
    void PerformProcessing(float** inputs, float** outputs, int frames, bool replacing);
    void ProcessEvents(const EventList& events);
    void SendMIDIEventsToHost();

    OxLibraryUse use; // outlives the plug-in
    HostCallback host;
    Effect effect;
    OxOwnedPointer<OxAudioPlugin> plugin;
    OxHostedEditor editor{*plugin};
    class EditorServer;
    OxOwnedPointer<EditorServer> editorServer; // where the host has never served one
    Rect editorRect = {};                      // the host reads it after the call
    OxByteBufferRef chunk;                     // valid for the host until the next one
    OxHostTime time;
    std::atomic<int> sentParameter = -1; // its echo from the host is ignored
    OxPendingValues pendingValues;
    // Some hosts send the values that they hold after the state, also those of parameters that the plug-in
    // has moved since. The state names these old values, so that until the first block they don't count as
    // edits.
    std::unique_ptr<std::atomic<float>[]> oldValues;
    std::atomic<bool> expectsOldValues = false;
    OxList<int> openEdits;                    // parameters that the user holds now
    OxList<int> movedValues;                  // by what the user did; under the lock of the windows
    std::atomic<bool> recordsTargets = false; // the host, now; see TellMovedValues
    uint64_t guiThread;
    // Some hosts serve editors in a thread from which they can't be called. Blocks tell them what is held.
    struct DistantEdit {
        std::atomic<bool> isHeld = false;
        bool isTold = false; // the host knows it as held
    };
    std::unique_ptr<DistantEdit[]> distantEdits; // by parameter
    std::atomic<uint64_t> lastBlock = 0;         // when it began, in milliseconds
    bool opened = false;                         // until then the host may not know the effect
    std::atomic<bool> latencyChanged = false;    // the host hasn't been told yet

    OxLock midiOutLock;
    OxList<MidiEvent> midiOutQueue;
    OxList<MidiEvent> midiOutSending;
    OxList<intptr_t> midiOutList; // the host's form of the events being sent
};

} // namespace Vst2
