#pragma once

#include "core/StoreContext.h"
#include "plugin/parameters/ParameterInfo.h"

class OxSignalGenerator;

// How the signal of a mode becomes modulation: straight or as a place in the modulator's wave, and mixed with
// the modulator's oscillator.
struct OxLFOProjection {
    explicit OxLFOProjection(const OxString& mode); // the mode's name begins the names of the parameters
    void Reset();
    // The signal is 0..1, the oscillator and the result are -1..1.
    double GetModulation(const OxSignalGenerator& wave, double signal, double oscillator) const;
    void Store(const OxStoreContext& context);

    OxParameterInfo LFOModulation;
    OxParameterInfo Phase, IntervalSize; // the part of the wave, in periods
    OxRelaxed<bool> Project = false;
};
