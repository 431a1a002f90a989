#pragma once

#include "shapes/CurveCoefficients.h"
#include "shapes/FastMath.h"

// The curves between two points of an envelope. Each is a plain record with Evaluate(x) and, where it has
// an exact one, GetSlope(x).
namespace OxEnvelopeItems {

struct Segment {
    double x0, y0, x1, y1;
    double c; // curvature
};

using ItemConstant = OxPolynomial<0>;
using ItemLinear = OxPolynomial<1>;
using ItemQuadratic = OxQuadraticCoefficients;
using ItemCubic = OxCubicCoefficients;
using ItemFourthOrder = OxQuarticCoefficients;
using ItemBezier = OxBezierCoefficients;

// A superellipse: the slowest and most flexible one.
struct ItemExponencial {
    explicit ItemExponencial(const Segment& s)
        : x0(s.x0), scale(1 / (s.x1 - s.x0)), y0(s.y0), height(s.y1 - s.y0), exponent(std::exp(3 * s.c)),
          root(1 / exponent)
    {
    }
    double Evaluate(double x) const
    {
        double t = (x - x0) * scale;
        double rest = 1 - OxFastPower(t > 0 ? t : 0, exponent);
        return y0 + height * (1 - OxFastPower(rest > 0 ? rest : 0, root));
    }

    double x0, scale, y0, height, exponent, root;
};

struct ItemDouble {
    explicit ItemDouble(const Segment& s) : middle((s.x0 + s.x1) / 2)
    {
        double y = (s.y0 + s.y1) / 2;
        first.SetCurvature(s.x0, s.y0, middle, y, s.c);
        second.SetCurvature(middle, y, s.x1, s.y1, -s.c);
    }
    double Evaluate(double x) const { return x < middle ? first.Evaluate(x) : second.Evaluate(x); }

    OxQuarticCoefficients first, second;
    double middle;
};

// Patterns repeat `count` times. The whole number of the period is kept below its end, which rounding may
// otherwise reach too early.
struct ItemStairs {
    ItemStairs(const Segment& s, int count)
        : x0(s.x0), scale(count / (s.x1 - s.x0)), y0(s.y0), height((s.y1 - s.y0) / count), last(count - 1)
    {
    }
    double Evaluate(double x) const { return y0 + std::min((int)((x - x0) * scale), last) * height; }
    double GetSlope(double) const { return 0; }

    double x0, scale, y0, height;
    int last;
};

struct ItemPulses {
    ItemPulses(const Segment& s, int count)
        : x0(s.x0), scale(2 * count / (s.x1 - s.x0)), first(s.c > 1e-20 ? s.y1 : s.y0),
          second(s.c > 1e-20 ? s.y0 : s.y1), last(2 * count - 1)
    {
    }
    double Evaluate(double x) const { return std::min((int)((x - x0) * scale), last) & 1 ? second : first; }
    double GetSlope(double) const { return 0; }

    double x0, scale, first, second;
    int last;
};

// Runs from one end value to the other, a negative curvature exchanges them.
struct Wave {
    Wave(const Segment& s, double periods)
        : x0(s.x0), scale(periods / (s.x1 - s.x0)), from(s.c < 0 ? s.y1 : s.y0),
          height(s.c < 0 ? s.y0 - s.y1 : s.y1 - s.y0)
    {
    }

    double x0, scale, from, height;
};

struct ItemSaw : Wave {
    ItemSaw(const Segment& s, int count) : Wave(s, count), last(count - 1) {}
    double Evaluate(double x) const
    {
        double period = (x - x0) * scale;
        return from + height * (period - std::min((int)period, last));
    }

    int last;
};

struct ItemTriangles : Wave {
    ItemTriangles(const Segment& s, int count) : Wave(s, count - 0.5) {}
    double Evaluate(double x) const
    {
        double period = (x - x0) * scale;
        return from + height * (1 - std::abs(2 * (period - (int)period) - 1));
    }
};

struct ItemSines : Wave {
    ItemSines(const Segment& s, int count) : Wave(s, count - 0.5) {}
    double Evaluate(double x) const
    {
        double period = (x - x0) * scale;
        double fromCrest = std::abs(period - (int)period - 0.5);
        return from + height * (0.5 + 0.5 * OxSineOfQuarterTurn(0.25 - fromCrest));
    }
};

} // namespace OxEnvelopeItems
