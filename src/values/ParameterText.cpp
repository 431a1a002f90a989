#include "values/ParameterText.h"

#include "values/Formatters.h"

#include <cmath>

OxString PercentParameterText(double& value, const OxString& text, void*)
{
    if (text.IsEmpty())
        return FormatPercent(value);
    value = text.ToDouble() * 0.01;
    return OxString();
}

OxString TimeMSParameterText(double& value, const OxString& text, void*)
{
    if (text.IsEmpty())
        return FormatTimeMS(value);
    value = text.ToDouble() * 0.001;
    return OxString();
}

OxString DegreesParameterText(double& value, const OxString& text, void*)
{
    if (text.IsEmpty())
        return FormatDegrees(value);
    value = text.ToDouble() / 360;
    return OxString();
}

OxString FrequencyLogParameterText(double& value, const OxString& text, void*)
{
    if (text.IsEmpty())
        return FormatFrequencyLogWithSeparator(value, " ");
    if (double frequency = text.ToDouble(); frequency > 0)
        value = std::log10(frequency);
    return OxString();
}

OxString FrequencyParameterText(double& value, const OxString& text, void*)
{
    if (text.IsEmpty())
        return FormatFrequencyWithSeparator(value, " ");
    if (double frequency = text.ToDouble(); frequency > 0)
        value = frequency;
    return OxString();
}

OxString VolumeSqrtParameterText(double& value, const OxString& text, void*)
{
    if (text.IsEmpty())
        return FormatVolumeDB(value * value);
    value = std::sqrt(std::pow(10, text.ToDouble() * 0.05));
    return OxString();
}

OxString VolumeParameterText(double& value, const OxString& text, void*)
{
    if (text.IsEmpty())
        return FormatVolumeDB(value);
    value = std::pow(10, text.ToDouble() * 0.05);
    return OxString();
}
