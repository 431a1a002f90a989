/*
 * Turns a mode's 0..1 signal into -1..1 modulation, either directly or by reading the modulator's
 * wave at the place the signal picks, then blends in the oscillator.
 */
#include "modulation/LFOProjection.h"

#include "modulation/Settings.h"
#include "shapes/SignalGenerator.h"

#include <algorithm>

OxLFOProjection::OxLFOProjection(const OxString& mode)
{
    OxInitSetting(LFOModulation, mode + " - LFO modulation", 0, 1, 0, OxUnits::Percent);
    OxInitSetting(Phase, mode + " - Phase", 0, 1, 0.75, OxUnits::Degrees);
    OxInitSetting(IntervalSize, mode + " - Interval size", 0, 2, 0.5, OxUnits::Degrees);
}

void OxLFOProjection::Reset()
{
    OxResetSettings({&LFOModulation, &Phase, &IntervalSize});
    Project = false;
}

double OxLFOProjection::GetModulation(const OxSignalGenerator& wave, double signal, double oscillator) const
{
    // With the default interval 0.5 and phase 0.75, signals 0 to 1 read the wave from 0.75 to 1.25
    // periods. Without projection, 0.25 becomes -0.5.
    double modulation = Project ? wave.Render(signal * IntervalSize.GetFloat() + Phase.GetFloat())
                                : std::clamp(2 * signal - 1, -1.0, 1.0);
    // At 0 the oscillator has no part, at 1 it replaces the signal.
    double mix = LFOModulation.GetFloat();
    return modulation * (1 - mix) + mix * oscillator;
}

void OxLFOProjection::Store(const OxStoreContext& context)
{
    OxStoreSettings(
        context, {{"LFOModulation", LFOModulation}, {"PhaseShift", Phase}, {"IntervalSize", IntervalSize}});
    context.Store("Project", Project, true);
}
