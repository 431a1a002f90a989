/*
 * Presents the settings of an envelope as indexed parameters, each with a name, a scale and a
 * number. The index is the only link between them: the tables of names and numbers follow the same
 * order, and Locate picks the scale by ranges of the index. A new parameter must therefore take
 * the same place in both tables and fall into the right range.
 */
#include "plugin/parameters/ParameterADSR.h"

#include "core/Random.h"
#include "plugin/AudioPlugin.h"

namespace {
OxString FormatNumber(double value)
{
    return OxString::FromDouble(value, 6);
}

constexpr OxPlainUnit Number(FormatNumber, ParseNumber);

const OxParameterScale TimeScale = {0, OxADSR::Longest, OxUnits::TimeMS, true};
const OxParameterScale NumberScale = {0, 1, Number};

double DrawCurvature()
{
    double size = OxRandom01();
    // Squaring favours gentle curves: a draw of 0.5 gives a size of 0.25. The lowest random bit
    // picks the sign.
    return (OxGetRandom().Next() & 1 ? -1 : 1) * size * size;
}
} // namespace

bool ParameterADSR::Set01(int index, double position)
{
    // The base is called first, so a write to Reserved is still passed on although the result is
    // false.
    return ParameterSpecialMainBase::Set01(index, position) && index != Reserved;
}

OxString ParameterADSR::GetParameterName(int index)
{
    constexpr const char* Names[] = {"Delay",       "Attack",        "Hold",      "Decay",
                                     "Release",     "Sustain",       "Smoothing", "Attack shape",
                                     "Decay shape", "Release shape", "Reserved"};
    return Names[index];
}

OxParameterNumber ParameterADSR::Locate(int index)
{
    OxRelaxed<double>* numbers[] = {&object.Delay,        &object.Attack,      &object.Hold,
                                    &object.Decay,        &object.Release,     &object.Sustain,
                                    &object.Smoothing,    &object.AttackShape, &object.DecayShape,
                                    &object.ReleaseShape, &reservedValue};
    // Indices 0 to 4 are times, 5 and 6 are sustain and smoothing, and those from 7 up to Reserved
    // are the shapes, which may be negative.
    const OxParameterScale& scale = index < 5          ? TimeScale
                                    : index < 7        ? OxParameterScale::PlainShare
                                    : index < Reserved ? OxParameterScale::PlainBipolar
                                                       : NumberScale;
    return {scale, *numbers[index]};
}

void ParameterADSR::Randomize(double)
{
    auto drawSquare = [] {
        double value = OxRandom01();
        return value * value;
    };
    {
        // The values and the Update share one lock, so nobody else who takes it sees a half-drawn
        // envelope. Delay keeps its value.
        OxLocker locker(plugin->GetStateLock());
        object.Attack = drawSquare() * 0.1;
        object.Hold = drawSquare() * 0.01;
        object.Decay = drawSquare() * 0.1;
        object.Release = drawSquare() * 10;
        object.Sustain = OxRandom01();
        object.Smoothing = drawSquare();
        object.AttackShape = DrawCurvature();
        object.DecayShape = DrawCurvature();
        object.ReleaseShape = DrawCurvature();
        object.Update();
    }
    // Called after the block above has released the state lock.
    ReportChange();
}
