#pragma once

#include "values/Formatters.h"

// How a quantity reads, wherever it is shown or typed. Parse gives NaN when there is no such value in the
// text.
class OxUnit {
public:
    virtual OxString Format(double value) const = 0;
    virtual double Parse(const OxString& text) const = 0;
};

// One that needs no object.
class OxPlainUnit final : public OxUnit {
public:
    constexpr OxPlainUnit(OxString (*format)(double), double (*parse)(const OxString&))
        : format(format), parse(parse)
    {
    }
    OxString Format(double value) const override { return format(value); }
    double Parse(const OxString& text) const override { return parse(text); }

private:
    OxString (*format)(double);
    double (*parse)(const OxString&);
};

// Parameters are told apart by the address of their unit.
namespace OxUnits {
inline constexpr OxPlainUnit Percent(FormatPercent, ParsePercent);
inline constexpr OxPlainUnit Degrees(FormatDegrees, ParseDegrees);
inline constexpr OxPlainUnit TimeMS(FormatTimeMS, ParseTimeMS);
inline constexpr OxPlainUnit Frequency(FormatFrequency, ParseNumber);
inline constexpr OxPlainUnit PositiveFrequency(FormatFrequency, ParseFrequency); // "0" can't be read
inline constexpr OxPlainUnit FrequencyLog(FormatFrequencyLog, ParseFrequencyLog);
inline constexpr OxPlainUnit Decibels(GraphAxisDBText, ParseNumber);
inline constexpr OxPlainUnit Volume(FormatVolumeDB, ParseVolumeDB);
inline constexpr OxPlainUnit VolumeSqrt(FormatVolumeSqrt, ParseVolumeSqrt);
inline constexpr OxPlainUnit SummedPower(FormatSummedPower, ParseSummedPower);
inline constexpr OxPlainUnit Pan(FormatPan, ParsePan);
inline constexpr OxPlainUnit SignalGeneratorShape(FormatSignalGeneratorShape, ParseSignalGeneratorShape);
} // namespace OxUnits
