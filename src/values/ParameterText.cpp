/*
 * Gives parameters one function for both directions, each a pair of formatter and parser handed to
 * Convert. The text alone decides the direction: empty shows the value, anything else tries to set
 * it. The context plays no part here, and limits are left to the caller.
 */
#include "values/ParameterText.h"

#include "values/Formatters.h"

#include <cmath>

namespace {
OxString Convert(double& value, const OxString& text, OxString (*format)(double),
                 double (*parse)(const OxString&))
{
    if (text.IsEmpty())
        return format(value);
    // Unreadable text leaves the value as it was, and the empty result doesn't tell the caller so.
    double typed = parse(text);
    if (!std::isnan(typed))
        value = typed;
    return OxString();
}
} // namespace

OxString PercentParameterText(double& value, const OxString& text, void*)
{
    return Convert(value, text, FormatPercent, ParsePercent);
}

OxString TimeMSParameterText(double& value, const OxString& text, void*)
{
    return Convert(value, text, FormatTimeMS, ParseTimeMS);
}

OxString DegreesParameterText(double& value, const OxString& text, void*)
{
    return Convert(value, text, FormatDegrees, ParseDegrees);
}

OxString FrequencyLogParameterText(double& value, const OxString& text, void*)
{
    // The value is the logarithm: "1 kHz" sets it to 3.
    return Convert(value, text, FormatFrequencyLog, ParseFrequencyLog);
}

OxString FrequencyParameterText(double& value, const OxString& text, void*)
{
    return Convert(value, text, FormatFrequency, [](const OxString& typed) {
        double frequency = ParseFrequency(typed);
        return frequency > 0 ? frequency : NAN;
    });
}

OxString VolumeSqrtParameterText(double& value, const OxString& text, void*)
{
    // The value is the root of the gain, so 0.5 shows about -12 dB. Without captures the lambdas
    // convert to the plain function pointers that Convert takes.
    return Convert(
        value, text, [](double root) { return FormatVolumeDB(root * root); },
        [](const OxString& typed) { return std::sqrt(ParseVolumeDB(typed)); });
}

OxString VolumeParameterText(double& value, const OxString& text, void*)
{
    return Convert(value, text, FormatVolumeDB, ParseVolumeDB);
}
