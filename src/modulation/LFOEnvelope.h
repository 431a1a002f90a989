#pragma once

#include "modulation/LFOProjection.h"
#include "modulation/ModulationBlock.h"
#include "modulation/OnePoleSmoother.h"
#include "plugin/midi/MIDIProcessor.h"
#include "shapes/ADSR.h"
#include "values/Enums.h"

// An envelope that notes or the input's level trigger, for a modulator in mode "MIDI Envelope".
class OxLFOEnvelope {
public:
    OxLFOEnvelope();
    void Reset();
    void InitProcessing(double sampleRate, OxLock& lock);
    double GetValue(const OxModulationBlock& block); // 0..1; once per cell
    void ProcessNote(const OxMIDINote& note);
    void Listen(const OxModulationBlock& block, float* const* inputs);
    void Store(const OxStoreContext& context);

    OxLFOProjection Projection{"Envelope"};
    OxParameterInfo ThresholdOn, ThresholdOff; // of both channels' summed power
    OxParameterInfo RMSLength;                 // seconds
    OxRelaxed<int> EnvelopeMode = OxLFOEnvelopeMode::Audio;
    OxADSR Envelope;

private:
    OxADSR::RunState state;
    uint32_t heldChannels = 0; // a bit for each MIDI channel that holds notes
    OxOnePoleSmoother level;   // power of the input
    bool gateOpen = false;     // the level is above the threshold
    bool wasOpen = false;      // the state that the envelope knows
    int heard = 0;             // samples of this cell
    int lastChange = 0;        // sample of the cell at which the gate moved
};
