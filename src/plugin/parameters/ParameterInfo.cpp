/*
 * Holds the value logic of a descriptor, with a branch for each kind: setting up, reading and
 * writing, mapping to positions from 0 to 1, text, gliding and randomizing. Values travel as
 * double whatever the kind and are converted on the way in. ValueFrom01 and ValueTo01 have to stay
 * inverse to each other, as Randomize and the scale of a float rely on both. GetRamp keeps its
 * progress in the descriptor between calls, so the value it gives out trails the one that was set.
 */
#include "plugin/parameters/ParameterInfo.h"

#include "core/Format.h"
#include "core/Random.h"
#include "core/Rounding.h"
#include "presets/PresetManagerBase.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

namespace {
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
    // With a reach of 0.2, a draw of 0.75 gives 0.75 * 0.4 - 0.2 = 0.1.
    return OxRandom01() * 2 * reach - reach;
}

int Round(double value)
{
    // Saturated, so that a result too large for an int ends at the limit instead of overflowing.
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
                                const OxUnit* unit)
{
    Kind = FloatKind;
    Name = name;
    Caption = caption;
    Help = help;
    Format = format;
    Unit = unit;
    // RampValue is passed back in, since assigning the whole would otherwise reset it. The value
    // itself starts at the default.
    Float = {min, max, defaultValue, defaultValue, Float.RampValue, defaultValue};
}

void OxParameterInfo::InitInt(const OxString& name, const OxString& caption, const OxString& help, int min,
                              int max, int defaultValue, const OxString& format, const OxUnit* unit)
{
    Kind = IntegerKind;
    Name = name;
    Caption = caption;
    Help = help;
    Format = format;
    Unit = unit;
    Integer = {min, max, defaultValue, defaultValue, Integer.RampValue, false};
}

void OxParameterInfo::InitEnum(const OxString& name, const OxString& caption, const OxString& help,
                               const char* const* itemNames, int count, int defaultValue)
{
    Kind = EnumerationKind;
    Name = name;
    Caption = caption;
    Help = help;
    // A unit takes precedence in FormatValue and ParseValue, so one left from before would hide
    // the item names.
    Unit = nullptr;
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
                                const OxString& caption, OxRelaxed<bool>* enable)
{
    Kind = GroupKind;
    Name = name;
    Caption = caption;
    Help = help;
    Set(Break0 | Break1 | Break2, newColumn);
    // The state of the switch at this moment becomes the default, so it must be set before this
    // call. Without a switch the default is off.
    Group = {enable, enable && *enable, nullptr};
    Columns[0] = 1;
    Columns[1] = Columns[2] = 2;
    if (OwnsPresetManager)
        delete PresetManager;
    // With null stored, the destructor has nothing to delete, even if OwnsPresetManager is still
    // set.
    PresetManager = nullptr;
}

OxString OxParameterInfo::GetPrefix() const
{
    return OxJoinNames(PrefixGroup, Prefix);
}

bool OxParameterInfo::GetBreak(int arrangement) const
{
    constexpr uint32_t Breaks[] = {Break0, Break1, Break2};
    return arrangement >= 0 && arrangement < 3 && Has(Breaks[arrangement]);
}

double OxParameterInfo::GetValue() const
{
    // A group without a switch and the kinds not listed here read as 0.
    switch (Kind) {
    case FloatKind:
        return Float.Value;
    case IntegerKind:
        return Integer.Value;
    case EnumerationKind:
        return Enumeration.Value;
    case SwitchKind:
        return Switch.Value;
    case GroupKind:
        return Group.Enable && *Group.Enable;
    }
    return 0;
}

double OxParameterInfo::GetDefault() const
{
    switch (Kind) {
    case FloatKind:
        return Float.Default;
    case IntegerKind:
        return Integer.Default;
    case EnumerationKind:
        return Enumeration.Default;
    case SwitchKind:
        return Switch.Default;
    case GroupKind:
        return Group.EnableAtInit;
    }
    return 0;
}

