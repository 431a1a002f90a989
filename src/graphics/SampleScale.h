#pragma once

// How images of sounds show a sample.
enum class OxSampleScale { Linear, Absolute, Square, Decibels90, Decibels120 };

// Scales of decibels run from 0, silence, to 1, full level.
double OxScaleSample(OxSampleScale scale, double sample);
