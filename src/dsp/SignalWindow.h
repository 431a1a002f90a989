#pragma once

#include "core/List.h"

// Table of a window function.
struct OxSignalWindow {
    enum {
        Rectangular,
        Hamming,
        Hann,
        Blackman,
        Sine,
        Sinc,
        Bartlett,
        Gaussian,
        Kaiser,
    };

    // The complement turns the first half into what the second one lacks to 1.
    void Generate(int size, int type, bool complement = false);

    OxList<float> Values;
    int Type = Hann;
    int Size = 0;
    float Sum = 0;
    float Energy = 0;         // sum of squares
    double Attenuation = 170; // dB, of the stop band of a filter with the Kaiser window
};

double BesselI0(double x); // modified Bessel function of the first kind
