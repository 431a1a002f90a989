#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/MultiParameter.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

// The value reads as a percentage, as a number of banks, or as the value of the first parameter that it
// moves.

static constexpr double Same = 1e-50;

OxString OxMultiParameter::ValueText(double& value, const OxString& text, void* multiParameter)
{
    auto& self = *(OxMultiParameter*)multiParameter;
    if (text.IsEmpty())
        return self.FormatValue(value);
    self.ReadText(text, value);
    return OxString();
}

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

OxString OxMultiParameter::GetValueText()
{
    if (ValueMode == OxMultiParameterValueMode::ByFirstParameter)
        return Adapter.GetParameterValueName(GetFirstTarget().ParameterIndex);
    return FormatValue(Value.GetFloat());
}

void OxMultiParameter::ParseValue(const OxString& text)
{
    double value = Value.Float.Value;
    if (ReadText(text, value))
        SetValue(value);
}

bool OxMultiParameter::ReadText(const OxString& text, double& value)
{
    OxNesting nesting(textDepth);
    bool hasBanks = Mode == OxMultiParameterMode::Banks;
    if (ValueMode == OxMultiParameterValueMode::Percents || nesting) {
        double typed = hasBanks ? (ParseNumber(text) - 1) / (BankCount - 1) : ParsePercent(text);
        if (!std::isnan(typed))
            value = typed;
        return !std::isnan(typed);
    }
    double wanted = Adapter.ParseParameterValueName(GetFirstTarget().ParameterIndex, text);
    OxLocker locker(Adapter.GetStateLock());
    if (std::isnan(wanted))
        return false;
    if (hasBanks)
        return FindInBanks(wanted, value);
    double solution = SolveForFirstTarget(wanted, 0, 1, 1e-10);
    if (std::fabs(wanted - MapByFirstTarget(solution)) >= 1e-8)
        return false;
    value = solution;
    return true;
}

// The first place between two banks of the first parameter that gives it this position.
bool OxMultiParameter::FindInBanks(double wanted, double& value) const
{
    const float* banks = GetFirstTarget().Banks;
    for (int i = 1; i < BankCount; i++) {
        double from = banks[i - 1], to = banks[i];
        if (wanted + Same < std::min(from, to) || wanted > std::max(from, to) + Same)
            continue;
        double fraction = std::fabs(to - from) < Same ? 0 : (wanted - from) / (to - from);
        value = (i - 1 + fraction) / (BankCount - 1);
        return true;
    }
    return false;
}

double OxMultiParameter::MapByFirstTarget(double value)
{
    return GetFirstTarget().GetPosition(value, GetFirstTarget());
}

double OxMultiParameter::SolveForFirstTarget(double target, double low, double high, double tolerance)
{
    double atLow = MapByFirstTarget(low);
    while (std::fabs(atLow - target) > tolerance && low < high - 1e-20) {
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
