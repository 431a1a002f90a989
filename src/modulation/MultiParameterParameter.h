#pragma once

#include "modulation/LFOParameter.h"

// A parameter that a multiparameter moves. In mode "Banks" it goes through stored positions.
struct OxMultiParameterParameter : OxLFOParameter {
    static constexpr int MinBanks = 2, MaxBanks = 32;

    OxMultiParameterParameter();
    void Assign(const OxMultiParameterParameter& other);
    double GetBankPosition(double value, int bankCount) const; // value 0..1
    // The banks are stored when there are any.
    void Store(const OxStoreContext& context, OxAudioPlugin& plugin, int bankCount);

    float Banks[MaxBanks + 1];
    OxRelaxed<bool> Interpolate = true;
};
