/*
 * Builds the plug-in around an inner effect and keeps the two in step. Initialize creates the
 * effect, its parameters and those of the modulation, then loads the first settings. From then on
 * the effect reports back through handlers on its host object, which update the host's values, the
 * parameter lists or the view. Work for the view is collected in staleParts and done later in
 * OnViewRefresh. When the effect's parameters are replaced, whatever refers to them has to be
 * resolved again under the locks.
 */
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"

#include "core/Format.h"
#include "modulation/editors/ModulationEditor.h"
#include "plugin/ParameterInterpolation.h"

#include <algorithm>
#include <cmath>

namespace {
// One byte each for the minor version and a lowest part that stays 0: version 5.4 gives 0x50400.
constexpr int StateVersion = VERSION_MAJOR << 16 | VERSION_MINOR << 8;

using Adapter = OxAudioEffectPluginToAudioPluginAdapter;
} // namespace

Adapter::OxAudioEffectPluginToAudioPluginAdapter() : modulationEditor(new OxModulationEditor(*this))
{
    receivesMIDI = true;
    MaxLFOBlockSize = 32;
    processingState.version = StateVersion;
    // A pointer to the member, so later changes of editorMode are seen through the processing
    // state without another call.
    processingState.editorMode = &editorMode;
    for (OxLFO& modulator : Modulators)
        Children.Add(&modulator);

    const char* triggerNames[] = {"Preset trigger - previous", "Preset trigger - next"};
    for (int i = 0; i < 2; i++) {
        presetTriggers[i].InitFloat(triggerNames[i], OxString(), OxString(), 0, 1, 0);
        // Random settings must not move the triggers, as that would change the preset.
        presetTriggers[i].Set(OxParameterInfo::NeedsUpdate | OxParameterInfo::Randomizable, false);
    }
    modulatorChanged.AddHandler(this, &Adapter::OnModulatorChanged);
    modulatorLayoutChanged.AddHandler(this, &Adapter::OnModulatorLayoutChanged);
    multiParameterChanged.AddHandler(this, &Adapter::OnMultiParameterChanged);
    multiParameterSettingChanged.AddHandler(this, &Adapter::OnMultiParameterSettingChanged);
    controllerChanged.AddHandler(this, &Adapter::OnControllerChanged);
    presetChange.AddHandler(this, &Adapter::OnPresetChange);
    viewRefresh.AddHandler(this, &Adapter::OnViewRefresh);
    presetSwitcher.OnRequest.AddHandler(this, &Adapter::OnPresetRequest);
}

Adapter::~OxAudioEffectPluginToAudioPluginAdapter()
{
    // Comes first, because a preset change still under way would use the members that are taken
    // down below.
    EndPresetChanges();
    DisconnectAll();
    // The editor and the automation adapters go while the effect still exists, since parts of the
    // panel belong to it. The effect itself goes with its host, so the pointer is cleared before
    // the release.
    OxGuard([this] {
        if (host)
            DestroyEditor();
        ClearAutomationAdapters();
        effect = nullptr;
        host.Release();
    });
}

void Adapter::Initialize(const OxString& productName, const OxString& vendorName, OxPluginFunction entry,
                         int editorWidth, int editorHeight)
{
    OxGuard([&] {
        name = productName;
        vendor = vendorName;
        defaultEditorWidth = editorWidth;
        defaultEditorHeight = editorHeight;
        Presets.Bind(this, productName);
        Presets.factoryPresets = "oxpresets";
        // An exception from here skips all the following steps, so the preset switcher isn't
        // started without an effect.
        CreateEffect(entry);
        LoadPresetsFile(Presets.GetPresetFilePath());
        // The parameters of the modulation have to exist before the indices are updated and before
        // any settings are loaded into them.
        CreateModulationParameters();
        UpdateParameterIndices();
        editorMode = GetEditorMode();
        LoadActivePresetList(!LoadDefaultSettings());
        // Last, so that no preset change can be requested from the switcher while the set-up is
        // still going on.
        presetSwitcher.Start();
    });
}

void Adapter::CreateEffect(OxPluginFunction entry)
{
    OxAudioEffectPluginHost* newHost = nullptr;
    if (CreateAudioEffectPluginHost(entry, name, newHost) != 0)
        throw OxException(OxTranslate("Error creating plug-in."));
    host.Set(newHost);
    hasEditor = true;
    // The cast isn't checked: the entry function has to create an OxAudioEffectPlugin.
    effect = static_cast<OxAudioEffectPlugin*>((OxPlugin*)host->GetInstance());
    SetChannelNames(host->parameterTable->InputGroupNames);
    AttachPluginHost();
    // Gets the address of the panel pointer, which is still null here, as the panel is created
    // only with an editor.
    CreateParameters(*this, *host, *effect, effectParameters, &panel);
    useHostTime = true;
}

