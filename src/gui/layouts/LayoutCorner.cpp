/*
 * Frames a rectangle with four strips and up to four corner controls and returns what lies inside.
 * Placing and measuring both start from the same margins, so the frame that is reported matches
 * the one that is laid out. A corner control is kept twice, in the list of the base class and in
 * its corner, and the two must change together.
 */
#include "gui/layouts/LayoutCorner.h"

#include "core/Format.h"
#include "core/XMLItem.h"
#include "gui/Control.h"
#include "gui/styles/Style.h"

void OxLayoutCorner::SetCorner(Corner corner, OxControl* control)
{
    // The old control leaves through Remove, which also clears its corner, so a null control just
    // empties the place.
    if (corners[corner])
        Remove(corners[corner]);
    if (!control)
        return;
    Add(control);
    control->layoutPlacement = OxAlignment::Center;
    corners[corner] = control;
}

void OxLayoutCorner::LoadControlAttributes(OxControl& control, OxXMLItem& element)
{
    int target;
    if (!OxCornerTarget::TryParse(element.GetAttribute("target"), target))
        OxThrow(OxException::General, "Invalid target for corner layout.");
    if (target < CornerCount) {
        SetCorner((Corner)target, &control);
        return;
    }
    // Targets from Left on index this array, so its order must follow theirs: Left itself gives
    // leftStrip, the next one topStrip.
    OxLayout* strips[] = {&leftStrip, &topStrip, &rightStrip, &bottomStrip};
    OxLayout* strip = strips[target - OxCornerTarget::Left];
    strip->AddFromXml(&control);
    strip->LoadControlAttributes(control, element);
}

void OxLayoutCorner::Remove(OxControl* control)
{
    OxLayout::Remove(control);
    for (OxControl*& corner : corners)
        if (corner == control)
            corner = nullptr;
}

// Each strip is measured on sizes of its own, so what it uses across is its thickness alone. A
// corner then widens the two sides that it touches: a left strip of 20 beside a top left control
// of 30 gives a left margin of 30.
OxLayoutCorner::Margins OxLayoutCorner::GetMargins(OxControl& control)
{
    Margins margins;
    auto measure = [&](OxLayout& strip, Axis across, int& margin) {
        OxLayoutSizes sizes;
        strip.ComputeSize(control, sizes, MinimalSizeComputer);
        margin = sizes.used.*across;
        int& inner = margins.inner.*GetOther(across);
        inner = std::max(inner, sizes.client.*GetOther(across));
    };
    measure(leftStrip, X, margins.first.x);
    measure(rightStrip, X, margins.last.x);
    measure(topStrip, Y, margins.first.y);
    measure(bottomStrip, Y, margins.last.y);
    for (int i = 0; i < CornerCount; i++) {
        if (!corners[i])
            continue;
        int& x = i == TopLeft || i == BottomLeft ? margins.first.x : margins.last.x;
        int& y = i == TopLeft || i == TopRight ? margins.first.y : margins.last.y;
        x = std::max(x, corners[i]->minimalSize.x);
        y = std::max(y, corners[i]->minimalSize.y);
    }
    return margins;
}

int OxLayoutCorner::GetGap(OxControl& control) const
{
    return control.GetStyle().GetMetric(OxStdMetric::DefLayoutSpace) + space;
}

OxRectangle OxLayoutCorner::Place(OxControl& control, const OxRectangle& r)
{
    Margins margins = GetMargins(control);
    // Last coordinates are inclusive: for 0 to 99 and margins of 10, the inner part is 10 to 89
    // and the outer cells are 0 to 9 and 90 to 99.
    OxRectangle inner = {r.x1 + margins.first.x, r.y1 + margins.first.y, r.x2 - margins.last.x,
                         r.y2 - margins.last.y};
    const OxRectangle cells[] = {{r.x1, r.y1, inner.x1 - 1, inner.y1 - 1},
                                 {inner.x2 + 1, r.y1, r.x2, inner.y1 - 1},
                                 {r.x1, inner.y2 + 1, inner.x1 - 1, r.y2},
                                 {inner.x2 + 1, inner.y2 + 1, r.x2, r.y2}};
    for (int i = 0; i < CornerCount; i++)
        if (corners[i])
            corners[i]->PlaceInCell(cells[i]);

    // Strips keep clear of the corners that are taken.
    int gap = GetGap(control);
    int gaps[CornerCount];
    for (int i = 0; i < CornerCount; i++)
        gaps[i] = corners[i] ? gap : 0;
    leftStrip.Place(control, {r.x1, inner.y1 + gaps[TopLeft], inner.x1 - 1, inner.y2 - gaps[BottomLeft]});
    topStrip.Place(control, {inner.x1 + gaps[TopLeft], r.y1, inner.x2 - gaps[TopRight], inner.y1 - 1});
    rightStrip.Place(control, {inner.x2 + 1, inner.y1 + gaps[TopRight], r.x2, inner.y2 - gaps[BottomRight]});
    bottomStrip.Place(control,
                      {inner.x1 + gaps[BottomLeft], inner.y2 + 1, inner.x2 - gaps[BottomRight], r.y2});

    // A side without a margin gets no gap, so the contents reach the edge there.
    return {inner.x1 + (margins.first.x > 0 ? gap : 0), inner.y1 + (margins.first.y > 0 ? gap : 0),
            inner.x2 - (margins.last.x > 0 ? gap : 0), inner.y2 - (margins.last.y > 0 ? gap : 0)};
}

// The frame is measured by minimal sizes whatever computer is passed, just as Place does it.
// Margins of 10 and 20 with a gap of 4 use 38; with 10 and 0 they use 14.
void OxLayoutCorner::ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer)
{
    Margins margins = GetMargins(control);
    int gap = GetGap(control);
    for (Axis axis : {X, Y}) {
        int first = margins.first.*axis, last = margins.last.*axis;
        int frame = first + last + gap * ((first > 0) + (last > 0));
        sizes.used.*axis += frame;
        // The strips lie beside the contents, so the client must also be as long as the longest of
        // them needs.
        sizes.client.*axis = std::max({0, sizes.client.*axis - frame, margins.inner.*axis});
    }
    sizes.trailingFirst = sizes.trailingLast = {};
}

int OxLayoutCorner::GetAdaptFlags()
{
    return leftStrip.GetAdaptFlags() | topStrip.GetAdaptFlags() | rightStrip.GetAdaptFlags() |
           bottomStrip.GetAdaptFlags();
}
