#include "effect/filters/GeneralizedFilter.h"

#include "effect/filters/CombFilter.h"

void OxGeneralizedFilter::ChannelState::Reset(double sampleRate)
{
    for (OxIIRState& section : Sections)
        section.Release();
    DelayLine.Release();
    DelayLine.Reserve(Filter_Comb::GetLongestDelayLine(sampleRate));
    UpdateCounter = 0;
}

void OxGeneralizedFilter::ChannelState::Use(int sections, bool delay)
{
    for (int i = sectionsInUse; i < sections; i++)
        Sections[i].Release();
    if (delay && !isDelayInUse)
        DelayLine.Silence();
    sectionsInUse = sections;
    isDelayInUse = delay;
}

OxGeneralizedFilter::~OxGeneralizedFilter()
{
    if (filter)
        filter->~FilterBase();
}

void OxGeneralizedFilter::SetParameters(const FilterParameters& parameters)
{
    designed = parameters;
    filter->SetParameters(parameters);
}

void OxGeneralizedFilter::ProcessBlock(const Block& block)
{
    if (block.Length <= 0)
        return;
    for (int c = 0; c < block.ChannelCount; c++)
        block.States[c].Use(filter->GetSectionCount(), filter->HasDelay());
    filter->ProcessBlock(block);
}