// The handlers capture nothing and find the adapter through host.owner, so the owner must be set
// before any of them can run.
void Adapter::AttachPluginHost()
{
    static constexpr auto Get = [](OxPluginHost& host) -> Adapter& {
        return *static_cast<Adapter*>(host.owner);
    };
    host->owner = this;
    host->handlers[OxPlugin::ParametersChanged] = [](OxPluginHost& host, int) {
        Get(host).RefreshView(OxModulationView::EffectParameters);
    };
    host->handlers[OxPlugin::ParameterChanged] = [](OxPluginHost& host, int index) {
        Get(host).SendEffectParameter(index);
    };
    host->handlers[OxPlugin::ExtraSetsLeave] = [](OxPluginHost& host, int) {
        Get(host).DestroyTemporaryAutomationAdapters();
    };
    host->handlers[OxPlugin::ExtraSetsChanged] = [](OxPluginHost& host, int) {
        Get(host).RefreshParameterIndices();
    };
    host->handlers[OxPlugin::ExtraSetsShown] = [](OxPluginHost& host, int) {
        if (host.parameterTable->Flags & OxPluginParameterTable::HasExtraSets)
            for (AutomationAdapter* group : Get(host).GetAutomationAdapters())
                group->ConnectEditor();
    };
    // A call with a nonzero value takes the modulators off their targets and one with 0 puts them
    // back, so the calls have to come in pairs.
    host->handlers[OxPlugin::UnmodulatedAccess] = [](OxPluginHost& host, int begins) {
        OxLFOsPresetBase& modulators = Get(host).Modulators;
        begins ? modulators.LeaveTargets() : modulators.ReturnToTargets();
    };
    host->handlers[OxPlugin::GroupIsDrawn] = [](OxPluginHost& host, int index) {
        Get(host).DrawGroup(index);
    };
    // The effect's side keeps a pointer to this member, which must therefore stay valid as long as
    // the host does.
    host->parameterTable->ProcessingStateRef = &processingState;
    if (OxMIDIProcessorBase* processor = host->parameterTable->LinkedObject)
        Children.Add(processor);
}

// The effect has changed a parameter itself, or many. While a host listens to all of them, no lock may be
// held.
void Adapter::SendEffectParameter(int innerIndex)
{
    // A negative index stands for many parameters. While settings are being changed the locks are
    // held, so nothing is sent here.
    if (innerIndex < 0 && !isChangingSettings)
        SendAllParameterValues();
    if (ParameterBase* parameter = effectParameters.Find(innerIndex)) {
        NeedUpdateEditor(parameter);
        SendParameterValue(parameter->firstIndex);
    }
}

// Names are appended, so a second call would double them. In stereo, three input buses give "In
// L", "In R", "Sidechain L 1", "Sidechain R 1", "Sidechain L 2" and "Sidechain R 2"; a single side
// chain has no number. In surround the channel number takes the place of the letter, as in "In 0"
// or "Sidechain 1 0".
void Adapter::SetChannelNames(int inputBuses)
{
    bool surround = IsSurroundActivated();
    channelsPerBus = surround ? channelStride : 2;
    auto addBus = [&](OxStringList& names, const char* bus, const OxString& number) {
        for (int i = 0; i < channelsPerBus; i++) {
            if (surround)
                names.Add(OxString(bus) + number + (number.IsEmpty() ? "" : " ") + OxString::FromInt64(i));
            else
                names.Add(OxString(bus) + (i ? "R" : "L") + (number.IsEmpty() ? "" : " ") + number);
        }
    };
    addBus(inputChannelNames, "In ", OxString());
    for (int bus = 1; bus < inputBuses; bus++)
        addBus(inputChannelNames, "Sidechain ", inputBuses > 2 ? OxString::FromInt64(bus) : OxString());
    addBus(outputChannelNames, "Out ", OxString());
}

// The effect has other parameters than before.
void Adapter::RefreshParameterIndices()
{
    if (!(host->parameterTable->Flags & OxPluginParameterTable::HasExtraSets))
        return;
    OxLocker processing(processingLock), editorHeld(editorLock), state(stateLock);
    // The old adapters go first, then the parameters and their indices are made anew. Only after
    // that can modulators, multiparameters and controllers look up their targets, or they would
    // find the former parameters.
    DestroyTemporaryAutomationAdapters();
    CreateParameters(*this, *host, *effect, effectParameters, &panel);
    UpdateParameterIndices();
    for (OxLFO& modulator : Modulators)
        modulator.ResolveTargets();
    for (OxMultiParameter& multiParameter : MultiParameters)
        multiParameter.ResolveTargets();
    Controllers.ResolveParameters();
    for (AutomationAdapter* group : GetAutomationAdapters())
        group->ConnectEditor();
}

