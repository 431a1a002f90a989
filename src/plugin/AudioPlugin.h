#pragma once

#include "core/Lock.h"
#include "core/Relaxed.h"
#include "core/StringList.h"
#include "plugin/AutomationAdapter.h"
#include "plugin/ChannelMode.h"
#include "plugin/OutputSeam.h"
#include "plugin/midi/MIDIProcessor.h"
#include "presets/PresetTree.h"

#include <atomic>

class OxAudioPluginAdapter;
class OxControl;
class OxParameterInterpolation;
class OxParameterNames;
class OxStoreContext;

// The plug-in as a host sees it: parameters, audio, MIDI, state and editor. A host adapter owns one and
// drives it; concrete plug-ins derive from it.
//
// Channel pointers come in groups of `channelStride`: group g, channel c is entry g * 8 + c. A group is one
// bus: main input 0, side-chain input 1, main output 0.
//
// Locks, in the order in which they are taken: processing (the audio thread only tries it), editor, state
// (the audio thread waits for it).
class OxAudioPlugin : public OxMIDIProcessor {
public:
    using AutomationAdapter = OxAutomationAdapter;

    static constexpr int channelStride = 8;
    static constexpr int MaxGroups = 16;
    static constexpr int MaxPointers = channelStride * MaxGroups;

    OxAudioPlugin();
    OxAudioPlugin(const OxAudioPlugin&) = delete;
    virtual ~OxAudioPlugin();

    OxString GetName() const { return name; }
    OxString GetVendor() const { return vendor; }
    void SetAdapter(OxAudioPluginAdapter* newAdapter, const OxString& newHostType = OxString())
    {
        adapter = newAdapter;
        hostType = newHostType;
    }
    bool ReceivesMIDI() const { return receivesMIDI; }
    bool SendsMIDI() const { return sendsMIDI; }
    bool UsesHostTime() const { return useHostTime; }
    void SetPlaying(bool on) { playing = on; }
    bool GetBypass() const { return bypass; }
    void SetOffline(bool on) { offline = on; } // rendering, as fast as it goes: then blocks may wait
    bool IsOffline() const { return offline; }
    void SetBypass(bool on);
    void EditBypass(bool on);                              // by the user: the host hears of it
    OxLock& GetProcessingLock() { return processingLock; } // for the host adapters
    OxLock& GetStateLock() { return stateLock; }

    // Parameters by global index; an index that doesn't exist answers neutrally and changes nothing.
    int GetParameterCount() const { return visibleParameterCount; }
    virtual void SetParameter(int index, double value, bool quiet);
    // Hosts store values with six digits, and send them all again after a load: those are no changes.
    static constexpr double SameValue = 1e-6;
    void SetParameterIfChanged(int index, double value, bool quiet); // from what the host reads
    virtual double GetParameter(int index); // beyond 0..1 where an editor goes further than hosts
    double GetHostValue(int index);         // the same, held to 0..1
    virtual OxString GetParameterName(int index);
    OxString GetParameterID(int index); // stable: under it modulation targets are stored
    virtual OxString GetParameterValueName(int index);
    virtual OxString GetParameterValueNameFrom01(int index, double value);
    virtual double ParseParameterValueName(int index, const OxString& text); // NaN when it can't be read
    virtual OxString GetParameterUnitsName(int index);
    virtual int GetParameterType(int index);
    virtual double GetParameterDefaultValue(int index);
    bool IsParameterRandomizable(int index);
    int PickRandomParameter(const OxStringList& excludedWords); // -1 when there is none
    int FindParameterIndexByID(const OxString& identifier);     // -1 when absent
    // Also finds parameters under the names that they had in older versions; -1 when nothing is like it.
    int FindParameterIndexCompatible(const OxString& identifier, OxString* currentID = nullptr);

    // Parameter groups. Add and renumber only while no block is processed.
    void AddAutomationAdapter(AutomationAdapter* group);
    void UpdateParameterIndices();
    void DestroyTemporaryAutomationAdapters();
    AutomationAdapter* FindParameterGroup(int index);
    const OxList<AutomationAdapter*>& GetAutomationAdapters() const { return automationAdapters; }
    void NeedUpdateEditor(AutomationAdapter* group);      // any thread; shown later by the GUI thread
    void UpdateEditorParameters();                        // GUI thread: shows what has changed
    virtual void SendAutomation(int index, double value); // an edit
    void BeginEdit(int index);
    void EndEdit(int index);
    void SendParameterValue(int index); // tells the host of a change that no edit made; any thread
    void SendAllParameterValues();
    void SendMovedValue(int index); // of a target, by what has moved it

    // While one lives, the host hears neither of all values nor of the latency; then once, if there is news.
    class HostPause {
    public:
        explicit HostPause(OxAudioPlugin& plugin) : plugin(plugin) { plugin.hostPauses++; }
        HostPause(const HostPause&) = delete;
        ~HostPause();

