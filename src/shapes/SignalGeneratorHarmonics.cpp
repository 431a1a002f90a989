/*
 * Derives the magnitudes and phases of the harmonics from a sample, from a few parameters with
 * seeded random numbers, or from a mix of both; it also turns a sample into a custom one-period
 * table. AnalyzeSource cuts one period out of the source at the detected pitch and measures its
 * spectrum. CombineHarmonics copies that result into Harmonics, blends in the parametric part,
 * scales the peak to 1 and runs the post-processing. The slow analysis is done before Lock is
 * taken, and only its result is stored under it.
 */
#include "shapes/SignalGenerator.h"

#include "core/Format.h"
#include "core/Rounding.h"
#include "dsp/ChannelBuffers.h"
#include "dsp/PitchDetectorFFT.h"
#include "dsp/Vectors.h"

#include <numbers>

namespace {

using HarmonicsData = OxSignalGeneratorSettings::HarmonicsData;

constexpr int Size = OxSignalGenerator::TableSize;
constexpr int HarmonicCount = OxSignalGenerator::MaxHarmonics;

double DrawFraction(OxRandomState64& random)
{
    return (double)random.Next() * 0x1p-64;
}

// How well a harmonic sounds with the fundamental, by its distance in semitones.
double GetConsonance(int harmonic)
{
    // There is one weight per semitone of the octave, and the distance from the nearest semitone
    // is squared and taken off. Harmonic 3 lies 19.02 semitones up and keeps about 0.798 of the
    // weight 0.8. Harmonic 7 lies at 33.69, so it is 0.31 off semitone 34 and drops from 0.45 to
    // about 0.06.
    constexpr double Weights[12] = {1, 0.1, 0.6, 0.3, 0.3, 0.5, 0.15, 0.8, 0.15, 0.4, 0.45, 0.2};
    double semitones = 12 * std::log2(harmonic);
    int64_t nearest = OxRoundHalfUp(semitones);
    double detune = 2 * (semitones - nearest);
    return std::max(0.0, Weights[nearest % 12] - detune * detune);
}

// The ranges meet at their borders: the weight is the consonance at 0.5, 1 at 0, and 1 minus the
// consonance at -0.5. Towards 1 and -1 the exponent grows to 5, so harmonic 3 gets about 0.32 at
// harmonicity 1.
double WeighHarmonic(int harmonic, double harmonicity)
{
    double consonance = GetConsonance(harmonic);
    if (harmonicity >= 0.5)
        return std::pow(consonance, (harmonicity - 0.5) * 8 + 1);
    if (harmonicity >= 0)
        return 1 - 2 * harmonicity + 2 * harmonicity * consonance;
    if (harmonicity > -0.5)
        return 1 + 2 * harmonicity * consonance;
    return std::pow(1 - consonance, (-harmonicity - 0.5) * 8 + 1);
}

void SharpenHarmonics(float* magnitudes, double amount)
{
    // The exponent runs from 1/4 to 4 and leaves 0 and 1 in place; 0.5 becomes 0.0625 at amount 1.
    double exponent = std::pow(4, amount);
    for (int k = 0; k < HarmonicCount; k++)
        magnitudes[k] = (float)std::pow(magnitudes[k], exponent);
}

void CleanHarmonics(float* magnitudes, double amount)
{
    // A gate with a short slope: nothing changes at the amount itself, and the result is 0 from
    // 0.9 of it down. With 0.5, a magnitude of 0.48 becomes 0.3.
    for (int k = 0; k < HarmonicCount; k++)
        if (magnitudes[k] < amount)
            magnitudes[k] = (float)std::max(0.0, (magnitudes[k] - 0.9 * amount) * 10);
}

void CompressHarmonics(float* magnitudes, double amount)
{
    // Two straight lines join (0, 0), (knee, top) and (1, 1). At amount 0.5, a magnitude of 0.1
    // becomes about 0.3. At 1 the knee stops at 0.001, so the division by it stays finite.
    double knee = 0.5 - 0.499 * amount, top = 1 - knee;
    for (int k = 0; k < HarmonicCount; k++) {
        double value = magnitudes[k];
        magnitudes[k] = (float)(value < knee ? top / knee * value : top + knee / top * (value - knee));
    }
}

// Each harmonic passes some of its magnitude on to its octaves.
void HarmonizeHarmonics(float* magnitudes, double amount)
{
    // Runs downwards, so a harmonic has passed on its own magnitude before lower ones add to it;
    // upwards, received shares would be passed on again. At amount 0.5 a fundamental of 1 adds 0.5
    // to harmonic 2 and 0.25 to harmonic 4.
    for (int harmonic = HarmonicCount / 2; harmonic > 0; harmonic--) {
        double value = magnitudes[harmonic - 1];
        for (int octave = 2 * harmonic; octave <= HarmonicCount && value >= 0.00001; octave *= 2) {
            value *= amount;
            magnitudes[octave - 1] += (float)value;
        }
    }
}

// The first index from `first` on, below `end`, at which the signal has risen to 0 or above; -1 if none.
int FindRise(const float* samples, int first, int end)
{
    // The sample before `first` is read too, so `first` must be at least 1.
    for (int i = first; i < end; i++)
        if (samples[i - 1] < 0 && samples[i] >= 0)
            return i;
    return -1;
}

struct RandomSetting {
    OxRelaxed<double> HarmonicsData::* value;
    bool bipolar = false;
};

constexpr RandomSetting MainSettings[] = {{&HarmonicsData::Harmonicity, true},
                                          {&HarmonicsData::Slope, true},
                                          {&HarmonicsData::Fullness},
                                          {&HarmonicsData::FundamentalMinimum}};
constexpr RandomSetting OptionalSettings[] = {{&HarmonicsData::Sharpen, true}, {&HarmonicsData::Noise},
                                              {&HarmonicsData::Clean},         {&HarmonicsData::Compress},
                                              {&HarmonicsData::Harmonize},     {&HarmonicsData::SampleRatio}};

} // namespace

