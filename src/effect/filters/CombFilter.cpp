/*
 * Adds echoes of a signal to it and feeds them back through one delay line per channel.
 * SetParameters turns a row of taps and a frequency into read positions, a feedback and an output
 * gain, which the channels share. ProcessBlock sizes the line of a channel, and ProcessChannel
 * reads, sums, clips and writes it in short runs. It works with what SetParameters left, so a
 * design comes before the first block.
 */
#include "effect/filters/CombFilter.h"

#include <cmath>

namespace {
// The largest Span in the tables. A row with a longer one would need more than Reset reserves.
constexpr int MaxSpan = 8;

constexpr double ShortestDelay = 2; // samples; a cubic takes the one after it, too
constexpr float HighestInput = 1e30f;

// At 48000 Hz and a span of 2 that is 2400 * 2 + 2 = 4802 samples.
int GetLineLength(double sampleRate, int span)
{
    return (int)std::ceil(sampleRate * 0.05) * span + 2;
}
} // namespace

// clang-format off
const Filter_Comb::Taps Filter_Comb::CombTaps[8] = {
    {1, 2, {1}, {1}},
    {1, 2, {1}, {-1}},
    {2, 2, {2 / 3., 3 / 2.}, {-1, 0.9}},
    {2, 2, {2 / 3., 3 / 2.}, {1, -0.9}},
    {2, 2, {1, 4 / 3.}, {-1, 0.9}},
    {2, 2, {1, 5 / 3.}, {1, -0.9}},
    {3, 2, {1, 4 / 3., 4 / 5.}, {-1, 0.9, -0.8}},
    {6, 2, {1, 4 / 3., 7 / 5., 11 / 7., 13 / 11., 17 / 13.}, {-1, 1, -1, 1, -1, 1}},
};

// Spans lie above the largest ratio of their row, so that at 20 Hz, a period of 50 ms, the line
// still holds the longest delay: 89 / 19 periods are 234 ms of 250.
const Filter_Comb::Taps Filter_Comb::DiffuserTaps[8] = {
    {6, 5, {1, 7 / 5., 19 / 7., 37 / 13., 59 / 17., 89 / 19.},
           {1, 0.9, -1, -0.9, -0.8, 0.8}},
    {6, 5, {1, 7 / 3., 17 / 7., 31 / 11., 61 / 17., 83 / 19.},
           {1, -0.9, -1, 0.9, -0.8, 0.8}},
    {7, 6, {1, 11 / 5., 19 / 5., 37 / 11., 59 / 19., 97 / 19., 101 / 23.},
           {1, 0.9, 1, -1, -0.9, -1, 0.8}},
    {8, 6, {1, 11 / 7., 23 / 11., 41 / 13., 61 / 17., 83 / 19., 97 / 23., 113 / 19.},
           {1, 0.9, 1, -1, -0.9, -0.8, 0.8, -1}},
    {8, 6, {1, 13 / 7., 29 / 11., 43 / 13., 59 / 17., 89 / 19., 101 / 23., 109 / 19.},
           {-1, 1, 1, 1, -1, -0.9, 0.9, -1}},
    {8, 5, {1, 11 / 5., 23 / 11., 31 / 13., 67 / 17., 79 / 19., 107 / 23., 127 / 29.},
           {1, 0.9, 1, -1, -0.9, 0.8, -0.8, -1}},
    {10, 6, {1, 11 / 5., 29 / 11., 41 / 11., 59 / 17., 97 / 19., 109 / 27., 127 / 23., 137 / 29., 149 / 31.},
            {1, -0.9, 1, 1, -0.9, -0.8, -0.8, 1, -0.9, 0.9}},
    {12, 8, {1, 13 / 5., 31 / 13., 47 / 11., 61 / 17., 79 / 19., 97 / 27., 113 / 23., 127 / 29., 149 / 31.,
             199 / 37., 211 / 31.},
            {-1, -0.9, -1, 1, 0.9, -0.8, 0.8, 1, -0.9, 0.9, 1, -1}},
};
// clang-format on

int Filter_Comb::GetLongestDelayLine(double sampleRate)
{
    return GetLineLength(sampleRate, MaxSpan);
}

void Filter_Comb::SetParameters(const OxGeneralizedFilter::FilterParameters& p)
{
    lineLength = GetLineLength(p.SampleRate, taps->Span);
    reach = lineLength;
    for (int i = 0; i < taps->Count; i++) {
        double delay = taps->Ratios[i] * p.SampleRate / p.Frequency;
        delay = std::clamp(delay, ShortestDelay, lineLength - 2.0);
        int whole = (int)delay;
        // A delay of 100.25 gives whole = 100: the read starts at the sample 101 back and goes
        // 0.75 of the way to the newer one.
        offsets[i] = lineLength - 1 - whole;
        fractions[i] = float(whole + 1 - delay);
        // The cubic also takes the sample after those two, which is whole - 1 back. The shortest
        // delay of 2 still leaves runs of one sample, so the loop in ProcessChannel advances.
        reach = std::min(reach, whole - 1);
    }
    // A character of 0.5 feeds nothing back; 1 gives 0.995 and 0 gives -0.995, shared among the
    // taps.
    feedback = (p.Character - 0.5) * 1.99 / taps->Count;
    outputGain = std::pow(10.0, p.Gain * 0.05) / std::sqrt((double)taps->Count);
}

void Filter_Comb::ProcessBlock(const OxGeneralizedFilter::Block& block)
{
    for (int c = 0; c < block.ChannelCount; c++) {
        OxAudioFilters::Delay<float>& line = block.States[c].DelayLine;
        line.SetLength(lineLength);
        ProcessChannel(line, block.Inputs[c] + block.Start, block.Outputs[c] + block.Start, block.Length,
                       block.Clipped ? 100 : HighestInput);
    }
}

// As many samples at once as no tap needs to hear.
void Filter_Comb::ProcessChannel(OxAudioFilters::Delay<float>& line, const float* input, float* output,
                                 int length, double limit)
{
    constexpr int MaxRun = 64;
    float echo[MaxRun], fed[MaxRun];
    double sum[MaxRun];
    for (int done = 0; done < length;) {
        int run = std::min({length - done, reach, MaxRun});
        std::fill_n(sum, run, 0);
        for (int tap = 0; tap < taps->Count; tap++) {
            line.ReadCubic(line.GetPosition() + offsets[tap], fractions[tap], echo, run);
            for (int i = 0; i < run; i++)
                sum[i] += taps->Gains[tap] * echo[i];
        }
        for (int i = 0; i < run; i++) {
            float x = input[done + i];
            x = std::fabs(x) <= HighestInput ? x : 0; // what isn't a number would never leave the line
            // Written so that a sum that isn't a number fails the comparison and becomes -limit.
            double clipped = sum[i] > -limit ? sum[i] : -limit;
            clipped = clipped < limit ? clipped : limit;
            fed[i] = float(clipped * feedback) + x;
            output[done + i] = float(clipped * outputGain) + x;
        }
        // Written after all taps have read, since their offsets count from the position before the
        // run.
        line.Write(fed, run);
        done += run;
    }
}
