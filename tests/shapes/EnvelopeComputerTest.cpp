/*
 * Checks how envelopes are evaluated: the curve of each segment, positions outside the range,
 * rendering in blocks and the smoothing between segments. GetValueSequential keeps its place and
 * expects rising positions, so a computer is rewound before it goes back. GetValue on the envelope
 * serves for single positions.
 */
#include "shapes/EnvelopeComputer.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

using Type = OxEnvelopePointType;

// One segment from (x0, 0) to (x0 + width, 1).
OxEnvelope MakeSegment(int type, double c, double cx = 0, double x0 = 0, double width = 1)
{
    // The left point of a segment decides its curve, so type and curvature go to the first point
    // only.
    OxEnvelope envelope(x0, x0 + width, 0, 1);
    envelope.AddEndPoints(0, 1);
    envelope.Points[0].Type = type;
    envelope.Points[0].c = c;
    envelope.Points[0].cx = cx;
    return envelope;
}

} // namespace

TEST(EnvelopeComputer, SegmentsHaveTheirShapes)
{
    // Some values follow from others. Double1 is Mode2 twice at half size: 0.28125 / 2 = 0.140625
    // at 0.25, and 1 - 0.140625 = 0.859375 at 0.75. Saw has 4 teeth: 0.3125 * 4 = 1.25, of which
    // 0.25 remains, or 0.75 when it falls. Triangles and Sines need 4 rises and 3 falls to end at
    // 1, so their first peak lies at 1/7.
    struct {
        int type;
        double c, cx, x, y;
    } cases[] = {
        {Type::Mode1, 0.5, 0, 0.5, 0.375},
        {Type::Mode2, 0.5, 0, 0.5, 0.28125},
        {Type::Mode2, -0.5, 0, 0.5, 0.71875}, // the same, turned by half a turn
        {Type::Mode2, 0, 0, 0.3, 0.3},
        {Type::Mode3, 0.5, 0, 0.5, 1 - std::pow(1 - std::pow(0.5, std::exp(1.5)), std::exp(-1.5))},
        {Type::Free1, 1, -1, 0.25, 0.75}, // x = t^2, y = 2t - t^2
        {Type::Free1, 1, 0, 0.5, 0.75},
        {Type::Double1, 0.5, 0, 0.25, 0.140625},
        {Type::Double1, 0.5, 0, 0.75, 0.859375},
        {Type::Smooth1, 0, 0, 0.5, 0.5},
        {Type::Stairs, 0.25, 0, 0.99, 0.75}, // 4 stairs
        {Type::Stairs, 0.15, 0, 0.99, 0},    // a single one
        {Type::Pulses, 0.25, 0, 0.1, 1},
        {Type::Pulses, -0.25, 0, 0.1, 0},
        {Type::Saw, 0.25, 0, 0.3125, 0.25},
        {Type::Saw, -0.25, 0, 0.3125, 0.75},
        {Type::Triangles, 0.25, 0, 1.0 / 7, 1},
        {Type::Sines, 0.25, 0, 0.5 / 7, 0.5},
        {Type::Sines, 0.25, 0, 1.0 / 7, 1},
    };
    for (auto& c : cases)
        EXPECT_NEAR(MakeSegment(c.type, c.c, c.cx).GetValue(c.x), c.y, 1e-9)
            << "type " << c.type << ", curvature " << c.c;
}

TEST(EnvelopeComputer, HoldsItsEndsAndAnyPosition)
{
    double infinity = std::numeric_limits<double>::infinity();
    OxEnvelopeComputer computer(MakeSegment(Type::Mode1, 0.5));
    // Neither a position past the end nor one that isn't a number may spoil the state: the end
    // value must still come out afterwards.
    for (double x : {-1.0, 0.5, infinity, std::nan("")})
        computer.GetValueSequential(x);
    EXPECT_EQ(computer.GetValueSequential(1), 1);
    computer.Rewind(-infinity);
    EXPECT_EQ(computer.GetValueSequential(-5), 0);
    // Without any points the middle of the range from 2 to 4 is returned.
    EXPECT_EQ(OxEnvelope(0, 1, 2, 4).GetValue(0.5), 3);
}

// Envelopes over time in samples lie far from 0, with short segments.
TEST(EnvelopeComputer, IsExactFarFromZero)
{
    for (int type = 0; type < Type::GetCount(); type++) {
        // From 2^24 on, a float can't hold every whole number, so the position has to be made
        // relative to the segment in double precision.
        OxEnvelope near = MakeSegment(type, 0.4, 0.3), far = MakeSegment(type, 0.4, 0.3, 1 << 24, 64);
        for (double x : {0.03125, 0.40625, 0.96875})
            EXPECT_NEAR(far.GetValue((1 << 24) + 64 * x), near.GetValue(x), 1e-6) << "type " << type;
    }
}

