/*
 * Computes tables of one period for each signal shape, and step curves over 0..1. Get builds the
 * single shared instance during its first call, while BuildSine fills a caller's table without it.
 * Some tables are made from others, such as MoreHarmonics and the mirrored step curves, so the
 * order of the build calls matters.
 */
#include "shapes/ShapeLibrary.h"

#include "core/Random.h"
#include "values/Enums.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double Pi = std::numbers::pi;
constexpr int Size = OxShapeLibrary::TableSize;

// A rising quarter, its mirror image, and both again below zero.
template <class Quarter>
void BuildSymmetric(float* table, Quarter quarter)
{
    // Computes 2049 values for 8192 entries: i = 1 fills 1 and 4095, and negated 4097 and 8191.
    // The crest at i = 2048 is its own mirror image.
    for (int i = 0; i <= Size / 4; i++) {
        float value = (float)quarter(i / (Size / 4.0));
        table[i] = table[Size / 2 - i] = value;
        // For i = 0 the index Size - i would lie behind the table, and the zero crossing at Size /
        // 2 is already set.
        if (i > 0)
            table[Size / 2 + i] = table[Size - i] = -value;
    }
}

template <class Function>
void Build(float* table, int count, Function function)
{
    for (int i = 0; i < count; i++)
        table[i] = (float)function(i);
}

// A whole number ends the period where it began. A fractional one does not: 1.1 arrives at about
// 0.59 instead of 0.
double Harmonic(int index, double number)
{
    return std::sin(2 * Pi * index / Size * number);
}

} // namespace

// In the order of the indices in BuildStepCurves. The wobbles appear twice because two sets differ
// only in their power.
const char* const OxShapeLibrary::StepCurveNames[] = {
    "Default",         "Linear up",        "Linear down",
    "Sqr up",          "Sqr down",         "4th up",
    "4th down",        "SqrRoot up",       "SqrRoot down",
    "1/4th up",        "1/4th down",       "Sine up",
    "Sine down",       "Step left smooth", "Step right smooth",
    "Step left",       "Step right",       "Saw",
    "Saw down",        "Sine saw",         "Sine saw down",
    "Wobble 1",        "Wobble 2",         "Wobble 3",
    "Wobble 4",        "Wobble 1",         "Wobble 2",
    "Wobble 3",        "Wobble 4",         "Wobble 1 mirror",
    "Wobble 2 mirror", "Wobble 3 mirror",  "Wobble 4 mirror",
    "Wobble 1 mirror", "Wobble 2 mirror",  "Wobble 3 mirror",
    "Wobble 4 mirror"};

const OxShapeLibrary& OxShapeLibrary::Get()
{
    static const OxShapeLibrary library;
    return library;
}

void OxShapeLibrary::BuildSine(float* table)
{
    BuildSymmetric(table, [](double x) { return std::sin(Pi / 2 * x); });
}

OxShapeLibrary::OxShapeLibrary()
{
    BuildShapes();
    BuildStepCurves();
}