void OxParameterInfo::SetValue(double value)
{
    switch (Kind) {
    case FloatKind:
        // RampValue moves along, so that one set earlier by SetRampValue doesn't outlive the new
        // value.
        Float.Value = Float.RampValue = value;
        break;
    case IntegerKind:
        Integer.Value = Integer.RampValue = OxSaturate<int>(value);
        break;
    case EnumerationKind:
        Enumeration.Value = (int)value;
        break;
    case SwitchKind:
        Switch.Value = value != 0;
        break;
    case GroupKind:
        if (Group.Enable)
            *Group.Enable = value != 0;
        break;
    }
}

void OxParameterInfo::SetRampValue(double value)
{
    Float.RampValue = value;
    Integer.RampValue = OxSaturate<int>(value);
}

double OxParameterInfo::ValueFrom01(double position) const
{
    switch (Kind) {
    case FloatKind:
        // Each step of Scale squares the position, which leaves more of the travel to low values:
        // with Scale 1 and a range of 0 to 100, position 0.5 gives 25.
        for (int i = 0; i < Scale; i++)
            position *= position;
        return Float.Min + position * (Float.Max - Float.Min);
    case IntegerKind:
        // Widened before subtracting, as the distance between two int limits may not fit into an
        // int.
        return (double)OxRoundHalfUp(Integer.Min + position * ((double)Integer.Max - Integer.Min));
    case EnumerationKind:
        // With 4 items, position 0.6 gives item 2. Position 1 gives 4, one past the end, and is
        // cut to 3.
        return Limit(OxSaturate<int>(position * Enumeration.Count), 0, Enumeration.Count - 1);
    }
    return position >= 0.5;
}

double OxParameterInfo::ValueTo01(double value) const
{
    switch (Kind) {
    case FloatKind:
        value = (value - Float.Min) / (Float.Max - Float.Min);
        // Takes back the squaring of ValueFrom01: with Scale 1 and a range of 0 to 100, 25 becomes
        // 0.25 and then 0.5. Values below the minimum are raised to 0 first, because the root of a
        // negative number is not-a-number.
        for (int i = 0; i < Scale; i++)
            value = std::sqrt(std::max(value, 0.0));
        return value;
    case IntegerKind:
        return (value - Integer.Min) / ((double)Integer.Max - Integer.Min);
    case EnumerationKind:
        // A list with one item has no distance to divide by.
        return Enumeration.Count > 1 ? value / (Enumeration.Count - 1) : 0;
    }
    return value;
}

OxString OxParameterInfo::FormatValue(double value) const
{
    // Comes before the unit, because InitSwitch and InitGroup leave Unit as it was.
    if (Kind == SwitchKind || Kind == GroupKind)
        return value != 0 ? "On" : "Off";
    if (Unit)
        return Unit->Format(value);
    if (Kind == EnumerationKind)
        return Enumeration.ItemNames[Limit((int)value, 0, Enumeration.Count - 1)];
    if (Kind == IntegerKind)
        return Format.IsEmpty() ? OxString::FromInt64((int64_t)value)
                                : OxFormat(Format).Arg((int64_t)value).GetString();
    return Format.IsEmpty() ? OxString::FromDouble(value, 6) : OxFormat(Format).Arg(value).GetString();
}

// Checks in the same order as FormatValue, so that shown text is read by the matching rule. The
// result isn't limited to the range, and text that names no item gives not-a-number.
double OxParameterInfo::ParseValue(const OxString& text) const
{
    if (Kind == SwitchKind || Kind == GroupKind)
        return ParseSwitch(text);
    if (Unit)
        return Unit->Parse(text);
    if (Kind != EnumerationKind)
        return ParseNumber(text);
    for (int i = 0; i < Enumeration.Count; i++)
        if (text.GetTrimmed().EqualsNoCase(Enumeration.ItemNames[i]))
            return i;
    return NAN;
}