void OxSignalGenerator::SetSourceSample(const OxAudioSample& sample)
{
    sourceSample.CopyFrom(sample);
    Analysis result = AnalyzeSource();
    OxLocker locker(*Lock);
    analysis = result;
}

void OxSignalGenerator::GenerateHarmonics()
{
    // SamplePosition may have moved since the last analysis.
    Analysis result = AnalyzeSource();
    OxLocker locker(*Lock);
    analysis = result;
    CombineHarmonics();
}

void OxSignalGenerator::CombineHarmonics()
{
    // GenerateHarmonics holds this lock already, so Lock must allow the same thread to take it
    // twice.
    OxLocker locker(*Lock);
    double sampleShare = 0;
    if (analysis.Result == Analysis::Done) {
        UseAnalysis(analysis);
        sampleShare = Harmonics.SampleRatio;
    }
    OxRandomState64 random(Harmonics.Seed);
    // Without a usable analysis the share is 1, and the former magnitudes and phases drop out.
    if (sampleShare < 1)
        MixParametric(1 - sampleShare, random);
    float peak = OxPeakOfVector(Harmonics.Magnitudes, MaxHarmonics);
    if (peak > 1e-10f)
        ScaleVector(Harmonics.Magnitudes, MaxHarmonics, 1 / peak);
    PostProcess(random);
}

OxSignalGenerator::Analysis OxSignalGenerator::AnalyzeSource()
{
    Analysis result;
    int length = sourceSample.Length;
    result.Result = Analysis::NoSample;
    if (length < Size)
        return result;

    double sampleRate = sourceSample.SampleRate;
    // Leaves two table lengths after the start, one to find the first rise and one for the period.
    // A sample shorter than that is read from 0.
    int start = std::max(0, std::min(length - 2 * Size, (int)(Harmonics.SamplePosition * length)));
    int heard = std::max(Size, (int)std::min<int64_t>(OxRoundHalfUp(sampleRate), length - start));
    OxPitchDetectorFFT detector;
    detector.MinFrequency = 20;
    detector.SampleRate = sampleRate;
    detector.Prepare();
    detector.Write(sourceSample.Channels[0] + start, heard);
    result.Pitch = detector.GetPitch();
    result.Result = Analysis::NoPitch;
    // The negation also refuses a pitch that is not a number.
    if (!(result.Pitch > 10))
        return result;
    result.Length = ExtractPeriod(start, std::min((int)(sampleRate / result.Pitch), Size));
    result.Measure(periodSample.Channels[0]);
    result.Result = Analysis::Done;
    return result;
}

