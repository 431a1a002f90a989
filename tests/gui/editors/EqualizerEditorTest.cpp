/*
 * Edits an equalizer through its graph with mouse events and checks the bands, the notifications
 * and the pixels drawn. The fixture connects processor, window and editor; points are given as
 * frequency and gain and turned into pixels by the editor's own scales. Input changes the bands of
 * the processor directly, so tests read them there. Checks on dragged values allow for the
 * rounding to whole pixels. Buttons, a list and a settings window are then tied to single bands
 * and must follow them.
 */
#include "gui/editors/EqualizerEditor.h"
#include "core/Library.h"
#include "gui/TestWindow.h"
#include "gui/controls/ValueButton.h"
#include "gui/lists/ListBox.h"

#include <cmath>

namespace {
// The processor is declared first because the editor is built with a reference to it, and so it
// also outlives the window. The editor needs the window as its parent and comes last.
struct EqualizerEditor : testing::Test {
    EqualizerEditor()
    {
        equalizer.Prepare(48000);
        window.SetClientControl(editor);
        window.RealizeWindow();
    }
    // The frequency axis is logarithmic, so 100 lies at 2 and 1000 at 3, while gain is linear. The
    // scales follow the size of the editor, so this holds only once the window is laid out.
    OxControl::Point At(double frequency, double gain) const
    {
        return {(int)std::lround(editor->GetScaleX(OxEqualizerBase::MinX, OxEqualizerBase::MaxX)
                                     .ToPixel(std::log10(frequency))),
                (int)std::lround(
                    editor->GetScaleY(-OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain).ToPixel(gain))};
    }
    // Sends the single click that comes before a double click, too. No release follows the second
    // press, so a test can go on to drag.
    void DoubleClick(OxControl::Point at)
    {
        window.Click(*editor, at);
        window.Mouse(OxSystemEvent::LeftDoubleClick, *editor, at);
    }

    OxEqualizerProcessor equalizer;
    TestWindow window;
    OxEqualizerEditor* editor = new OxEqualizerEditor(&window, equalizer, OxEditorMode::Sliders);
};

TEST_F(EqualizerEditor, DragsABandWhereTheUserDoubleClicks)
{
    // With all bands off, the one found enabled afterwards must be that of the double click.
    for (OxEqualizerBase::BandPoint& band : equalizer.bands)
        band.enabled = false;
    DoubleClick(At(200, 12));
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(100, -12));
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(100, -12));
    // The button is up by now, so this must not move the band.
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(2000, 20));
    int count = 0;
    for (const OxEqualizerBase::BandPoint& band : equalizer.bands) {
        if (!band.enabled)
            continue;
        count++;
        EXPECT_NEAR(std::pow(10, band.x), 100, 3);
        EXPECT_NEAR(band.y, -12, 0.2);
    }
    EXPECT_EQ(count, 1);
    // A double click on a band that is enabled turns it off.
    DoubleClick(At(100, -12));
    for (const OxEqualizerBase::BandPoint& band : equalizer.bands)
        EXPECT_FALSE(band.enabled);
}

TEST_F(EqualizerEditor, HoldsTheMouseWhileAWidthIsDragged)
{
    window.CreateWindow(nullptr, "Equalizer", false, {}, {400, 300});
    window.RealizeWindow();
    OxEqualizerBase::BandPoint& band = equalizer.bands[0];
    band.enabled = true;
    band.q = 0.2;
    // Grabs the band beside its point and not on it, which changes the width and not the position.
    OxControl::Point end = At(std::pow(10, band.x), band.y) + OxControl::Point{20, 0};
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, end);
    // The mouse is held in place, so each move counts as 10 pixels from the start and the widths
    // add up: 0.2 + 5 * 10 * 0.005 = 0.45.
    for (int i = 0; i < 5; i++) // from the same place each time
        window.Mouse(OxSystemEvent::MouseMove, *editor, end + OxControl::Point{10, 0});
    EXPECT_NEAR(band.q, 0.2 + 5 * 10 * 0.005, 1e-6);
    OxCursor* own = nullptr;
    EXPECT_EQ(editor->GetCursor(end.x, end.y, own), OxStdCursor::Hollow);
}

