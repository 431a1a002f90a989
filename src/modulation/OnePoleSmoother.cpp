/*
 * Splits one coefficient into two weights that add up to 1, so a constant input comes out at its
 * own level.
 */
#include "modulation/OnePoleSmoother.h"

#include "dsp/Follower.h"

void OxOnePoleSmoother::SetTimeConstant(double samples)
{
    double c = OxCoefficientFromTime(samples);
    inputWeight = 1 - c;
    feedbackWeight = c;
}
