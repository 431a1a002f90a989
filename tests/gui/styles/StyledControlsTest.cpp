/*
 * Draws controls with the textured style into bitmaps and compares pixels, then lays out a panel
 * with caption buttons and clicks one of them. Nothing is compared with stored pictures: a state
 * has to look different from the enabled one, and a dial has to mirror itself. The tests run once
 * for each zoom, which the fixture hands to the style as a setting.
 */
#include "graphics/DrawerUsingStyle.h"
#include "gui/CaptionButton.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/styles/TexturedStyle.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {
constexpr double Zooms[] = {1, 1.5, 2};

class StyledControls : public testing::TestWithParam<double> {
protected:
    StyledControls()
    {
        OxXMLItem settings;
        settings.SetAttribute("ResizeX", GetParam());
        settings.SetAttribute("ResizeY", GetParam());
        // The zoom has to be known before the style is loaded.
        style.LoadSettings(settings);
        style.Load(nullptr);
    }

    // The frame of a control in its usual size, on black.
    OxBitmap Draw(OxControlType type, int state, double value = 0.5)
    {
        OxControl control(nullptr);
        control.SetStyle(&style);
        control.controlType = type;
        control.size = style.GetDefaultSize(control);
        OxBitmap picture(control.size.x, control.size.y, true);
        // Pixels the style leaves alone must be equal in two pictures, so they start from a known
        // colour.
        picture.Fill(OxColor::FromRGB(0, 0, 0));
        OxDrawerUsingStyle<OxDrawerToOxBitmap> drawer(&control, &style);
        drawer.SetTarget(&picture);
        drawer.SetState(state);
        // Trackers and dials show a value and have their own methods for it; for the other types
        // the value is ignored.
        if (type == OxControlType::Tracker)
            style.DrawTracker(control, drawer, 0, value);
        else if (type == OxControlType::Rotator || type == OxControlType::Knob)
            style.DrawDial(control, drawer, value);
        else
            style.PaintControl(control, drawer);
        return picture;
    }

    static bool AreEqual(const OxBitmap& a, const OxBitmap& b)
    {
        // Compares as many pixels as a has, so both pictures must be of one size. Those of the
        // same type and zoom are.
        return std::memcmp(a.GetPixels(), b.GetPixels(), sizeof(OxColor) * a.GetWidth() * a.GetHeight()) == 0;
    }

    OxTexturedStyle style;
};

TEST_P(StyledControls, ShowTheirState)
{
    using Type = OxControlType;
    constexpr int Enabled = OxControl::StateEnabled;
    for (Type type : {Type::Button, Type::CaptionButton, Type::Edit, Type::Switcher, Type::Tracker,
                      Type::Knob, Type::Rotator}) {
        // Dials may look the same under the mouse, and caption buttons and rotators when focused.
        // Being disabled has to show on all seven.
        bool isDial = type == Type::Knob || type == Type::Rotator;
        auto changesWith = [&](int state) { return !AreEqual(Draw(type, Enabled), Draw(type, state)); };
        EXPECT_TRUE(changesWith(0)) << type;
        EXPECT_TRUE(changesWith(Enabled | OxControl::StateHot) || isDial) << type;
        EXPECT_TRUE(changesWith(Enabled | OxControl::StateFocused) || type == Type::CaptionButton ||
                    type == Type::Rotator)
            << type;
    }
}

// At its middle value a dial is the same from the left and from the right, and as high as it is wide.
TEST_P(StyledControls, HaveRoundDials)
{
    // The value is left at its default of 0.5, the middle.
    OxBitmap dial = Draw(OxControlType::Rotator, OxControl::StateEnabled);
    ASSERT_EQ(dial.GetWidth(), dial.GetHeight());
    int last = dial.GetWidth() - 1;
    // Compares columns from the outside in: in a width of 41, column 0 with 40 and at last 19 with
    // 21. The middle is left out, and a difference of 2 is allowed for rounding.
    for (int y = 0; y <= last; y++)
        for (int x = 0; x < last / 2; x++)
            ASSERT_NEAR(dial.GetRow(y)[x].red, dial.GetRow(y)[last - x].red, 2) << x << "," << y;
}

TEST_P(StyledControls, HaveRoomForTitlesAndTheirButtons)
{
    OxControl window(nullptr);
    window.SetStyle(&style);
    window.controlType = OxControlType::Window;
    OxPanel panel(&window, "panel");
    panel.SetCaption("Filter 1", OxCaptionType::Small);
    (new OxLayoutVertical(&window))->Add(&panel);
    // The buttons enter the panel's list on construction, in this order.
    for (const char* name : {"Random", "Presets", "Clip", "MIDI follow"})
        new OxCaptionButton(panel, name, OxContentDataRef::FromText(name), "", false);
    // Title and buttons have to be there before measuring. The window then gets no more than the
    // least size, in which nothing may overlap or be cut off.
    window.DetectMinimalSize();
    window.size = window.minimalSize;
    window.Set(OxControlFlag::Realized);
    window.ArrangeAll();

    // The title is at least this wide, so the first button must start further right. After that,
    // previous is the end of the button before.
    int titleEnd = style.GetFont(OxStdFont::Bold, &panel, 1)->GetTextWidth("Filter 1");
    int previous = titleEnd;
    for (OxCaptionButton* button : panel.captionButtonList) {
        OxControl* shown = style.GetCaptionButtonControl(*button);
        ASSERT_TRUE(shown);
        EXPECT_GT(shown->GetWindowPosition().x, previous);
        // What a parent cuts off is missing in the visible rectangle, which would then be narrower
        // than the control.
        EXPECT_EQ(shown->visibleRect.GetWidth(), shown->size.x) << "cut off";
        previous = shown->GetWindowPosition().x + shown->size.x;
    }

    struct Listener : OxEventTarget {
        void OnItem(OxOnItemParams<OxCaptionButton*>* params) { clicked = params->item; }
        OxCaptionButton* clicked = nullptr;
    } listener;
    OxCaptionButton& clip = *panel.captionButtonList[2];
    clip.OnItem.AddHandler(&listener, &Listener::OnItem);
    // The click goes to the control the style shows for the button. The button itself is switched
    // and reports it when the events run.
    static_cast<OxButton*>(style.GetCaptionButtonControl(clip))->Click({0, 0});
    OxGetEventProcessor().Run();
    EXPECT_EQ(listener.clicked, &clip);
    EXPECT_TRUE(clip.switchedState.Get());

    // From here on clip refers to a button that is gone. Arranging must work without any.
    panel.ClearCaptionButtons(); // takes the buttons with it
    panel.ArrangeAll();
    window.Set(OxControlFlag::Realized, false);
}

INSTANTIATE_TEST_SUITE_P(Zooms, StyledControls, testing::ValuesIn(Zooms));
} // namespace
