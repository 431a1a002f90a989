/*
 * Gives a group of parameters its default behaviour and turns local indices into global ones when
 * values are reported to the plug-in. Comparing and randomising go through the virtual getter and
 * setter, so they work on whatever a derived group stores. Reports depend on `plugin` and
 * `firstIndex`; without a plug-in they do nothing.
 */
#include "plugin/AutomationAdapter.h"

#include "core/Random.h"
#include "core/Rounding.h"
#include "plugin/AudioPlugin.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/Formatters.h"

#include <algorithm>

void OxAutomationAdapter::SetParameterIfChanged(int index, double value, bool quiet)
{
    if (!OxAreEqual(value, GetParameter(index)))
        SetParameter(index, value, quiet);
}

double OxAutomationAdapter::ParseParameterValueName(int, const OxString& text)
{
    return ParseNumber(text);
}

int OxAutomationAdapter::GetParameterType(int)
{
    return OxParameterInfo::FloatKind;
}

void OxAutomationAdapter::Randomize(double amount)
{
    OxGuard([&] {
        if (!IsRandomizable())
            return;
        for (int i = 0; i < parameterCount; i++) {
            // An amount of 0.1 shifts a value by at most 0.1 either way: from 0.95, a random 1
            // gives 0.95 + 0.5 * 0.2 = 1.05, clamped to 1.
            double value = OxRandom01();
            if (amount < 1)
                value = std::clamp(GetParameter(i) + (value - 0.5) * (2 * amount), 0.0, 1.0);
            SetParameter(i, value, true);
        }
    });
}

void OxAutomationAdapter::SendAutomation(int index)
{
    OxGuard([&] {
        if (plugin)
            plugin->SendAutomation(firstIndex + index, plugin->GetParameter(firstIndex + index));
    });
}

void OxAutomationAdapter::SendAutomationValue(int index, double value)
{
    OxGuard([&] {
        if (plugin)
            plugin->SendAutomation(firstIndex + index, value);
    });
}

void OxAutomationAdapter::SendAllAutomation()
{
    for (int i = 0; plugin && i < parameterCount; i++)
        SendAutomation(i);
}
