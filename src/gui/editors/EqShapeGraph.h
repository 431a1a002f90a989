#pragma once

#include "dsp/equalizer/EqualizerProcessor.h"
#include "gui/graphs/Graph.h"
#include "values/ValueBinding.h"

// How an equalizer changes the level over the frequency.
class OxEqShapeGraph : public OxGraph {
public:
    explicit OxEqShapeGraph(const OxEqualizerProcessor& equalizer) : equalizer(equalizer) {}

    static constexpr Ranges EqRanges = {OxEqualizerBase::MinX, OxEqualizerBase::MaxX,
                                        -OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain};
    Ranges GetRanges() const override;
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;

    OxValueBinding<double> displayRange = OxEqualizerBase::MaxGain; // dB that are shown, up and down
    double baseline = 0;                                            // dB from which the area is filled
    bool drawLine = true, fill = true;
    bool bold = false;   // the line
    int fillAlpha = 100; // 0..255

private:
    const OxEqualizerProcessor& equalizer;
    OxEqualizerProcessor::Stages stages; // as last painted
};
