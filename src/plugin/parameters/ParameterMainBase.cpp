/*
 * Connects one OxParameterInfo with the host, which knows values only as positions from 0 to 1. A
 * position coming in goes through ValueFrom01 into the descriptor and ends in ReportChange; a
 * value going out takes the way back through ValueTo01. Attach has to come first, because the
 * other methods work through the descriptor it stores.
 */
#include "plugin/parameters/ParameterMainBase.h"

#include "plugin/AudioPlugin.h"

#include <cmath>

namespace {
// Only these two kinds have a RampValue, so only they can glide.
bool IsNumber(const OxParameterInfo& info)
{
    return info.Kind == OxParameterInfo::FloatKind || info.Kind == OxParameterInfo::IntegerKind;
}
} // namespace

void ParameterMainBase::Attach(OxAudioPlugin* owner, OxParameterInfo& newInfo)
{
    plugin = owner;
    info = &newInfo;
    // Name, prefix and order are copied, so the descriptor needs its final ones before it is
    // attached.
    parameterName = newInfo.Name;
    prefix = newInfo.GetPrefix();
    order = newInfo.Order;
}

void ParameterMainBase::SetParameter(int, double position, bool quiet)
{
    // ParseValue gives NaN for a text it can't read, and NaN must not reach the signal processing.
    if (std::isnan(position))
        return;
    double value = info->ValueFrom01(position);
    // While a glide runs, a quiet change moves only RampValue. A change that isn't quiet sets the
    // value itself, even during a glide, and notes whether a playing note has made it; quiet
    // changes then leave the glide alone.
    if (!quiet || !info->Has(OxParameterInfo::Ramping)) {
        info->SetValue(value);
        info->IsPlayed = plugin->PlaysNote;
    } else if (!info->IsPlayed) { // notes don't wait for the end of a block
        info->SetRampValue(value);
    }
    ReportChange(quiet);
}

double ParameterMainBase::GetParameter(int)
{
    return info->ValueTo01(info->GetValue());
}

OxString ParameterMainBase::GetParameterIDPart(int)
{
    return OxJoinNames(OxJoinNames(groupName, prefix), suffix);
}

OxString ParameterMainBase::GetParameterValueName(int)
{
    return info->FormatValue(info->GetValue());
}

OxString ParameterMainBase::GetParameterValueNameFrom01(int, double position)
{
    bool isSwitch = info->Kind == OxParameterInfo::SwitchKind; // any way from 0 reads as on
    return info->FormatValue(isSwitch ? position : info->ValueFrom01(position));
}

double ParameterMainBase::ParseParameterValueName(int, const OxString& text)
{
    return info->ValueTo01(info->ParseValue(text));
}

bool ParameterMainBase::IsParameterInterpolated(int)
{
    return IsNumber(*info) && info->Has(OxParameterInfo::Interpolated);
}

void ParameterMainBase::SetParameterInterpolating(int, bool on)
{
    if (!IsNumber(*info))
        return;
    // The glide starts where the value stands. This comes before the flag, since GetFloat and
    // GetInt read RampValue as soon as Ramping is set.
    info->Float.RampValue = info->Float.Value;
    info->Integer.RampValue = info->Integer.Value;
    info->Set(OxParameterInfo::Ramping, on);
}

int ParameterMainBase::GetParameterType(int)
{
    // The host sees a group as the switch that enables it.
    return info->Kind == OxParameterInfo::GroupKind ? OxParameterInfo::SwitchKind : info->Kind;
}

double ParameterMainBase::GetParameterDefaultValue(int)
{
    return info->ValueTo01(info->GetDefault());
}
