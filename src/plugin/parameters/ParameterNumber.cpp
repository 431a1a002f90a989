/*
 * Converts a double, float or int8_t setting to the host's position and back. OxParameterNumber
 * points to the variable and loads or stores it atomically, while its OxParameterScale does the
 * arithmetic.
 */
#include "plugin/parameters/ParameterNumber.h"

#include "core/Rounding.h"

#include <algorithm>
#include <cmath>

namespace {
// Hosts ask from any thread, and without a lock.
template <class T>
double Read(T& number)
{
    return std::atomic_ref(number).load(std::memory_order_relaxed);
}

template <class T>
void Write(T& number, T value)
{
    std::atomic_ref(number).store(value, std::memory_order_relaxed);
}

double ParsePlainOrPercent(const OxString& text)
{
    // Without "%" the number counts as it is: "0.5" is the middle of a scale from 0 to 1, not half
    // a percent.
    return text.Find('%') >= 0 ? ParsePercent(text) : ParseNumber(text);
}

constexpr OxPlainUnit PlainOrPercent(FormatPercent, ParsePlainOrPercent);
} // namespace

const OxParameterScale OxParameterScale::Share = {0, 1, OxUnits::Percent};
const OxParameterScale OxParameterScale::Bipolar = {-1, 1, OxUnits::Percent};
const OxParameterScale OxParameterScale::PlainShare = {0, 1, PlainOrPercent};
const OxParameterScale OxParameterScale::PlainBipolar = {-1, 1, PlainOrPercent};

double OxParameterScale::ValueFrom01(double position) const
{
    // Gives small values more room: on a scale from 0 to 16, position 0.5 becomes 0.0625 and the
    // value 1.
    if (FourthPower)
        position *= position * position * position;
    return Low + position * (High - Low);
}

double OxParameterScale::ValueTo01(double value) const
{
    double position = (value - Low) / (High - Low);
    // A value below Low would make the root NaN, so it counts as position 0.
    return FourthPower ? std::sqrt(std::sqrt(std::max(position, 0.0))) : position;
}

double OxParameterNumber::Get01() const
{
    // Needs a number that isn't empty: without a scale there is no variable either, so callers
    // test it first.
    return scale->ValueTo01(wide ? Read(*wide) : narrow ? Read(*narrow) : Read(*whole));
}

void OxParameterNumber::Set01(double position)
{
    double value = scale->ValueFrom01(position);
    // A whole number is rounded before it is narrowed, so 2.6 is stored as 3.
    if (wide)
        Write(*wide, value);
    else if (narrow)
        Write(*narrow, (float)value);
    else
        Write(*whole, OxSaturate<int8_t>((double)OxRoundHalfUp(value)));
}