void OxShapeLibrary::BuildShapes()
{
    using Shape = OxSignalShape;
    // The power applies to the rising quarter alone, where the sine is not negative.
    // BuildSymmetric adds the sign afterwards, so even powers keep a negative half and roots never
    // meet a negative base.
    auto buildSine = [this](int shape, double power) {
        BuildSymmetric(Shapes[shape], [power](double x) { return std::pow(std::sin(Pi / 2 * x), power); });
    };
    BuildSymmetric(Shapes[Shape::Exponential], [](double x) { return x * x * x * x; });
    BuildSymmetric(Shapes[Shape::Triangle], [](double x) { return x; });
    buildSine(Shape::SinePower8, 8);
    buildSine(Shape::SinePower4, 4);
    buildSine(Shape::SineSquare, 2);
    BuildSine(Shapes[Shape::Sine]);
    buildSine(Shape::SineSquareRoot, 0.5);
    buildSine(Shape::Sine4Root, 0.2);

    // The levels add up to 0.9, and to 0.97 with the two added below, so neither table leaves
    // -1..1.
    Build(Shapes[Shape::Harmonics], Size,
          [](int i) { return 0.5 * Harmonic(i, 1) + 0.3 * Harmonic(i, 2) + 0.1 * Harmonic(i, 4); });
    Build(Shapes[Shape::MoreHarmonics], Size, [this](int i) {
        return Shapes[Shape::Harmonics][i] + 0.05 * Harmonic(i, 8) + 0.02 * Harmonic(i, 16);
    });
    Build(Shapes[Shape::Disharmonics], Size, [](int i) {
        // Rises from 0 to 1 over the first 1023 steps and falls likewise at the end. Without it
        // the fractional harmonics would leave a jump where the period repeats.
        double fade = std::min(1.0, std::min(i, Size - 1 - i) / 1023.0);
        return fade * (0.3 * Harmonic(i, 1) + 0.2 * Harmonic(i, 1.1) + 0.2 * Harmonic(i, 1.2) +
                       0.2 * Harmonic(i, 1.3) + 0.1 * Harmonic(i, 1.4));
    });
    Build(Shapes[Shape::Rectangle], Size, [](int i) {
        int inHalf = i % (Size / 2);
        // Each half starts and ends at 0 and needs 15 steps to reach full level, so the edges are
        // short ramps.
        double edge = std::min(1.0, std::min(inHalf, Size / 2 - 1 - inHalf) / 15.0);
        return i < Size / 2 ? edge : -edge;
    });
    Build(Shapes[Shape::Saw], Size, [](int i) { return 1 - (double)i / Size; });
    Build(Shapes[Shape::FullSaw], Size, [](int i) { return 1 - 2.0 * i / Size; });

    OxRandomState random;
    Build(Shapes[Shape::Noise], Size, [&](int) { return (random.Next() & 0x7FFF) * 2 / 32767.0 - 1; });
    // The unsigned product wraps around by definition, and the remainder 0..999999 is scaled to
    // -1..0.999998. It depends on i alone, so the table is the same each time.
    Build(Shapes[Shape::Mess], Size,
          [](int i) { return ((i * 1111917978u) ^ 0xCCDD1122u) % 1000000 * 0.000002 - 1; });
}

void OxShapeLibrary::BuildStepCurves()
{
    auto build = [this](int curve, auto function) {
        Build(StepCurves[curve], StepCurveSize,
              [=](int i) { return function((double)i / (StepCurveSize - 1)); });
    };
    auto mirror = [this](int curve, int source) {
        Build(StepCurves[curve], StepCurveSize,
              [=, this](int i) { return StepCurves[source][StepCurveSize - 1 - i]; });
    };
    build(0, [](double) { return 1; });
    build(1, [](double t) { return t; });
    build(3, [](double t) { return t * t; });
    build(5, [](double t) { return t * t * t * t; });
    build(7, [](double t) { return std::sqrt(t); });
    build(9, [](double t) { return std::pow(t, 0.25); });
    build(11, [](double t) { return 0.5 + 0.5 * std::sin(Pi * t - Pi / 2); });
    build(13, [](double t) { return std::pow(0.5 + 0.5 * std::cos(Pi * t - Pi / 2), 8); });
    build(15, [](double t) { return t < 0.5 ? 0 : 1; });
    // Curve 2 mirrors 1, and so on up to 16 from 15, so the odd curves must be complete before
    // this loop.
    for (int curve = 2; curve <= 16; curve += 2)
        mirror(curve, curve - 1);
    build(17, [](double t) { return 1 - std::abs(2 * t - 1); });
    build(18, [](double t) { return std::abs(2 * t - 1); });
    build(19, [](double t) { return 0.5 + 0.5 * std::sin(2 * Pi * t - Pi / 2); });
    build(20, [](double t) { return 0.5 - 0.5 * std::sin(2 * Pi * t - Pi / 2); });

    for (int set = 0; set < 2; set++) {
        double power = set ? 0.625 : 1.6;
        // Set 0 takes curves 21 to 24 with their mirror images at 29 to 32, set 1 takes 25 to 28
        // and 33 to 36.
        int first = 21 + 4 * set;
        build(first, [=](double t) { return std::pow(t, power); });
        // Repeats the curve count times with rising tops: of two repetitions the first ends near
        // 0.9, the second near 1.
        for (int count = 2; count <= 4; count++)
            build(first + count - 1,
                  [=](double t) { return std::pow(std::fmod(count * t, 1), power) * (0.8 + 0.2 * t); });
        for (int i = 0; i < 4; i++)
            mirror(first + 8 + i, first + i);
    }
}
