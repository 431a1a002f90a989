#include "effect/ZarvexAudioEffectPlugin.h"

#include <algorithm>

ZarvexAudioEffectPlugin::ZarvexAudioEffectPlugin()
{
    parameters.Descriptors = Infos;
    parameters.DescriptorCount = ParameterCount;
    parameters.Specials = SpecialInfos;
    parameters.SpecialCount = (int)std::size(SpecialInfos);
    parameters.Flags |= OxPluginParameterTable::PanelNoScroll | OxPluginParameterTable::PanelUserAreas |
                        OxPluginParameterTable::PanelRightSide;
    parameters.InputGroupNames = 2;

    InitOutputParameters();
    InitFilterParameters(1);
    InitFilterParameters(2);
    InitFollowerParameters();
    SpecialInfos[0].RandomizeDivisor = 4;
    FollowerEqParameters.GetSpecialParameterInfo(SpecialInfos[1]);
    SpecialInfos[1].Prefix = "Follower Eq";
    SpecialInfos[1].Order = 780;
    FinalCurve.Setup(5, 0);
}

int ZarvexAudioEffectPlugin::SetupProcessing(int channels, double sampleRate)
{
    channels = std::clamp(channels, 0, MaxChannels);
    OxModulationPluginBaseSyncSimple::SetupProcessing(channels, sampleRate);
    OxAudioFilters::SetupCascade(HighPass, OxAudioFilters::HighPass, 20, sampleRate, 2);
    for (FilterStage& stage : Stages)
        stage.Reset(channels, sampleRate);
    GlideLength = 0;
    FollowerEq.Prepare(sampleRate);
    Reset();
    FollowerState = OxAttackReleaseProcessor::Channel();
    FollowerState.Window.Reserve(Infos[FollowerRMSLength].Float.Max * sampleRate);
    return 0;
}

void ZarvexAudioEffectPlugin::Reset()
{
    for (FilterStage& stage : Stages)
        stage.Silence();
    for (auto& channel : FinalStates)
        for (OxIIRState& state : channel)
            state.Release();
    for (OxEqualizerProcessor::FilterBank& bank : FollowerEqBanks)
        OxEqualizerProcessor::ReleaseStates(bank);
}

bool ZarvexAudioEffectPlugin::UpdateSettings()
{
    using Filter = OxGeneralizedFilter;
    bool changed = OxModulationPluginBaseSyncSimple::UpdateSettings();
    SideChain = Infos[FollowerSideChain].Switch.Value;
    parameters.InputGroupCount = SideChain ? 2 : 1;
    for (FilterStage& stage : Stages) {
        int type = stage.Infos[FilterStage::Type].Enumeration.Value;
        auto setInUse = [&](int parameter, bool on) { changed |= SetInUse(stage.Infos[parameter], on); };
        setInUse(FilterStage::Resonance, Filter::UsesResonance(type));
        setInUse(FilterStage::ResonanceRange, Filter::UsesResonance(type));
        setInUse(FilterStage::Gain, Filter::UsesGain(type));
        setInUse(FilterStage::GainRange, Filter::UsesGain(type));
        setInUse(FilterStage::Character, Filter::UsesCharacter(type));
        setInUse(FilterStage::CharacterRange, Filter::UsesCharacterRange(type));
    }

    double difference = OxGlide::Round(Infos[PhaseDifference].GetFloat());
    for (int i = 1; i < MaxChannels; i++) {
        PhaseOffsets[i] = PhaseOffsets[i - 1] + difference;
        if (PhaseOffsets[i] < 0)
            PhaseOffsets[i]++;
    }

    FollowerSettings.SampleRate = SampleRate;
    FollowerSettings.Attack = Infos[FollowerAttack].GetFloat();
    FollowerSettings.Release = Infos[FollowerRelease].GetFloat();
    FollowerSettings.RMSLength = Infos[FollowerRMSLength].GetFloat();
    FollowerProcessor.Update(FollowerSettings);
    FollowerProcessor.PrepareBlock(FollowerState);
    return changed;
}

FilterStage& ZarvexAudioEffectPlugin::GetStage(int firstParameter)
{
    return Stages[firstParameter == FirstFilter ? 0 : 1];
}

void ZarvexAudioEffectPlugin::StoreCustom(const OxStoreContext& context)
{
    OxModulationPluginBaseSyncSimple::StoreCustom(context);
    for (int i = 0; i < 2; i++)
        Stages[i].FollowMIDI.StoreSettings(context.GetSubContext("MIDIFollow" + OxString::FromInt64(i + 1)));
    context.StoreAlways("FollowerEqEnabled", FollowerEqEnabled);
    FollowerEq.Store(context.GetSubContext("FollowerEq"));
}

void ZarvexAudioEffectPlugin::StoreParameterGroup(int first, OxXMLItem& item)
{
    GetStage(first).FollowMIDI.StoreSettings({true, item.AddSubItem("MIDIFollow")});
    OxModulationPluginBaseSyncSimple::StoreParameterGroup(first, item);
}

void ZarvexAudioEffectPlugin::LoadParameterGroup(int first, OxXMLItem& item)
{
    GetStage(first).FollowMIDI.StoreSettings({false, item.AddSubItem("MIDIFollow")});
    OxModulationPluginBaseSyncSimple::LoadParameterGroup(first, item);
}
