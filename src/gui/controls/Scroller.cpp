/*
 * Shows a container through a window that two scroll bars move. ArrangeChildren measures the
 * contents, sets the bars to that size and shifts the container by their positions; the bars
 * report moves to OnScroll. Contents whose height depends on their width are measured for the
 * width they will get. The viewer at the end puts a text of several lines in such a container and
 * can choose its own size to suit the text and the screen.
 */
#include "gui/controls/Scroller.h"

#include "core/StoreContext.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/Panel.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutCorner.h"
#include "gui/layouts/LayoutOccupyBorder.h"

#include <algorithm>
#include <cmath>

OxScroller::OxScroller(OxControl* parent, const OxString& id, int shownBars, OxControlType type)
    : OxControl(parent, id)
{
    constexpr int Step = 16; // pixels
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::FreeChildren, false);
    controlType = type;
    horizontal = new OxScrollBar(this, "hscrollbar", OxOrientation::Horizontal, 0, 100, 0, 10, Step);
    vertical = new OxScrollBar(this, "vscrollbar", OxOrientation::Vertical, 0, 100, 0, 10, Step);
    horizontal->OnNotify.AddHandler(this, &OxScroller::OnScroll);
    vertical->OnNotify.AddHandler(this, &OxScroller::OnScroll);
    horizontal->Set(OxControlFlag::Visible, shownBars & HorizontalBar);
    vertical->Set(OxControlFlag::Visible, shownBars & VerticalBar);
    auto* layout = new OxLayoutCorner(this);
    layout->bottomStrip.Add(horizontal);
    layout->rightStrip.Add(vertical);
    container = new OxContainer(this, "container");
    SetDefaultSize();
}

// What the contents need, given the width that they would get.
OxControl::Point OxScroller::GetNeededSize(int width)
{
    container->DetectMinimalSize();
    OxControl* text = container->clientControl;
    // Without plastic contents, the minimal size holds for whatever width there is.
    if (!text || !text->Is(OxControlFlag::Plastic))
        return container->minimalSize;
    // The text does not get narrower than its minimum, so its height is computed for no less than
    // that.
    width = std::max(width, text->minimalSize.x);
    return {text->minimalSize.x,
            std::max(text->minimalSize.y, text->ComputePlasticOuterSize(GivenWidth, width))};
}

void OxScroller::ArrangeChildren()
{
    // First, as the client area used below comes from this layout.
    OxControl::ArrangeChildren();
    Point needed = GetNeededSize(clientRect.GetWidth());
    auto fit = [](OxScrollBar& bar, int shown, int needed, int& length, int& offset) {
        length = shown;
        offset = 0;
        if (!bar.Is(OxControlFlag::Visible))
            return;
        // The bar is disabled but not hidden, so it keeps its strip and the text does not wrap
        // anew for lack of it.
        if (needed <= shown) {
            bar.Disable();
            return;
        }
        // Contents of 500 in a view of 200 give the range 0 to 499 with a page of 200, so
        // positions end at 300. No notification is asked for, as the offset is set right here.
        bar.SetRange(0, needed - 1, bar.GetPosition(), shown);
        length = needed;
        // Read after SetRange, which may have moved the position back when the contents shrank or
        // the view grew.
        offset = -bar.GetPosition();
    };
    Point length;
    fit(*horizontal, clientRect.GetWidth(), needed.x, length.x, container->contentOffset.x);
    fit(*vertical, clientRect.GetHeight(), needed.y, length.y, container->contentOffset.y);
    container->PlaceInCell({0, 0, length.x - 1, length.y - 1});
}

void OxScroller::GetContentSize(int& width, int& height)
{
    // A width of 0 asks for the height at the minimal width of the text.
    Point needed = GetNeededSize(0);
    // A direction with a bar can shrink to nothing, as the bar reaches the rest; without one the
    // contents must fit.
    width = horizontal->Is(OxControlFlag::Visible) ? 0 : needed.x;
    height = vertical->Is(OxControlFlag::Visible) ? 0 : needed.y;
}

bool OxScroller::ProcessEvent(const OxSystemEvent& event)
{
    // Keys go to the vertical bar while it can scroll; otherwise the base class gets them.
    bool scrollsByKey = event.IsKeyboard() && vertical->IsEnabled() &&
                        ((event.key >= OxKey::PageUp && event.key <= OxKey::Home) || event.key == OxKey::Up ||
                         event.key == OxKey::Down);
    if (event.type == OxSystemEvent::MouseWheel || scrollsByKey)
        return vertical->ProcessEvent(event);
    return OxControl::ProcessEvent(event);
}

void OxScroller::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    OxStoreContext context(false, element);
    for (OxScrollBar* bar : {horizontal, vertical}) {
        bool shown = bar->Is(OxControlFlag::Visible);
        // The attributes are named after the ids of the bars, hscrollbar and vscrollbar.
        context.StoreAlways(bar->GetID(), shown);
        bar->SetVisible(shown);
    }
}

OxViewer::OxViewer(OxControl* parent, const OxString& id, const OxContentDataRef& content, bool fitsScreen)
    : OxScroller(parent, id, VerticalBar, OxControlType::Panel)
{
    constexpr int Border = 10;
    // The base class has cleared this flag, but here the focus is needed to scroll by keys.
    Set(OxControlFlag::TabStop);
    new OxLayoutOccupyBorder(this, Border, Border, Border, Border);
    auto* text = new OxStaticMultiLine(&GetContainer(), "static", OxString());
    text->SetContent(content);
    text->minimalClientSize.x = 200;
    GetContainer().SetClientControl(text);
    if (!fitsScreen)
        return;

    // A quarter of the screen at most; shorter texts take a smaller area of the same proportions.
    OxRectangle screen = GetWorkArea();
    int widest = (screen.GetWidth() + 1) / 2, highest = (screen.GetHeight() + 1) / 2, width, height;
    OxOwnedPointer<OxDrawer> drawer(CreateDrawer());
    content->Measure(*drawer, width, height);
    if (width > widest) {
        width = widest;
        height = content->HeightForWidth(*drawer, width);
    }
    // A text that is still too high keeps its width and is scrolled.
    if (height > highest) {
        height = highest;
    } else {
        // Keeps the area of the text and takes the proportions of the largest size. With 960 by
        // 540 at most, a text of 900 by 100 gets a width of 400, the root of 90000 * 960 / 540. It
        // is never narrower than a quarter of the widest, here 240. The product is taken in
        // double, as it may not fit an int.
        width = std::max(widest / 4, (int)std::sqrt((double)width * height * widest / highest));
        // Measured again, since the text wraps differently at the new width.
        height = content->HeightForWidth(*drawer, width);
    }
    constexpr int Unit = 1000; // minimal sizes are given before zoom
    // Rounded up, or the zoomed width could fall short and wrap the text into more lines: at 150%
    // a width of 400 becomes 267, which zooms to 400.5, while 266 would give 399.
    width = (width * Unit + ScaleX(Unit) - 1) / ScaleX(Unit);
    height = (height * Unit + ScaleY(Unit) - 1) / ScaleY(Unit);
    // No height for the text, as the vertical bar reaches what the viewer does not show.
    text->minimalClientSize = {width, 0};
    minimalClientSize = {width, height};
}
