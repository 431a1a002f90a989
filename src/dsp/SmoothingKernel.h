#pragma once

#include "dsp/RealFFT.h"

// Smooths a periodic table with a Gaussian bell.
class OxSmoothingKernel {
public:
    OxSmoothingKernel();

    void Reserve(int count, double maxWidth); // nothing up to this table and width allocates later
    void SetLength(double width);             // 0 or more; half the bell, in entries

    // The fast way, a transform, is taken for wide bells only. The output may be the table.
    void Filter(float* output, const float* table, int count, bool fast);

    OxRealFFT& GetTransform(int size); // normalised, for other uses between; allocates nothing when reserved

private:
    int PrepareKernel(int count, bool fast); // returns the length of the extended table
    void Extend(const float* table, int count, int size);

    int radius = 0;
    OxList<float> taps;    // the first 2 radius + 1
    OxList<float> work;    // the table with its surroundings
    int transformSize = 0; // size of kernelSpectrum; 0 when the taps have changed
    OxRealFFT fft;
    OxList<float> kernelSpectrum;
};
