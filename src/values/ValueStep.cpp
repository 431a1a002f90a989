#include "values/ValueStep.h"

#include "values/Formatters.h"

#include <cmath>

OxValueStepDouble::OxValueStepDouble(const OxValueBinding<double>& binding, double step, double minimum,
                                     double maximum)
    : OxValueNumber(binding, minimum, maximum), step(step), inverseStep(1 / step)
{
    SetSteps(step, 10 * step);
}

void OxValueStepDouble::LoadDefinition(OxXMLItem& item)
{
    OxValueNumber::LoadDefinition(item);
    if (!item.HasAttribute("step"))
        return;
    if (double newStep = item.GetAttribute().ToDouble(); newStep > 0) {
        step = newStep;
        inverseStep = 1 / step;
    }
}

void OxValueStepDouble::Clamp()
{
    binding.Set(step * std::floor(binding.Get() * inverseStep + 0.5));
    OxValueNumber::Clamp();
}

OxString OxValueStepPercents::FormatNumber(double number) const
{
    return FormatPercent(number);
}

bool OxValueStepPercents::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParsePercent(text), number);
}
