/*
 * Joins the editing of numbers with the units that format and parse them. The unit is a template
 * argument, so it costs no member and each unit makes a type of its own. Derived classes add step
 * sizes or, for frequencies, another scale of positions; notes and linear frequencies build on the
 * plain number and replace only some of its texts.
 */
#pragma once

#include "values/Unit.h"
#include "values/ValueNumber.h"

// Numbers that are shown and typed in the unit of what they measure.

template <class T, const auto& Unit, bool NormalizedStep = false>
class OxUnitValue : public OxValueNumber<T, NormalizedStep> {
public:
    using OxValueNumber<T, NormalizedStep>::OxValueNumber;

protected:
    OxString FormatNumber(T number) const override { return Unit.Format(number); }
    // The counterpart of FormatNumber: both go through the same unit, so what is shown can be
    // typed again.
    bool ReadNumber(const OxString& text, T& number) const override
    {
        // The NaN of an unreadable text reaches Take unchanged. The base depends on the template
        // parameters, so its members are found only through this->.
        return this->Take(Unit.Parse(text), number);
    }
};

using OxValuePercents = OxUnitValue<double, OxUnits::Percent>;
using OxValuePercentsF = OxUnitValue<float, OxUnits::Percent>;
using OxValueDegreesFrom01 = OxUnitValue<double, OxUnits::Degrees>;
using OxValueFrequencyLog = OxUnitValue<double, OxUnits::FrequencyLog>;

// A frequency in Hz with logarithmic positions; the minimum is above 0.
class OxValueFrequency : public OxUnitValue<double, OxUnits::Frequency, true> {
public:
    OxValueFrequency(const OxValueBinding<double>& binding, double minimum, double maximum);
    double GetNormalized() const override;

protected:
    // Inverse of GetNormalized: halfway between 20 and 20000 Hz lies about 632 Hz.
    double GetNumberAt(double position) const override;
};

class OxValueFrequencyLinear : public OxValueNumber<double> // Hz; menus and scales show the bare number
{
public:
    using OxValueNumber::OxValueNumber;
    OxString FormatValue() const override { return FormatFrequency(binding.Get()); }
};

// The variable holds a linear gain, though the text is in decibels.
class OxValueVolume : public OxUnitValue<double, OxUnits::Volume> {
public:
    OxValueVolume(const OxValueBinding<double>& binding, double minimum, double maximum);
};

// The variable and its limits are in seconds; only the text is in milliseconds.
class OxValueTimeMS : public OxUnitValue<double, OxUnits::TimeMS> {
public:
    OxValueTimeMS(const OxValueBinding<double>& binding, double minimum, double maximum);
};

class OxValueMIDINote : public OxValueNumber<int> // 60 is C5
{
public:
    using OxValueNumber::OxValueNumber;
    OxString FormatValue() const override { return FormatNote(binding.Get()); }
    OxString GetTextForIndex(int index) const override; // names the note with that number

protected:
    bool ReadNumber(const OxString& text, int& number) const override
    {
        // Accepts "c5" as well as "60"; ParseNote gives a double, NaN for neither.
        return Take(ParseNote(text), number);
    }
};

class OxValuePan : public OxUnitValue<double, OxUnits::Pan> {
public:
    OxValuePan(const OxValueBinding<double>& binding, double minimum, double maximum);
};

class OxValuePitch : public OxValueNumber<double> {
public:
    OxValuePitch(const OxValueBinding<double>& binding, double minimum, double maximum);
};

class OxValueSignalGeneratorShape : public OxUnitValue<double, OxUnits::SignalGeneratorShape> {
public:
    using OxUnitValue::OxUnitValue;
    OxString GetTextFrom01(double position) const override; // over all shapes, whatever the range
};
