/*
 * Connects the parameter table with the two filter stages and the level follower. SetupProcessing
 * prepares them for a channel count and sample rate and clears them through Reset, which can also
 * be called alone. UpdateSettings works out which parameters the chosen filters use and passes the
 * follower its times. Storage keeps each stage's MIDI settings together with its parameters, in
 * the whole state as well as in a single group.
 */
#include "effect/ZarvexAudioEffectPlugin.h"

#include <algorithm>

ZarvexAudioEffectPlugin::ZarvexAudioEffectPlugin()
{
    parameters.Descriptors = infos;
    parameters.DescriptorCount = ParameterCount;
    parameters.Specials = specialInfos;
    parameters.SpecialCount = (int)std::size(specialInfos);
    parameters.Flags |= OxPluginParameterTable::PanelNoScroll | OxPluginParameterTable::PanelUserAreas |
                        OxPluginParameterTable::PanelRightSide;
    parameters.InputGroupNames = 2;

    InitOutputParameters();
    InitFilterParameters(1);
    InitFilterParameters(2);
    InitFollowerParameters();
    specialInfos[0].RandomizeDivisor = 4;
    followerEqParameters.GetSpecialParameterInfo(specialInfos[1]);
    specialInfos[1].Prefix = "Follower Eq";
    specialInfos[1].Order = 780;
    finalCurve.Setup(5, 0);
}

int ZarvexAudioEffectPlugin::SetupProcessing(int channels, double sampleRate)
{
    // The stages index fixed arrays with this count, so it is limited before they see it.
    channels = std::clamp(channels, 0, MaxChannels);
    OxModulationPluginBaseSyncSimple::SetupProcessing(channels, sampleRate);
    OxAudioFilters::SetupCascade(highPass, OxAudioFilters::HighPass, 20, sampleRate, 2);
    for (FilterStage& stage : stages)
        stage.Reset(channels, sampleRate);
    // Glides last at least 10 ms, which is 480 frames at 48000 Hz.
    for (OxParameterInfo& info : infos)
        info.ShortestGlide = int(0.01 * sampleRate);
    followerEq.Prepare(sampleRate);
    followerEqBanks.Resize(MaxChannels);
    // Comes after the resize, because Reset also releases the states of the follower's equalizer
    // banks.
    Reset();
    followerState = OxAttackReleaseProcessor::Channel();
    // Makes room for the longest window that the parameter permits. It has to follow the
    // assignment above, which replaces the whole channel state.
    followerState.Window.Reserve(infos[FollowerRMSLength].Float.Max * sampleRate);
    return 0;
}

int ZarvexAudioEffectPlugin::GetSideChainChannelCount() const
{
    return std::max(ChannelCount, parameters.ProcessingStateRef->sideChainChannels);
}

void ZarvexAudioEffectPlugin::SetMeters(OxLevelMeters* newMeters)
{
    OxLocker locker(lockRef);
    meters = newMeters;
}

bool ZarvexAudioEffectPlugin::IsInUse(int index) const
{
    if (!OxPlugin::IsInUse(index))
        return false;
    // Everything from Follower on shapes the curves, which matter only if an enabled stage has a
    // range that is in use and not 0.
    if (index >= Follower)
        return std::ranges::any_of(stages, &FilterStage::HasRange);
    // Comparing addresses tells whether the index is a stage's drive mode. Without drive the mode
    // has no effect: (2 - 3m) * 0 + 1 is 1 for any m.
    for (const FilterStage& stage : stages)
        if (infos + index == stage.Infos + FilterStage::DriveMode)
            return stage.Infos[FilterStage::Drive].Float.Value > 0;
    return true;
}

void ZarvexAudioEffectPlugin::Reset()
{
    isFresh = true;
    glideLength = lagLength = 0;
    phaseLag = {};
    // Unlike the stage's Reset, this leaves its share alone, so a stage that is on continues
    // without a new start.
    for (FilterStage& stage : stages)
        stage.Silence();
    for (auto& channel : finalStates)
        for (OxIIRState& state : channel)
            state.Release();
    for (OxEqualizerProcessor::FilterBank& bank : followerEqBanks)
        OxEqualizerProcessor::ReleaseStates(bank);
}

bool ZarvexAudioEffectPlugin::UpdateSettings()
{
    using Filter = OxGeneralizedFilter;
    bool changed = OxModulationPluginBaseSyncSimple::UpdateSettings();
    sideChain = infos[FollowerSideChain].Switch.Value;
    parameters.InputGroupCount = sideChain ? 2 : 1;
    for (FilterStage& stage : stages) {
        int type = stage.Infos[FilterStage::Type].Enumeration.Value;
        // The |= calls SetInUse each time. A short-circuiting || would skip the remaining
        // parameters after the first change.
        auto setInUse = [&](int parameter, bool on) { changed |= SetInUse(stage.Infos[parameter], on); };
        setInUse(FilterStage::Resonance, Filter::Uses(type, Filter::Resonance));
        setInUse(FilterStage::ResonanceRange, Filter::Uses(type, Filter::Resonance));
        setInUse(FilterStage::Gain, Filter::Uses(type, Filter::Gain));
        setInUse(FilterStage::GainRange, Filter::Uses(type, Filter::Gain));
        setInUse(FilterStage::Character, Filter::Uses(type, Filter::Character));
        // Asked separately from the character, since drawn filters have one without a range.
        // HasRange relies on these marks.
        setInUse(FilterStage::CharacterRange, Filter::Uses(type, Filter::CharacterRange));
    }

    followerSettings.SampleRate = SampleRate;
    followerSettings.Attack = infos[FollowerAttack].GetFloat();
    followerSettings.Release = infos[FollowerRelease].GetFloat();
    followerSettings.RMSLength = infos[FollowerRMSLength].GetFloat();
    followerProcessor.Update(followerSettings);
    followerProcessor.PrepareBlock(followerState);
    return changed;
}

FilterStage& ZarvexAudioEffectPlugin::GetStage(int firstParameter)
{
    // The argument is the first parameter of a group. Anything but FirstFilter selects the second
    // stage.
    return stages[firstParameter == FirstFilter ? 0 : 1];
}

void ZarvexAudioEffectPlugin::StoreCustom(const OxStoreContext& context)
{
    OxModulationPluginBaseSyncSimple::StoreCustom(context);
    for (int i = 0; i < 2; i++)
        stages[i].FollowMIDI.StoreSettings(context.GetSubContext("MIDIFollow" + OxString::FromInt64(i + 1)));
    context.StoreAlways("FollowerEqEnabled", followerEqEnabled);
    followerEq.Store(context.GetSubContext("FollowerEq"));
}

void ZarvexAudioEffectPlugin::StoreParameterGroup(int first, OxXMLItem& item)
{
    // The name has no number here, unlike in StoreCustom, so a group saved from one stage can be
    // loaded into the other.
    GetStage(first).FollowMIDI.StoreSettings({true, item.AddSubItem("MIDIFollow")});
    OxModulationPluginBaseSyncSimple::StoreParameterGroup(first, item);
}

void ZarvexAudioEffectPlugin::LoadParameterGroup(int first, OxXMLItem& item)
{
    GetStage(first).FollowMIDI.StoreSettings({false, item.AddSubItem("MIDIFollow")});
    OxModulationPluginBaseSyncSimple::LoadParameterGroup(first, item);
}
