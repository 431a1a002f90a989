#include "modulation/OnePoleSmoother.h"

#include <cmath>

void OxOnePoleSmoother::SetTimeConstant(double samples)
{
    double c = std::fabs(samples) < 1e-50 ? 0 : std::exp(-1 / samples);
    inputWeight = 1 - c;
    feedbackWeight = c;
}