// Returns its length in the source.
int OxSignalGenerator::ExtractPeriod(int start, int expectedLength)
{
    const float* samples = sourceSample.Channels[0];
    int end = sourceSample.Length;
    int first = FindRise(samples, start + 1, std::min(start + Size + 1, end));
    if (first < 0)
        first = start + Size;
    // Starts two samples early in case the pitch is slightly off: with a rise at 1000 and 100
    // samples expected, it looks from 1098 on. The end keeps the period within one table length.
    int last = FindRise(samples, first + std::max(1, expectedLength - 2), std::min(first + Size, end));
    int length = last < 0 ? Size : last - first + 1;
    if (first + length > end) { // no whole period
        first = start;
        length = Size;
    }

    periodSample.Prepare(1, sourceSample.SampleRate, Size, false);
    CopyVector(periodSample.Channels[0], samples + first, length);
    ResampleLinear(periodSample.Channels[0], length, Size);
    return length;
}

void OxSignalGenerator::Analysis::Measure(const float* cycle)
{
    OxList<float> spectrum; // its own, because the audio thread may be rebuilding
    spectrum.Resize(Size);
    CopyVector(spectrum.GetData(), cycle, Size);
    OxRealFFT transform;
    transform.SetSize(Size);
    transform.Forward(spectrum.GetData());
    double angles[MaxHarmonics];
    for (int k = 0; k < MaxHarmonics; k++) {
        double re = spectrum[2 * (k + 1)] + 1e-15, im = spectrum[2 * (k + 1) + 1] + 1e-15;
        Magnitudes[k] = (float)std::sqrt(std::hypot(re, im));
        angles[k] = std::atan2(im, re);
    }
    float low, high;
    MinMaxOfVector(Magnitudes, MaxHarmonics, &low, &high);
    // The weakest harmonic becomes 0 and the strongest 1; a flat spectrum has no range to divide
    // by.
    if (high - low >= 1e-20f)
        for (float& magnitude : Magnitudes)
            magnitude = (magnitude - low) / (high - low);

    // The spectrum tells the phases of cosines; harmonics are sines.
    for (int k = 0; k < MaxHarmonics; k++) {
        // An angle of 0 becomes 0.25, and one of -pi/2 becomes 0.
        double phase = angles[k] / (2 * std::numbers::pi) + 0.25;
        phase -= std::floor(phase);
        bool silent = Magnitudes[k] <= 0.001f;
        Phases[k] = silent || phase >= 0.99999 ? 0 : (float)phase;
    }
}

void OxSignalGenerator::UseAnalysis(const Analysis& result)
{
    Mode = OxSignalGeneratorMode::Harmonics;
    CopyVector(Harmonics.Magnitudes, result.Magnitudes, MaxHarmonics);
    CopyVector(Harmonics.Phases, result.Phases, MaxHarmonics);
}

// The cycle must hold a full table. The member `analysis` isn't touched, so it goes on describing
// the source sample.
void OxSignalGenerator::SetHarmonicsFromCycle(const float* cycle)
{
    Analysis result;
    result.Measure(cycle);
    OxLocker locker(*Lock);
    UseAnalysis(result);
    RebuildWaveform();
}

// Blends over what Harmonics already holds. Each harmonic takes its two draws whatever the
// settings are, so moving a setting doesn't reshuffle the random pattern.
void OxSignalGenerator::MixParametric(double share, OxRandomState64& random)
{
    HarmonicsData& data = Harmonics;
    float sampleShare = (float)(1 - share);
    float spectrum[MaxHarmonics];
    spectrum[0] = (float)(data.FundamentalMinimum + DrawFraction(random) * (1 - data.FundamentalMinimum));
    data.Phases[0] *= sampleShare;

    // Presence is a line from `low` to `high`, cut to 0..1. At fullness 1 it equals the draw. At 0
    // the line runs from -1000 to 201, so about five in six harmonics are missing and nearly all
    // the others are at full level.
    double gaps = std::pow(1 - data.Fullness, 10);
    double low = -1000 * gaps, high = 200 * gaps + 1;
    // Slope 0 gives a flat spectrum. At -0.5 the exponent is 2.5, so the level at k = 128 is about
    // 0.18.
    double tilt = 10 * data.Slope * data.Slope;
    for (int k = 1; k < MaxHarmonics; k++) {
        data.Phases[k] = (float)(DrawFraction(random) * share) + data.Phases[k] * sampleShare;
        double draw = DrawFraction(random);
        double presence = std::clamp((1 - draw) * low + draw * high, 0.0, 1.0);
        double position = data.Slope >= 0 ? k / 256.0 : 1 - k / 256.0;
        spectrum[k] = (float)(std::pow(position, tilt) * presence * WeighHarmonic(k + 1, data.Harmonicity));
    }
    MixVectors(data.Magnitudes, data.Magnitudes, sampleShare, spectrum, (float)share, MaxHarmonics);
}

