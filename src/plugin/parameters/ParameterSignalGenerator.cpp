/*
 * Offers the settings of a signal generator to the host as tables of numbers. Each table has a
 * count, a function for the names, one that locates the variable behind an index and, for some,
 * one that randomises. ParameterSignalGenerator serves whichever table it is given: the base class
 * writes through Locate and then calls Changed, which only marks the generator as due for an
 * update. Randomize rebuilds the waveform at once instead, under the state lock.
 */
#include "plugin/parameters/ParameterSignalGenerator.h"

#include "core/Format.h"
#include "core/Random.h"
#include "plugin/AudioPlugin.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>

namespace {
// Each takes two parameters, a level and a phase.
constexpr int ShownHarmonics = 64;
// Has to stay even: LocateHarmonic tells levels from phases by the index before this is
// subtracted.
constexpr int GeneratorSettings = 10; // of the harmonics, in front of their levels and phases

OxString Number(const char* name, int index)
{
    // Indices count from 0, names from 1: index 0 gives "Value 1".
    return name + OxString::FromInt32(index + 1);
}

OxString GetMainName(int index)
{
    // In the order in which LocateMain finds the numbers.
    constexpr const char* Names[] = {"Shape", "Custom morph", "Step sequencer", "Smoothness"};
    return Names[index];
}

OxString GetTransformationName(int index)
{
    // The order must match the pointers in LocateTransformation.
    constexpr const char* Names[] = {"Phase", "Skew", "Full skew", "Halve"};
    return Names[index];
}

OxString GetHarmonicsName(int index)
{
    // The order must match Settings in LocateHarmonic, or a name would move another setting.
    constexpr const char* Names[GeneratorSettings] = {
        "Generator - Harmonicity",         "Generator - Slope",        "Generator - Fullness",
        "Generator - Fundamental minimum", "Generator - Sample ratio", "Post-processor - Sharpen",
        "Post-processor - Noise",          "Post-processor - Clean",   "Post-processor - Compress",
        "Post-processor - Harmonize",
    };
    if (index < GeneratorSettings)
        return Names[index];
    // Levels and phases alternate: index 13 becomes 3, which is odd, and reads "Harmonics - Phase
    // 2".
    index -= GeneratorSettings;
    return Number(index % 2 ? "Harmonics - Phase " : "Harmonics - Level ", index / 2);
}

// The host knows one shape more than there are; the last one stands for it.
constexpr int LastStepType = OxShapeLibrary::StepCurveCount;

// Some have the same name; those behind the first are numbered.
OxString FormatStepType(double type)
{
    auto& names = OxShapeLibrary::StepCurveNames;
    // Rounds to the nearest type and stops at the last name, so LastStepType itself doesn't read
    // behind the array.
    int index = (int)std::clamp(std::floor(type + 0.5), 0.0, LastStepType - 1.0);
    OxString name = names[index];
    // Counts the same name in front of this one: the second "A" of "A, B, A" finds one and becomes
    // "A (2)".
    auto before = std::count(names, names + index, name);
    return before ? OxFormat("{0} ({1})").Arg(name).Arg((int)before + 1).GetString() : name;
}

double ParseStepType(const OxString& text)
{
    // Compares with the numbered names, so that each text from FormatStepType leads back to its
    // own type. Only a text that matches none is read as a number.
    for (int type = 0; type < LastStepType; type++)
        if (text.GetTrimmed().EqualsNoCase(FormatStepType(type)))
            return type;
    return std::clamp<double>(ParseNumber(text), 0, LastStepType);
}

constexpr OxPlainUnit StepType(FormatStepType, ParseStepType);

const OxParameterScale ShapeScale = {0, OxSignalShape::GetCount() - 1.0, OxUnits::SignalGeneratorShape};
const OxParameterScale StepTypeScale = {0, LastStepType, StepType};
const OxParameterScale &Share = OxParameterScale::Share, &Bipolar = OxParameterScale::Bipolar;

OxParameterNumber LocateMain(OxSignalGenerator& generator, int index)
{
    // The shape is an index into a list and needs its own scale; the other three are shares.
    if (index == 0)
        return {ShapeScale, generator.Shape};
    return {Share, index == 1   ? generator.EnvelopeDepth
                   : index == 2 ? generator.StepDepth
                                : generator.Smoothness};
}

OxParameterNumber LocateTransformation(OxSignalGenerator& generator, int index)
{
    OxSignalGenerator::OperationsRecord& operations = generator.Operations;
    OxRelaxed<double>* numbers[] = {&operations.Phase, &operations.Skew, &operations.FullSkew,
                                    &operations.Halve};
    return {Bipolar, *numbers[index]};
}

OxParameterNumber LocateShapeHarmonic(OxSignalGenerator& generator, int index)
{
    // Two indices make one harmonic, starting at entry 2: indices 0 and 1 are its level and phase,
    // index 13 is the phase of entry 8. The names still count from 1, so "Level 1" is entry 2.
    int harmonic = index / 2 + 2;
    if (index % 2)
        return {OxParameterScale::PlainShare, generator.Operations.HarmonicPhase[harmonic]};
    return {OxParameterScale::PlainBipolar, generator.Operations.HarmonicLevel[harmonic]};
}

OxParameterNumber LocateHarmonic(OxSignalGenerator& generator, int index)
{
    using Data = OxSignalGenerator::HarmonicsData;
    constexpr OxRelaxed<double> Data::* Settings[GeneratorSettings] = {
        &Data::Harmonicity, &Data::Slope, &Data::Fullness, &Data::FundamentalMinimum, &Data::SampleRatio,
        &Data::Sharpen,     &Data::Noise, &Data::Clean,    &Data::Compress,           &Data::Harmonize,
    };
    Data& data = generator.Harmonics;
    // Harmonicity, slope and sharpen can be negative; the rest run from 0 to 1.
    if (index < GeneratorSettings)
        return {index < 2 || index == 5 ? Bipolar : Share, data.*Settings[index]};
    // Index 13 is odd and leads to Phases[1], which GetHarmonicsName calls "Phase 2".
    float* numbers = index % 2 ? data.Phases : data.Magnitudes;
    return {Share, numbers[(index - GeneratorSettings) / 2]};
}

void RandomizeMain(OxSignalGenerator& generator, double amount)
{
    // Moves a value by up to `reach` either way and keeps it in 0 to 1: 0.9 with a reach of 0.25
    // ends between 0.65 and 1.
    auto vary = [](double value, double reach) {
        return std::clamp(value + (OxRandom01() - 0.5) * 2 * reach, 0.0, 1.0);
    };
    OxParameterNumber shape(ShapeScale, generator.Shape);
    // Varied as a position, so the amount is a share of the whole list: 0.1 moves the shape by a
    // tenth of it at most.
    shape.Set01(vary(shape.Get01(), amount));
    generator.EnvelopeDepth = OxRandom01();
    // The high power pushes nearly all draws towards 0; even 0.9 gives only about 0.12. Smaller
    // amounts stay near the present depth: 0.4 moves it by 0.1 at most.
    generator.StepDepth =
        amount >= 1 ? std::pow(OxRandom01(), 20) : vary(generator.StepDepth, amount * 0.25); // mostly none
    generator.RebuildWaveform();
}

void RandomizeHarmonics(OxSignalGenerator& generator, double amount)
{
    // The order counts: the harmonics are generated from the new settings, and the waveform is
    // built from the new harmonics.
    generator.Randomize(amount);
    generator.GenerateHarmonics();
    generator.RebuildWaveform();
}
} // namespace

