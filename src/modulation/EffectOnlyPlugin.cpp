/*
 * Runs a single effect inside the plug-in that the host sees. Initialize has to come first: it
 * creates the inner host, takes the effect from it and builds parameters and channel names from
 * its parameter table. Audio then goes through Process straight to the effect, while latency, tail
 * and input groups are answered from the effect or the table. Store writes the general state and
 * ends with StoreSettings, which hands the rest to the effect and, after loading, sets processing
 * up again. Locks are taken in the order processing, editor, state.
 */
#include "modulation/EffectOnlyPlugin.h"

#include "core/Format.h"
#include "plugin/ParameterInterpolation.h"

#include <algorithm>
#include <cmath>

OxEffectOnlyPlugin::OxEffectOnlyPlugin()
{
    MaxLFOBlockSize = 32;
    GainState.version = Version;
}

OxEffectOnlyPlugin::~OxEffectOnlyPlugin()
{
    // The editor goes first and the host last, because the effect is deleted together with the
    // host, and Effect must not be used after that.
    OxGuard("OxEffectOnlyPlugin::~OxEffectOnlyPlugin", [this] {
        DestroyEditor();
        ClearAutomationAdapters(); // before the descriptors that they show
        Host.Release();
    });
}

void OxEffectOnlyPlugin::Initialize(const OxString& productName, const OxString& makerName,
                                    OxPluginFunction entry, int editorWidth, int editorHeight)
{
    OxGuard("OxEffectOnlyPlugin::Initialize", [&] {
        OxAudioEffectPluginHost* newHost;
        if (CreateAudioEffectPluginHost(entry, productName, newHost) != 0)
            throw OxException(OxTranslate("Error creating plugin."));
        // Ownership passes to Host before the remaining steps, so that the inner host is released
        // even if one of them throws.
        Host.Set(newHost);
        Host->owner = this;
        Effect = (OxAudioEffectPlugin*)Host->GetInstance();
        name = productName;
        vendor = makerName;
        defaultEditorWidth = editorWidth;
        defaultEditorHeight = editorHeight;

        OxPluginParameterTable& table = *Host->parameterTable;
        // The effect gets a pointer to this member, not a copy, so GainState has to stay at its
        // address as long as the host exists.
        table.ProcessingStateRef = &GainState;
        SetChannelNames(table.InputGroupNames);
        if (table.LinkedObject) {
            Children.Add(table.LinkedObject);
            receivesMIDI = true;
        }
        CreateParameters(*this, *Host, *Effect, EffectParameters, &ParameterPanel);
        UpdateParameterIndices();
        LoadDefaultSettings();
    });
}

// Sets channelsPerBus, which StoreChannelMode relies on later. In stereo, two input buses give In
// L, In R, Sidechain L, Sidechain R and Out L, Out R; in surround the channels are numbered from
// 0, as in In 0.
void OxEffectOnlyPlugin::SetChannelNames(int inputBuses)
{
    constexpr const char *stereo[] = {"L", "R"}, *groups[] = {"In ", "Sidechain ", "Out "};
    bool surround = IsSurroundActivated();
    channelsPerBus = surround ? channelStride : 2;
    auto addBus = [&](OxStringList& names, const OxString& group) {
        for (int i = 0; i < channelsPerBus; i++)
            names.Add(group + (surround ? OxString::FromInt64(i) : OxString(stereo[i])));
    };
    addBus(inputChannelNames, groups[0]);
    if (inputBuses == 2)
        addBus(inputChannelNames, groups[1]);
    addBus(outputChannelNames, groups[2]);
}

void OxEffectOnlyPlugin::InitProcessing()
{
    OxGuard("OxEffectOnlyPlugin::InitProcessing", [this] {
        {
            // StoreSettings calls this while it holds the same three locks, so they must let one
            // thread enter again. A different order here could make two threads wait for each
            // other.
            OxLocker processingHeld(processingLock), editorHeld(editorLock), stateHeld(stateLock);
            OxAudioPlugin::InitProcessing();
            if (Effect) {
                Effect->SetupProcessing(GetEffectInputChannelCount(), SampleRate);
                Effect->Update();
                Effect->ResetEditValues();
            }
        }
        // Comes after the inner block, because the effect can tell its latency only once it is set
        // up, and so that the locks taken there are released by then.
        UpdateLatency();
    });
}

void OxEffectOnlyPlugin::ChooseProcessingBlockSize(float**, float**, int, bool)
{
    // At least 1, so that a table without a block size can't lead to blocks of no samples.
    maxBlockSize = std::max(Host->parameterTable->MaxBlockSize, 1);
}

