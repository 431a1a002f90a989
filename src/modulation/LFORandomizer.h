#pragma once

#include "modulation/LFOProjection.h"
#include "modulation/ModulationBlock.h"

#include <cstdint>

double OxLFORandomValue(int64_t n); // 0..1, always the same for the same number

// Wanders through random values in time with the host, for a modulator in mode "Random".
class OxLFORandomizer {
public:
    OxLFORandomizer();
    void Reset();
    void InitProcessing() { clock = 0; }
    double GetValue(const OxModulationBlock& block, double sampleRate); // 0..1; once per cell
    void Store(const OxStoreContext& context);

    OxLFOProjection Projection{"Randomizer"};
    OxParameterInfo Speed;      // octaves
    OxParameterInfo Smoothness; // 0 joins the random values by straight lines, 1 by curves

private:
    double clock = 0; // beats, while the host tells no position
};
