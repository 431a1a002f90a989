/*
 * Keeps one target's stored bank positions and reads them at the place the multiparameter's value
 * picks, stepped or interpolated.
 */
#include "modulation/MultiParameterParameter.h"

#include "core/Rounding.h"
#include "dsp/Vectors.h"

#include <algorithm>

OxMultiParameterParameter::OxMultiParameterParameter()
{
    std::ranges::fill(Banks, 0.5f);
}

void OxMultiParameterParameter::Assign(const OxMultiParameterParameter& other)
{
    OxLFOParameter::Assign(other);
    std::ranges::copy(other.Banks, Banks);
    Interpolate = other.Interpolate;
}

double OxMultiParameterParameter::GetBankPosition(double value, int bankCount) const
{
    // With 4 banks, 0.5 gives place 1.5: halfway between banks 1 and 2, or bank 2 without
    // interpolation.
    double place = (bankCount - 1) * std::clamp(value, 0.0, 1.0);
    if (!Interpolate)
        return Banks[OxRoundHalfUp(place)];
    int bank = (int)place;
    double fraction = place - bank;
    // A value of 1 reads one bank past the last with weight 0, hence the extra element for 32
    // banks.
    return Banks[bank] * (1 - fraction) + Banks[bank + 1] * fraction;
}

void OxMultiParameterParameter::Store(const OxStoreContext& context, OxAudioPlugin& plugin, int bankCount)
{
    StoreCommon(context, plugin);
    if (!bankCount)
        return;
    context.Store("Interpolate", Interpolate, true);
    int size = bankCount * (int)sizeof(float);
    if (context.IsSaving())
        return context.GetItem().SetPayload(Banks, size, false);
    context.GetItem().GetPayload(Banks, size, false);
    // Loaded banks may hold any number, but positions are 0..1.
    OxClipVector(Banks, bankCount, 0, 1);
}