TEST_F(EqualizerEditor, PlaysAloneWhatShiftPointsAt)
{
    // Listening lasts only as long as the button is held, and it starts where no band has to be.
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(5000, 18), OxSystemEvent::Shift);
    EXPECT_TRUE(equalizer.listenAtFrequency);
    EXPECT_NEAR(equalizer.listenFrequency, 5000, 150);
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(5000, 18), OxSystemEvent::Shift);
    EXPECT_FALSE(equalizer.listenAtFrequency);

    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(5000, 18), OxSystemEvent::Shift);
    EXPECT_TRUE(equalizer.listenAtFrequency);
    // No release will arrive then, so losing the capture has to end the listening, or it would go
    // on for good.
    window.OnCaptureLost(); // the button comes up in another window
    EXPECT_FALSE(equalizer.listenAtFrequency);
}

TEST_F(EqualizerEditor, TellsOfADragWhenItEnds)
{
    int named = -1;
    OxEqualizerBase::BandPoint& band = equalizer.bands[3];
    // The band follows the mouse at once, but its handler hears of it only at the end of the drag.
    editor->bandGraph.immediateReporting = false;
    editor->bandGraph.pointText = [&](int index) {
        named = index;
        return OxString("text");
    };
    struct Handler : OxEventTarget {
        void OnEdit(OxOnItemParams<int>* params) { bands += std::to_string(params->item); }
        // Indices are appended, so a second report would show as "33".
        std::string bands;
    } handler;
    editor->bandGraph.OnEdit.AddHandler(&handler, &Handler::OnEdit);
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(std::pow(10, band.x), band.y));
    for (double gain : {6, 12})
        window.Mouse(OxSystemEvent::MouseMove, *editor, At(1000, gain));
    EXPECT_NEAR(band.y, 12, 0.2);
    EXPECT_EQ(handler.bands, "");
    // The text is asked for while drawing, with the index of the band being dragged.
    TestWindow::Draw(*editor);
    EXPECT_EQ(named, 3);
    // The release of the first click ends the drag and reports it. The second moves nothing and
    // must stay silent.
    for (int i = 0; i < 2; i++) // the second time it is only clicked
        window.Click(*editor, At(1000, 12));
    EXPECT_EQ(handler.bands, "3");
}

TEST_F(EqualizerEditor, DrawsTheResponseAsItsOwnerWants)
{
    OxEqualizerBase::BandPoint& band = equalizer.bands[3];
    // The position is a logarithm, so 3 puts the peak of 12 at 1 kHz.
    band.x = 3;
    band.y = 12;
    band.q = 0.9;
    equalizer.Update();
    // Hides the band points, since the one at the peak would cover the pixels that are compared.
    editor->bandGraph.isVisible = false;
    OxEqShapeGraph& shape = editor->shapeGraph;
    // The fill reaches from the baseline to the curve: 6 lies within it and -6 doesn't, until the
    // baseline drops to -12. A smaller display range draws the peak higher, so even 22 is covered.
    // Without the fill only the line at 12 remains.
    const struct {
        void (*change)(OxEqShapeGraph& shape);
        double gain; // at 1 kHz
        bool isPainted;
    } cases[] = {
        {[](OxEqShapeGraph&) {}, 6, true},
        {[](OxEqShapeGraph&) {}, -6, false},
        {[](OxEqShapeGraph& shape) { shape.baseline = -12; }, -6, true},
        {[](OxEqShapeGraph& shape) { shape.displayRange = 6; }, 22, true},
        {[](OxEqShapeGraph& shape) { shape.fillAlpha = 0; }, 6, false},
        {[](OxEqShapeGraph& shape) { shape.fill = false; }, 6, false},
        {[](OxEqShapeGraph& shape) { shape.fill = false; }, 12, true},
        {[](OxEqShapeGraph& shape) { shape.fill = shape.drawLine = false; }, 12, false},
    };
    auto draw = [&](bool isVisible) {
        shape.isVisible = isVisible;
        return TestWindow::Draw(*editor);
    };
    for (const auto& [change, gain, isPainted] : cases) {
        change(shape);
        OxControl::Point at = At(1000, gain);
        // Draws the editor with and without the curve and compares one pixel, so that background
        // and grid cancel out.
        OxBitmap with = draw(true), without = draw(false);
        int pixel = at.y * with.GetWidth() + at.x;
        EXPECT_EQ(with.GetPixels()[pixel] != without.GetPixels()[pixel], isPainted) << gain;
        // All cases share one graph, so each has to leave it as the next expects it.
        shape.baseline = 0;
        shape.displayRange = OxEqualizerBase::MaxGain;
        shape.fillAlpha = 100;
        shape.fill = shape.drawLine = true;
    }
}

