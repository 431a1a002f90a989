#include "effect/filters/BlockProcessor.h"

#include "dsp/Vectors.h"

#include <cmath>

namespace
{
using Sweep = OxGeneralizedFilter::Sweep;
using Context = OxGeneralizedFilter::BlockContext;

constexpr int MaxPoints = 64; // looked at together

// Where in a block the parameters are looked at.
struct Points {
    int start, interval, count;
};

// One parameter over a block, read point by point.
class Track
{
public:
    Track(const Sweep& sweep, const float* curve, bool used)
        : sweep(sweep), curve(curve), isConstant(!used || sweep.IsConstant()), value(used ? sweep.Low : 0)
    {
    }

    bool IsConstant() const { return isConstant; }
    double operator[](int point) const { return isConstant ? value : values[point]; }

    void Fill(const Points& points)
    {
        if (isConstant)
            return;
        for (int k = 0; k < points.count; k++) {
            int i = points.start + k * points.interval;
            double low = sweep.Low + i * sweep.LowStep, high = sweep.High + i * sweep.HighStep;
            values[k] = float(low + curve[i] * (high - low));
        }
    }

    void RaiseToPowerOfTen(int count)
    {
        if (isConstant)
            return;
        ScaleVector(values, count, 2.30258509f);
        ExpVector(values, count);
    }

private:
    const Sweep& sweep;
    const float* const curve;
    const bool isConstant;
    const double value;
    float values[MaxPoints];
};

// A chain that is drawn from the character can't follow it smoothly.
Sweep GetCharacter(const Context& context)
{
    Sweep sweep = context.CharacterSweep;
    if (OxGeneralizedFilter::UsesCharacterRange(context.FilterType))
        return sweep;
    double mean = (sweep.Low + sweep.High) * 0.5;
    return {mean, 0, mean, 0};
}

// The first look at the parameters in a block. The grid of looks runs on from the blocks before.
int AdvanceGrid(unsigned& counter, int interval, int length)
{
    if (interval == 1)
        return 0;
    int passed = counter % interval;
    counter += length;
    return passed ? interval - passed : 0;
}
} // namespace

void OxGeneralizedFilter::BlockProcessor::Process(const BlockContext& context)
{
    if (context.SampleCount <= 0 || context.ChannelCount <= 0)
        return;
    OxGeneralizedFilter& filter = *context.Filter;
    const int type = context.FilterType, length = context.SampleCount;
    if (filter.CreateFilter(type))
        context.ChannelStates[0].UpdateCounter = 0;

    auto choose = [&](const float* curve) { return curve ? curve : context.FrequencyCurve; };
    const Sweep characterSweep = GetCharacter(context);
    Track frequency(context.FrequencySweep, context.FrequencyCurve, true);
    Track resonance(context.ResonanceSweep, choose(context.ResonanceCurve), UsesResonance(type));
    Track gain(context.GainSweep, choose(context.GainCurve), UsesGain(type));
    Track character(characterSweep, choose(context.CharacterCurve), UsesCharacter(type));
    const bool isConstant =
        frequency.IsConstant() && resonance.IsConstant() && gain.IsConstant() && character.IsConstant();
    const double fixedFrequency = frequency.IsConstant() ? std::pow(10.0, frequency[0]) : 0;

    Block block = {context.ChannelStates, context.Inputs, context.Outputs, context.ChannelCount, 0, 0};
    auto processUpTo = [&](int end) {
        block.Length = end - block.Start;
        filter.ProcessBlock(block);
        block.Start = end;
    };

    Points points = {0, std::max(context.UpdateInterval, 1), 0};
    points.start = AdvanceGrid(context.ChannelStates[0].UpdateCounter, points.interval, length);
    while (points.start < length) {
        points.count =
            isConstant ? 1 : std::min(MaxPoints, (length - 1 - points.start) / points.interval + 1);
        for (Track* track : {&frequency, &resonance, &gain, &character})
            track->Fill(points);
        frequency.RaiseToPowerOfTen(points.count);

        for (int k = 0; k < points.count; k++) {
            double position = resonance[k] * resonance[k];
            FilterParameters parameters;
            parameters.Frequency = frequency.IsConstant() ? fixedFrequency : frequency[k];
            parameters.SampleRate = context.SampleRate;
            parameters.Resonance =
                context.ResonanceMin + (context.ResonanceMax - context.ResonanceMin) * (position * position);
            parameters.Gain = gain[k];
            parameters.Character = character[k];
            if (filter.IsDesignedFor(parameters))
                continue;
            processUpTo(points.start + k * points.interval);
            filter.SetParameters(parameters);
        }
        if (isConstant)
            break;
        points.start += points.count * points.interval;
    }
    processUpTo(length);
}
