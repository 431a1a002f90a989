/*
 * Fills a sheet that shows how flags and settings change controls and windows, in four columns.
 * The first three place variants next to each other that differ in one setting, so that its effect
 * can be compared. The last holds buttons: most open a modal window through the shared Run
 * function, which adds a graph and a close button, and one switches input options off for a while.
 * Objects that controls merely point to are either static or outlive the modal call.
 */
#include "Sheets.h"

#include "graphics/AlphaMask.h"
#include "graphics/Drawer.h"
#include "gui/Panel.h"
#include "gui/Window.h"
#include "gui/WindowPlace.h"
#include "gui/controls/DialogButtons.h"
#include "gui/controls/Static.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/styles/TexturedStyle.h"
#include "gui/windows/WindowSystem.h"
#include "gui/windows/Windows.h"

#include <cmath>

namespace {

OxContentDataRef Text(const char* text)
{
    return OxContentDataRef::FromText(text);
}

// Places

// Draws over all that lies in a control.
struct Frame : OxEventTarget {
    // Expects a control as the sender. The drawer belongs to the whole window, so the control's
    // area is moved by its position in the window; unmoved, the frame would land in the window's
    // corner.
    void OnPainted(OxOnNotifyParams* params)
    {
        auto& control = *(OxControl*)params->sender;
        OxControl::Point place = control.GetWindowPosition();
        control.GetWindowDrawer().Rectangle(control.GetArea().GetMoved(place.x, place.y),
                                            OxColor::FromRGB(200, 80, 40), OxColorOp::Copy);
    }
};

void FillPlaces(OxPanel& panel)
{
    // Both texts get the same offset, so any difference comes from the flag.
    for (bool isFixed : {false, true}) {
        auto* text = new OxStatic(&panel, "offset", Text(isFixed ? "Fixed" : "Scrolled to the right"));
        text->contentOffset.x = panel.ScaleX(40);
        text->Set(OxControlFlag::FixedPosition, isFixed);
        (new OxLayoutTop(&panel))->Add(text);
    }
    // The text fills the button as its client control. If it accepts input, it takes the clicks
    // itself; if not, they reach the button beneath.
    for (bool isCovered : {true, false}) { // by the text
        auto* button = new OxButton(&panel, "covered", Text(""));
        auto* text =
            new OxStatic(button, "cover", Text(isCovered ? "Covers the button" : "Lets clicks through"));
        text->Set(OxControlFlag::AcceptsInput, isCovered);
        button->SetClientControl(text);
        (new OxLayoutTop(&panel))->Add(button);
    }
    // Static because the handler keeps its address for as long as the panel is painted.
    static Frame frame;
    auto* framed = new OxPanel(&panel, "framed");
    (new OxLayoutTop(framed))->Add(new OxButton(framed, "inside", Text("Framed above its contents")));
    framed->paintCallbacks.AddHandler(&frame, &Frame::OnPainted);
    (new OxLayoutTop(&panel))->Add(framed);
}

// Sizes

void FillSizes(OxPanel& panel)
{
    constexpr struct {
        const char* text;
        OxControlFlag flag;
        bool on;
    } Buttons[] = {{"Default", OxControlFlag::DetectMinimal, true},
                   {"Its own size", OxControlFlag::StyleDefaultSize, false},
                   {"A least size of its own", OxControlFlag::FixedMinimalSize, true}};
    for (const auto& [text, flag, on] : Buttons) {
        auto* button = new OxButton(&panel, text, Text(text));
        // Size and minimal size disagree on purpose: 120 is below the minimal width of 200, while
        // 40 is above the minimal height of 30. So each button shows which measure its flag lets
        // count.
        button->size = {panel.ScaleX(120), panel.ScaleY(40)};
        button->minimalSize = {panel.ScaleX(200), panel.ScaleY(30)};
        button->layoutRatio = {0, 0};
        button->Set(flag, on);
        (new OxLayoutTop(&panel))->Add(button);
    }
    // Without a layout, the buttons inside keep the position and size set by hand. The second
    // starts at 35, which leaves 5 below the first with its height of 30.
    auto* loose = new OxPanel(&panel, "loose", false); // places nothing
    for (bool shrinks : {false, true}) {
        auto* button = new OxButton(loose, "loose", Text(shrinks ? "Shrunk" : "As it was given"));
        button->position.y = shrinks ? panel.ScaleY(35) : 0;
        button->size = {panel.ScaleX(150), panel.ScaleY(30)};
        button->Set(OxControlFlag::ShrinkToMinimal, shrinks);
    }
    (new OxLayoutTop(&panel))->Add(loose);
    // The first row ignores the length of the texts; the second derives the ratio from the minimal
    // sizes, so the button with the longer text becomes wider.
    for (bool byText : {false, true}) {
        auto* row = new OxLayoutTop(&panel);
        for (const char* text : {"Half", byText ? "More room for more text" : "The other half"}) {
            auto* button = new OxButton(&panel, text, Text(text));
            button->Set(OxControlFlag::RatioFromMinimal, byText);
            row->Add(button);
        }
    }
}

void FillGroups(OxPanel& panel)
{
    auto* row = new OxLayoutTop(&panel);
    OxControl *first = nullptr, *last = nullptr;
    for (const char* title : {"One", "Two", "Three"}) {
        auto* group = new OxPanel(&panel, title, title, OxCaptionType::Small);
        group->Set(OxControlFlag::Collapsable);
        (new OxLayoutTop(group))->Add(new OxButton(group, "button", Text("Button")));
        row->Add(group);
        // Links the groups in a ring that is closed again after each round. "One" starts with no
        // next and becomes first; "Two" points to "One" and "One" to "Two"; then "Three" points to
        // "One" and "Two" to "Three". A single group would keep a null next.
        group->collapseNext = first;
        (last ? last->collapseNext : first) = group;
        last = group;
    }
}

// Windows

struct RoundStyle : OxTexturedStyle {
    // Maps each pixel to the range -1 to 1 in both directions and keeps those nearer to the centre
    // than 1.3. The middle of an edge has distance 1 and stays, while a corner has 1.41 and goes.
    // In a window 300 wide, the top row loses about 25 pixels at each end.
    void BuildWindowShape(OxControl& window, OxAlphaMask& shape) override
    {
        OxControl::Point size = window.GetCurrentSize();
        shape.SetSize(size.x, size.y);
        for (int y = 0; y < size.y; y++)
            for (int x = 0; x < size.x; x++)
                if (std::hypot(2.0 * x / size.x - 1, 2.0 * y / size.y - 1) < 1.3)
                    shape.SetValue(x, y, 255);
    }
};

// The window is a local variable of the caller, so it must be fully set up by then and is
// destroyed after RunModal returns.
void Run(OxWindow& window, OxControl* owner)
{
    window.Set(OxControlFlag::AutoSaveState, false);
    window.SetClientControl(new OxGraphEditor(&window, "graph"));
    OxDialogButtons::CreateClose(window);
    window.RunModal(owner);
}

// Shows what a flag does to a window.
class WindowButton : public OxButton {
public:
    // The text is label and ID at once, and OnOpen uses the ID again as the ID and title of the
    // window. The flag is merely stored here and applied to each new window.
    WindowButton(OxControl* parent, const char* text, OxControlFlag flag, bool on,
                 OxWindow::Kind kind = OxWindow::Tool)
        : OxButton(parent, text, Text(text), this, &WindowButton::OnOpen), flag(flag), on(on), kind(kind)
    {
    }

private:
    void OnOpen(OxOnClickParams*)
    {
        OxWindow window(nullptr, GetID(), GetID(), {}, kind);
        window.Set(flag, on);
        // Just the window inside its owner gets a place set by hand; the others keep their
        // default.
        if (flag == OxControlFlag::ChildOfOwner)
            window.windowPlace->SetWindowPosition({ScaleX(50), ScaleY(50)});
        Run(window, GetTopWindow());
    }

