#include "core/Library.h"
#include "gui/TestWindow.h"
#include "gui/controls/Button.h"
#include "gui/graphs/EnvelopeEditor.h"

#include <cmath>

namespace {
struct EnvelopeGraph : testing::Test {
    EnvelopeGraph()
    {
        envelope.AddEndPoints(0, 1);
        graph.SetEnvelope(&envelope);
        graph.OnChange.AddHandler(&log, &TestLog::OnNotify);
        editor->AddGraph(&graph);
        window.SetClientControl(editor);
        window.RealizeWindow();
    }
    OxControl::Point At(double x, double y) const
    {
        return {(int)std::lround(editor->GetScaleX(0, 1).ToPixel(x)),
                (int)std::lround(editor->GetScaleY(0, 1).ToPixel(y))};
    }
    void Drag(OxControl::Point from, OxControl::Point to, uint8_t modifiers = 0)
    {
        window.Mouse(OxSystemEvent::LeftButtonDown, *editor, from, modifiers);
        window.Mouse(OxSystemEvent::MouseMove, *editor, to, modifiers);
        window.Mouse(OxSystemEvent::LeftButtonUp, *editor, to, modifiers);
    }
    void DoubleClick(OxControl::Point point)
    {
        window.Mouse(OxSystemEvent::LeftDoubleClick, *editor, point);
        window.Mouse(OxSystemEvent::LeftButtonUp, *editor, point);
    }
    void Add(double x, double y) { envelope.Points.Insert(envelope.Points.GetCount() - 1, {x, y}); }

    TestWindow window;
    TestLog log;
    OxEnvelope envelope;
    OxEnvelopeGraph graph;
    OxGraphEditor* editor = new OxGraphEditor(&window, "graph");
};

TEST_F(EnvelopeGraph, MovesPointsWithinTheirLimits)
{
    Add(0.5, 0.5);
    Drag(At(0.5, 0.5), At(0.75, 0.25));
    EXPECT_NEAR(envelope.Points[1].x, 0.75, 0.01);
    EXPECT_NEAR(envelope.Points[1].y, 0.25, 0.01);
    EXPECT_EQ(log.Take(), "changed");

    Drag(At(0, 0), At(0.5, 0.3)); // an end stays at its end
    EXPECT_EQ(envelope.Points[0].x, 0);
    EXPECT_NEAR(envelope.Points[0].y, 0.3, 0.01);

    Drag(At(0.75, 0.25), At(3, 5)); // nothing leaves the ranges, or its place between the others
    ASSERT_EQ(envelope.Points.GetCount(), 3);
    EXPECT_LT(envelope.Points[1].x, 1);
    EXPECT_EQ(envelope.Points[1].y, 1);

    envelope.Points[1].SetFlag(OxEnvelopePoint::Locked, true);
    double y = envelope.Points[1].y;
    Drag(At(envelope.Points[1].x, y), At(0.5, 0.1));
    EXPECT_EQ(envelope.Points[1].y, y);
}

TEST_F(EnvelopeGraph, MovesTheSelectionTogether)
{
    Add(0.2, 0.8);
    Add(0.4, 0.6);
    Drag(At(0.1, 0.95), At(0.5, 0.55)); // a band around both
    EXPECT_EQ(envelope.CountSelected(), 2);
    EXPECT_EQ(log.Take(), "");
    OxControl::Point from = At(0.4, 0.6), to = from + OxControl::Point{100, 0};
    Drag(from, to, OxSystemEvent::Shift);
    EXPECT_NEAR(envelope.Points[2].x, 0.41, 1e-9); // finely
    EXPECT_NEAR(envelope.Points[1].x, 0.21, 1e-9);
    window.Key(OxKey::Delete);
    EXPECT_EQ(envelope.Points.GetCount(), 2);
}

// Neither the others give way nor the moved ones come closer to each other.
TEST_F(EnvelopeGraph, MovedPointsKeepTheirDistances)
{
    for (auto [x, y] : {std::pair(0.2, 0.5), {0.3, 0.8}, {0.5, 0.5}, {0.8, 0.5}})
        Add(x, y);
    Drag(At(0.5, 0.5), At(0.1, 0.5));
    ASSERT_EQ(envelope.Points.GetCount(), 6);
    EXPECT_EQ(envelope.Points[1].x, 0.2);
    EXPECT_EQ(envelope.Points[2].x, 0.3);
    EXPECT_NEAR(envelope.Points[3].x, 0.3, 1e-6);

    envelope.Points[3] = {0.5, 0.5};
    envelope.Points[2].SetFlag(OxEnvelopePoint::Selected, true);
    envelope.Points[3].SetFlag(OxEnvelopePoint::Selected, true);
    for (OxControl::Point to : {At(-1, 2), At(2, -1)}) {
        Drag(At(envelope.Points[3].x, envelope.Points[3].y), to);
        EXPECT_NEAR(envelope.Points[3].x - envelope.Points[2].x, 0.2, 1e-6);
        EXPECT_NEAR(envelope.Points[3].y - envelope.Points[2].y, -0.3, 1e-6);
        EXPECT_EQ(envelope.Points[1].x, 0.2);
        EXPECT_EQ(envelope.Points[4].x, 0.8);
    }
}

TEST_F(EnvelopeGraph, AddsAndTakesBackWithDoubleClicks)
{
    DoubleClick(At(0.5, 0.9));
    ASSERT_EQ(envelope.Points.GetCount(), 3);
    envelope.Points[0].c = 0.5;
    OxControl::Point circle = At(0.25, envelope.GetValue(0.25));
    DoubleClick(circle);
    EXPECT_EQ(envelope.Points[0].c, 0);
    window.Mouse(OxSystemEvent::MouseWheel, *editor, At(0.5, 0.9), 0, 360);
    EXPECT_NEAR(envelope.Points[1].SmoothX1, 0.15, 1e-9);
    DoubleClick(At(0.5, 0.9));
    EXPECT_EQ(envelope.Points.GetCount(), 2);
    DoubleClick(At(0, 0)); // ends stay
    EXPECT_EQ(envelope.Points.GetCount(), 2);

    Add(0.5, 0.9);
    envelope.Points[1].SetFlag(OxEnvelopePoint::Locked, true);
    DoubleClick(At(0.5, 0.9));
    window.Mouse(OxSystemEvent::MouseWheel, *editor, At(0.5, 0.9), 0, 360);
    ASSERT_EQ(envelope.Points.GetCount(), 3);
    EXPECT_EQ(envelope.Points[1].SmoothX1, 0);
}

TEST_F(EnvelopeGraph, DrawsOverWhatIsThere)
{
    envelope.DrawingMode = true;
    Add(0.5, 1);
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(0.25, 0.5));
    for (double x = 0.25; x < 0.8; x += 0.02)
        window.Mouse(OxSystemEvent::MouseMove, *editor, At(x, 0.5));
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(0.8, 0.5));
    for (double x : {0.26, 0.5, 0.75})
        EXPECT_NEAR(envelope.GetValue(x), 0.5, 0.01);
    EXPECT_EQ(envelope.Points.GetCount(), 4) << "a straight line needs two points";
    DoubleClick(At(0.9, 0.5)); // two quick taps
    DoubleClick(At(0.9, 0.5));
    EXPECT_EQ(envelope.Points.GetCount(), 5);
}