TEST(EnvelopeComputer, RendersWhatItEvaluates)
{
    OxEnvelope envelope;
    // One point more than there are types, so each type gets a segment. Every fourth point is
    // smoothed, with the two kinds of smoothing in turn.
    for (int i = 0; i <= Type::GetCount(); i++) {
        OxEnvelopePoint point(i / 12.0, i % 3 / 2.0, 0.3);
        point.Type = i % Type::GetCount();
        point.SmoothX1 = i % 4 ? 0 : 0.5;
        point.SmoothingType = i / 4 % 2;
        envelope.Points.Add(point);
    }
    constexpr int Count = 1001;
    // Runs from -0.1 to about 1.1, so that the values held beyond both ends are rendered too.
    constexpr double Start = -0.1, Step = 1.2 / Count;
    static double doubles[Count];
    static float floats[Count];
    OxEnvelopeComputer computer(envelope), single(envelope);
    computer.RenderDouble(doubles, Start, Step, Count);
    computer.Rewind(Start);
    computer.RenderFloat(floats, Start, Step, Count);
    for (int i = 0; i < Count; i++) {
        ASSERT_NEAR(doubles[i], single.GetValueSequential(Start + i * Step), 1e-12) << i;
        ASSERT_EQ(floats[i], (float)doubles[i]) << i;
    }

    // 379 and 1001 have no common factor, so each position occurs once, in leaps back and forth.
    // Map overwrites the positions with values, hence the copy in doubles.
    for (int i = 0; i < Count; i++)
        floats[i] = float(Start + i * 379 % Count * Step);
    std::copy_n(floats, Count, doubles);
    computer.Map(floats, Count);
    for (int i = 0; i < Count; i++) {
        single.Rewind(doubles[i]);
        ASSERT_EQ(floats[i], (float)single.GetValueSequential(doubles[i])) << i;
    }
}

TEST(EnvelopeComputer, SmoothingJoinsWithoutJumpOrCorner)
{
    for (int mode : {OxEnvelopeSmoothingType::Mode1, OxEnvelopeSmoothingType::Mode2}) {
        OxEnvelope envelope;
        envelope.AddEndPoints(0, 0);
        envelope.Points.Insert(1, {0.5, 1});
        envelope.Points[1].SmoothX1 = 1;
        envelope.Points[1].SmoothingType = mode;
        OxEnvelopeComputer computer(envelope);
        EXPECT_NEAR(computer.GetValueSequential(0.25), 0.5, 1e-12);
        EXPECT_LT(computer.GetValueSequential(0.5), 0.8);
        // The line rises by 1 over 0.5, a slope of 2, and falls with -2. An unsmoothed corner
        // would change the slope by 4 at once; here a step of a thousandth may change it by 0.02.
        double previous = 0, slope = 2;
        computer.Rewind(0);
        for (int i = 1; i <= 1000; i++) {
            double value = computer.GetValueSequential(i / 1000.0);
            double newSlope = (value - previous) * 1000;
            EXPECT_NEAR(newSlope, slope, 0.02) << i;
            slope = newSlope;
            previous = value;
        }
    }
}

// The tangents of some curves are endless where they end or jump.
TEST(EnvelopeComputer, StaysNearItsRangeBesideSteepCurves)
{
    for (int steep : {Type::Mode3, Type::Free1, Type::Saw, Type::Pulses})
        for (double curvature : {-1.0, -0.4, 0.4, 1.0})
            for (double smoothing : {0.0, 0.5, 1.0})
                for (bool steepFirst : {false, true}) {
                    OxEnvelope envelope;
                    envelope.AddEndPoints(0, 0.5);
                    envelope.Points.Insert(1, {0.5, 1, curvature});
                    envelope.Points[0].c = curvature;
                    envelope.Points[0].Type = steepFirst ? steep : Type::Smooth1;
                    envelope.Points[1].Type = steepFirst ? Type::Smooth1 : steep;
                    envelope.Points[1].SmoothX1 = smoothing;
                    // Also picks the kind of smoothing, 0 or 1, so each kind meets the steep curve
                    // on one side of the joint.
                    envelope.Points[1].SmoothingType = steepFirst;
                    OxEnvelopeComputer computer(envelope);
                    for (int i = 0; i <= 1000; i++)
                        ASSERT_NEAR(computer.GetValueSequential(i / 1000.0), 0.5, 3)
                            << steep << ' ' << curvature << ' ' << smoothing << ' ' << i;
                }
}
