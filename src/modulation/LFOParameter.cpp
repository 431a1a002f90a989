/*
 * Holds one target of a modulator and computes where a modulation moves it. GetPosition bends the
 * modulation by the optional shape, then OxMapModulationToTarget places it in the target's own
 * range or in that of the first target. LearnRange builds such a range from positions it is shown,
 * and HasLearnedRange decides afterwards whether the target is kept. The identifier in
 * ParameterName is what lasts; ResolveParameter finds the index that goes with it.
 */
#include "modulation/LFOParameter.h"

#include "core/Rounding.h"
#include "core/StringList.h"
#include "modulation/Settings.h"
#include "plugin/AudioPlugin.h"

#include <algorithm>

namespace {
constexpr double Nothing = -1; // no position was learned or kept
} // namespace

double OxMapModulationToTarget(double modulation, double value, double maxValue, double range, int rangeMode,
                               bool invert)
{
    // In Interval mode from 0.2 to 0.6, a modulation of -0.5 with invert gives a = 0.5 and b =
    // 0.75, hence 0.5.
    double a = invert ? -modulation : modulation;
    double b = (a + 1) / 2, half = range / 2;
    switch (rangeMode) {
    case OxRangeMode::UpAndDown:
        // The swing shrinks evenly on both sides to fit: value 0.8 with range 1 moves by 0.2 at
        // most, from 0.6 to 1.
        return value + a * std::min({half, value, 1 - value});
    case OxRangeMode::FullRange: // moves the centre inwards
        // Value 0.9 with range 0.4 gets its centre at 0.8 and keeps the full swing, from 0.6 to 1.
        return std::max(half, std::min(value, 1 - half)) + a * half;
    case OxRangeMode::UpOnly:
        return value + b * std::min(range, 1 - value);
    case OxRangeMode::DownOnly:
        return value - b * std::min(range, value);
    case OxRangeMode::Interval:
        // maxValue may be less than value; the movement then runs downwards.
        return value + b * (maxValue - value);
    }
    return value;
}

OxLFOParameter::OxLFOParameter()
{
    OxInitSetting(Value, "Value", 0, 1, 0.5, OxUnits::Percent);
    OxInitSetting(MaxValue, "MaxValue", 0, 1, 0.5, OxUnits::Percent);
    OxInitSetting(Range, "Range", 0, 1, 1, OxUnits::Percent);
    Shape.AddEndPoints(0, 1);
    // The computer works on what Build took from the shape, so a changed Shape has to be built
    // again before GetPosition uses it.
    ShapeComputer.Build(Shape);
}

void OxLFOParameter::AssignParameter(int index, OxAudioPlugin& plugin)
{
    ParameterIndex = index;
    ParameterName = plugin.GetParameterID(index);
    // A kept position belongs to the previous parameter and would be wrong for this one.
    ValueBackup = Nothing;
    Chosen = true;
}

bool OxLFOParameter::ResolveParameter(OxAudioPlugin& plugin)
{
    ParameterIndex = plugin.FindParameterIndexByID(ParameterName);
    if (ParameterIndex >= 0)
        return true;
    // Index and name are replaced together, so that they still denote the same parameter.
    ParameterIndex = 0;
    ParameterName = plugin.GetParameterID(0);
    return false;
}

void OxLFOParameter::Randomize(OxAudioPlugin& plugin)
{
    OxStringList excluded; // also what would get dangerous
    for (const char* word : {"LFO", "MultiParameter", "Shape", "Synchronization", "Eq", "MIDI controllers",
                             "MIDI note controllers", "Gain", "gain", "Type", "Resonance"})
        excluded.Add(word);
    int index = plugin.PickRandomParameter(excluded);
    // If nothing suitable is found, the target keeps its parameter.
    if (index >= 0)
        AssignParameter(index, plugin);
    ParameterEnabled = true;
}

