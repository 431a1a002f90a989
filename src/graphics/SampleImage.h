#pragma once

#include "graphics/Color.h"
#include "graphics/SampleScale.h"

class OxAudioSample;
class OxBitmap;

// The waveform of a sample as it fills a bitmap, its channels over each other.
struct OxSampleImage {
    struct Range {
        bool operator==(const Range&) const = default;
        double from, to;
    };

    bool operator==(const OxSampleImage&) const = default;
    void Render(OxBitmap& bitmap) const; // replaces what is in it

    const OxAudioSample* sample = nullptr; // not owned
    OxColor colors[2];                     // of every other channel
    OxSampleScale scale = OxSampleScale::Linear;
    bool isVertical = false; // time runs upwards, and levels to the right
    Range time{0, 1};        // of the whole sample, from edge to edge
    Range levels{-1, 1};     // on the scale
};
