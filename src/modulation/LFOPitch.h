#pragma once

#include "dsp/PitchDetectorFFT.h"
#include "modulation/ModulationBlock.h"
#include "plugin/midi/PitchQuantizer.h"
#include "plugin/parameters/ParameterInfo.h"

class OxStoreContext;

// Follows the pitch of the input, for a modulator in mode "Pitch".
class OxLFOPitch {
public:
    OxLFOPitch();
    void Reset();
    void InitProcessing(double sampleRate);
    double GetOutput(const OxModulationBlock& block); // -1..1; once per cell
    void Listen(const OxModulationBlock& block, const float* input);
    void ShareWork(const OxLFOPitch& earlier) { detector.Twin = &earlier.detector; } // which listens first
    void Store(const OxStoreContext& context);

    OxParameterInfo LFOModulation;
    OxParameterInfo ShiftOctaves, ShiftSemitones, ShiftCents;
    OxParameterInfo MinFrequency, MaxFrequency;                     // log10 Hz, where the output ends
    OxParameterInfo MinRecognizedFrequency, MaxRecognizedFrequency; // log10 Hz
    OxParameterInfo Stabilization, Speed, Threshold, Accuracy;
    OxParameterInfo AutoTuneSpeed, AutoTuneDepth;
    OxRelaxed<bool> AutoTuneEnable = false;

private:
    void UpdateDetector();
    double Tune(double pitch, int samples);

    OxPitchDetectorFFT detector;
    int meanLength = 1; // samples; the detector hears means of so many
    float sum = 0;      // of the samples for the next mean
    int summed = 0;     // samples in it
    OxPitchQuantizer autoTune;
    double lastOutput = 0;
};