void Adapter::SetMeters(OxLevelMeters* newMeters)
{
    // Keeps the pointer from changing under a thread that holds stateLock.
    OxLocker locker(stateLock);
    meters = newMeters;
}

void Adapter::RefreshView(uint32_t parts)
{
    // Only the call that finds no parts waiting posts a notification; later ones just add their
    // bits. Parts 1 and 2 requested in a row lead to one post and a single Show(3).
    if (!staleParts.fetch_or(parts))
        viewRefresh.Post({});
}

void Adapter::OnViewRefresh(OxOnNotifyParams*)
{
    // The exchange takes the parts and clears them in one step, so a request that arrives during
    // Show posts again instead of getting lost.
    modulationEditor->Show(staleParts.exchange(0));
}

void Adapter::RestartInterpolation()
{
    interpolation->Restart();
}

// Editor

void Adapter::CreateEditorContents()
{
    FindParameterIndexByID(name); // makes the table of names now, since edits look into it under the locks
    modulationEditor->Create(*editor);
}

void Adapter::DestroyEditorContents()
{
    modulationEditor->Destroy();
}

OxPluginParameters& Adapter::CreateParameterPanel(OxControl& parent)
{
    panel = new OxPluginParameters(&parent, "MainPluginParameters", *host, effectParameters, editorMode);
    return *panel;
}

void Adapter::DestroyParameterPanel()
{
    // The member is null before the deletion begins, so whatever looks at it meanwhile doesn't
    // find a half-deleted panel, and a second call does nothing.
    delete std::exchange(panel, nullptr); // parts of it belong to the effect
}

// Questions

int Adapter::GetEffectLatency()
{
    return effect ? effect->GetLatency() : 0;
}

int Adapter::GetTailSize()
{
    return effect ? effect->GetTailSize() : -1;
}

int Adapter::GetEffectInputChannelCount()
{
    return std::max(OxAudioPlugin::GetEffectInputChannelCount(), 1);
}

int Adapter::GetEffectOutputChannelCount()
{
    return std::max(OxAudioPlugin::GetEffectOutputChannelCount(), 1);
}

int Adapter::GetInputChannelCount()
{
    return std::max(OxAudioPlugin::GetInputChannelCount(), 1);
}

int Adapter::GetOutputChannelCount()
{
    return std::max(OxAudioPlugin::GetOutputChannelCount(), 1);
}

int Adapter::GetInputGroupCount()
{
    int count = OxAudioPlugin::GetInputGroupCount();
    // The smaller number counts: with three buses from the base class and an effect that takes
    // two, the result is 2.
    return host ? std::min(count, host->parameterTable->InputGroupCount) : count;
}

bool Adapter::HearsSideChain()
{
    // A side chain matters even to an effect that takes none, as soon as one modulator has its
    // side chain switched on.
    bool isHeard = GetInputGroupCount() > 1;
    for (OxLFO& modulator : Modulators)
        isHeard |= modulator.SideChain.Switch.Value;
    return isHeard;
}

bool Adapter::AdjustOutputGain(double factor)
{
    ParameterBase* gain = FindOutputGain();
    // Written as a negation so that NaN is turned away along with 0 and negative factors.
    if (!gain || !(factor > 0))
        return false;
    if (factor != 1) {
        // The parameter is in decibels: a factor of 2 adds about 6.02 and a factor of 0.5 takes
        // the same away. The result is clamped to the parameter's range, so the gain may change by
        // less than asked, and the method still returns true.
        gain->info->Float.Value += 20 * std::log10(factor);
        gain->info->Clamp();
        RefreshView(OxModulationView::EffectParameters);
        OxReportEdit(*gain->info);
    }
    return true;
}

int Adapter::GetOutputGainParameter() const
{
    const ParameterBase* gain = FindOutputGain();
    return gain ? gain->firstIndex : -1;
}

// The first parameter with the flag wins. The list may contain null entries, which are passed
// over.
ParameterBase* Adapter::FindOutputGain() const
{
    for (ParameterBase* parameter : effectParameters.groups)
        if (parameter && parameter->info->Has(OxParameterInfo::OutputGain))
            return parameter;
    return nullptr;
}