void OxSignalGenerator::PostProcess(OxRandomState64& random)
{
    float* magnitudes = Harmonics.Magnitudes;
    if (!OxIsZero(Harmonics.Sharpen))
        SharpenHarmonics(magnitudes, Harmonics.Sharpen);
    // Noise is the last to draw from `random`, so turning it on leaves the parametric part
    // unchanged. The fundamental is spared.
    if (Harmonics.Noise > 0.00001)
        for (int k = 1; k < MaxHarmonics; k++) {
            double change = Harmonics.Noise * (2 * DrawFraction(random) - 1);
            magnitudes[k] = (float)std::clamp(magnitudes[k] + change, 0.0, 1.0);
        }
    if (Harmonics.Clean > 0.00001)
        CleanHarmonics(magnitudes, Harmonics.Clean);
    if (Harmonics.Compress > 0.00001)
        CompressHarmonics(magnitudes, Harmonics.Compress);
    if (Harmonics.Harmonize > 0.00001)
        HarmonizeHarmonics(magnitudes, Harmonics.Harmonize);
    // The octaves may have been raised above 1.
    OxClipVector(magnitudes, MaxHarmonics, 0, 1);
}

void OxSignalGenerator::Randomize(double amount)
{
    auto draw = [] { return OxGetRandom().Next() & 0x7FFF; };
    auto drawFraction = [&] { return draw() / 32767.0; };
    if (amount < 1) {
        auto move = [&](const RandomSetting& setting) {
            OxRelaxed<double>& value = Harmonics.*setting.value;
            // With amount 0.1 a setting moves by up to 0.1. Seed stays, and with it the random
            // pattern.
            value += ((int)draw() - 16383) / 16384.0 * amount;
            value = std::clamp<double>(value, setting.bipolar ? -1.0 : 0.0, 1.0);
        };
        std::ranges::for_each(MainSettings, move);
        std::ranges::for_each(OptionalSettings, move);
        return;
    }

    // The root favours high values: about three draws in four end up above 0, on the consonant
    // side.
    Harmonics.Harmonicity = 2 * std::sqrt(drawFraction()) - 1;
    double slope = drawFraction();
    Harmonics.Slope = 2 * slope * slope - 1;
    Harmonics.Fullness = drawFraction();
    Harmonics.FundamentalMinimum = std::sqrt(drawFraction());
    Harmonics.Seed = OxGetRandom64().Next();
    for (const RandomSetting& setting : OptionalSettings) {
        double value = 0;
        if (drawFraction() <= 0.5) {
            value = drawFraction();
            value = setting.bipolar ? 2 * value - 1 : value;
        }
        Harmonics.*setting.value = value;
    }
}

OxString OxSignalGenerator::GetAnalysisText() const
{
    switch (analysis.Result) {
    case Analysis::NoSample:
        return OxTranslate("Sample not loaded or too short.");
    case Analysis::NoPitch:
        return OxTranslate("Unable to detect sample pitch.");
    case Analysis::Done:
        return OxFormat(
                   OxTranslate(
                       "Sample analyzed successfully.\nDetected pitch {0}Hz, length of a period {1} samples"))
            .Arg(analysis.Pitch)
            .Arg(analysis.Length);
    default:
        return OxString();
    }
}

void OxSignalGenerator::SetCustomSample(const OxAudioSample& sample)
{
    if (sample.Length < 1)
        throw OxException("Specified sample is empty");
    OxList<float> table;
    table.Resize(Size);
    // The product needs 64 bits, since a long sample would overflow an int.
    for (int i = 0; i < Size; i++)
        table[i] = sample.Channels[0][(int64_t)i * sample.Length / Size];
    float peak = OxPeakOfVector(table.GetData(), Size);
    if (peak > 1e-8f)
        ScaleVector(table.GetData(), Size, 1 / peak);
    OxXMLItem document;
    document.SetPayload(table.GetData(), Size * (int)sizeof(float), true);

    OxLocker locker(*Lock);
    // The old table is freed with `table`, after the locker is destroyed and the lock released.
    std::swap(CustomTable, table);
    CustomText = document.GetText();
    CustomSampleEnabled = true;
}
