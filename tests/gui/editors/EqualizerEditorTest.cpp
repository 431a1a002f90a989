#include "gui/editors/EqualizerEditor.h"
#include "gui/TestWindow.h"

#include <cmath>

namespace {
struct EqualizerEditor : testing::Test {
    EqualizerEditor()
    {
        equalizer.Prepare(48000);
        window.SetClientControl(editor);
        window.RealizeWindow();
    }
    OxControl::Point At(double frequency, double gain) const
    {
        return {(int)std::lround(editor->GetScaleX(OxEqualizerBase::MinX, OxEqualizerBase::MaxX)
                                     .ToPixel(std::log10(frequency))),
                (int)std::lround(
                    editor->GetScaleY(-OxEqualizerBase::MaxGain, OxEqualizerBase::MaxGain).ToPixel(gain))};
    }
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
    for (OxEqualizerBase::BandPoint& band : equalizer.bands)
        band.enabled = false;
    DoubleClick(At(200, 12));
    window.Mouse(OxSystemEvent::MouseMove, *editor, At(100, -12));
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(100, -12));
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
    OxControl::Point end = At(std::pow(10, band.x), band.y) + OxControl::Point{20, 0};
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, end);
    for (int i = 0; i < 5; i++) // from the same place each time
        window.Mouse(OxSystemEvent::MouseMove, *editor, end + OxControl::Point{10, 0});
    EXPECT_NEAR(band.q, 0.2 + 5 * 10 * 0.005, 1e-6);
    OxCursor* own = nullptr;
    EXPECT_EQ(editor->GetCursor(end.x, end.y, own), OxStdCursor::Hollow);
}

TEST_F(EqualizerEditor, PlaysAloneWhatShiftPointsAt)
{
    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(5000, 18), OxSystemEvent::Shift);
    EXPECT_TRUE(equalizer.listenAtFrequency);
    EXPECT_NEAR(equalizer.listenFrequency, 5000, 150);
    window.Mouse(OxSystemEvent::LeftButtonUp, *editor, At(5000, 18), OxSystemEvent::Shift);
    EXPECT_FALSE(equalizer.listenAtFrequency);

    window.Mouse(OxSystemEvent::LeftButtonDown, *editor, At(5000, 18), OxSystemEvent::Shift);
    EXPECT_TRUE(equalizer.listenAtFrequency);
    window.OnCaptureLost(); // the button comes up in another window
    EXPECT_FALSE(equalizer.listenAtFrequency);
}
} // namespace
