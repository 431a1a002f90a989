/*
 * Sets the step sizes of the values with units and does the arithmetic of those whose positions or
 * indices are not linear in their range. Steps are in the unit of the stored variable, not of the
 * shown text.
 */
#include "values/UnitValues.h"

#include <cmath>

OxValueFrequency::OxValueFrequency(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxUnitValue(binding, minimum, maximum)
{
    SetSteps(1, 100);
}

double OxValueFrequency::GetNormalized() const
{
    // The logarithm of 1 below would be a division by 0.
    if (minimum == maximum)
        return 1;
    // From 20 to 20000 Hz, 200 Hz stands at 1 / 3. GetNumberAt is the inverse, so the two must
    // change together.
    return std::log10(binding.Get() / minimum) / std::log10(maximum / minimum);
}

double OxValueFrequency::GetNumberAt(double position) const
{
    double low = std::log10(minimum);
    return std::pow(10, low + (std::log10(maximum) - low) * position);
}

OxValueVolume::OxValueVolume(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxUnitValue(binding, minimum, maximum)
{
    SetSteps(0.0004f, 0.1f);
}

OxValueTimeMS::OxValueTimeMS(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxUnitValue(binding, minimum, maximum)
{
    // In seconds: 1 ms and 10 ms.
    inc = 0.001f;
    maxInc = 0.01f;
}

OxString OxValueMIDINote::GetTextForIndex(int index) const
{
    // The index is the note itself, not a step within the range; FormatNote leaves negative ones
    // empty.
    return index <= 127 ? FormatNote(index) : OxString();
}

OxValuePan::OxValuePan(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxUnitValue(binding, minimum, maximum)
{
    SetSteps(0.01f, 0.1f);
}

OxValuePitch::OxValuePitch(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxValueNumber(binding, minimum, maximum)
{
    format = "{0;+.02}";
    SetSteps(0.1f, 1);
}

OxString OxValueSignalGeneratorShape::GetTextFrom01(double position) const
{
    // A position of 0.02 gives 0.3, so 70% of the first shape and 30% of the second.
    return FormatSignalGeneratorShape(position * 15);
}