// Sets the values at both ends of the next stretch of frames and returns false once the target is
// reached. Each call goes on from the end of the last: on the way from 0 to 1 with 100 frames
// left, calls of 40 frames end at 0.4, then at 0.4 + 0.6 * 40 / 60 = 0.8, then at 1, as the 20
// frames left don't exceed 40.
bool OxParameterInfo::GetRamp(int frames, double& start, double& end)
{
    // True when a float was modulated both in this call and in the one before. New targets then
    // don't restart the glide, and once it has run out they are reached within one call.
    bool isNumber = Kind == FloatKind, follows = IsModulated && wasModulated && isNumber;
    wasModulated = IsModulated;
    // Cleared only if it was read as set, so a mark that arrives after the reading waits for the
    // next call.
    if (wasModulated)
        IsModulated = false;
    bool isPlayed = IsPlayed;
    if (isPlayed)
        IsPlayed = false;

    double target = GetTarget();
    start = end = Float.PreviousValue;
    hasStood = OxAreEqual(target, start);
    if (hasStood) {
        glideLeft = 0;
        return false;
    }
    // A new target starts a new glide, short after modulation or when marked as played, otherwise
    // lasting until the next block if that is longer. An unchanged target uses up what is left.
    if (target != glideTarget && !follows)
        glideLeft = wasModulated || isPlayed ? ShortestGlide : std::max(ShortestGlide, FramesToNextBlock);
    glideTarget = target;
    end = glideLeft > frames ? start + (target - start) * frames / glideLeft : target;
    glideLeft -= frames;
    Float.PreviousValue = end;
    return true;
}

// Jumps to the target: with the previous value equal to it, the next GetRamp has nothing to do
// unless the target moves.
void OxParameterInfo::EndGlide()
{
    hasStood = false;
    Float.PreviousValue = glideTarget = GetTarget();
    glideLeft = 0;
}

// Takes the names, unit and format along with the value. Range, default and item names stay those
// of the receiver.
void OxParameterInfo::CopyValue(const OxParameterInfo& other)
{
    Kind = other.Kind;
    Name = other.Name;
    Caption = other.Caption;
    Unit = other.Unit;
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
        // Copies the state and not the pointer, so each group keeps its own switch. If either has
        // none, nothing happens.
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
        Float.Value = Limit<double>(Float.Value, Float.Min, Float.Max);
    else if (Kind == IntegerKind)
        Integer.Value = Limit<int>(Integer.Value, Integer.Min, Integer.Max);
    else if (Kind == EnumerationKind)
        Enumeration.Value = Limit<int>(Enumeration.Value, 0, Enumeration.Count - 1);
}

void OxParameterInfo::Randomize(bool force, double amount)
{
    if (!force && !Has(Randomizable))
        return;
    // An amount of 1 draws from the whole range, whatever the present value. A smaller one moves
    // the value by a random distance: a float at position 0.5 with amount 0.2 ends between 0.3 and
    // 0.7.
    bool full = OxAreEqual(amount, 1);
    bool strong = amount >= 0.5;
    switch (Kind) {
    case FloatKind: {
        double position = full ? OxRandom01() : ValueTo01(Float.Value) + DrawDistance(amount);
        Float.Value = ValueFrom01(Limit(position, 0.0, 1.0));
        // Rounded last, because the value has to be whole and not the position.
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
        // Two states can't change by a little, so a small amount leaves them alone and one from
        // 0.5 up draws them anew.
        if (strong)
            Switch.Value = DrawBit();
        break;
    case GroupKind:
        if (strong && Group.Enable)
            *Group.Enable = DrawBit();
        break;
    }
    // The integer and enumeration steps may pass either end: the last of 4 items moved up by one
    // gives 4, which becomes 3 again.
    Clamp();
    ForgetModulation();
}

OxString OxSpecialParameterInfo::GetGroupName() const
{
    return OxJoinNames(PrefixGroup, Prefix);
}

// The separator appears only between two parts that aren't empty: "A" and "B" give "A - B", while
// "A" and an empty name give "A".
OxString OxJoinNames(const OxString& first, const OxString& second)
{
    if (first.IsEmpty())
        return second;
    return second.IsEmpty() ? first : first + " - " + second;
}
