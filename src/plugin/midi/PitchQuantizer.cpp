/*
 * Finds the scale note next to a pitch and draws the output towards it block by block, at the
 * rates that Update derives from speed and smoothing.
 */
#include "plugin/midi/PitchQuantizer.h"

#include "core/Rounding.h"

#include <algorithm>
#include <cmath>

void OxPitchQuantizer::Update()
{
    // At Speed 1 the power is 0 and the + 1 makes the step 1; at Speed 0.5 and 48000 Hz it is 1 /
    // 3001.
    BlendStep = 1 / (std::pow(1 - Speed, 4) * SampleRate + 1);
    SmoothingSamples = SampleRate * std::pow(1 - Smoothing, 4);
}

int OxPitchQuantizer::Quantize(double note) const
{
    // Written as a negation so that NaN is refused too.
    if (!(note >= -0.5))
        return -1;
    int nearest = (int)OxRoundHalfUp(std::min(note, 1000.0));
    if (Scale[nearest % 12])
        return nearest;
    // The side on which the pitch lies is tried first: in C major, 61.2 gives 62 and 60.8 gives
    // 60, though both round to 61.
    int direction = nearest < note ? 1 : -1;
    for (int distance = 1; distance <= 6; distance++)
        for (int candidate : {nearest + distance * direction, nearest - distance * direction})
            if (Scale[(candidate + 12) % 12])
                return candidate;
    return -1;
}

void OxPitchQuantizer::Process(double note, int samples)
{
    InputNote = OutputNote = note;
    int snapped = Quantize(note);
    if (snapped < 0) {
        CurrentNote = -1;
        return;
    }
    // A new note starts with a Blend of 0, so its first block leaves the pitch unaltered and the
    // glide begins without a jump.
    if (snapped != CurrentNote)
        Blend = Deviation = 0;
    CurrentNote = snapped;
    double memory = OxIsZero(SmoothingSamples / samples) ? 0 : std::exp(-samples / SmoothingSamples);
    Deviation = (1 - memory) * (note - snapped) + memory * Deviation;
    OutputNote = note - Blend * Deviation;
    Blend = std::min(Blend + samples * BlendStep, 1.0);
}
