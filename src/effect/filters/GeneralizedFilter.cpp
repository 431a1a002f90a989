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
    if (block.Length > 0)
        filter->ProcessBlock(block);
}
