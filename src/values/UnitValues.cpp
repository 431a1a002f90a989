#include "values/UnitValues.h"

#include "values/Formatters.h"

#include <cmath>

OxString OxValuePercents::FormatNumber(double number) const
{
    return FormatPercent(number);
}

bool OxValuePercents::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParsePercent(text), number);
}

OxString OxValuePercentsF::FormatNumber(float number) const
{
    return FormatPercent(number);
}

bool OxValuePercentsF::ReadNumber(const OxString& text, float& number) const
{
    return Take(ParsePercent(text), number);
}

OxString OxValueDegreesFrom01::FormatNumber(double number) const
{
    return FormatDegrees(number);
}

bool OxValueDegreesFrom01::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParseDegrees(text), number);
}

OxValueFrequency::OxValueFrequency(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxValueNumber(binding, minimum, maximum)
{
    SetSteps(1, 100);
}

double OxValueFrequency::GetNormalized() const
{
    if (minimum == maximum)
        return 1;
    return std::log10(binding.Get() / minimum) / std::log10(maximum / minimum);
}

double OxValueFrequency::GetNumberAt(double position) const
{
    double low = std::log10(minimum);
    return std::pow(10, low + (std::log10(maximum) - low) * position);
}

OxString OxValueFrequency::FormatNumber(double number) const
{
    return FormatFrequency(number);
}

bool OxValueFrequency::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParseFrequency(text), number);
}

OxString OxValueFrequencyLog::FormatNumber(double number) const
{
    return FormatFrequencyLog(number);
}

bool OxValueFrequencyLog::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParseFrequencyLog(text), number);
}

OxString OxValueFrequencyLinear::FormatValue() const
{
    return FormatFrequency(binding.Get());
}

OxValueVolume::OxValueVolume(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxValueNumber(binding, minimum, maximum)
{
    SetSteps(0.0004f, 0.1f);
}

OxString OxValueVolume::FormatNumber(double number) const
{
    return FormatVolumeDB(number);
}

bool OxValueVolume::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParseVolumeDB(text), number);
}

OxValueTimeMS::OxValueTimeMS(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxValueNumber(binding, minimum, maximum)
{
    inc = 0.001f;
    maxInc = 0.01f;
}

OxString OxValueTimeMS::FormatNumber(double number) const
{
    return FormatTimeMS(number);
}

bool OxValueTimeMS::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParseTimeMS(text), number);
}

OxString OxValueMIDINote::FormatValue() const
{
    return FormatNote(binding.Get());
}

bool OxValueMIDINote::ReadNumber(const OxString& text, int& number) const
{
    return Take(ParseNote(text), number);
}

OxString OxValueMIDINote::GetTextForIndex(int index) const
{
    return index <= 127 ? FormatNote(index) : OxString();
}

OxValuePan::OxValuePan(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxValueNumber(binding, minimum, maximum)
{
    SetSteps(0.01f, 0.1f);
}

OxString OxValuePan::FormatNumber(double number) const
{
    return FormatPan(number);
}

bool OxValuePan::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParsePan(text), number);
}

OxValuePitch::OxValuePitch(const OxValueBinding<double>& binding, double minimum, double maximum)
    : OxValueNumber(binding, minimum, maximum)
{
    format = "{0;+.02}";
    SetSteps(0.1f, 1);
}

OxString OxValueSignalGeneratorShape::GetTextFrom01(double position) const
{
    return FormatSignalGeneratorShape(position * 15);
}

OxString OxValueSignalGeneratorShape::FormatNumber(double number) const
{
    return FormatSignalGeneratorShape(number);
}

bool OxValueSignalGeneratorShape::ReadNumber(const OxString& text, double& number) const
{
    return Take(ParseSignalGeneratorShape(text), number);
}
