/*
 * Runs a filter over a block while its frequency, resonance, gain and character may move. Tracks
 * turns sweeps and control curves into filter parameters at the points of a grid, and Process
 * works from point to point. Steady parameters are set at most once per block, moving ones go to
 * ProcessMoving in groups. The first channel's UpdateCounter carries the grid across blocks, so
 * its spacing doesn't depend on how the signal is cut. Moving tracks must be filled before they
 * are read.
 */
#include "effect/filters/BlockProcessor.h"

#include "dsp/MovingSection.h"
#include "dsp/Vectors.h"

#include <cmath>

namespace {
using Sweep = OxGeneralizedFilter::Sweep;
using Context = OxGeneralizedFilter::BlockContext;

constexpr int MaxPoints = OxAudioFilters::MovingSection::MaxPoints; // looked at together

// Where in a block the parameters are looked at.
struct Points {
    int start, interval, count;
};

// One parameter over a block, read point by point.
class Track {
public:
    Track(const Sweep& sweep, const float* curve, bool used, bool isLogarithm = false)
        : sweep(sweep), curve(curve), constant(!used || sweep.IsConstant()), isLogarithm(isLogarithm)
    {
        // An unused parameter counts as constant and stays 0, so its motion can't make the filter
        // be redesigned.
        if (used && constant)
            value = isLogarithm ? std::pow(10.0, sweep.Low) : sweep.Low;
    }

    bool IsConstant() const { return constant; }
    double operator[](int point) const { return constant ? value : values[point]; }

    void Fill(const Points& points)
    {
        if (constant)
            return;
        for (int k = 0; k < points.count; k++) {
            int i = points.start + k * points.interval;
            double low = sweep.Low + i * sweep.LowStep, high = sweep.High + i * sweep.HighStep;
            // The limits may move themselves; the curve picks a place between them, 0 giving low
            // and 1 giving high.
            values[k] = float(low + curve[i] * (high - low));
        }
        if (isLogarithm) {
            // Computes 10^x as e^(x * ln 10), where ln 10 is 2.30258509.
            ScaleVector(values, points.count, 2.30258509f);
            ExpVector(values, points.count);
        }
    }

private:
    // A copy, because the character's sweep can be a temporary.
    const Sweep sweep;
    const float* const curve;
    const bool constant;
    const bool isLogarithm; // to base 10
    double value = 0;       // when constant
    float values[MaxPoints];
};

// A chain that is drawn from the character can't follow it smoothly.
Sweep GetCharacterSweep(const Context& context)
{
    const Sweep& sweep = context.CharacterSweep;
    if (OxGeneralizedFilter::Uses(context.FilterType, OxGeneralizedFilter::CharacterRange))
        return sweep;
    // A sweep from 0.2 to 0.6 is held at 0.4 for the whole block.
    double mean = (sweep.Low + sweep.High) * 0.5;
    return {mean, 0, mean, 0};
}

// What the filter is designed from, over a block.
class Tracks {
public:
    explicit Tracks(const Context& context)
        : context(context), frequency(context.FrequencySweep, context.ControlCurve, true, true),
          resonance(context.ResonanceSweep, GetCurve(context.ResonanceCurve),
                    OxGeneralizedFilter::Uses(context.FilterType, OxGeneralizedFilter::Resonance)),
          gain(context.GainSweep, GetCurve(context.GainCurve),
               OxGeneralizedFilter::Uses(context.FilterType, OxGeneralizedFilter::Gain)),
          character(GetCharacterSweep(context), GetCurve(context.CharacterCurve),
                    OxGeneralizedFilter::Uses(context.FilterType, OxGeneralizedFilter::Character))
    {
    }

    bool AreConstant() const
    {
        return frequency.IsConstant() && resonance.IsConstant() && gain.IsConstant() &&
               character.IsConstant();
    }

    void Fill(const Points& points)
    {
        for (Track* track : {&frequency, &resonance, &gain, &character})
            track->Fill(points);
    }

    OxGeneralizedFilter::FilterParameters operator[](int point) const
    {
        double square = resonance[point] * resonance[point];
        // The fourth power makes the low end finer: a resonance of 0.5 adds 1/16 of the range to
        // the minimum.
        double q = context.ResonanceMin + (context.ResonanceMax - context.ResonanceMin) * (square * square);
        return {frequency[point], context.SampleRate, q, gain[point], character[point]};
    }

private:
    const float* GetCurve(const float* own) const { return own ? own : context.ControlCurve; }

    // Has to be declared before the tracks, since GetCurve reads it while they are being
    // initialized.
    const Context& context;
    Track frequency, resonance, gain, character;
};

// The first look at the parameters in a block. The grid of looks runs on from the blocks before.
int AdvanceGrid(unsigned& counter, int interval, int length)
{
    if (interval == 1)
        return 0;
    // With an interval of 32 and 40 samples counted, 8 have passed since the last point, so the
    // next one is at sample 24.
    int passed = counter % interval;
    counter += length;
    return passed ? interval - passed : 0;
}
} // namespace

void OxGeneralizedFilter::BlockProcessor::Process(const BlockContext& context)
{
    OxGeneralizedFilter& filter = *context.Filter;
    int length = context.SampleCount;
    if (length <= 0 || context.ChannelCount <= 0)
        return;
    // Restarting the grid gives a newly created filter its parameters at sample 0, before it
    // processes anything.
    if (filter.CreateFilter(context.FilterType))
        context.ChannelStates[0].UpdateCounter = 0;
    if (filter.GetType() < 0)
        return;

    Block block = {context.ChannelStates, context.Inputs, context.Outputs, context.ChannelCount, 0, 0};
    auto processUpTo = [&](int end) {
        block.Length = end - block.Start;
        filter.ProcessBlock(block);
        block.Start = end;
    };

    Tracks tracks(context);
    Points points = {0, std::clamp(context.UpdateInterval, 1, MaxInterval), 0};
    points.start = AdvanceGrid(context.ChannelStates[0].UpdateCounter, points.interval, length);
    // If no grid point falls into this block, new values wait for a later one.
    if (tracks.AreConstant() && points.start < length && !filter.RestsAt(tracks[0])) {
        processUpTo(points.start);
        filter.SetParameters(tracks[0]);
    }
    FilterParameters parameters[MaxPoints];
    while (points.start < length && !tracks.AreConstant()) {
        // With a length of 100, a start of 10 and an interval of 32, (99 - 10) / 32 + 1 = 3 points
        // fit: 10, 42 and 74.
        points.count = std::min(
            {MaxPoints, MaxInterval / points.interval, (length - 1 - points.start) / points.interval + 1});
        tracks.Fill(points);
        for (int k = 0; k < points.count; k++)
            parameters[k] = tracks[k];
        // Covers the samples before the first point. In later rounds the length is 0, so
        // ProcessBlock has to accept an empty block.
        processUpTo(points.start);
        points.start = std::min(points.start + points.count * points.interval, length);
        block.Length = points.start - block.Start;
        filter.ProcessMoving(block, parameters, points.count, points.interval);
        block.Start = points.start;
    }
    processUpTo(length);
}
