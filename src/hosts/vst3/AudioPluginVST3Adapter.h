/*
 * Presents one plug-in to a VST3 host through several interfaces, and takes the plug-in's own
 * reports in the other direction. Buses and parameters exist between initialize and terminate; the
 * reference count, not terminate, decides when the object ends. Host and plug-in may call from
 * different threads, so the flags and ids that they share are atomic, and outgoing MIDI has a
 * lock. The order of the data members matters, since some are built from others or have to outlive
 * them.
 */
#pragma once

#include "core/Lock.h"
#include "hosts/HostTime.h"
#include "hosts/HostedEditor.h"
#include "hosts/LibraryUse.h"
#include "hosts/PendingValues.h"
#include "hosts/vst3/WaitingValues.h"
#include "platform/vst3/Component.h"
#include "platform/vst3/Host.h"
#include "plugin/AudioPluginAdapter.h"

#include <atomic>

class OxChannelPointers;

// Stands between a VST3 host and the plug-in that it owns: component, processor and controller in one object
// with one reference count.
class OxAudioPluginVST3Adapter final : public Vst3::IComponent,
                                       public Vst3::IAudioProcessor,
                                       public Vst3::IEditController,
                                       public Vst3::IMidiMapping,
                                       public Vst3::IConnectionPoint,
                                       public OxAudioPluginAdapter {
public:
    // Takes ownership of the plug-in, which must not be null because the editor is bound to it at
    // once. The plug-in learns of its adapter only in initialize.
    explicit OxAudioPluginVST3Adapter(OxAudioPlugin* plugin);
    OxAudioPluginVST3Adapter(const OxAudioPluginVST3Adapter&) = delete;

    // Host parameters beside those of the plug-in
    static constexpr uint32_t FirstControllerId = 10000;
    // This is 32767 and so lies above FirstControllerId: a test for controllers by their lower
    // limit alone would take in the bypass as well.
    static constexpr uint32_t BypassId = 0x7FFF;

    Vst3::Result queryInterface(const Vst3::Id& id, void** object) override;
    // Atomic, since a host may take and release references from several threads.
    uint32_t addRef() override { return ++references; }
    uint32_t release() override;

    // Component
    Vst3::Result initialize(Vst3::FUnknown* context) override;
    Vst3::Result terminate() override;
    // There is no separate controller class to name: the host gets the controller by asking this
    // same object for IEditController.
    Vst3::Result getControllerClassId(Vst3::Id&) override { return Vst3::False; }
    Vst3::Result setIoMode(int32_t) override { return Vst3::NotImplemented; }
    int32_t getBusCount(int32_t media, int32_t direction) override;
    Vst3::Result getBusInfo(int32_t media, int32_t direction, int32_t index, Vst3::BusInfo& info) override;
    Vst3::Result getRoutingInfo(Vst3::RoutingInfo&, Vst3::RoutingInfo&) override
    {
        return Vst3::NotImplemented;
    }
    Vst3::Result activateBus(int32_t media, int32_t direction, int32_t index, Vst3::Bool state) override;
    // Prepares and restarts the plug-in on activation; deactivation changes nothing and succeeds
    // too.
    Vst3::Result setActive(Vst3::Bool state) override;
    Vst3::Result setState(Vst3::IBStream* stream) override;
    Vst3::Result getState(Vst3::IBStream* stream) override; // the controller's as well

    // Processor
    Vst3::Result setBusArrangements(Vst3::SpeakerArrangement* inputs, int32_t inputCount,
                                    Vst3::SpeakerArrangement* outputs, int32_t outputCount) override;
    // Where setBusArrangements answers False, this tells the host which width each bus has really
    // got.
    Vst3::Result getBusArrangement(int32_t direction, int32_t index,
                                   Vst3::SpeakerArrangement& arrangement) override;
    // Only 32-bit samples are taken, and setupProcessing refuses other sizes by the same rule.
    Vst3::Result canProcessSampleSize(int32_t size) override;
    uint32_t getLatencySamples() override;
    Vst3::Result setupProcessing(Vst3::ProcessSetup& setup) override;
    Vst3::Result setProcessing(Vst3::Bool) override { return Vst3::NotImplemented; }
    Vst3::Result process(Vst3::ProcessData& data) override;
    uint32_t getTailSamples() override;

    // Controller
    Vst3::Result setControllerState(Vst3::IBStream* stream) override;
    // Has nothing to do, because component and controller share one plug-in: what setState has
    // loaded already holds for both.
    Vst3::Result setComponentState(Vst3::IBStream*) override { return Vst3::NotImplemented; }
    int32_t getParameterCount() override { return parameters.GetCount(); }
    Vst3::Result getParameterInfo(int32_t index, Vst3::ParameterInfo& info) override;
    Vst3::Result getParamStringByValue(uint32_t id, double value, char16_t* text) override;
    Vst3::Result getParamValueByString(uint32_t id, char16_t* text, double& value) override;
    // Plain and normalized values are the same here, so 0.25 stays 0.25 in both directions. Both
    // functions have to change together, as each must undo the other.
    double normalizedParamToPlain(uint32_t, double value) override { return value; }
    double plainParamToNormalized(uint32_t, double value) override { return value; }
    double getParamNormalized(uint32_t id) override;
    Vst3::Result setParamNormalized(uint32_t id, double value) override;
    Vst3::Result setComponentHandler(Vst3::IComponentHandler* handler) override;
    Vst3::IPlugView* createView(const char* name) override;
    Vst3::Result getMidiControllerAssignment(int32_t bus, int16_t channel, int16_t controller,
                                             uint32_t& id) override;

    // Connections are accepted but not kept. Both ends would be this one object, which needs no
    // messages to itself, so notify takes none.
    Vst3::Result connect(Vst3::IConnectionPoint*) override { return Vst3::Ok; }
    Vst3::Result disconnect(Vst3::IConnectionPoint*) override { return Vst3::Ok; }
    Vst3::Result notify(Vst3::FUnknown*) override { return Vst3::False; }

    // What the plug-in tells
    void BeginEdit(int index) override;
    void SendAutomation(int index, double value) override;
    void EndEdit(int index) override;
    void SendValue(int index) override;
    void SendAllValues() override;
    void SendMovedValue(int index) override;
    // A value that moves within a block takes the same way to the host as any other.
    void SendBlockValue(int index) override { SendValue(index); }
    void SendBypassAutomation(bool on) override;
    void GenerateMIDIEvent(int offset, const uint8_t* message) override;
    void ReportLatency() override;
    bool ChangeEditorSize(int width, int height) override;

    class OxEditor; // the view

private:
    // Its index for the host isn't stored, but follows from its place among the buses of the same
    // medium and direction. Event buses carry an arrangement too, though getBusInfo reports the 16
    // MIDI channels for them instead.
    struct Bus {
        int media, direction;
        OxString name;
        int type;
        uint32_t flags;
        Vst3::SpeakerArrangement arrangement;
    };
    // terminate empties the list of these, so getParameterCount gives 0 from then until the next
    // initialize.
    struct Parameter {
        uint32_t id;
        OxString title;
        int stepCount;
        float defaultValue;
        int flags;
    };

    // Private, so that outside code can neither delete the object nor put it on the stack: its end
    // comes through release().
    ~OxAudioPluginVST3Adapter();

    // The common path of setState and setControllerState. It reports success even for bytes that
    // can't be read, and fails only for a null stream.
    Vst3::Result TakeState(Vst3::IBStream* stream);
    void SetupBuses();
    void AddBus(int media, int direction, const OxString& name, int type, uint32_t flags);
    const Bus* FindBus(int media, int direction, int index) const;
    // Gives the bus's present arrangement for an empty request, and never more channels than the
    // host asked for unless the request is too wide for the plug-in.
    Vst3::SpeakerArrangement ChooseArrangement(Vst3::SpeakerArrangement requested,
                                               Vst3::SpeakerArrangement current) const;
    void RegisterParameters();
    int FindValue(uint32_t id) const;
    static bool IsController(uint32_t id);
    void ApplyWaitingValues();
    void PerformEdit(uint32_t id, double value);
    bool IsGuiThread() const;
    void TellChanges();
    void CloseEditor();

    void ApplyParameterChanges(Vst3::IParameterChanges* changes);
    bool IsRepeated(Vst3::IParamValueQueue& queue);
    void ApplyParameterChange(uint32_t id, double value);
    void FinishPresetStep(Vst3::IParameterChanges* changes);
    void TakeTime(const Vst3::ProcessContext& context);
    void ProcessEvents(const Vst3::ProcessData& data);
    void ApplyControllers(Vst3::IParameterChanges* changes, int from, int to);
    void ProcessNote(const Vst3::Event& event, bool on);
    void TakeBuses(OxChannelPointers& pointers, int direction, const Vst3::AudioBusBuffers* hostBuses,
                   int count) const;
    void ProcessAudio(Vst3::ProcessData& data);
    void SendValuesToHost(Vst3::IParameterChanges& changes);
    void SendMIDIEventsToHost(Vst3::IEventList& events);

    // Starts at 1, which is the creator's own reference; the creator has to release it like any
    // other.
    std::atomic<uint32_t> references = 1;
    // Has to stay declared above the plug-in, since members are destroyed in reverse order.
    OxLibraryUse use; // outlives the plug-in
    OxOwnedPointer<OxAudioPlugin> plugin;
    // Built from the plug-in, so it has to be declared after it.
    OxHostedEditor editor{*plugin};
    OxEditor* view = nullptr; // that shows it
    Vst3::Reference<Vst3::FUnknown> hostContext;
    // Compared before each load; equal bytes are skipped. setState sets it to 0 first to force a
    // load, setControllerState doesn't.
    std::atomic<size_t> loadedState = 0; // a hash of its bytes; 0 once something has changed
    bool initialized = false;
    // Found once in initialize, from the name that the host gives for itself.
    bool hostRepeats = false; // in each block, what it has last set itself

    OxList<Bus> buses;
    // Rounded to a whole number by setupProcessing; until then the plug-in runs at this default.
    double sampleRate = 44100;
    OxHostTime time;

    OxList<Parameter> parameters;
    Vst3::Reference<Vst3::IComponentHandler> componentHandler;
    // Wider than the 32-bit ids, so that -1 can mean none without being the id of a parameter.
    std::atomic<int64_t> sentParameter = -1; // its echo from the host is ignored
    OxList<int> openEdits;                   // between begin and end
    OxPendingValues pendingValues;
    OxWaitingValues waitingValues;         // by index; the last one is the bypass
    std::atomic<uint64_t> guiThread = 0;   // the only one that may call the handler
    std::atomic<uint64_t> blockThread = 0; // while a block is processed
    // True while setupProcessing and setActive prepare the plug-in, but not while initialize does.
    std::atomic<bool> activating = false;
    std::atomic<bool> latencyChanged = false; // the host hasn't been told yet
    std::atomic<bool> valuesChanged = false;  // and has to read them all
    std::atomic<bool> hasNews = false;        // for the host, once the editors have been served

    OxLock midiOutLock;
    OxList<Vst3::Event> midiOutQueue;
};