TEST_F(EqualizerEditor, WorksTogetherWithControlsOfItsOwner)
{
    TestLog log;
    equalizer.Edited.AddHandler(&log, &TestLog::OnNotify);
    // Holds a logarithm like the bands do, so a drag from 100 to 200 takes it from 2 to about 2.3.
    double edge = std::log10(100);
    equalizer.highPassEdge.position = &edge; // the other one isn't bound
    editor->AddEdges();
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(100, 20));
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(200, 20));
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(200, 20));
    EXPECT_NEAR(std::pow(10, edge), 200, 5);
    EXPECT_EQ(log.Take(), "changed");
    OxEqualizerProcessor::Stages stages;
    equalizer.DesignStages(stages);
    EXPECT_EQ(stages.highPass.stageCount, 1);

    OxEqualizerBase::BandPoint& band = equalizer.bands[0];
    TestWindow other;
    OxButton enabled(&other, "enabled", {}), gain(&other, "gain", {});
    enabled.switchable = true;
    OxListBox list(&other, "list");
    // One row for each band, so that the row index is the band index. The picture of row 0 is
    // compared below.
    for (int i = 0; i < OxEqualizerBase::BandCount; i++)
        list.AddItem(new OxListBoxItem(OxContentDataRef::FromLabel("Band")));
    OxValueButton q(&other, "Q", new OxEqualizerBase::OxValueQ(band), true);
    // From here on the controls and band 0 follow each other. Changes made by a control are passed
    // on while the queue runs, hence the runs below.
    editor->SetBandControls(0, {&enabled, &gain, &q, &list});
    enabled.Click({});
    OxGetEventProcessor().Run();
    EXPECT_TRUE(band.enabled);
    EXPECT_TRUE(gain.IsSwitched() && q.IsEnabled());
    q.StepValue(-1);
    OxGetEventProcessor().Run();
    EXPECT_LT(band.q, OxEqualizerBase::DefaultQ);
    EXPECT_NE(log.Take(), "");

    // Copies the pixels, so the comparison holds even if the picture is redrawn in place. The
    // length is given because pixel data may contain zero bytes.
    auto getPicture = [&] {
        const OxBitmap* picture = list.GetItem(0)->content->bitmap;
        return std::string((const char*)picture->GetPixels(),
                           sizeof(OxColor) * picture->GetWidth() * picture->GetHeight());
    };
    std::string before = getPicture();
    band.type = 5; // a low-pass filter without Q
    // The type was set directly, so the controls learn of it only by this call. They must then
    // switch off what the new type doesn't use.
    equalizer.bandsChanged.Call({});
    EXPECT_FALSE(gain.IsSwitched() || q.IsEnabled());
    EXPECT_NE(getPicture(), before);

    OxLibraryInitializeOnce();
    // Bands are counted from 0 here but from 1 in the caption. The call returns with the window
    // still open.
    editor->OpenBandWindow(2);
    OxControl* settings = window.GetActiveModal();
    ASSERT_TRUE(settings);
    // Keeps the test from storing the state of this window.
    settings->Set(OxControlFlag::AutoSaveState, false);
    EXPECT_EQ(settings->GetCaption(), "Band 3 settings");
}
} // namespace
