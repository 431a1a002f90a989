/*
 * Sets up processing, runs the audio blocks and carries out requested preset steps. In Process the
 * modulators and multiparameters move the parameters first, and only then does the effect update
 * and render, after which the meters are fed. ProcessUpdate does what is due outside the blocks,
 * such as telling the editor and the host. Requests for presets come from triggers or MIDI and end
 * in FinishPresetStep, which loads on the GUI thread or right away.
 */
#include "hosts/HostedEditor.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/editors/ModulationEditor.h"
#include "plugin/AudioPluginAdapter.h"

#include <algorithm>

using Adapter = OxAudioEffectPluginToAudioPluginAdapter;

// Set-up

void Adapter::InitProcessing()
{
    {
        // ChangeSettings takes the same locks in the same order; another order could make two
        // threads wait for each other. They are released before FinishSetup runs.
        OxLocker processing(processingLock), editorHeld(editorLock), state(stateLock);
        SetUpProcessing();
        outputSeam.Restart();
    }
    FinishSetup();
}

void Adapter::SetUpProcessing()
{
    OxGuard([this] {
        OxAudioPlugin::InitProcessing();
        bool selects = requestedChannelMode == OxChannelMode::Surround; // the same of the side-chain
        // Surround leaves the side-chain with 0 channels here; the other modes give it as many as
        // the input.
        processingState.sideChainChannels = selects ? 0 : GetInputChannelCount();
        if (effect) {
            effect->SetupProcessing(GetEffectInputChannelCount(), SampleRate);
            effect->Update();
            effect->ResetEditValues();
        }
        // Also called after each change of settings, but there without the rewinding that follows
        // here.
        SetUpModulation();
        for (OxLFO& modulator : Modulators)
            modulator.Rewind();
    });
}

void Adapter::SetUpModulation()
{
    Controllers.InitProcessing();
    for (OxLFO& modulator : Modulators)
        modulator.InitProcessing(SampleRate);
    for (OxMultiParameter& multiParameter : MultiParameters)
        multiParameter.SampleRate = SampleRate;
}

void Adapter::FinishSetup()
{
    OxGuard([this] {
        UpdateLatency();
        RefreshView(OxModulationView::Processing);
    });
}

// Blocks

void Adapter::PrepareForProcessingOnce()
{
    CheckPresetTriggers();
}

void Adapter::ChooseProcessingBlockSize(float**, float**, int)
{
    bool active = Modulators.IsActive();
    // Nothing may be skipped here: |= evaluates its right side even when active is already true,
    // and the call stands before the test of Learning. So every multiparameter gets its switch
    // synchronized.
    for (OxMultiParameter& multiParameter : MultiParameters)
        active |= multiParameter.SyncSwitchWithValue() && !multiParameter.Learning;
    // A table that says 0 still gives blocks of 1 frame, and without a host there is no limit.
    // With 1024 from the host and MaxLFOBlockSize at 256, blocks have up to 256 frames while
    // something modulates and 1024 otherwise.
    int longest = host ? std::max(host->parameterTable->MaxBlockSize, 1) : 0x7FFFFFFF;
    maxBlockSize = active ? std::min(longest, MaxLFOBlockSize) : longest;
    isModulating = active;
}

void Adapter::Process(float** inputs, float** outputs, int count)
{
    if (!effect)
        return;
    // Comes before UpdateIfNeeded, so that the effect takes in what was moved for this very block.
    Modulate(inputs, count);
    processingState.framesToNextMove = isModulating ? cellLength - cellPosition : 0;
    processingState.framesToNextBlock = framesLeft;
    // Rounds the frames left up to the end of a cell. With cells of 64, position 16 and 100 frames
    // left, the last frame is number 115, which is 51 in its cell, so 12 are added: 16 + 112 =
    // 128, two whole cells. An end right on a border adds 0.
    if (isModulating) // then the effect hears of new values at the start of a cell
        processingState.framesToNextBlock += cellLength - 1 - (cellPosition + framesLeft - 1) % cellLength;
    effect->UpdateIfNeeded();
    effect->Process(*this, inputs, outputs, count);
    if (meters)
        FeedMeters(inputs, outputs, count);
}

void Adapter::Modulate(float** inputs, int count)
{
    OxModulationBlock block = {*this, inputs, GetInputChannelCount(), count, cellPosition == 0, cellLength};
    if (block.StartsCell)
        processingState.NewBlock();
    // Set only while the passes below move parameters.
    processingState.isModulating = true;
    auto visitModulators = [&](auto visit) {
        if (Modulators.Enabled)
            for (OxLFO& modulator : Modulators)
                if (modulator.IsActive())
                    visit(modulator);
    };
    visitModulators([&](OxLFO& modulator) { modulator.ProcessBlock(block); });
    for (OxMultiParameter& multiParameter : MultiParameters)
        if (multiParameter.SyncSwitchWithValue() && !multiParameter.Learning)
            multiParameter.ProcessBlock(block);
    // A pass of its own, so that no modulator listens before all of them and the multiparameters
    // are done with the block.
    visitModulators([&](OxLFO& modulator) { modulator.Listen(block); });
    processingState.isModulating = false;
}

