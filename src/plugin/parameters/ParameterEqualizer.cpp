/*
 * Translates between host positions from 0 to 1 and the fields of the equalizer's bands. An index
 * splits into a band and a row of one table, which holds the name, unit, range and, for continuous
 * numbers, the field; the switch and the type are handled apart. Changes by the host enter through
 * SetParameter, while edits of the equalizer reach the host through its Edited event and the
 * reported values.
 */
#include "plugin/parameters/ParameterEqualizer.h"

#include "core/Format.h"
#include "dsp/Filter.h"
#include "plugin/AudioPlugin.h"
#include "plugin/parameters/ParameterInfo.h"

#include <algorithm>
#include <cmath>

using BandPoint = OxEqualizerBase::BandPoint;

namespace {
constexpr int Count = OxEqualizerBase::BandParameterCount;

// Not-a-number gives the first.
int GetType(double value)
{
    // The value is held between both ends before it is rounded, so a position outside 0 to 1 still
    // gives a type within the range.
    constexpr double First = OxAudioFilters::Peak, Last = OxAudioFilters::Notch;
    return (int)((value > First ? std::min(value, Last) : First) + 0.5);
}

OxString FormatType(double value)
{
    return OxEqualizerBase::FormatFilterTypeName(GetType(value), 1, " ");
}

// Compares with the text that FormatType shows for each type, so that shown names can be typed in,
// in upper or lower case. Unknown text gives not-a-number.
double ParseType(const OxString& text)
{
    for (int type = OxAudioFilters::Peak; type <= OxAudioFilters::Notch; type++)
        if (text.GetTrimmed().EqualsNoCase(FormatType(type)))
            return type;
    return NAN;
}

constexpr OxPlainUnit Switch([](double value) { return OxString(value >= 0.5 ? "On" : "Off"); }, ParseSwitch);
// The field holds a position from 0 to 1 instead of the Q itself, so the unit converts in both
// directions.
constexpr OxPlainUnit Q([](double value) { return OxString::FromDouble(OxEqualizerBase::GetQ(value), 6); },
                        [](const OxString& text) {
                            return OxEqualizerBase::GetQPosition(ParseNumber(text));
                        });
constexpr OxPlainUnit Type(FormatType, ParseType);
constexpr OxPlainUnit Semitones([](double value) { return OxFormat("{0.02}").Arg(value).GetString(); },
                                ParseNumber);

// One row of the table below. Positions map to values in a straight line: for a range of 1 to 48,
// position 0.5 gives 1 + 47 * 0.5 = 24.5.
struct Parameter {
    const char* name;
    const OxUnit& unit;
    OxRelaxed<double> BandPoint::* field; // null for those that aren't continuous
    double min, max;

    double GetPosition(double value) const { return (value - min) / (max - min); }
    double GetValue(double position) const { return min + (max - min) * position; }
};

// The place of a row is its index within a band. The row at EnableParameter has to be the switch,
// because SetParameter and GetParameter treat the other row without a field as the type.
constexpr Parameter Parameters[Count] = {
    {"Enable ", Switch, nullptr, 0, 1},
    {"Frequency ", OxUnits::FrequencyLog, &BandPoint::x, OxEqualizerBase::MinX, OxEqualizerBase::MaxX},
    {"Gain ", OxUnits::Decibels, &BandPoint::y, -OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain},
    {"Q ", Q, &BandPoint::q, 0, 1},
    {"Type ", Type, nullptr, OxAudioFilters::Peak, OxAudioFilters::Notch},
    {"Harmonics ", OxUnits::Percent, &BandPoint::harmonicsDepth, -1, 1},
    {"Harmonics semitones ", Semitones, &BandPoint::harmonicsSemitones, 1, 48},
};

double Limit(double position) // not-a-number gives 0
{
    return position > 0 ? std::min(position, 1.0) : 0;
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
    // The factory casts Object back to OxAutomationAdapter, so the pointer must have exactly this
    // type when it is stored.
    info.Object = static_cast<OxAutomationAdapter*>(this);
}

void OxEqualizerBase::AutomationAdapterType::SetParameter(int index, double value, bool quiet)
{
    BandPoint& band = equalizer.bands[index / Count];
    const Parameter& parameter = Parameters[index % Count];
    // Held only while the band is written, and released before the equalizer updates. Until a
    // plug-in is set there is no lock to take.
    OxLocker locker(plugin ? &plugin->GetStateLock() : nullptr);
    // Only the continuous numbers need Limit: the switch is compared with 0.5, and GetType does
    // its own limiting.
    if (parameter.field)
        band.*parameter.field = parameter.GetValue(Limit(value));
    else if (index % Count == EnableParameter)
        band.enabled = value >= 0.5;
    else
        band.type = GetType(parameter.GetValue(value));
    if (!quiet) // by the host
        reported.Remember(*this, index);
    locker.Release();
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
    // The switch has the range 0 to 1, so its state passes through as 0 or 1.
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
    const Parameter& parameter = Parameters[index % Count];
    return parameter.unit.Format(parameter.GetValue(position));
}

double OxEqualizerBase::AutomationAdapterType::ParseParameterValueName(int index, const OxString& text)
{
    const Parameter& parameter = Parameters[index % Count];
    double value = parameter.unit.Parse(text);
    // Not-a-number tells the caller that the text couldn't be read; Limit would turn it into a
    // valid 0.
    return std::isnan(value) ? value : Limit(parameter.GetPosition(value));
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
