/*
 * Works out how large a control has to be and where it lies in the space it gets.
 * DetectMinimalSize and AdaptSizes treat children before their parent, as the parent is measured
 * from them, and both reach ComputeOuterSize. There the layouts measure first, then AddContents
 * merges in the client control, free children and own content, and the style adds borders.
 * PlaceInCell later turns a cell into a position, and ArrangeChildren derives the visible part
 * from the parent's.
 */
#include "gui/Control.h"

#include "gui/WindowPlace.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/styles/Style.h"

// What a control wants

void OxControl::GetContentSize(int& width, int& height)
{
    width = height = 0;
}

// GetSizeAsClient and ComputeAdaptedSize lead here for controls with Plastic or PlasticAdapt set,
// so such a control needs its own version; this one throws.
int OxControl::ComputePlasticSize(Axis, int)
{
    OxThrow(OxException::NotImplemented, "Service \"{0}\" is not implemented.",
            OxTranslate("compute plastic control size"));
}

int OxControl::ComputePlasticOuterSize(Axis given, int length)
{
    // The given length is an outer one: borders come off on its axis, and those of the other axis
    // are added to the result.
    OxStyle& look = GetStyle();
    bool isHeightGiven = given == GivenHeight;
    int inside = ComputePlasticSize(given, look.SubtractBorders(*this, isHeightGiven, length));
    return look.AddBorders(*this, !isHeightGiven, inside);
}

void OxControl::GetPreferredSize(int& width, int& height)
{
    GetContentSize(width, height);
}

void OxControl::DetectMinimalSize()
{
    for (OxControl* child : children)
        child->DetectMinimalSize();

    Point needed = ComputeOuterSize(LeastSizes);
    if (Is(OxControlFlag::DetectMinimal)) {
        if (Is(OxControlFlag::FixedMinimalSize))
            needed = minimalSize;
        minimalSize = needed;
    }
    if (Is(OxControlFlag::RatioFromMinimal))
        layoutRatio = minimalSize;
    if (Is(OxControlFlag::Overlay) || !Is(OxControlFlag::StyleDefaultSize))
        return;

    // With a parent and no ShrinkToMinimal, the size only grows: a need of 80 by 30 at 100 by 20
    // gives 100 by 30.
    Point newSize = Is(OxControlFlag::ShrinkToMinimal) ? needed
                    : parent                           ? needed.GetMax(size)
                                                       : windowPlace->TakeZoom(needed);
    if (!parent && !Is(OxControlFlag::FreeWindowSize)) { // no reason to be larger where it can't stretch
        int stretches = GetAdaptFlags();
        if (!(stretches & AdaptX))
            newSize.x = needed.x;
        if (!(stretches & AdaptY))
            newSize.y = needed.y;
    }
    SetSize(newSize.x, newSize.y);
}

void OxControl::AdaptSizes()
{
    for (OxControl* child : children)
        child->AdaptSizes();
    if (Is(OxControlFlag::AdaptSize))
        ComputeMinimalSize();
}

void OxControl::ComputeMinimalSize()
{
    minimalSize = ComputeOuterSize(PresentSizes);
    SetSize(std::max(size.x, minimalSize.x), std::max(size.y, minimalSize.y));
}

OxControl::Point OxControl::ComputeOuterSize(SizeBasis basis)
{
    OxLayoutSizes sizes;
    // For the least sizes, layouts are asked only if DetectLayouts is set; otherwise AddContents
    // starts from untouched sizes.
    if (basis == PresentSizes || Is(OxControlFlag::DetectLayouts))
        for (OxLayout* layout : layouts)
            layout->ComputeSize(*this, sizes,
                                basis == PresentSizes ? OxLayout::CurrentSizeComputer
                                                      : OxLayout::MinimalSizeComputer);
    Point needed = AddContents(sizes, basis);
    if (parent)
        return needed;
    // Stored before the cut to the available room, so the full need isn't lost.
    windowPlace->neededSize = needed;
    return needed.GetMin(windowPlace->GetRoom());
}

// Adds all that layouts don't know of; returns the outer size.
OxControl::Point OxControl::AddContents(OxLayoutSizes& sizes, SizeBasis basis)
{
    Point& client = sizes.client;
    client = client.GetMax({ScaleX(minimalClientSize.x), ScaleY(minimalClientSize.y)});
    bool isEmpty = true;
    if (clientControl && clientControl->Is(OxControlFlag::Visible)) {
        client = clientControl->GetSizeAsClient(client, basis);
        isEmpty = false;
    }
    if (Is(OxControlFlag::FreeChildren)) {
        for (OxControl* child : children) {
            if (!child->Is(OxControlFlag::Visible) || child->Is(OxControlFlag::LaidOut) ||
                child->Is(OxControlFlag::Overlay))
                continue;
            // The far corner counts: a child at 30, 10 that measures 50 by 20 needs 80 by 30.
            client = client.GetMax(child->position + child->GetCurrentSize());
            isEmpty = false;
        }
    }

    Point content = client;
    if (Is(OxControlFlag::PlasticAdapt))
        content = ComputeAdaptedSize();
    else if (basis == PresentSizes)
        GetPreferredSize(content.x, content.y);
    else
        GetContentSize(content.x, content.y);
    client = client.GetMax(content);
    // Without anything to fill the client area, the trailing amounts are taken out of the used
    // size again. A minimal client size alone doesn't count as filling it.
    if (isEmpty && content.x <= 0)
        sizes.used = sizes.used - sizes.trailingFirst - sizes.trailingLast;

    OxStyle& look = GetStyle();
    return look.GetOuterSize(*this, (sizes.used + client).GetMax(look.GetMinimalClientSize(*this)));
}

