/*
 * Runs the current filter for a group of channels and keeps the memory of each channel fit for it.
 * A filter either rests on one design, set by SetParameters, or moves through points given to
 * ProcessMoving, and section memory has a different form in each case. ChannelState converts
 * between the forms when processing switches over. The last point stays in `designed`, so a plain
 * ProcessBlock can go on from it.
 */
#include "effect/filters/GeneralizedFilter.h"

#include "effect/filters/CombFilter.h"

void OxGeneralizedFilter::ChannelState::Reset(double sampleRate)
{
    for (OxIIRState& section : Sections)
        section.Release();
    DelayLine.Release();
    // The length grows with the sample rate, so a higher rate needs another Reset.
    DelayLine.Reserve(Filter_Comb::GetLongestDelayLine(sampleRate));
    UpdateCounter = 0;
}

void OxGeneralizedFilter::ChannelState::Use(int sections, bool delay)
{
    // Going from 4 sections to 2 leaves the last two as they are; going from 2 to 5 later clears
    // sections 2, 3 and 4.
    for (int i = sectionsInUse; i < sections; i++)
        Sections[i].Release();
    if (delay && !isDelayInUse)
        DelayLine.Silence();
    sectionsInUse = sections;
    isDelayInUse = delay;
}

void OxGeneralizedFilter::ChannelState::Rest(const OxAudioFilters::Filter<double>* sections, int count)
{
    for (int i = 0; i < count; i++) {
        const OxAudioFilters::SectionCoefficients& section = sections[i];
        if (!isMoving && resting[i] == section)
            continue;
        // New coefficients while resting: the memory goes through the moving form, out with the
        // old ones and back with the new.
        if (!isMoving)
            StartMoving(Sections[i], resting[i]);
        StopMoving(Sections[i], sections[i]);
        resting[i] = section;
    }
    // Cleared after the loop, as it tells the form of all the sections.
    isMoving = false;
}

void OxGeneralizedFilter::ChannelState::Move()
{
    // Covers the sections in use, so Use has to come first.
    for (int i = 0; i < sectionsInUse && !isMoving; i++)
        StartMoving(Sections[i], resting[i]);
    isMoving = true;
}

OxGeneralizedFilter::~OxGeneralizedFilter()
{
    if (filter)
        filter->~FilterBase();
}

void OxGeneralizedFilter::SetParameters(const FilterParameters& parameters)
{
    designed = parameters;
    isMoving = false;
    filter->SetParameters(parameters);
}

void OxGeneralizedFilter::ProcessBlock(const Block& block)
{
    if (block.Length <= 0)
        return;
    if (!isMoving) {
        filter->UseStates(block);
        filter->ProcessBlock(block);
        return;
    }
    // The resting coefficients are out of date after a move, so the last point is held instead.
    // 1200 samples go as 512, 512 and 176.
    Block part = block;
    for (int left = block.Length; left > 0; left -= part.Length, part.Start += part.Length) {
        part.Length = std::min(left, MaxInterval);
        filter->ProcessMoving(part, &designed, 1, part.Length);
    }
}

void OxGeneralizedFilter::ProcessMoving(const Block& block, const FilterParameters* points, int count,
                                        int interval)
{
    filter->ProcessMoving(block, points, count, interval);
    designed = points[count - 1];
    isMoving = true;
}

void OxGeneralizedFilter::FilterBase::UseStates(const Block& block) const
{
    for (int c = 0; c < block.ChannelCount; c++)
        block.States[c].Use(GetSectionCount(), HasDelay());
}

void OxGeneralizedFilter::FilterBase::ProcessMoving(Block block, const FilterParameters* points, int count,
                                                    int interval)
{
    // `end` is taken before the length is overwritten. With an interval of 128, 300 samples take
    // three points: 128, 128 and 44.
    for (int end = block.Start + block.Length, k = 0; k < count; k++, block.Start += block.Length) {
        block.Length = std::min(interval, end - block.Start);
        SetParameters(points[k]);
        UseStates(block);
        ProcessBlock(block);
    }
}