TEST_F(EnvelopeGraph, KeepsToTheLimitsOfItsOwner)
{
    graph.isLive = false;
    graph.minPoints = 3;
    graph.maxPoints = 4;
    for (double x : {0.3, 0.6, 0.8})
        DoubleClick(At(x, 0.9));
    ASSERT_EQ(envelope.Points.GetCount(), 4);
    for (double x : {0.3, 0.6})
        DoubleClick(At(x, 0.9));
    ASSERT_EQ(envelope.Points.GetCount(), 3);
    log.Take();

    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(0.6, 0.9));
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(0.5, 0.5));
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(0.4, 0.5));
    EXPECT_EQ(log.Take(), "");
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(0.4, 0.5));
    EXPECT_EQ(log.Take(), "changed");
    window.Mouse(OxSystemEvent::MouseWheel, *editor, At(0.4, 0.5), 0, 360);
    EXPECT_EQ(log.Take(), "changed");
}

// The menu of what is under the mouse, and what opens from there.
TEST_F(EnvelopeGraph, HasAMenu)
{
    Add(0.1, 0.5);
    Add(0.2, 0.7);
    OxLibraryInitializeOnce(); // windows keep their places in files
    OxControl* menu = nullptr;
    auto open = [&](OxControl::Point point) {
        window.Mouse(OxSystemEvent::RightButtonDown, *editor, point);
        window.Mouse(OxSystemEvent::RightButtonUp, *editor, point);
        menu = window.GetActiveModal();
        ASSERT_TRUE(menu);
    };
    auto click = [&](OxControl* in, const char* id) {
        for (OxControl* control : in->GetChildren())
            if (control->GetID() == id) {
                static_cast<OxButton*>(control)->Click({});
                OxGetEventProcessor().Run();
                return;
            }
        ADD_FAILURE() << "no button " << id;
    };

    open(At(0.2, 0.7));
    EXPECT_EQ(menu->GetCaption(), "Point properties");
    open(At(0.8, 0.1));
    EXPECT_EQ(menu->GetCaption(), "Properties of all points");
    click(menu, "Distribute");
    EXPECT_NEAR(envelope.Points[1].x, 1 / 3.0, 1e-9);
    EXPECT_NEAR(envelope.Points[2].x, 2 / 3.0, 1e-9);
    EXPECT_EQ(log.Take(), "changed");
    click(menu, "Clear");
    EXPECT_EQ(envelope.Points.GetCount(), 2); // the ends
    EXPECT_FALSE(window.GetActiveModal());

    open(At(0.8, 0.1));
    click(menu, "StepSequencer");
    OxControl* sequencer = window.GetActiveModal();
    ASSERT_TRUE(sequencer);
    click(sequencer, "okbutton");
    ASSERT_EQ(envelope.Points.GetCount(), 8);
    EXPECT_NEAR(envelope.Points[3].x, 3 / 8.0, 1e-9);
    EXPECT_EQ(envelope.GetValue(0.99), 0);
}

TEST_F(EnvelopeGraph, KnowsWhichPresetsLookAlikeHere)
{
    OxXMLItem preset;
    graph.StorePresetElement(preset, 0, nullptr, true);
    OxContentDataRef content;
    EXPECT_TRUE(graph.GetPresetContent(preset, content, editor));
    EXPECT_FALSE(content.IsEmpty());
    OxEnvelope higher(0, 1, 0, 4);
    graph.SetEnvelope(&higher);
    EXPECT_FALSE(graph.GetPresetContent(preset, content, editor));
    EXPECT_TRUE(graph.LoadPresetElement(preset, nullptr));
    EXPECT_EQ(higher.Points.GetCount(), 2);
}
} // namespace
