#include "gui/controls/Zoomer.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"
#include "gui/ControlHelp.h"
#include "gui/layouts/LayoutSide.h"

#include <algorithm>

namespace {

constexpr double Units = 0x3FFFFFFF; // of the scroll bar over the whole range
constexpr double ZoomFactor = 0.8;
constexpr double ScrollStep = 0.15; // of the view

} // namespace

OxZoomer::OxZoomer(OxControl* parent, const OxString& id, OxOrientation orientation, double min, double max,
                   int buttons, double minimalPage)
    : OxControl(parent, id), min(min), max(max), minimalPage(minimalPage), start(min), page(max - min)
{
    Set(OxControlFlag::TabStop, false);
    controlType = OxControlType::Empty;
    SetDefaultSize();
    scrollBar = new OxScrollBar(this, "ScrollBar", orientation);
    scrollBar->OnNotify.AddHandler(this, &OxZoomer::OnScrollBarChanged);
    SetClientControl(scrollBar);
    if (buttons & ZoomDefaultButton)
        zoomDefault = AddButton("ZoomDefault", OxStdIcon::ZoomDefault, &OxZoomer::OnZoomDefaultClicked);
    if (buttons & ZoomOutButton)
        zoomOut = AddButton("ZoomOut", OxStdIcon::ZoomOut, &OxZoomer::OnZoomOutClicked);
    if (buttons & ZoomInButton)
        zoomIn = AddButton("ZoomIn", OxStdIcon::ZoomIn, &OxZoomer::OnZoomInClicked);
    SetOrientation(orientation);
    ApplyView();
}

OxButton* OxZoomer::AddButton(const char* buttonId, OxStdIcon icon,
                              void (OxZoomer::*onClick)(OxOnClickParams*))
{
    auto* button = new OxButton(this, buttonId, OxContentDataRef::FromStdIcon(icon), this, onClick);
    button->SetButtonLook(false);
    button->Set(OxControlFlag::TabStop, false);
    button->Set(OxControlFlag::UseParentHelp);
    return button;
}

void OxZoomer::SetOrientation(OxOrientation orientation)
{
    scrollBar->SetOrientation(orientation);
    ClearLayouts();
    for (OxButton* button : {zoomDefault, zoomOut, zoomIn})
        if (button) {
            bool vertical = orientation == OxOrientation::Vertical;
            auto* layout = new OxLayoutSide(this, vertical ? OxLayoutSide::Bottom : OxLayoutSide::Right);
            layout->Add(button);
        }
}

void OxZoomer::ApplyView(bool notify)
{
    double range = max - min;
    page = std::max(std::min(page, range), minimalPage);
    start = std::max(std::min(start, max - page), min);

    double scale = OxIsZero(range) ? Units : Units / range;
    scrollBar->SetRange(0, (int)Units, OxSaturate<int>((start - min) * scale),
                        OxSaturate<int>(std::max(page * scale, 1.0) + 0.5));
    scrollBar->step = OxSaturate<int>(ScrollStep * page * scale);
    if (zoomIn)
        zoomIn->SetEnabled(page > minimalPage);
    for (OxButton* button : {zoomOut, zoomDefault})
        if (button)
            button->SetEnabled(range > page);

    if (boundStart)
        *boundStart = start;
    if (boundEnd)
        *boundEnd = start + page;
    if (!notify)
        return;
    PostNotify();
    if (repaintTarget)
        repaintTarget->Invalidate();
}

void OxZoomer::SetView(double newMin, double newMax, double newStart, double newPage, bool notify)
{
    min = newMin;
    max = newMax;
    start = newStart;
    page = newPage;
    ApplyView(notify);
}

void OxZoomer::SetPosition(double newStart, bool notify)
{
    if (newStart != start)
        SetView(min, max, newStart, page, notify);
}

void OxZoomer::SetPage(double newPage, bool notify)
{
    if (newPage != page)
        SetView(min, max, start, newPage, notify);
}

void OxZoomer::SetZoom(double fraction, bool notify)
{
    double newPage = (max - min) * fraction;
    SetView(min, max, start + (page - newPage) / 2, newPage, notify);
}

void OxZoomer::ZoomIn(bool notify)
{
    ZoomInAt(start + page / 2, notify);
}

void OxZoomer::ZoomOut(bool notify)
{
    ZoomOutAt(start + page / 2, notify);
}

void OxZoomer::ZoomInAt(double point, bool notify)
{
    SetView(min, max, point - (point - start) * ZoomFactor, page * ZoomFactor, notify);
}

void OxZoomer::ZoomOutAt(double point, bool notify)
{
    SetView(min, max, point - (point - start) / ZoomFactor, page / ZoomFactor, notify);
}

void OxZoomer::ZoomDefault(bool notify)
{
    SetView(min, max, min, max - min, notify);
}

void OxZoomer::OnScrollBarChanged(OxOnNotifyParams*)
{
    start = min + scrollBar->GetPosition() * (max - min) / Units;
    ApplyView(true);
}

void OxZoomer::StoreView(const OxStoreContext& context)
{
    context.StoreAlways("mmin", min);
    context.StoreAlways("mmax", max);
    context.StoreAlways("pagesize", page);
    if (!context.IsSaving())
        ApplyView();
}

void OxZoomer::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    OxStoreContext context(false, element);
    bool vertical = true;
    context.StoreAlways("vertical", vertical);
    SetOrientation(vertical ? OxOrientation::Vertical : OxOrientation::Horizontal);
    context.StoreAlways("minpagesize", minimalPage);
    context.StoreAlways("position", start);
    StoreView(context);
}

void OxZoomer::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(item, "Zoomer", "Zoomer sets which part of the view is shown.",
                      {"<img icon=zoomin> zooms in.", "<img icon=zoomout> zooms out.",
                       "<img icon=zoomdefault> shows all."});
}

bool OxZoomer::SaveState(OxXMLItem& element)
{
    OxControl::SaveState(element);
    OxStoreContext context(true, element);
    context.StoreAlways("pos", start);
    StoreView(context);
    return true;
}

void OxZoomer::LoadState(OxXMLItem& element)
{
    OxControl::LoadState(element);
    OxStoreContext context(false, element);
    context.StoreAlways("pos", start);
    StoreView(context);
}
