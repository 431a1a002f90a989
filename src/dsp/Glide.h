#pragma once

#include <cmath>

// A value that moves evenly from frame to frame. Its numbers lie on a grid on which sums are exact, so a
// signal is the same however it is cut into blocks.
struct OxGlide {
    OxGlide(double value = 0) : Value(value) {}
    OxGlide(double from, double to, int frames) : Value(from)
    {
        if (from == to)
            return;
        Value = Round(from);
        Step = Round((to - from) / frames);
    }

    double operator[](int frame) const { return Value + frame * Step; }
    void Advance(int frames) { Value += frames * Step; }
    bool IsConstant() const { return Step == 0; }

    static double Round(double value) // the nearest multiple of 2^-40
    {
        double size = std::fabs(value);
        constexpr double Coarsest = 0x1p12; // whose neighbours are such multiples
        return std::copysign(size < Coarsest ? size + Coarsest - Coarsest : size, value);
    }

    double Value = 0, Step = 0;
};