// Of a control that fills what its parent's layouts leave: at least that, and its borders.
OxControl::Point OxControl::GetSizeAsClient(Point least, SizeBasis basis)
{
    Point result;
    if (Is(OxControlFlag::Plastic)) { // in the way that adds less
        // One candidate keeps the height and computes the width, the other does the reverse. The
        // smaller sum of both sides wins: of 100 by 80 and 100 by 70, the second is taken with 170
        // against 180. A tie goes to wide.
        Point high = least.GetMax({0, minimalSize.y}), wide = least.GetMax({minimalSize.x, 0});
        high.x = std::max(high.x, ComputePlasticOuterSize(GivenHeight, high.y));
        wide.y = std::max(wide.y, ComputePlasticOuterSize(GivenWidth, wide.x));
        result = high.x + high.y < wide.x + wide.y ? high : wide;
    } else {
        result = least.GetMax(basis == PresentSizes ? GetCurrentSize() : minimalSize);
    }
    return result + layoutBorder + layoutBorder;
}

// Contents in the shape of the screen, as far as wrapping allows.
OxControl::Point OxControl::ComputeAdaptedSize()
{
    bool wasPlastic = Is(OxControlFlag::Plastic);
    Set(OxControlFlag::Plastic); // for the narrowest size
    Point content;
    GetContentSize(content.x, content.y);
    Set(OxControlFlag::Plastic, wasPlastic);

    OxRectangle screen = GetWorkArea();
    double shape = (double)screen.GetWidth() / std::max(1, screen.GetHeight()) * aspectFactor;
    int tooNarrow = content.x, wide = GetStyle().SubtractBorders(*this, false, screen.GetWidth());
    // Halves the range until its ends are one apart, which leaves in wide the least width found to
    // match the shape. If the height is 10000 / width and the shape 1.78, 133 is still too narrow
    // (1.78 * 75 = 133.5) and 134 is enough (1.78 * 74 = 131.7).
    while (wide - tooNarrow > 1) {
        int middle = (tooNarrow + wide) / 2;
        (middle < shape * ComputePlasticSize(GivenWidth, middle) ? tooNarrow : wide) = middle;
    }
    content.y = ComputePlasticSize(GivenWidth, std::max(content.x, wide));
    return {std::max(content.x, ComputePlasticSize(GivenHeight, content.y)), content.y};
}

// Where it goes

void OxControl::PlaceInCell(const OxRectangle& cell)
{
    // Cells include their last pixel, so 10 to 109 is 100 long. With a border of 5, a stretched
    // control starts at 15 with length 90; a centred one of length 30 starts at 10 + 70 / 2 = 45,
    // whatever its border.
    Point current = GetCurrentSize();
    auto place = [&](OxLayout::Axis axis, int first, int last, int nearBit, int farBit) {
        int length = current.*axis, border = layoutBorder.*axis;
        int& start = position.*axis;
        if (layoutRatio.*axis || Is(OxControlFlag::Plastic)) {
            length = last - first + 1 - 2 * border;
            start = first + border;
        } else if (layoutPlacement & nearBit) {
            start = first + border;
        } else if (layoutPlacement & farBit) {
            start = last - length - border;
        } else {
            start = first + (last - first + 1 - length) / 2;
        }
        return length;
    };
    size.x = place(OxLayout::X, cell.x1, cell.x2, OxAlignment::Left, OxAlignment::Right);
    int height = place(OxLayout::Y, cell.y1, cell.y2, OxAlignment::Top, OxAlignment::Bottom);
    if (!Is(OxControlFlag::Collapsed))
        size.y = height;
    UpdateWindowPosition();
}

void OxControl::ArrangeChildren()
{
    if (captionType != OxCaptionType::None && captionButtons & CaptionHelp &&
        !Is(OxControlFlag::UseParentHelp))
        UpdateHelpButton();
    GetStyle().PrepareControl(*this);
    Set(OxControlFlag::StylePrepared);
    PlaceChildren();

    if (!parent) {
        visibleRect = GetArea();
        return;
    }
    // Needs the parent's rectangles to be up to date. The cut is made in the parent's coordinates
    // and then moved into the control's own: if 80 to 99 is seen of a control starting at 80, the
    // result is 0 to 19.
    OxRectangle seen = GetRectInParent().GetIntersection(parent->visibleRect);
    if (!Is(OxControlFlag::Overlay))
        seen = seen.GetIntersection(Is(OxControlFlag::LaidOut) ? parent->childrenRect : parent->clientRect);
    Point corner = GetParentPosition();
    visibleRect = seen.GetMoved(-corner.x, -corner.y);
}

OxControl* OxControl::AddLabeledControl(const OxContentDataRef& label, OxControl* control)
{
    OxLayout* layout = layouts.IsEmpty() ? new OxLayoutGrid(this, 2) : layouts.GetLast();
    auto* text = new OxStatic(this, control->GetID() + "Label", label);
    // A zero ratio lets PlaceInCell keep the label's own size, while the nonzero one below
    // stretches the control across its cell. The label is returned, not the control.
    text->layoutRatio = {0, 0};
    layout->AddFromXml(text);
    control->layoutRatio.x = 100;
    control->linkedControl = text;
    layout->AddFromXml(control);
    return text;
}
