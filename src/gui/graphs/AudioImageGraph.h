#pragma once

#include "gui/graphs/Graph.h"

class OxAudioSample;

// The waveform of a sample, its channels over each other.
class OxAudioImageGraph : public OxGraph {
public:
    // Not taken; null shows none. To be called again after each change of the sample.
    void SetSource(const OxAudioSample* newSample);

    Ranges GetRanges() const override { return {0, 1, -1, 1}; }
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;

private:
    struct Span { // of the values that fall on a column
        float lowest, highest;
    };
    struct View {
        bool operator==(const View&) const = default;
        double first = 0, framesPerPixel = 0;
        int width = 0;
    };

    void Measure();
    void PaintFrames(OxDrawer& drawer, const float* frames, const OxGraphScale& x, const OxGraphScale& y,
                     OxColor color) const;

    const OxAudioSample* sample = nullptr;
    View view;          // for which the spans were measured
    OxList<Span> spans; // column by column, channel after channel
};
