#pragma once

#include "modulation/LFOProjection.h"
#include "modulation/ModulationBlock.h"
#include "modulation/OnePoleSmoother.h"
#include "shapes/ADSR.h"
#include "values/Enums.h"

// An envelope that notes or the input's level trigger, for a modulator in mode "MIDI Envelope".
class OxLFOEnvelope
{
public:
    void Initialize(); // defaults
    void InitProcessing(double sampleRate, OxLock& lock);
    void Open(); // another note is held
    void Close();
    void Listen(const OxModulationBlock& block, float* const* inputs);
    void Store(const OxStoreContext& context);

    OxLFOProjection Projection;
    OxParameterInfo ThresholdOn, ThresholdOff; // amplitudes
    OxParameterInfo RMSLength;                 // seconds
    int EnvelopeMode = OxLFOEnvelopeMode::Audio;
    OxADSR Envelope;
    OxADSR::RunState State;
    int GateOpen = 0; // a switch for audio, the number of notes for MIDI
    double Value = 0; // 0..1

private:
    OxOnePoleSmoother Level;
};