// The descriptors stay what the host and the container have made of them.
void OxLFOParameter::Assign(const OxLFOParameter& other)
{
    // Fields are copied one by one, so a new field must be added here too or copies will lack it.
    ParameterIndex = other.ParameterIndex;
    ParameterName = other.ParameterName;
    Value.Float.Value = other.Value.Float.Value;
    MaxValue.Float.Value = other.MaxValue.Float.Value;
    Range.Float.Value = other.Range.Float.Value;
    RangeMode = other.RangeMode;
    Invert = other.Invert;
    UseFirstRange = other.UseFirstRange;
    ParameterEnabled = other.ParameterEnabled;
    Chosen = other.Chosen;
    ShapeEnabled = other.ShapeEnabled;
    Shape = other.Shape;
    ShapeComputer = other.ShapeComputer;
    LearnedMin = other.LearnedMin;
    LearnedMax = other.LearnedMax;
    LearnRequired = other.LearnRequired;
    ValueBackup = other.ValueBackup;
}

double OxLFOParameter::GetPosition(double modulation, const OxLFOParameter& first)
{
    if (ShapeEnabled) {
        // The computer reads its shape in ascending order, while the modulation may fall from one
        // call to the next.
        ShapeComputer.Rewind(modulation);
        modulation = std::clamp(ShapeComputer.GetValueSequential(modulation), 0.0, 1.0);
    }
    const OxLFOParameter& source = UseFirstRange ? first : *this;
    // Only the range is borrowed from the first target; shape and inversion remain this target's
    // own. The mapping expects -1..1, so 0.25 becomes -0.5.
    return OxMapModulationToTarget(2 * modulation - 1, source.Value.GetFloat(), source.MaxValue.GetFloat(),
                                   source.Range.GetFloat(), source.RangeMode, Invert);
}

// Learning

void OxLFOParameter::LearnRange(double position)
{
    // Positions are never negative, so this recognizes the -1 that means nothing was learned. The
    // first position just marks a starting point and leaves the range alone.
    if (LearnedMin < -0.5) {
        LearnedMin = LearnedMax = position;
        return;
    }
    if (OxAreEqual(position, LearnedMin) && OxAreEqual(position, LearnedMax))
        return;
    LearnedMin = std::min(LearnedMin, position);
    LearnedMax = std::max(LearnedMax, position);
    // Positions 0.3, 0.7 and 0.5 in turn leave the interval 0.3..0.7 with a Range of 0.4.
    RangeMode = OxRangeMode::Interval;
    Value.Float.Value = LearnedMin;
    MaxValue.Float.Value = LearnedMax;
    Range.Float.Value = LearnedMax - LearnedMin;
}

bool OxLFOParameter::HasLearnedRange() const
{
    bool learned = LearnedMax - 1e-20 > LearnedMin;
    if (learned || LearnRequired)
        return learned;
    // Without LearnRequired, a target is given up only if it was seen at a single position and its
    // own interval is empty too.
    return LearnedMin < -0.5 || !OxAreEqual(Value.Float.Value, MaxValue.Float.Value);
}

// Documents

void OxLFOParameter::Store(const OxStoreContext& context, OxAudioPlugin& plugin)
{
    StoreCommon(context, plugin);
    context.Store("ValueBackup", ValueBackup, Nothing);
}

void OxLFOParameter::StoreCommon(const OxStoreContext& context, OxAudioPlugin& plugin)
{
    context.Store("ParameterEnabled", ParameterEnabled, true);
    // Falls back to ParameterEnabled, which therefore has to be read first.
    context.Store("Chosen", Chosen, ParameterEnabled);
    OxStoreParameter(context, plugin, ParameterName, ParameterIndex);
    OxStoreSettings(context, {{"Value", Value}, {"MaxValue", MaxValue, 1}, {"Range", Range}});

    OxXMLItem& item = context.GetItem();
    if (context.IsSaving())
        item.SetAttribute("FullRange", RangeMode);
    else
        RangeMode = (int)std::clamp<int64_t>(item.GetAttribute("FullRange").ToInt64(), OxRangeMode::UpAndDown,
                                             OxRangeMode::Interval);
    context.Store("Invert", Invert, false);
    context.Store("UseFirstRange", UseFirstRange, false);
    // When the document has no shape, the present one stays, together with its switch.
    if (!context.IsSaving() && !item.HasSubItem("Shape"))
        return;
    context.Store("ShapeEnabled", ShapeEnabled, false);
    Shape.Store(context.GetSubContext("Shape"));
    if (!context.IsSaving())
        ShapeComputer.Build(Shape);
}
