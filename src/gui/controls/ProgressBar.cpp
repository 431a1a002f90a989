/*
 * Turns a value into a bar drawn by the style and a centred percentage. Both are derived from
 * GetFraction, and SetValue compares the fractions before and after a change to repaint as little
 * as it can.
 */
#include "gui/controls/ProgressBar.h"

#include "core/Rounding.h"
#include "core/StoreContext.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/ControlHelp.h"
#include "gui/styles/Style.h"

#include <algorithm>

namespace {

int64_t GetPercents(double fraction)
{
    // A fraction of 0.125 gives 13, since 12.5 is rounded up.
    return OxRoundHalfUp(fraction * 100);
}

OxContentDataRef GetLabel(double fraction)
{
    return OxContentDataRef::FromText(OxString::FromInt64(GetPercents(fraction)) + "%",
                                      OxTextFlags::Center | OxTextFlags::Middle | OxTextFlags::SingleLine);
}

} // namespace

OxProgressBar::OxProgressBar(OxControl* parent, const OxString& id, double min, double max)
    : OxControl(parent, id), min(min), max(max), value(min)
{
    Set(OxControlFlag::TabStop, false);
    controlType = OxControlType::ProgressBar;
    layoutRatio.y = 0;
    SetDefaultSize();
}

void OxProgressBar::SetValue(double newValue)
{
    if (newValue == value)
        return;
    // Must be taken before the value changes, as the strip to repaint lies between the old and the
    // new end.
    double before = GetFraction();
    value = newValue;
    double after = GetFraction();
    // Another percentage changes the text, which may lie outside that strip.
    if (GetPercents(before) != GetPercents(after)) {
        Invalidate();
        return;
    }
    int width = GetCurrentSize().x, height = GetCurrentSize().y; // between the two ends alone
    // Sorted, since the value may also fall. At a width of 1001, going from 0.5 to 0.504 keeps the
    // text at 50% and repaints columns 500 to 504.
    auto [first, last] = std::minmax(before, after);
    InvalidateRect({(int)((width - 1) * first), 0, (int)((width - 1) * last), height - 1});
}

void OxProgressBar::GetContentSize(int& width, int& height)
{
    OxOwnedPointer<OxDrawerToOxBitmap> drawer(CreateDrawer());
    // Measured at 100%, the longest label from 0 to 1, so that the size does not vary with the
    // value.
    GetLabel(1)->Measure(*drawer, width, height);
}

void OxProgressBar::PaintFrame(OxDrawer& drawer)
{
    GetStyle().DrawProgressBar(*this, drawer, GetFraction());
}

void OxProgressBar::Paint(OxDrawer& drawer)
{
    GetLabel(GetFraction())->Draw(drawer, GetClientRect());
}

void OxProgressBar::LoadFromXml(OxXMLItem& element)
{
    OxControl::LoadFromXml(element);
    OxStoreContext context(false, element);
    context.StoreAlways("mmin", min);
    context.StoreAlways("mmax", max);
    context.StoreAlways("value", value);
}

void OxProgressBar::BuildHelp(OxXMLItem& item)
{
    OxControl::BuildHelp(item);
    OxDescribeControl(item, "Progress-bar", "Progress bar shows how much of a long operation is done.");
}
