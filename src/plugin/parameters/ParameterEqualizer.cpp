#include "plugin/parameters/ParameterEqualizer.h"

#include "core/Format.h"
#include "dsp/Filter.h"
#include "plugin/AudioPlugin.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

using BandPoint = OxEqualizerBase::BandPoint;

namespace {
constexpr int Count = OxEqualizerBase::BandParameterCount;

struct Parameter {
    const char* name;
    OxRelaxed<double> BandPoint::* field; // null for those that aren't continuous
    double min, max;

    double GetPosition(double value) const { return (value - min) / (max - min); }
    double GetValue(double position) const { return min + (max - min) * position; }
};

constexpr Parameter Parameters[Count] = {
    {"Enable ", nullptr, 0, 1},
    {"Frequency ", &BandPoint::x, OxEqualizerBase::MinX, OxEqualizerBase::MaxX},
    {"Gain ", &BandPoint::y, -OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain},
    {"Q ", &BandPoint::q, 0, 1},
    {"Type ", nullptr, OxAudioFilters::Peak, OxAudioFilters::Notch},
    {"Harmonics ", &BandPoint::harmonicsDepth, -1, 1},
    {"Harmonics semitones ", &BandPoint::harmonicsSemitones, 1, 48},
};

double Limit(double position) // not-a-number gives 0
{
    return position > 0 ? std::min(position, 1.0) : 0;
}

int GetType(double position)
{
    return (int)(Parameters[OxEqualizerBase::TypeParameter].GetValue(Limit(position)) + 0.5);
}

double ParseType(const OxString& text)
{
    for (int type = OxAudioFilters::Peak; type <= OxAudioFilters::Notch; type++)
        if (text.GetTrimmed().EqualsNoCase(OxEqualizerBase::FormatFilterTypeName(type, 1, " ")))
            return type;
    return NAN;
}
} // namespace

OxEqualizerBase::AutomationAdapterType::AutomationAdapterType(OxEqualizerBase& equalizer)
    : equalizer(equalizer)
{
    parameterCount = BandCount * Count;
    owned = false;
    equalizer.Edited.AddHandler(this, &AutomationAdapterType::OnEdit);
}

void OxEqualizerBase::AutomationAdapterType::GetSpecialParameterInfo(OxSpecialParameterInfo& info)
{
    info.Kind = OxSpecialParameterInfo::ReadyGroup;
    info.Name = "Bands";
    info.Object = static_cast<OxAutomationAdapter*>(this);
}

void OxEqualizerBase::AutomationAdapterType::SetParameter(int index, double value, bool quiet)
{
    BandPoint& band = equalizer.bands[index / Count];
    const Parameter& parameter = Parameters[index % Count];
    if (parameter.field)
        band.*parameter.field = parameter.GetValue(Limit(value));
    else if (index % Count == EnableParameter)
        band.enabled = value >= 0.5;
    else
        band.type = GetType(value);
    if (quiet) // one of many
        return equalizer.UpdateLater();
    equalizer.Update();
    if (plugin)
        plugin->NeedUpdateEditor(this);
}

double OxEqualizerBase::AutomationAdapterType::GetParameter(int index)
{
    const BandPoint& band = equalizer.bands[index / Count];
    const Parameter& parameter = Parameters[index % Count];
    if (parameter.field)
        return parameter.GetPosition(band.*parameter.field);
    return parameter.GetPosition(index % Count == EnableParameter ? band.enabled : band.type);
}

OxString OxEqualizerBase::AutomationAdapterType::GetParameterName(int index)
{
    OxString band = OxString::FromInt32(index / Count + 1);
    return OxJoinNames("Equalizer band " + band, Parameters[index % Count].name + band);
}

OxString OxEqualizerBase::AutomationAdapterType::GetParameterValueName(int index)
{
    return GetParameterValueNameFrom01(index, GetParameter(index));
}

OxString OxEqualizerBase::AutomationAdapterType::GetParameterValueNameFrom01(int index, double position)
{
    double value = Parameters[index % Count].GetValue(position);
    switch (index % Count) {
    case EnableParameter:
        return position >= 0.5 ? "On" : "Off";
    case FrequencyParameter:
        return FormatFrequencyLog(value);
    case GainParameter:
        return OxFormat("{+0.2} dB").Arg(value);
    case QParameter:
        return OxString::FromDouble(GetQ(value), 6);
    case TypeParameter:
        return FormatFilterTypeName(GetType(position), 1, " ");
    case HarmonicsParameter:
        return FormatPercent(value);
    default:
        return OxFormat("{0.02}").Arg(value);
    }
}

double OxEqualizerBase::AutomationAdapterType::ParseParameterValueName(int index, const OxString& text)
{
    double value = ParseNumber(text);
    switch (index % Count) {
    case EnableParameter:
        value = ParseSwitch(text);
        break;
    case FrequencyParameter:
        value = ParseFrequencyLog(text);
        break;
    case QParameter:
        value = GetQPosition(value);
        break;
    case TypeParameter:
        value = ParseType(text);
        break;
    case HarmonicsParameter:
        value = ParsePercent(text);
        break;
    }
    return std::isnan(value) ? value : Limit(Parameters[index % Count].GetPosition(value));
}

bool OxEqualizerBase::AutomationAdapterType::IsParameterInterpolated(int index)
{
    return Parameters[index % Count].field;
}

void OxEqualizerBase::AutomationAdapterType::UpdateEditor()
{
    reported.Remember(*this);
    equalizer.bandsChanged.Call({nullptr, &equalizer});
}
