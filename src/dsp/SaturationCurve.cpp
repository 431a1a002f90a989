/*
 * Bends samples with one of eight shapes. Setup picks the shape by its number, works out the
 * scales and stores a pointer to the loop compiled for it, so it must come before Process, which
 * calls through that pointer. Process leaves the glides where they are, so that the channels of a
 * block get the same ramps until Advance moves them on.
 */
#include "dsp/SaturationCurve.h"

#include <algorithm>
#include <cmath>

namespace {
// For the shapes here, In * Out times the slope at 0 is 1, so the curve leaves the threshold as
// steeply as the straight part arrives there. A new shape has to keep to this, or there will be a
// kink.
struct Line {
    static constexpr double In = 1, Out = 1;
    static double Get(double u) { return u; }
};
struct Sine {
    static constexpr double In = 1.5707963267948966, Out = 0.6366197723675814;
    static double Get(double u) { return std::sin(u); }
};
struct Polynomial {
    static constexpr double In = 1.1941918983186133, Out = 0.837386354243376;
    static double Get(double u)
    {
        // The result is u - 0.15u² - 0.15u³, which is flat at u = In, so the curve meets the
        // constant level above full scale without a corner.
        double b = -0.15 * u * u;
        return u * b + (u + b);
    }
};
struct Parabola {
    static constexpr double In = 1, Out = 0.5;
    // The slope at 0 is 2 here, hence an Out of 0.5.
    static double Get(double u) { return 1 - (u - 1) * (u - 1); }
};
struct Rational {
    static constexpr double In = 1, Out = 1;
    static double Get(double u) { return u / (u * u + 1); }
};
struct Tangent {
    static constexpr double In = 3.141592653589793, Out = 0.3183098861837907;
    static double Get(double u) { return std::tanh(u); }
};
struct RationalTangent {
    static constexpr double In = 3, Out = 0.3333333333333333;
    static double Get(double u) { return u * (u * u + 27) / (9 * u * u + 27); }
};
struct Arctangent {
    static constexpr double In = 6.283185307179586, Out = 0.15915494309189535;
    static double Get(double u) { return std::atan(u); }
};
} // namespace

void OxSaturationCurve::Setup(int type, double newThreshold)
{
    threshold = newThreshold;
    switch (type) {
    case 0:
        return SetShape<Sine>();
    case 1:
        return SetShape<Polynomial>();
    case 2:
        return SetShape<Parabola>();
    case 3:
        return SetShape<Rational>();
    case 4:
        return SetShape<Tangent>();
    case 5:
        return SetShape<RationalTangent>();
    case 6:
        return SetShape<Arctangent>();
    default:
        return SetShape<Line>();
    }
}

template <class Shape>
void OxSaturationCurve::SetShape()
{
    // With threshold 1 there is no range to bend: outputScale becomes 0 and normalise 1, which
    // leaves a hard clip.
    double range = 1 - threshold;
    inputScale = (range == 0 ? 1 : 1 / range) * Shape::In;
    outputScale = range * Shape::Out;
    // The sine with threshold 0.5 gives 1 / (1 * 0.318 + 0.5) = 1.222. This multiplies the
    // straight part as well, so 0.25 is bent to 0.306.
    normalise = 1 / (Shape::Get(range * inputScale) * outputScale + threshold);
    RunShape = Run<Shape>;
}

template <class Shape>
void OxSaturationCurve::Run(const OxSaturationCurve& curve, float* out, const float* source, int n)
{
    OxSaturationCurve c = curve;
    auto bend = [&c](double dry, double wetShare, double dryShare, double asymmetry) {
        double size = std::fabs(dry);
        double excess = size < c.threshold ? 0 : size - c.threshold; // the curve starts at 0
        double bent = (Shape::Get(excess * c.inputScale) * c.outputScale + (size - excess)) * c.normalise;
        bent = std::copysign(size < 1 ? bent : 1, dry);
        // Its square has the same sign in both halves of a wave, which makes the harmonics even.
        // With AsymmetryEnd 1 it is 0 from full scale on; with 0.5 the square stays at (1 - 0.5)²
        // = 0.25 there.
        double difference = bent - std::clamp(dry, -c.AsymmetryEnd, c.AsymmetryEnd);
        return float((bent + difference * difference * asymmetry) * wetShare + dry * dryShare);
    };
    if (c.Wet.IsConstant() && c.Dry.IsConstant() && c.Asymmetry.IsConstant())
        for (int i = 0; i < n; i++)
            out[i] = bend(source[i], c.Wet.Value, c.Dry.Value, c.Asymmetry.Value);
    else
        for (int i = 0; i < n; i++)
            out[i] = bend(source[i], c.Wet[i], c.Dry[i], c.Asymmetry[i]);
}

void OxSaturationCurve::Process(float* out, const float* source, int n) const
{
    RunShape(*this, out, source, n);
}

void OxSaturationCurve::Advance(int frames)
{
    Wet.Advance(frames);
    Dry.Advance(frames);
    Asymmetry.Advance(frames);
}