    private:
        OxAudioPlugin& plugin;
    };

    // Set-up of the processing
    void SetSampleRate(double rate);
    void SetHostBlockSize(int frames) { hostBlockSize = frames; } // the longest that the host will send
    void SetRequestedChannels(int inputs, int outputs);           // channels of the host's buses
    void SetUpsamplingFactor(int factor);
    virtual void InitProcessing(); // also while it sounds
    bool IsSetUp();                // whether InitProcessing would change nothing
    void Restart();                // forgets all earlier sound and notes
    int GetUpsamplingFactor() const { return upsamplingFactor; }
    int GetLatency(); // host samples
    void UpdateLatency();
    int GetHostTailSize();
    virtual int GetEffectLatency() { return 0; } // processing samples
    virtual int GetTailSize() { return -1; }
    virtual int GetEffectInputChannelCount();
    virtual int GetEffectOutputChannelCount();
    virtual int GetInputChannelCount();
    virtual int GetOutputChannelCount();
    virtual int GetInputGroupCount();
    void SetGainCompensation(bool on);          // while it sounds
    void StartGainCompensation(double seconds); // over which loudness is measured
    void EndGainCompensation();
    bool IsMeasuringGain() const { return measuringTime > 0; }
    double GetCompensationGain() const; // that the loudness measured last calls for
    int GetChannelsPerBus() const { return channelsPerBus; }
    void CutToStereoGroups(int inputs, int outputs) // some hosts know no other groups
    {
        inputChannelNames.SetCount(inputs);
        outputChannelNames.SetCount(outputs);
        channelsPerBus = 2;
    }
    const OxStringList& GetInputChannelNames() const { return inputChannelNames; }
    const OxStringList& GetOutputChannelNames() const { return outputChannelNames; }

    // Audio thread. `replacing` overwrites the outputs, else the result is added to them.
    void ProcessBlock(float** inputs, float** outputs, int count, bool replacing);
    void SendMIDIEvent(int offset, const uint8_t* message) override;

    // Loads the preset that automation or MIDI has asked for, if there is one, instead of soon. Before the
    // state is saved or loaded, and before each block while rendering. True when it has loaded one.
    virtual bool FinishPresetStep() { return false; }

    // State. Store saves or loads by the context's direction.
    virtual void Store(OxStoreContext& context);
    void LoadPresetsFile(const OxString& path); // in place of the factory's; a missing file changes nothing
    const OxPresetList& GetPresetElements();

    // What outlives projects and instances, for this plug-in or for all of its family. Changes throw when
    // they can't be kept.
    int GetEditorMode() const;
    void SetEditorMode(int mode);
    void GetDefaultEditorSize(int& width, int& height) const; // 0 when the user has chosen none
    void WriteDefaultEditorSize(int width, int height);
    void ResetDefaultEditorSize();
    void SetDefaultSettingsToCurrent();
    bool LoadDefaultSettings();                   // false when there are none
    static bool GetAutomationCompatibilityMode(); // whether new instances sort their parameter groups
    static void SetAutomationCompatibilityMode(bool on);
    static bool IsSurroundActivated();
    static void SetSurroundActivated(bool on);
    static bool GetConfirmationEnabled();
    static void SetConfirmationEnabled(bool on);
    static void LoadTabletMode(); // into the window manager
    static void SetTabletMode(bool on);

    // Nothing is contacted unless the user's configuration names a "Server" (a host, with its port if it
    // isn't 80). Addresses are empty until then, and that of the exchange also while it is switched off.
    static constexpr const char* PresetExchangePage = "/oxonlinepresetexchange.php";
    static OxString GetServerAddress(const OxString& page);
    static OxString GetSupportMail(); // the maker's address; as the server, it has to be named
    static OxString GetPresetExchangeAddress();
    static void SetPresetExchangeEnabled(bool on);

    // Editor, for the GUI thread. It is made when a host first asks, and lives as long as the plug-in; the
    // hosts' windows come and go.
    class OxEditor;
    bool HasEditor() const { return hasEditor; }
    virtual bool CreateEditor(); // true when there was none
    void RebuildEditor();        // its contents
    void DestroyEditor();
    bool PrepareEditor(); // with its size; false when there can't be one
    void ApplyDefaultEditorSize();
    bool ResizeEditor(int width, int height); // false, and it stays, when the host refuses
    virtual void ProcessUpdate() {}           // refreshes meters, by the editor's timer
    void SetEditorOpen(bool open);
    OxControl* GetEditor() const { return editor; }