    OxControlFlag flag;
    bool on;
    OxWindow::Kind kind;
};

class RoundButton : public OxButton {
public:
    explicit RoundButton(OxControl* parent)
        : OxButton(parent, "round", Text("Without corners"), this, &RoundButton::OnOpen)
    {
    }

private:
    void OnOpen(OxOnClickParams*)
    {
        // Declared before the window, so that it is destroyed after the window that uses it.
        RoundStyle style;
        style.Load(nullptr);
        OxWindow window(GetTopWindow(), "round", "Without corners", {300, 200});
        window.SetStyle(&style);
        Run(window, GetTopWindow());
    }
};

class DeafButton : public OxButton {
public:
    explicit DeafButton(OxControl* parent)
        : OxButton(parent, "deaf", Text("Hear nothing for 3 seconds"), this, &DeafButton::OnStart)
    {
    }
    // Ends the pause begun by OnStart. Killing the timer first makes it fire once per press. Both
    // options are set to true, whatever they were before.
    void OnTimer() override
    {
        KillTimer();
        OxWindows::Get()->GetWindowSystem().SetOptions(true, true);
    }

private:
    void OnStart(OxOnClickParams*)
    {
        OxWindows::Get()->GetWindowSystem().SetOptions(false, false);
        SetTimer(3000);
    }
};

void FillKinds(OxPanel& panel)
{
    // The buttons have different classes, so the list names their common base. The first entry is
    // about its kind, Ordinary; the flag there just fills the argument.
    for (OxControl* button : std::initializer_list<OxControl*>{
             new WindowButton(&panel, "Listed in the taskbar", OxControlFlag::Enabled, true,
                              OxWindow::Ordinary),
             new WindowButton(&panel, "Moved by any press", OxControlFlag::DragAreaOnly, false),
             new WindowButton(&panel, "Not to be moved", OxControlFlag::Draggable, false),
             new WindowButton(&panel, "Inside of its owner", OxControlFlag::ChildOfOwner, true),
             new WindowButton(&panel, "As large as it would like to be", OxControlFlag::Adapted, false),
             new WindowButton(&panel, "Without help on F1", OxControlFlag::HelpKey, false),
             new WindowButton(&panel, "Frozen", OxControlFlag::Frozen, true), new RoundButton(&panel),
             new DeafButton(&panel)})
        (new OxLayoutTop(&panel))->Add(button);
}

} // namespace

void FillWindows(OxPanel& sheet)
{
    AddColumns(
        sheet,
        {{"Places", FillPlaces}, {"Sizes", FillSizes}, {"Groups", FillGroups}, {"Windows", FillKinds}});
}
