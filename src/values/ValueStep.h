/*
 * Rounds a bound double to the nearest multiple of a step before limiting it, with a variant that
 * writes and reads percents.
 */
#pragma once

#include "values/ValueNumber.h"

// Lies on a grid around 0, or at a limit.
class OxValueStepDouble : public OxValueNumber<double> {
public:
    OxValueStepDouble() = default;
    OxValueStepDouble(const OxValueBinding<double>& binding, double step, double minimum, double maximum);

    void LoadDefinition(OxXMLItem& item) override;
    void Clamp() override;
    bool StepSmall(int count) override;

private:
    double step = 0.01;
    // Has to stay 1 / step whenever step changes, since Clamp multiplies by one and then by the
    // other.
    double inverseStep = 100;
};

class OxValueStepPercents : public OxValueStepDouble {
public:
    using OxValueStepDouble::OxValueStepDouble;

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};
