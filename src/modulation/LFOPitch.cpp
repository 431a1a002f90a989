/*
 * Turns the pitch of the input into a modulation of -1..1. Listen feeds the detector, at a reduced
 * rate if the sample rate is high, and refreshes its settings at the start of a cell. GetOutput
 * reads the detected pitch once per cell, lets Tune draw it towards notes if wanted, shifts it and
 * finds its place on a logarithmic scale between two frequencies. While no usable pitch is there,
 * the last output is held. InitProcessing must come first, because it sets the rates and clears
 * what was gathered.
 */
#include "modulation/LFOPitch.h"

#include "modulation/Settings.h"
#include "values/Formatters.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {
constexpr double LowestFrequency = 20, HighestFrequency = 20000;
constexpr int DetectionRate = 88200; // Hz, at least; at twice this rate frames are too short for low notes

// The detector wants a spectrum whose greatest magnitude is the threshold's square. Shows the level of the
// sine that has it.
constexpr OxPlainUnit SpectralPeak([](double root) { return FormatVolumeDB(2 * root * root); },
                                   [](const OxString& text) { return std::sqrt(ParseVolumeDB(text) / 2); });

void InitFrequency(OxParameterInfo& info, const OxString& name, double defaultFrequency)
{
    OxInitSetting(info, name, std::log10(LowestFrequency), std::log10(HighestFrequency),
                  std::log10(defaultFrequency), OxUnits::FrequencyLog);
}

void InitSteps(OxParameterInfo& info, const OxString& name, int range)
{
    info.InitInt(name, OxString(), OxString(), -range, range, 0, "{+0}");
}

// Stores the value and tells whether it differed, so callers recalculate only after a change.
bool Take(double& setting, double value)
{
    bool changed = setting != value;
    setting = value;
    return changed;
}
} // namespace

OxLFOPitch::OxLFOPitch()
{
    OxInitSetting(LFOModulation, "Pitch - LFO modulation", 0, 1, 0, OxUnits::Percent);
    InitSteps(ShiftOctaves, "Pitch - Shift octaves", 10);
    InitSteps(ShiftSemitones, "Pitch - Shift semitones", 24);
    ShiftCents.InitFloat("Pitch - Shift cents", OxString(), OxString(), -100, 100, 0, "{+0.1}");
    InitFrequency(MinFrequency, "Pitch - Min frequency", LowestFrequency);
    InitFrequency(MaxFrequency, "Pitch - Max frequency", HighestFrequency);
    InitFrequency(MinRecognizedFrequency, "Pitch - Min recognized frequency", 50);
    InitFrequency(MaxRecognizedFrequency, "Pitch - Max recognized frequency", 2000);
    OxInitSetting(Stabilization, "Pitch - Stabilization", 0, 1, 0.01, OxUnits::TimeMS);
    OxInitSetting(Speed, "Pitch - Speed", 0, 1, 0.75, OxUnits::Percent);
    // The default 0.1 is squared to 0.01 for the detector and shown as the level of a sine with
    // amplitude 0.02, about -34 dB.
    OxInitSetting(Threshold, "Pitch - Threshold", 0, 1, 0.1, SpectralPeak);
    OxInitSetting(Accuracy, "Pitch - Detection accuracy", 0, 1, 0.8, OxUnits::Percent);
    OxInitSetting(AutoTuneSpeed, "Pitch - Auto-tune speed", 0, 1, 0.5, OxUnits::Percent);
    OxInitSetting(AutoTuneDepth, "Pitch - Auto-tune depth", 0, 1, 0.5, OxUnits::Percent);
    Reset();
}

void OxLFOPitch::Reset()
{
    OxResetSettings({&LFOModulation, &ShiftOctaves, &ShiftSemitones, &ShiftCents, &MinFrequency,
                     &MaxFrequency, &MinRecognizedFrequency, &MaxRecognizedFrequency, &Stabilization, &Speed,
                     &Threshold, &Accuracy, &AutoTuneSpeed, &AutoTuneDepth});
    AutoTuneEnable = false;
}

void OxLFOPitch::InitProcessing(double sampleRate)
{
    UpdateDetector();
    // Rounds down to a power of two and to no less than 1: 192000 Hz gives 2 and a detector rate
    // of 96000, while 44100 and 96000 Hz both give 1.
    meanLength = std::max(int(std::bit_floor(unsigned(sampleRate / DetectionRate))), 1);
    sum = summed = 0;
    detector.SetSampleRate(sampleRate / meanLength);
    detector.Restart();
    autoTune.CurrentNote = -1;
    autoTune.SampleRate = sampleRate;
    autoTune.Update();
    // The middle of the range, until a first pitch is found.
    lastOutput = 0;
}

