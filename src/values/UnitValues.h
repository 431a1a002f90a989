#pragma once

#include "values/ValueNumber.h"

// Numbers that are shown and typed in the unit of what they measure.

class OxValuePercents : public OxValueNumber<double> // 1 is 100 %
{
public:
    using OxValueNumber::OxValueNumber;

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};

class OxValuePercentsF : public OxValueNumber<float> {
public:
    using OxValueNumber::OxValueNumber;

protected:
    OxString FormatNumber(float number) const override;
    bool ReadNumber(const OxString& text, float& number) const override;
};

class OxValueDegreesFrom01 : public OxValueNumber<double> // 1 is a full turn
{
public:
    using OxValueNumber::OxValueNumber;

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};

// A frequency in Hz with logarithmic positions; the minimum is above 0.
class OxValueFrequency : public OxValueNumber<double, true> {
public:
    OxValueFrequency(const OxValueBinding<double>& binding, double minimum, double maximum);
    double GetNormalized() const override;

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
    double GetNumberAt(double position) const override;
};

class OxValueFrequencyLog : public OxValueNumber<double> // log10 of a frequency in Hz
{
public:
    using OxValueNumber::OxValueNumber;

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};

class OxValueFrequencyLinear : public OxValueNumber<double> // Hz; menus and scales show the bare number
{
public:
    using OxValueNumber::OxValueNumber;
    OxString FormatValue() const override;
};

class OxValueVolume : public OxValueNumber<double> // linear gain, shown in dB
{
public:
    OxValueVolume(const OxValueBinding<double>& binding, double minimum, double maximum);

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};

class OxValueTimeMS : public OxValueNumber<double> // seconds, shown in ms
{
public:
    OxValueTimeMS(const OxValueBinding<double>& binding, double minimum, double maximum);

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};

class OxValueMIDINote : public OxValueNumber<int> // 60 is C5
{
public:
    using OxValueNumber::OxValueNumber;
    OxString FormatValue() const override;
    OxString GetTextForIndex(int index) const override; // names the note with that number

protected:
    bool ReadNumber(const OxString& text, int& number) const override;
};

class OxValuePan : public OxValueNumber<double> // -1 left, 1 right
{
public:
    OxValuePan(const OxValueBinding<double>& binding, double minimum, double maximum);

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};

class OxValuePitch : public OxValueNumber<double> {
public:
    OxValuePitch(const OxValueBinding<double>& binding, double minimum, double maximum);
};

class OxValueSignalGeneratorShape : public OxValueNumber<double> // position between the shapes, 0 to 15
{
public:
    using OxValueNumber::OxValueNumber;
    OxString GetTextFrom01(double position) const override; // over all shapes, whatever the range

protected:
    OxString FormatNumber(double number) const override;
    bool ReadNumber(const OxString& text, double& number) const override;
};
