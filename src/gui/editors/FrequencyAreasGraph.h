#pragma once

#include "dsp/equalizer/FrequencyArea.h"
#include "gui/graphs/Graph.h"

// Named ranges of frequencies, in rows behind an equalizer's bands.
class OxFrequencyAreasGraph : public OxGraph {
public:
    explicit OxFrequencyAreasGraph(OxFrequencyAreas& areas) : areas(areas) {}

    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;

private:
    OxFrequencyAreas& areas;
};
