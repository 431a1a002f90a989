#pragma once

#include "dsp/Cascade.h"
#include "dsp/equalizer/EqualizerBase.h"
#include "dsp/equalizer/Handover.h"

// Runs the equalizer over audio. Its sections are designed aside, by whichever thread asks first, and reach
// the audio thread as a whole.
class OxEqualizerProcessor : public OxEqualizerBase {
public:
    static constexpr int MaxBandStages = 104; // six bands have at most 102

    struct Stages {
        OxAudioFilters::Filter<double> bands[MaxBandStages];
        int bandCount = 0;
        OxAudioFilters::Cascade<10> highPass, lowPass; // have no section when they are off
    };

    template <int N>
    struct StageStates : IirStageBank<N> {
        int used = 0; // the others are at rest
    };

    // Memory of one channel
    struct FilterBank {
        StageStates<MaxBandStages> bands;
        StageStates<10> highPass, lowPass;
    };

    void Prepare(double newSampleRate, double newGainScale = 1);
    void Update() override;
    void UpdateLater() override { changed = true; }
    double GetSampleRate() const { return sampleRate; }
    void DesignStages(Stages& stages) const; // gives graphs the sections that are applied

    // Audio thread. The result is always in `destination`; `source` may be the same.
    void Process(FilterBank& bank, const float* source, float* destination, int length);
    void ProcessEdgeCascades(FilterBank& bank, const float* source, float* destination, int length);
    static void ReleaseStates(FilterBank& bank) { bank = FilterBank(); }

private:
    const Stages& GetStages();

    OxRelaxed<double> sampleRate = 44100;
    OxRelaxed<double> gainScale = 1; // multiplies the bands' gains in dB; 0 switches the bands off
    OxHandover<Stages> stages;
    std::atomic<bool> changed = false, designing = false;
};