void OxLFOPitch::UpdateDetector()
{
    detector.Threshold = Threshold.GetFloat() * Threshold.GetFloat();
    detector.MinFrequency = std::pow(10, MinRecognizedFrequency.GetFloat());
    detector.MaxFrequency = std::pow(10, MaxRecognizedFrequency.GetFloat());
    double inaccuracy = 1 - Accuracy.Float.Value; // no glide: each change starts again
    // Accuracy 1 gives an overlap of 0.995, 0.8 gives 0.9832 and 0 gives 0.7; the square makes
    // most of the loss fall at low accuracy.
    if (Take(detector.Overlap, 0.995 - inaccuracy * inaccuracy * 0.295))
        detector.Prepare();
    bool held = Take(detector.HoldTime, Stabilization.GetFloat());
    // Take stands before held, as the other order would skip it, and with it the new speed,
    // whenever the hold time has changed.
    if (Take(detector.Smoothing, Speed.GetFloat()) || held)
        detector.UpdateTimes();
}

double OxLFOPitch::Tune(double pitch, int samples)
{
    bool faster = Take(autoTune.Speed, AutoTuneSpeed.GetFloat());
    // Here too Take comes first, so that it runs in any case.
    if (Take(autoTune.Smoothing, AutoTuneDepth.GetFloat()) || faster)
        autoTune.Update();
    // The tuner works in semitones: twice the frequency of note 60 becomes 72. The logarithm needs
    // a positive pitch, which GetOutput makes sure of before it calls this.
    autoTune.Process(12 * std::log2(pitch / OxNote60Frequency) + 60, samples);
    return std::exp2((autoTune.OutputNote - 60) / 12) * OxNote60Frequency;
}

double OxLFOPitch::GetOutput(const OxModulationBlock& block)
{
    double pitch = detector.GetPitch();
    if (pitch >= LowestFrequency && AutoTuneEnable)
        pitch = Tune(pitch, block.CellLength);
    // Checked again, since tuning may have moved the pitch below the limit. The negated form
    // catches NaN as well.
    if (!(pitch >= LowestFrequency))
        return lastOutput;

    double min = MinFrequency.GetFloat(), max = MaxFrequency.GetFloat();
    // Equal or crossed limits would divide by zero or turn the scale round, so the whole range
    // takes their place.
    if (!(min < max)) {
        min = std::log10(LowestFrequency);
        max = std::log10(HighestFrequency);
    }
    // One octave up, 6 semitones down and 50 cents up add up to 1 - 0.5 + 0.0417 = 0.5417 octaves.
    double octaves = ShiftOctaves.GetInt() + ShiftSemitones.GetInt() / 12.0 + ShiftCents.GetFloat() / 1200;
    // Without a shift, 200 Hz between 20 and 20000 Hz lies at a third of the scale, which gives an
    // output of about -0.33.
    double place = (std::log10(std::exp2(octaves) * pitch) - min) / (max - min);
    lastOutput = 2 * std::clamp(place, 0.0, 1.0) - 1;
    return lastOutput;
}

void OxLFOPitch::Listen(const OxModulationBlock& block, const float* input)
{
    // Parameters are polled here, so loading or resetting them needs no notice to the detector.
    if (block.StartsCell)
        UpdateDetector();
    if (meanLength == 1)
        return detector.Write(input, block.Length);
    // Each group of meanLength samples becomes one mean. Groups may cross blocks, which is why sum
    // and summed are members: with a length of 2, a block of 5 samples writes two means and leaves
    // one sample for the next block.
    for (int i = 0; i < block.Length; i++) {
        sum += input[i];
        if (++summed < meanLength)
            continue;
        float mean = sum / meanLength;
        detector.Write(&mean, 1);
        sum = summed = 0;
    }
}

void OxLFOPitch::Store(const OxStoreContext& context)
{
    // Where a third value is given, it is the fallback in documents and differs from the
    // parameter's own default, such as 20000 Hz and not 2000 for the highest recognized frequency.
    OxStoreSettings(context, {{"LFOModulation", LFOModulation},
                              {"ShiftOctaves", ShiftOctaves},
                              {"ShiftSemitones", ShiftSemitones},
                              {"ShiftCents", ShiftCents},
                              {"MinFrequency", MinFrequency},
                              {"MaxFrequency", MaxFrequency},
                              {"MinFrequencyRec", MinRecognizedFrequency},
                              {"MaxFrequencyRec", MaxRecognizedFrequency, std::log10(HighestFrequency)},
                              {"Stabilization", Stabilization, 0},
                              {"Speed", Speed, 1},
                              {"Threshold", Threshold, 0},
                              {"Accuracy", Accuracy},
                              {"AutoTuneSpeed", AutoTuneSpeed},
                              {"AutoTuneDepth", AutoTuneDepth}});
    context.Store("AutoTuneEnable", AutoTuneEnable, false);
}
