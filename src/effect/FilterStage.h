#pragma once

#include "dsp/Cascade.h"
#include "dsp/MovingRange.h"
#include "dsp/SaturationCurve.h"
#include "effect/FilterFollowMIDIProcessor.h"
#include "effect/filters/BlockProcessor.h"
#include "plugin/inner/AudioEffectPlugin.h"

// One of the two filters, with the distortions before and behind it.
class FilterStage {
public:
    // Parameters, counted from the header of the stage's group. Each range belongs to the one before it.
    enum Parameter {
        Enable,
        Drive,
        DriveMode,
        Saturation,
        OutputGain,
        Clip,
        Frequency,
        FrequencyRange,
        Resonance,
        ResonanceRange,
        Gain,
        GainRange,
        Character,
        CharacterRange,
        Trim,
        Quality,
        Type,
        MIDIOffset,
        ParameterCount
    };

    static constexpr int MaxChannels = 8;
    static constexpr int MaxBlock = 1024;

    // What all stages and the output section have in common for a block.
    struct Block {
        float** Channels; // processed in place
        int ChannelCount;
        int Length;
        double SampleRate;
        const OxAudioFilters::Filter<double>* HighPass; // two sections that remove what distortion shifts
        const float* const* Curves;                     // control values 0..1, for each channel or for all
        int CurveCount;
        float* Scratch;
    };
    using HighPassStates = OxIIRState[MaxChannels][2];

    FilterStage();
    void Reset(int channels, double sampleRate);
    void StartGlides(int length); // begins to move to the parameters' new values
    void Process(const Block& block);

    static void StartSaturation(OxSaturationCurve& curve, OxParameterInfo& amount, int length);
    static void Saturate(const Block& block, OxSaturationCurve& curve);
    static void RemoveOffset(const Block& block, HighPassStates& states);
    static void ClipChannels(const Block& block);

    bool HasRange() const;    // whether the curves move any parameter
    bool IsModulated() const; // whether the curves can be heard
    void Silence();           // forgets what was heard

    OxRelaxed<bool> Enabled = false;
    OxParameterInfo* Infos = nullptr; // descriptors of this stage, which the effect owns
    OxFilterFollowMIDIProcessor FollowMIDI;

private:
    // A filter for each channel
    struct Filters {
        int type = -1;
        double seed = 0;                      // the character that it is drawn from, if it is
        OxGeneralizedFilter::Sweep sweeps[4]; // frequency, resonance, gain, character
        bool IsModulated() const;
        OxGeneralizedFilter filters[MaxChannels];
        OxGeneralizedFilter::ChannelState states[MaxChannels];
        int curveCount = 1;
        float ends[MaxChannels] = {}; // of the curves, where the filter stays while another one takes over
    };

    bool IsHeard() const { return isOn || share > 0; }
    void StartDrive(int length);
    void ProcessDrive(const Block& block);
    void ChooseFilter();
    void ProcessFilter(const Block& block);
    void FadeOver(const Block& block, const float (*dry)[MaxBlock]);
    void RunFilters(Filters& used, const Block& block);
    double GetSeed(int type) const;
    void StartSweep(int index, int length);

    OxMovingRange trim; // of the curve
    OxGlide driveLevel, outputLevel;
    Filters both[2], *current = &both[0], *last = &both[1];
    // Of the current filter: 0..1 it begins to hear its input, 1..2 it takes over from the last one
    OxGlide arrival = 2;
    HighPassStates offsetStates;
    OxSaturationCurve driveCurve, outputCurve;
    bool isOn = false; // as `Enabled` was when the glides started; others change that at any time
    double share = -1; // share of the stage in the output, 0..1; moves when the stage is switched. Negative
                       // until the first block.
};
