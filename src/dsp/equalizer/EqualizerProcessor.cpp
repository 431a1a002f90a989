/*
 * Turns the equalizer's settings into filter sections and runs them over audio. Update designs
 * into a spare set of Stages and publishes it whole, so Process works on a finished design while
 * another may be under way. The changed flag carries a request to the next block, and the
 * designing flag admits one designer at a time. Filter memory lives in the caller's FilterBank,
 * which must stay with its channel from block to block.
 */
#include "dsp/equalizer/EqualizerProcessor.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

using namespace OxAudioFilters;
using Stages = OxEqualizerProcessor::Stages;
using BandPoint = OxEqualizerBase::BandPoint;

namespace {
// Six bands of at most 1 + 16 sections make 102, so clamped bands stay within the limit.
void AddStage(Stages& stages, int type, double gain, double frequency, double sampleRate, double q)
{
    if (stages.bandCount < OxEqualizerProcessor::MaxBandStages)
        stages.bands[stages.bandCount++].Design(type, gain, frequency, sampleRate, q);
}

void AddHarmonics(Stages& stages, const BandPoint& band, double gain, double sampleRate)
{
    double first = std::pow(10, band.x), frequency = first;
    double q = OxEqualizerBase::GetQ(band.q);
    double ratio = std::exp2(band.harmonicsSemitones / 12);
    for (int i = 0; i <= band.harmonicsMaxCount; i++) {
        if (i == 0 || band.harmonicOn[i - 1])
            AddStage(stages, band.type, gain, frequency, sampleRate, q);
        // Gain and frequency move on past copies that are switched off. From 100 Hz, a gain of 12
        // dB with depth 0.5 and 12 semitones gives 12 dB at 100, 6 at 200 and 3 at 400 Hz. The
        // linear way goes 200, 300, 400, and moves Q a tenth of the way to 20 each time.
        gain *= band.harmonicsDepth;
        if (band.harmonicsLinear) {
            frequency = first * std::pow(i + 2, ratio - 1);
            q += (20 - q) * 0.1;
        } else {
            frequency *= ratio;
        }
        if (std::fabs(gain) < 0.001 || frequency >= sampleRate / 2)
            return;
    }
}

void AddBand(Stages& stages, const BandPoint& band, double gain, double sampleRate)
{
    if (OxEqualizerBase::HasGain(band.type))
        return AddHarmonics(stages, band, gain, sampleRate);
    // The copies share one frequency, so their slopes add up: order 2 with its flags on makes a 12
    // dB low-pass one of 36 dB per octave.
    for (int i = 0; i <= band.order; i++)
        if (i == 0 || band.harmonicOn[i - 1])
            AddStage(stages, band.type, 0, std::pow(10, band.x), sampleRate, OxEqualizerBase::GetQ(band.q));
}

// What the band alone lets through, or what it adds or takes away.
void AddAuditionedBand(Stages& stages, const BandPoint& band, double gain, double sampleRate)
{
    double frequency = std::pow(10, band.x), q = OxEqualizerBase::GetQ(band.q);
    if (!OxEqualizerBase::HasGain(band.type) && band.type != Notch) {
        for (int i = 0; i <= band.order; i++)
            AddStage(stages, band.type, 0, frequency, sampleRate, q);
        return;
    }
    // Designed higher by 1 in linear gain, because 1 is taken off below: 6 dB is a factor of
    // 1.995, the filter gets 2.995 or 9.53 dB, and 1.995 remains.
    double difference = 20 * std::log10(std::pow(10, gain / 20) + 1);
    AddStage(stages, band.type, difference, frequency, sampleRate, q);
    Filter<double>& filter = stages.bands[stages.bandCount - 1]; // H(z) becomes H(z) - 1
    filter.b0 -= 1;
    filter.b1 += filter.negA1;
    filter.b2 += filter.negA2;
}

template <int N>
const float* Run(const Filter<double>* filters, int count, OxEqualizerProcessor::StageStates<N>& states,
                 const float* source, float* destination, int length)
{
    // Sections no longer in use are put to rest now, or they would start from old memory when they
    // come back.
    for (int i = count; i < states.used; i++)
        states[i].Release();
    states.used = count;
    // Nothing is written then; the returned pointer tells the caller where the audio lies.
    if (count == 0)
        return source;
    Channel channel = {&states[0], source, destination};
    ProcessSections(filters, count, &channel, 1, length);
    return destination;
}

void RunEdges(const Stages& stages, OxEqualizerProcessor::FilterBank& bank, const float* source,
              float* destination, int length)
{
    const Cascade<10>&high = stages.highPass, &low = stages.lowPass;
    source = Run(high.filters, high.stageCount, bank.highPass, source, destination, length);
    source = Run(low.filters, low.stageCount, bank.lowPass, source, destination, length);
    if (source != destination)
        CopyVector(destination, source, length);
}
} // namespace

void OxEqualizerProcessor::Prepare(double newSampleRate, double newGainScale)
{
    sampleRate = newSampleRate;
    gainScale = newGainScale;
    Update();
}

void OxEqualizerProcessor::Update()
{
    changed = true;
    if (designing.exchange(true))
        return; // the next block sees to what the other thread misses
    // Cleared before the settings are read: a change made during the design sets it again and so
    // gets a design of its own.
    changed = false;
    DesignStages(stages.GetSpare());
    stages.Publish();
    designing = false;
}

void OxEqualizerProcessor::DesignStages(Stages& result) const
{
    double rate = sampleRate, scale = gainScale;
    int listened = autoListenEnabled ? autoListenBand.Get() : -1;
    result.bandCount = result.highPass.stageCount = result.lowPass.stageCount = 0;
    if (listenAtFrequency)
        return AddStage(result, BandPass, 0, listenFrequency, rate, GetQ(listenQ));

    for (int i = 0; i < BandCount && scale > 1e-20; i++) {
        BandPoint band = bands[i]; // which other threads may change meanwhile
        // The band may be caught in the middle of loading, before its own Clamp has run.
        band.Clamp();
        if (!band.enabled || (listened >= 0 && i != std::min(listened, BandCount - 1)))
            continue;
        if (listened >= 0)
            AddAuditionedBand(result, band, band.y * scale, rate);
        else
            AddBand(result, band, band.y * scale, rate);
    }
    if (listened >= 0)
        return;
    // A missing edge becomes 0 or infinity and fails its test below, as does one resting at 20 Hz
    // or 20 kHz, so neither costs a section.
    double highPass = highPassEdge.position ? std::pow(10, *highPassEdge.position) : 0;
    double lowPass = lowPassEdge.position ? std::pow(10, *lowPassEdge.position) : INFINITY;
    if (highPass >= 21)
        SetupHighPass(result.highPass, highPass, rate, highPassEdge.order);
    if (lowPass <= 19999)
        SetupLowPass(result.lowPass, lowPass, rate, lowPassEdge.order);
}

const Stages& OxEqualizerProcessor::GetStages()
{
    if (changed.load(std::memory_order_relaxed))
        Update();
    return stages.GetNewest();
}

void OxEqualizerProcessor::Process(FilterBank& bank, const float* source, float* destination, int length)
{
    // Fetched once, so that bands and edges come from the same design.
    const Stages& newest = GetStages();
    source = Run(newest.bands, newest.bandCount, bank.bands, source, destination, length);
    RunEdges(newest, bank, source, destination, length);
}

// The bands are left out here, and their memory in the bank stays as it was.
void OxEqualizerProcessor::ProcessEdgeCascades(FilterBank& bank, const float* source, float* destination,
                                               int length)
{
    RunEdges(GetStages(), bank, source, destination, length);
}
