#include "plugin/parameters/ParameterInfo.h"

#include "core/Random.h"
#include "core/Rounding.h"
#include "presets/PresetManagerBase.h"

#include <cmath>

namespace
{
constexpr double Same = 1e-50; // numbers that differ by less are equal

// Not-a-number becomes the minimum.
template <class T>
T Limit(T value, T min, T max)
{
    return value > min ? (value < max ? value : max) : min;
}

bool DrawBit()
{
    return OxGetRandom().Next() & 1;
}

// A random distance of up to `reach` in both directions.
double DrawDistance(double reach)
{
    return OxRandom01() * 2 * reach - reach;
}

int Round(double value)
{
    return OxSaturate<int>((double)OxRoundHalfUp(value));
}
} // namespace

OxParameterInfo::~OxParameterInfo()
{
    if (OwnsPresetManager)
        delete PresetManager;
}

void OxParameterInfo::InitFloat(const OxString& name, const OxString& caption, const OxString& help,
                                double min, double max, double defaultValue, const OxString& format,
                                OxParameterTextConverter converter)
{
    Kind = FloatKind;
    Name = name;
    Caption = caption;
    Help = help;
    Format = format;
    Converter = converter;
    Float = {min, max, defaultValue, defaultValue, Float.RampValue, defaultValue};
}

void OxParameterInfo::InitInt(const OxString& name, const OxString& caption, const OxString& help, int min,
                              int max, int defaultValue, const OxString& format,
                              OxParameterTextConverter converter)
{
    Kind = IntegerKind;
    Name = name;
    Caption = caption;
    Help = help;
    Format = format;
    Converter = converter;
    Integer = {min, max, defaultValue, defaultValue, Integer.RampValue, false};
}

void OxParameterInfo::InitEnum(const OxString& name, const OxString& caption, const OxString& help,
                               const char* const* itemNames, int count, int defaultValue)
{
    Kind = EnumerationKind;
    Name = name;
    Caption = caption;
    Help = help;
    Converter = nullptr;
    Enumeration = {itemNames, count, defaultValue, defaultValue, false};
}

void OxParameterInfo::InitSwitch(const OxString& name, const OxString& caption, const OxString& help,
                                 bool defaultValue, bool headerButton)
{
    Kind = SwitchKind;
    Name = name;
    Caption = caption;
    Help = help;
    Switch = {defaultValue, defaultValue, headerButton, false};
}

void OxParameterInfo::InitGroup(const OxString& name, const OxString& help, bool newColumn,
                                const OxString& caption, bool* enable)
{
    Kind = GroupKind;
    Name = name;
    Caption = caption;
    Help = help;
    Set(Break0 | Break1 | Break2, newColumn);
    Group = {enable, enable && *enable, nullptr};
    Columns[0] = 1;
    Columns[1] = Columns[2] = 2;
    if (OwnsPresetManager)
        delete PresetManager;
    PresetManager = nullptr;
}

OxString OxParameterInfo::GetPrefix() const
{
    return OxJoinNames(PrefixGroup, Prefix);
}

bool OxParameterInfo::GetBreak(int arrangement) const
{
    constexpr uint32_t breaks[] = {Break0, Break1, Break2};
    return arrangement >= 0 && arrangement < 3 && Has(breaks[arrangement]);
}

double OxParameterInfo::ValueFrom01(double position) const
{
    if (Scale == 1 || Scale == 2)
        position *= position;
    if (Scale == 2)
        position *= position;
    return Float.Min + position * (Float.Max - Float.Min);
}

double OxParameterInfo::ValueTo01(double value) const
{
    double position = (value - Float.Min) / (Float.Max - Float.Min);
    if (Scale == 1 || Scale == 2)
        position = std::sqrt(position);
    return Scale == 2 ? std::sqrt(position) : position;
}

bool OxParameterInfo::GetRamp(int frames, double& start, double& step)
{
    double value = GetFloat();
    step = 0;
    if (std::fabs(value - Float.PreviousValue) < Same) {
        start = value;
        return false;
    }
    start = Float.PreviousValue;
    step = (value - start) / frames;
    Float.PreviousValue = value;
    return true;
}

bool OxParameterInfo::GetRampFloat(int frames, float& start, float& step)
{
    double exactStart, exactStep;
    bool ramping = GetRamp(frames, exactStart, exactStep);
    start = (float)exactStart;
    step = (float)exactStep;
    return ramping;
}

void OxParameterInfo::CopyValue(const OxParameterInfo& other)
{
    Kind = other.Kind;
    Name = other.Name;
    Caption = other.Caption;
    Converter = other.Converter;
    ConverterContext = other.ConverterContext;
    Format = other.Format;
    switch (Kind) {
    case FloatKind:
        Float.Value = other.Float.Value;
        break;
    case IntegerKind:
        Integer.Value = other.Integer.Value;
        break;
    case EnumerationKind:
        Enumeration.Value = other.Enumeration.Value;
        break;
    case SwitchKind:
        Switch.Value = other.Switch.Value;
        break;
    case GroupKind:
        if (Group.Enable && other.Group.Enable)
            *Group.Enable = *other.Group.Enable;
        break;
    case TextKind:
        Text = other.Text;
        break;
    }
}

void OxParameterInfo::Clamp()
{
    if (Kind == FloatKind)
        Float.Value = Limit(Float.Value, Float.Min, Float.Max);
    else if (Kind == IntegerKind)
        Integer.Value = Limit(Integer.Value, Integer.Min, Integer.Max);
    else if (Kind == EnumerationKind)
        Enumeration.Value = Limit(Enumeration.Value, 0, Enumeration.Count - 1);
}

void OxParameterInfo::Randomize(bool force, double amount)
{
    if (!force && !Has(Randomizable))
        return;
    bool full = std::fabs(amount - 1) < Same;
    bool strong = amount + Same >= 0.5;
    switch (Kind) {
    case FloatKind: {
        double position = full ? OxRandom01() : ValueTo01(Float.Value) + DrawDistance(amount);
        Float.Value = ValueFrom01(Limit(position, 0.0, 1.0));
        if (Has(WholeNumbers))
            Float.Value = (double)OxRoundHalfUp(Float.Value);
        break;
    }
    case IntegerKind: {
        double range = (double)Integer.Max - Integer.Min;
        Integer.Value = full ? Round(OxRandom01() * range + Integer.Min)
                             : Round(Integer.Value + (double)Round(DrawDistance(amount * range)));
        break;
    }
    case EnumerationKind:
        Enumeration.Value = full ? int(OxRandom01() * Enumeration.Count)
                                 : Enumeration.Value + Round(DrawDistance(amount * Enumeration.Count));
        break;
    case SwitchKind:
        if (strong)
            Switch.Value = DrawBit();
        break;
    case GroupKind:
        if (strong && Group.Enable)
            *Group.Enable = DrawBit();
        break;
    }
    Clamp();
    if (Kind == FloatKind)
        Float.PreviousValue = Float.Value;
}

OxString OxSpecialParameterInfo::GetGroupName() const
{
    return OxJoinNames(PrefixGroup, Prefix);
}

OxString OxJoinNames(const OxString& first, const OxString& second)
{
    if (first.IsEmpty())
        return second;
    return second.IsEmpty() ? first : first + " - " + second;
}

double OxRandom01()
{
    return (OxGetRandom().Next() & 0x7FFF) / 32767.0;
}
