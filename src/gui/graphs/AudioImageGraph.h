#pragma once

#include "graphics/Bitmap.h"
#include "graphics/SampleImage.h"
#include "gui/graphs/Graph.h"

// The waveform of a sample, its channels over each other.
class OxAudioImageGraph : public OxGraph {
public:
    // Neither is taken. A null sample shows none; without a target the graph has a bitmap of its own. To be
    // called again after each change of the sample.
    void SetSource(const OxAudioSample* newSample, OxBitmap* target = nullptr);

    OxSampleScale displayMode = OxSampleScale::Linear;
    bool isVertical = false; // time runs upwards, and levels to the right
    uint8_t bitmapAlpha = 200;

    Ranges GetRanges() const override;
    void Paint(OxGraphEditor& editor, OxDrawer& drawer) override;

private:
    const OxAudioSample* sample = nullptr;
    OxSampleImage image; // that the bitmap shows
    OxBitmap ownBitmap;
    OxBitmap* bitmap = &ownBitmap;
};