    // Multiplies the output gain; false when the plug-in has none.
    virtual bool AdjustOutputGain(double /*factor*/) { return false; }

protected:
    // A block, in this order. ChooseProcessingBlockSize and FinishBlock get all of it, at the host's rate.
    virtual void PrepareForProcessingOnce() {}
    virtual void ChooseProcessingBlockSize(float** /*inputs*/, float** /*outputs*/, int /*count*/) {}
    virtual bool HearsSideChain() { return true; } // whether the side-chain is processed
    virtual void Process(float** /*inputs*/, float** /*outputs*/, int /*count*/) {} // one sub-block
    virtual void UpdateProcessing() {} // parameters have moved between two of these
    // The other channel of a pair, where the mode has only one processed
    virtual void ProcessPassThroughChannel(float* /*channel*/, int /*count*/) {}
    virtual double GetOutputClipLevel() { return -1; } // clips what was up-sampled; -1: nothing
    virtual void FinishBlock(float** /*inputs*/, float** /*outputs*/, int /*count*/) {}

    virtual void ForgetSound();         // clears whatever is still in the processing
    virtual void EndEditing();          // what the user has begun; takes locks in their order
    virtual bool InitializeOxWindows(); // with the first editor of all; false without a screen
    virtual OxEditor* CreateEditorControl();
    virtual void CreateEditorContents() {}
    virtual void DestroyEditorContents() {} // before their controls go

    void ClearAutomationAdapters();

    OxString name, vendor;
    OxStringList inputChannelNames, outputChannelNames; // all buses together
    int channelsPerBus = 2;                             // 8 with surround
    bool receivesMIDI = false, sendsMIDI = false;
    bool useHostTime = true;
    OxAudioPluginAdapter* adapter = nullptr;
    OxString hostType; // "VST" or "VST3"; empty without a host
    bool playing = false;
    OxRelaxed<bool> bypass = false;
    OxRelaxed<bool> offline = false;

    OxLock processingLock, editorLock, stateLock;

    int upsamplingFactor = 1;
    OxRelaxed<bool> highQualityUpsampling = true;
    OxRelaxed<bool> agcRequested = false;
    static constexpr double UsualCompensationTime = 0.4; // s
    double measuringTime = 0; // s; compensates for a measurement, though nobody requested it
    double hostSampleRate = 44100;
    int hostBlockSize = 1024; // buffers are made for this at least
    int requestedChannelMode = OxChannelMode::LeftRight;
    bool surroundSelection[channelStride] = {true, true, true, true, true, true, true, true};

    // Long blocks are cut into sub-blocks on a grid that counts from the set-up on, so that modulation moves
    // at the same samples whatever blocks the host sends. A sub-block at 0 starts a cell of the grid; others
    // continue the one that the end of a block has cut.
    int maxBlockSize = 0x7FFFFFFF; // longest sub-block
    int MaxLFOBlockSize = 256;     // longest block while something is modulated or interpolated
    int cellPosition = 0, cellLength = 0;
    int framesLeft = 0; // of the host's block, from the sub-block on
    bool sortGroups = true;
    OxOwnedPointer<OxParameterInterpolation> interpolation; // glides host changes across sub-blocks
    OxOutputSeam outputSeam;

    OxControl* editor = nullptr; // owned
    bool hasEditor = false;      // hosts ask before there is one
    OxRelaxed<bool> editorOpen = false;
    bool defaultSizeApplied = false;
    int defaultEditorWidth = 0, defaultEditorHeight = 0;
    int defaultEditorMode = 0;

    OxString presetsPath;
    bool presetsPending = true; // read when somebody asks for them, since most instances never need them
    OxXMLItem presetDocument;
    OxPresetList presetElements; // of the document

private:
    void RemoveAutomationAdapter(int position);
    void TellValues();

    struct Processing; // buffers, queues and settings that InitProcessing fixes for the blocks that follow

    int GetBusWidth() const;
    int ChooseChannelMode() const;
    void ChooseChannels();
    void PrepareUpsamplers();
    void PrepareDelays();
    void PrepareCompensation();

    void ProcessLocked(float** inputs, float** outputs, int count, bool replacing);
    void ProcessActive(float** inputs, float** outputs, int count);
    void ProcessUpsampled(float** inputs, float** outputs, int count);
    void ProcessChannelModes(float** inputs, float** outputs, int count);
    void ProcessPair(float** inputs, float** outputs, int count);
    void ProcessSurround(float** inputs, float** outputs, int count);
    void ProcessSubBlocks(float** inputs, float** outputs, int count);

    int parameterCount = 0, visibleParameterCount = 0;
    OxList<AutomationAdapter*> automationAdapters;
    OxList<int> groupsOfParameters;                  // positions among these, by global index
    OxOwnedPointer<OxParameterNames> parameterNames; // finds indices by identifier
    std::atomic<bool> editorIsBehind = false;        // some group has changed

    int hostChannels = -1; // channels of a bus that the host asked for
    int reportedLatency = 0;
    std::atomic<int> hostPauses = 0;
    std::atomic<bool> valuesChanged = false; // the host has yet to hear of it
    OxOwnedPointer<Processing> processing;
};
