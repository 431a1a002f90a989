#pragma once

#include "effect/filters/CombFilter.h"
#include "effect/filters/SectionFilters.h"

// A chain of sections drawn at random, where the character is the seed.
class Filter_Polymorph : public Filter_Multi {
protected:
    void Arrange(OxSectionChain& chain, const Parameters& parameters) const override;
};

// The same behind a comb, whose taps are drawn too.
class Filter_PolymorphComb : public Filter_Polymorph {
public:
    explicit Filter_PolymorphComb(int tapCount) : taps{tapCount, 3, {}, {}} {}
    void SetParameters(const OxGeneralizedFilter::FilterParameters& parameters) override;
    void ProcessBlock(const OxGeneralizedFilter::Block& block) override;
    void ProcessMoving(OxGeneralizedFilter::Block block, const Parameters* points, int pointCount,
                       int interval) override;
    bool HasDelay() const override { return true; }

private:
    void SetComb(const Parameters& parameters);

    Filter_Comb::Taps taps;
    Filter_Comb comb{&taps};
};