void OxEffectOnlyPlugin::Process(float** inputs, float** outputs, int count)
{
    OxGuard("OxEffectOnlyPlugin::Process", [&] {
        Effect->UpdateIfNeeded();
        Effect->Process(*this, inputs, outputs, count);
    });
}

void OxEffectOnlyPlugin::UpdateProcessing()
{
    Effect->Update();
}

void OxEffectOnlyPlugin::ProcessUpdate()
{
    // Without an editor this does nothing.
    if (editor && Effect)
        Effect->ProcessUpdate();
}

int OxEffectOnlyPlugin::GetEffectLatency()
{
    return Effect ? Effect->GetLatency() : 0;
}

int OxEffectOnlyPlugin::GetTailSize()
{
    return Effect ? Effect->GetTailSize() : 0;
}

int OxEffectOnlyPlugin::GetInputGroupCount()
{
    int count = OxAudioPlugin::GetInputGroupCount();
    // The effect can lower the number of groups but not raise it: 2 here and 1 in the table give
    // 1.
    return Host ? std::min(count, Host->parameterTable->InputGroupCount) : count;
}

bool OxEffectOnlyPlugin::AdjustOutputGain(double factor)
{
    for (int i = 0; Host && i < Host->parameterTable->DescriptorCount; i++) {
        OxParameterInfo& info = Host->parameterTable->Descriptors[i];
        if (!info.Has(OxParameterInfo::OutputGain))
            continue;
        info.Float.Value += 20 * std::log10(factor);
        info.Clamp();
        RefreshEditor();
        return true;
    }
    return false;
}

void OxEffectOnlyPlugin::Store(OxStoreContext& context)
{
    OxGuard("OxEffectOnlyPlugin::Store", [&] {
        if (context.IsSaving())
            context.GetItem().SetAttribute("Version", Version);
        else
            context.Store("Version", Version, 0x50300);
        StoreChannelMode(context);
        context.Store("Bypass", bypass, false);
        // A document without this value gets 256, although a new instance starts with 32.
        context.Store("MaxLFOBlockSize", MaxLFOBlockSize, 256);
        MaxLFOBlockSize = std::max(MaxLFOBlockSize, 1);
        StoreSettings(context);
    });
}

void OxEffectOnlyPlugin::StoreChannelMode(const OxStoreContext& context)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving())
        item.SetAttribute("ChannelMode", OxEnumIdentifierFromIndex<OxChannelMode>(requestedChannelMode));
    else if (item.HasAttribute("ChannelMode"))
        requestedChannelMode = OxChannelMode::Parse(item.GetAttribute());

    // One character stands for each channel, so 1101 leaves out the third. Loading takes whatever
    // isn't 0 as selected, ignores characters beyond channelStride and leaves channels alone that
    // a short text doesn't reach.
    if (requestedChannelMode == OxChannelMode::Surround) {
        OxString flags;
        for (bool selected : surroundSelection)
            flags.Append(selected ? "1" : "0");
        if (context.IsSaving())
            item.SetAttribute("SurroundChannelsEnable", flags);
        else
            flags = item.GetAttribute("SurroundChannelsEnable");
        for (int i = 0; i < std::min<int>(flags.GetLength(), channelStride); i++)
            surroundSelection[i] = flags[i] != '0';
    }
    // Read after ChannelMode, so this attribute decides when a document has both.
    if (!context.IsSaving() && item.HasAttribute("EnableSurroundProcessing")) // as older versions stored it
        requestedChannelMode =
            item.GetAttribute().ToInt32() ? OxChannelMode::Surround : OxChannelMode::LeftRight;
    // Surround needs the wider buses that were chosen in SetChannelNames. With two channels per
    // bus a surround document falls back to LeftRight.
    if (requestedChannelMode == OxChannelMode::Surround && channelsPerBus <= 2)
        requestedChannelMode = OxChannelMode::LeftRight;
}

void OxEffectOnlyPlugin::StoreSettings(const OxStoreContext& context)
{
    OxGuard("OxEffectOnlyPlugin::StoreSettings", [&] {
        OxLocker processingHeld(processingLock);
        if (context.IsSaving()) {
            Effect->StoreSettings(context.GetItem());
            return;
        }
        // Saving only reads and makes do with the processing lock; loading changes values that the
        // editor and the state lock's users see as well.
        OxLocker editorHeld(editorLock), stateHeld(stateLock);
        Effect->LoadSettings(context.GetItem());
        interpolation->Restart();
        // The effect has to be set up for the loaded values, and the latency may have changed with
        // them.
        InitProcessing();
    });
}