void Adapter::FeedMeters(float** inputs, float** outputs, int count)
{
    int channels = GetInputChannelCount();
    meters->Feed(OxLevelMeters::Input, inputs, channels, count);
    // The side-chain is the second group of inputs, channelStride pointers further on. With a
    // single group there is none, and the meter gets null.
    meters->Feed(OxLevelMeters::SideChain, GetInputGroupCount() > 1 ? inputs + channelStride : nullptr,
                 channels, count);
    meters->Feed(OxLevelMeters::Output, outputs, channels, count);
    for (int i = 0; i < channels; i++)
        meters->FeedPeak(OxLevelMeters::GainReduction, i, processingState.channelFactors[i], count);
}

void Adapter::ForgetSound()
{
    OxAudioPlugin::ForgetSound();
    if (effect)
        effect->Reset();
}

// Calls visit(parameter, on) for the automated value of each modulator: whether it is being written.
template <class Visit>
static void VisitWriting(OxLFOsPresetBase& modulators, Visit visit)
{
    for (const OxLFO& modulator : modulators)
        if (const OxAutomationAdapter* parameter = modulator.AutomatedValue.CustomParameter)
            visit(parameter->firstIndex, modulators.Enabled && modulator.IsActive() && modulator.AutomationW);
}

void Adapter::FinishBlock(float**, float**, int)
{
    VisitWriting(Modulators, [this](int parameter, bool on) {
        if (on && adapter)
            adapter->SendBlockValue(parameter);
    });
    if (!meters)
        return;
    meters->FinishBlock();
    // Not in FeedMeters, which still has to read them. Without meters this isn't reached.
    processingState.ResetChannelFactors();
}

void Adapter::UpdateProcessing()
{
    if (effect)
        effect->Update();
}

void Adapter::ProcessUpdate()
{
    OxGuard([this] {
        if (effect) {
            effect->UpdateIfNeeded(); // no blocks may come
            effect->ProcessUpdate();
        }
        modulationEditor->Update();
        for (OxMultiParameter& multiParameter : MultiParameters)
            multiParameter.TellArrival();
        // Those that are off are passed on too, so the host also learns when writing has ended.
        // FinishBlock needs only those that are on.
        VisitWriting(Modulators, [this](int parameter, bool on) {
            if (adapter)
                adapter->WriteAutomation(parameter, on);
        });
    });
}

// Presets that automation or MIDI asks for. What an open editor shows has to follow, so then the GUI thread
// loads them.

void Adapter::CheckPresetTriggers()
{
    // A load sets the previous values under the same lock.
    OxLocker state(stateLock);
    for (OxParameterInfo& trigger : presetTriggers) {
        constexpr double Threshold = 2.0 / 3;
        // Only the way up across two thirds counts: 0.5 to 0.7 asks once, and staying at 0.7 asks
        // for nothing more. The first trigger steps back, the second forward.
        if (trigger.Float.PreviousValue < Threshold && trigger.Float.Value >= Threshold)
            RequestPresetChange(&trigger == presetTriggers ? -1 : 1);
        trigger.Float.PreviousValue = trigger.Float.Value;
    }
}

void Adapter::OnPresetRequest(OxOnNotifyParams*)
{
    constexpr int Patience = 10; // some hosts hide the editor, and then serve it no longer
    // Requests are counted only while the editor is open. The first ten are left to the GUI
    // thread; the eleventh in a row is carried out here. OnPresetChange starts the count again.
    if (!editorOpen || ++waitingRequests > Patience)
        return OnPresetChange(nullptr);
    if (!presetChange.IsPending())
        presetChange.Post({});
}

void Adapter::OnPresetChange(OxOnNotifyParams*)
{
    waitingRequests = 0;
    FinishPresetStep();
}

bool Adapter::FinishPresetStep()
{
    if (IsOffline() && !bypass)
        CheckPresetTriggers(); // of the block that follows
    // Zero means that nothing was asked for, or that it has been taken already.
    int offset = presetSwitcher.TakeRequest();
    if (!offset)
        return false;
    OxEditorAccess windowsHeld; // while rendering this is the audio thread
    OxGuard([&] { Presets.LoadPresetByOffset(editor, offset); });
    return true;
}
