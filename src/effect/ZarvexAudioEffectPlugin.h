#pragma once

#include "dsp/LevelMeters.h"
#include "dsp/equalizer/EqualizerProcessor.h"
#include "effect/FilterStage.h"
#include "plugin/follower/AttackReleaseProcessor.h"
#include "plugin/inner/ModulationPluginBaseSyncSimple.h"
#include "plugin/parameters/ParameterEqualizer.h"

class OxPeakMeter;

// The effect: two filters in series, moved by an oscillator and by the level of the signal, and an output
// section.
class ZarvexAudioEffectPlugin : public OxModulationPluginBaseSyncSimple {
public:
    enum Parameter {
        DryWet,
        Saturation,
        Gain,
        Clipping,
        FirstFilter, // the parameters of both stages begin here
        Follower = FirstFilter + 2 * FilterStage::ParameterCount,
        FollowerDepth,
        FollowerAttack,
        FollowerRelease,
        FollowerRMSLength,
        FollowerMaxLevel,
        FollowerSideChain,
        LFO,
        Rate,
        PhaseDifference,
        Invert,
        Synchronization, // length and phase follow
        ParameterCount = Synchronization + 3
    };

    ZarvexAudioEffectPlugin();

    int SetupProcessing(int channels, double sampleRate) override;
    void Reset() override; // forgets what was heard
    void Process(const OxMIDIState& host, float** inputs, float** outputs, int count) override;
    int QueryOpcode102() override { return 0; }
    int GetTailSize() override { return 16384; }

    void CreateEditor(const OxPluginEditorAreas& areas) override;
    void DestroyEditor() override;
    void InitProcessingGUI() override;
    bool IsInUse(int index) const override;
    void SetMeters(OxLevelMeters* newMeters); // null for none

    void StoreCustom(const OxStoreContext& context) override;
    void StoreParameterGroup(int first, OxXMLItem& item) override;
    void LoadParameterGroup(int first, OxXMLItem& item) override;

protected:
    bool UpdateSettings() override;

private:
    static constexpr int MaxChannels = FilterStage::MaxChannels;
    static constexpr int MaxBlock = FilterStage::MaxBlock; // longer ones are cut

    void CreateMeters(OxControl& area);
    void OnMIDIFollowClicked(OxOnItemParams<OxCaptionButton*>* params);
    void OnFollowerEqClicked(OxOnItemParams<OxCaptionButton*>*);

    void InitOutputParameters();
    void InitFilterParameters(int number);
    void InitFollowerParameters();

    FilterStage& GetStage(int firstParameter);
    int GetSideChainChannelCount() const;
    void FollowHost(const OxMIDIState& host);
    void StartGlides(int length);
    void ProcessPart(float** inputs, float** outputs, int count);
    int RenderCurves(float** inputs, int count);
    void MeasurePower(float** inputs, float* power, int count);
    void FollowLevel(float** inputs, float* level, int count);
    void ProcessOutput(const FilterStage::Block& block);
    void FeedMeters(float** inputs, float** outputs, int count);
    void MixDryWet(float** dry, float** wet, int count);

    OxParameterInfo infos[ParameterCount];
    OxSpecialParameterInfo specialInfos[2]; // the shape, and the bands of the follower's equalizer

    FilterStage stages[2];
    OxSaturationCurve finalCurve;
    OxAudioFilters::Cascade<2> highPass;
    FilterStage::HighPassStates finalStates;

    int glideLength = 0; // frames that are left
    OxGlide phaseLag;    // behind the host's phase after it has jumped
    int lagLength = 0;   // frames that are left
    bool isFresh = true; // nothing was heard yet
    OxGlide follower, depth, inversion, phaseDifference, outputLevel, mix;

    OxMovingRange powers; // that the follower tells apart

    OxRelaxed<bool> followerEnabled = false;
    bool sideChain = false; // the follower listens to it
    OxRelaxed<bool> followerEqEnabled = false;
    OxEqualizerProcessor followerEq;
    OxEqualizerBase::AutomationAdapterType followerEqParameters{followerEq};
    OxList<OxEqualizerProcessor::FilterBank> followerEqBanks; // one for each channel
    OxAttackReleaseProcessor followerProcessor;
    OxAttackReleaseProcessor::Settings followerSettings;
    OxAttackReleaseProcessor::Channel followerState;

    OxLevelMeters* meters = nullptr;
    OxPeakMeter* shownMeters = nullptr; // those of the editor

    float curveBuffers[MaxChannels][MaxBlock];
    float level[MaxBlock]; // the follower's level, then scratch for the stages
};
