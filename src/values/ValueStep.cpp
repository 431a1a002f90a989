#include "values/ValueStep.h"

#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

OxValueStepDouble::OxValueStepDouble(const OxValueBinding<double>& binding, double step, double minimum,
                                     double maximum)
    : OxValueNumber(binding, minimum, maximum), step(step), inverseStep(1 / step)
{
    inc = step; // a smaller one would lead back to where it was
    maxInc = 10 * step;
}

void OxValueStepDouble::LoadDefinition(OxXMLItem& item)
{
    OxValueNumber::LoadDefinition(item);
    if (double newStep = item.GetAttribute("step").ToDouble(); newStep > 0) {
        step = newStep;
        inverseStep = 1 / step;
    }
}

void OxValueStepDouble::Clamp()
{
    binding.Set(step * std::floor(binding.Get() * inverseStep + 0.5));
    OxValueNumber::Clamp();
}

// The wheel counts in steps that are small. One that is a hundredth of the range isn't.
bool OxValueStepDouble::StepSmall(int count)
{
    bool isCoarse = 100 * step > maximum - minimum;
    return Step(isCoarse ? std::clamp(count, -1, 1) : count, 0);
}

OxString OxValueStepPercents::FormatNumber(double number) const
{
    return FormatPercent(number);
}

bool OxValueStepPercents::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParsePercent(text), number);
}
