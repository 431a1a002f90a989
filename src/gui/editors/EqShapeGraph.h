#pragma once

#include "dsp/equalizer/EqualizerProcessor.h"
#include "gui/graphs/Graph.h"

// How an equalizer changes the level over the frequency.
class OxEqShapeGraph : public OxGraph {
public:
    explicit OxEqShapeGraph(const OxEqualizerProcessor& equalizer) : equalizer(equalizer) {}

    static constexpr Ranges EqRanges = {OxEqualizerBase::MinX, OxEqualizerBase::MaxX,
                                        -OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain};
    Ranges GetRanges() const override { return EqRanges; }
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;

private:
    const OxEqualizerProcessor& equalizer;
    OxEqualizerProcessor::Stages stages; // as last painted
};