const OxSignalGeneratorNumbers OxSignalGeneratorNumbers::Main = {4, nullptr, GetMainName, LocateMain,
                                                                 RandomizeMain};
// Shares its category with the table of step types; "Value" and "Shape" in the names keep the two
// apart.
const OxSignalGeneratorNumbers OxSignalGeneratorNumbers::StepSequencer = {
    OxSignalGenerator::MaxSteps, "Step sequencer", [](int index) { return Number("Value ", index); },
    [](OxSignalGenerator& generator, int index) {
        return OxParameterNumber(Bipolar, generator.StepValues[index]);
    },
    nullptr};
const OxSignalGeneratorNumbers OxSignalGeneratorNumbers::StepSequencerTypes = {
    OxSignalGenerator::MaxSteps, "Step sequencer", [](int index) { return Number("Shape ", index); },
    [](OxSignalGenerator& generator, int index) {
        return OxParameterNumber(StepTypeScale, generator.StepTypes[index]);
    },
    nullptr};
const OxSignalGeneratorNumbers OxSignalGeneratorNumbers::Transformations = {
    4, "Transformations", GetTransformationName, LocateTransformation, nullptr};
// Level and phase of seven harmonics.
const OxSignalGeneratorNumbers OxSignalGeneratorNumbers::ShapeHarmonics = {
    14, "Shape harmonics", [](int index) { return Number(index % 2 ? "Phase " : "Level ", index / 2); },
    LocateShapeHarmonic, nullptr};
// 10 settings and 2 * 64 numbers make 138 parameters. Their indices are part of the order that
// GetHarmonicsName and LocateHarmonic rely on.
const OxSignalGeneratorNumbers OxSignalGeneratorNumbers::Harmonics = {
    GeneratorSettings + 2 * ShownHarmonics, nullptr, GetHarmonicsName, LocateHarmonic, RandomizeHarmonics};

OxString ParameterSignalGenerator::GetParameterIDPart(int index)
{
    OxString name = ParameterSpecialMainBase::GetParameterIDPart(index);
    return numbers.Category ? OxJoinNames(name, numbers.Category) : name;
}

// Harmonics that are set one by one stay as they are; a change of the settings that generate them generates
// all of them again.
void ParameterSignalGenerator::Changed(int index)
{
    // Tables are told apart by address, so this holds only for the static table itself, not for a
    // copy of it.
    if (&numbers == &OxSignalGeneratorNumbers::Harmonics && index < GeneratorSettings)
        object.RegenerateHarmonics = true;
    object.UpdatePending = true;
}

void ParameterSignalGenerator::Randomize(double amount)
{
    if (!numbers.Randomize)
        return;
    {
        // Released before ReportChange, whose callbacks run on this thread and shouldn't hold up
        // others that wait for the state.
        OxLocker locker(plugin->GetStateLock());
        numbers.Randomize(object, amount);
    }
    ReportChange();
}
