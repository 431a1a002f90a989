/*
 * Checks that envelope points keep their order and distance when clamped, come back from a
 * document as they were stored, take usable values from odd input and describe their curvature in
 * text. The helpers build the envelopes for a table of clamping cases. The storing tests share XML
 * items between writing, where the context starts with true, and reading, where it starts with
 * false.
 */
#include "shapes/Envelope.h"
#include "core/StoreContext.h"

#include <gtest/gtest.h>

namespace {

OxEnvelope MakeEnvelope(std::initializer_list<OxEnvelopePoint> points)
{
    OxEnvelope envelope;
    for (const OxEnvelopePoint& point : points)
        envelope.Points.Add(point);
    return envelope;
}

// ClampPoints leaves such a point where it is and shifts the ordinary ones around it.
OxEnvelopePoint Fixed(double x)
{
    OxEnvelopePoint point(x, 0);
    point.Flags |= OxEnvelopePoint::EndPoint;
    return point;
}

void ExpectX(const OxEnvelope& envelope, std::initializer_list<double> expected)
{
    // A failed ASSERT leaves this function, so the loop below can't index behind the last point.
    ASSERT_EQ(envelope.Points.GetCount(), (int)expected.size());
    int i = 0;
    for (double x : expected)
        EXPECT_DOUBLE_EQ(envelope.Points[i++].x, x);
}

} // namespace

TEST(Envelope, ClampPointsSeparatesAndSorts)
{
    // EXPECT_DOUBLE_EQ allows four steps of rounding, about 4e-16 near 0.5, so a missing gap would
    // be noticed.
    constexpr double Gap = 1e-10;
    // Colliding ordinary points give way to the left: two at 0.5 end at 0.5 - Gap and 0.5, and 0.5
    // followed by 0.3 is pulled down to 0.3 - Gap. Behind a fixed point they move right instead.
    // Fixed points are sorted, and -1 is raised to 0.
    struct {
        OxEnvelope envelope;
        std::initializer_list<double> expected;
    } cases[] = {
        {MakeEnvelope({{0.5, 0}, {0.5, 0}}), {0.5 - Gap, 0.5}},
        {MakeEnvelope({Fixed(0.5), {0.5, 0}, {0.5, 0}}), {0.5, 0.5 + Gap, 0.5 + 2 * Gap}},
        {MakeEnvelope({{0, 0}, {0.5, 0}, {0.3, 0}, {1, 0}}), {0, 0.3 - Gap, 0.3, 1}},
        {MakeEnvelope({Fixed(0), Fixed(1), {2, 0}}), {0, 1}}, // no room behind the end
        {MakeEnvelope({Fixed(0.7), Fixed(0.2), Fixed(-1)}), {0, 0.2, 0.7}},
    };
    for (auto& c : cases) {
        c.envelope.ClampPoints();
        ExpectX(c.envelope, c.expected);
    }
}

TEST(Envelope, PointsAreStoredByTheirDifferences)
{
    OxEnvelopePoint curved(0.25, -1, 0.5);
    curved.Type = OxEnvelopePointType::Sines;
    curved.Flags = OxEnvelopePoint::Selected;
    curved.SmoothX1 = 0.3;
    curved.SmoothX2 = 0.8;
    OxEnvelope envelope(0, 1, -2, 2);
    envelope.Points.Add({});
    envelope.Points.Add(curved);

    OxXMLItem document;
    envelope.Store({true, document});
    envelope.Store({true, document}); // replaces the points
    ASSERT_EQ(document.GetChildren().GetCount(), 2);
    // Of a default point just the flags are written.
    EXPECT_EQ(document.GetChildren()[0]->GetAttributes().GetCount(), 1);
    EXPECT_EQ(document.GetChildren()[0]->GetAttribute("Flags"), "12");

    OxEnvelope loaded(0, 1, -2, 2);
    loaded.Store({false, document});
    ASSERT_EQ(loaded.Points.GetCount(), 2);
    const OxEnvelopePoint& point = loaded.Points[1];
    EXPECT_EQ(point.x, 0.25);
    EXPECT_EQ(point.y, -1);
    EXPECT_EQ(point.c, 0.5);
    EXPECT_EQ(point.Type, OxEnvelopePointType::Sines);
    EXPECT_EQ(point.Flags, OxEnvelopePoint::Selected);
    EXPECT_EQ(point.SmoothX2, 0.8);
    EXPECT_EQ(loaded.MaxY, 2);

    // Without replacing, two calls leave four nodes in the document. Loading these adds them to
    // the two points in the list, which makes six.
    StorePointList({true, document}, envelope.Points, "Node", false);
    StorePointList({true, document}, envelope.Points, "Node", false);
    StorePointList({false, document}, loaded.Points, "Node", false);
    EXPECT_EQ(loaded.Points.GetCount(), 6); // behind those that were there
    // Replacing drops all six and takes the two points that Store has written.
    StorePointList({false, document}, loaded.Points, "Point", true);
    EXPECT_EQ(loaded.Points.GetCount(), 2);
}

TEST(Envelope, LoadsOldAndInvalidPoints)
{
    OxXMLItem item;
    // The old attribute sets bit 1 on top of the default flags: 12 + 1 = 13.
    item.SetAttribute("fixed", 1);
    item.SetAttribute("c", 3);
    item.SetAttribute("cx", -7);
    item.SetAttribute("Type", "none of them");
    OxEnvelopePoint point;
    point.Store({false, item});
    EXPECT_EQ(point.Flags, 13);
    EXPECT_EQ(point.c, 1);
    EXPECT_EQ(point.cx, -1);
    EXPECT_EQ(point.Type, OxEnvelopePointType::Mode1);

    item.RemoveAttribute("Type"); // the default depends on the curvature
    point.Store({false, item});
    EXPECT_EQ(point.Type, OxEnvelopePointType::Mode3);
}

TEST(Envelope, CurvatureTexts)
{
    // The sign shows in percentages but not in counts: -0.333 gives "-33%", while -0.5 still gives
    // 16 stairs. Where both curvatures count, cx comes first.
    struct {
        int type;
        double c;
        const char* text;
    } cases[] = {
        {OxEnvelopePointType::Mode2, -0.333, "-33%"},
        {OxEnvelopePointType::Free1, 0.25, "50% x 25%"},
        {OxEnvelopePointType::Smooth1, 1, ""},
        {OxEnvelopePointType::Stairs, 0.1, "1 stair"},
        {OxEnvelopePointType::Stairs, -0.5, "16 stairs"},
        {OxEnvelopePointType::Saw, 1, "64 teeth"},
    };
    for (auto& c : cases) {
        OxEnvelopePoint point(0, 0, c.c);
        point.Type = c.type;
        point.cx = 0.5;
        EXPECT_EQ(point.GetCurvatureText(), c.text);
    }
}
