/*
 * Turns a position into text and back. Outside the percent mode both ways go through the first
 * target: FormatValue maps the position and has the adapter name the result, while ReadText parses
 * first and then searches for a position that leads there. Both count in textDepth, so a first
 * target that leads back here yields a plain number instead of endless calls.
 */
#include "core/Rounding.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/MultiParameter.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

// The value reads as a percentage, as a number of banks, or as the value of the first parameter that it
// moves.

OxString OxMultiParameter::FormatValue(double value)
{
    OxNesting nesting(textDepth);
    bool hasBanks = Mode == OxMultiParameterMode::Banks;
    if (ValueMode == OxMultiParameterValueMode::Percents || nesting)
        return hasBanks ? OxString::FromDouble(value * (BankCount - 1) + 1, 2) : FormatPercent(value);

    int index;
    {
        OxLocker locker(Adapter.GetStateLock());
        index = GetFirstTarget().ParameterIndex;
        value = hasBanks ? GetFirstTarget().GetBankPosition(value, BankCount) : MapByFirstTarget(value);
    }
    return Adapter.GetParameterValueNameFrom01(index, value);
}

double OxMultiParameter::ReadText(const OxString& text)
{
    OxNesting nesting(textDepth);
    bool hasBanks = Mode == OxMultiParameterMode::Banks;
    if (ValueMode == OxMultiParameterValueMode::Percents || nesting)
        return hasBanks ? (ParseNumber(text) - 1) / (BankCount - 1) : ParsePercent(text);
    double wanted = Adapter.ParseParameterValueName(GetFirstTarget().ParameterIndex, text);
    // NaN must not reach the search: it fails both comparisons in FindInBanks, so a flat first
    // pair would take it for position 0.
    if (std::isnan(wanted))
        return wanted;
    OxLocker locker(Adapter.GetStateLock());
    if (hasBanks)
        return FindInBanks(wanted);
    double solution = SolveForFirstTarget(wanted);
    return std::fabs(wanted - MapByFirstTarget(solution)) < 1e-8 ? solution : NAN;
}

// The first place between two banks of the first parameter that gives it this position.
double OxMultiParameter::FindInBanks(double wanted) const
{
    const float* banks = GetFirstTarget().Banks;
    for (int i = 1; i < BankCount; i++) {
        double from = banks[i - 1], to = banks[i];
        if (wanted < std::min(from, to) || wanted > std::max(from, to))
            continue;
        // With banks 0.2, 0.6, 0.4 and 0.5 wanted, the first pair holds it at 0.75, which gives
        // 0.75 / 2 = 0.375. A flat pair would divide by zero, so its start counts.
        double fraction = OxAreEqual(to, from) ? 0 : (wanted - from) / (to - from);
        return (i - 1 + fraction) / (BankCount - 1);
    }
    return NAN;
}

double OxMultiParameter::MapByFirstTarget(double value)
{
    return GetFirstTarget().GetPosition(value, GetFirstTarget());
}

// Bisection that follows rising and falling curves alike: high moves down when low and middle lie
// on opposite sides of the target. A target out of reach drives low towards 1, and ReadText finds
// that out by mapping the solution again.
double OxMultiParameter::SolveForFirstTarget(double target)
{
    constexpr double Tolerance = 1e-10;
    double low = 0, high = 1, atLow = MapByFirstTarget(low);
    while (std::fabs(atLow - target) > Tolerance) {
        double middle = (low + high) / 2, atMiddle = MapByFirstTarget(middle);
        if (middle == low || middle == high) // no number lies between them
            break;
        if ((atLow < target) == (atMiddle > target)) {
            high = middle;
        } else {
            low = middle;
            atLow = atMiddle;
        }
    }
    return low;
}
