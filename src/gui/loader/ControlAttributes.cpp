/*
 * Applies the attributes of an XML element to a control and then hands the element on for its
 * children. On/off flags and plain coordinates are driven by two tables, while values that need
 * parsing or a setter are treated one by one. Except for showhelp, an absent attribute changes
 * nothing, so defaults set in constructors survive.
 */
#include "core/XMLItem.h"
#include "gui/loader/XmlLoader.h"

namespace {
using Point = OxControl::Point;

const struct {
    const char* name;
    OxControlFlag flag;
} Flags[] = {
    {"tabstop", OxControlFlag::TabStop},
    {"autodetectminimalsize", OxControlFlag::DetectMinimal},
    {"overlaycontrol", OxControlFlag::Overlay},
    {"plastic", OxControlFlag::Plastic},
    {"adaptsize", OxControlFlag::AdaptSize},
    {"plasticadaptsize", OxControlFlag::PlasticAdapt},
    {"collapsable", OxControlFlag::Collapsable},
    {"useparenthelp", OxControlFlag::UseParentHelp},
    {"closeonescape", OxControlFlag::CloseOnEscape},
    {"movetoscreencenter", OxControlFlag::MoveToCenter},
    {"autosavestate", OxControlFlag::AutoSaveState},
    {"savewindowpos", OxControlFlag::SaveWindowPosition},
    {"savewindowsize", OxControlFlag::SaveWindowSize},
    {"enablesavestate", OxControlFlag::EnableSaveState},
    {"savesubcontrolstate", OxControlFlag::SaveChildState},
};

// A row names a pair of numbers in the control and one axis of it, which lets a single loop write
// them all: sizey="40" sets size.y to 40.
const struct {
    const char* name;
    Point OxControl::* point;
    int Point::* axis;
} Numbers[] = {
    {"posx", &OxControl::position, &Point::x},
    {"posy", &OxControl::position, &Point::y},
    {"sizex", &OxControl::size, &Point::x},
    {"sizey", &OxControl::size, &Point::y},
    {"minclientsizex", &OxControl::minimalClientSize, &Point::x},
    {"minclientsizey", &OxControl::minimalClientSize, &Point::y},
    {"layoutratiox", &OxControl::layoutRatio, &Point::x},
    {"layoutratioy", &OxControl::layoutRatio, &Point::y},
    {"layoutborderx", &OxControl::layoutBorder, &Point::x},
    {"layoutbordery", &OxControl::layoutBorder, &Point::y},
};
} // namespace

void OxControl::LoadFromXml(OxXMLItem& element)
{
    id = element.GetAttribute("id", id);
    for (const auto& row : Flags)
        if (const OxString* text = element.FindAttribute(row.name))
            Set(row.flag, text->ToInt32());
    for (const auto& row : Numbers)
        if (const OxString* text = element.FindAttribute(row.name))
            this->*row.point.*row.axis = text->ToInt32();
    // Negative ratios become 0, also those set before loading: {-1, 2} turns into {0, 2}.
    layoutRatio = {std::max(0, layoutRatio.x), std::max(0, layoutRatio.y)};

    if (const OxString* text = element.FindAttribute("visible"))
        SetVisible(text->ToInt32());
    if (const OxString* text = element.FindAttribute("enabled"))
        SetEnabled(text->ToInt32());
    if (const OxString* text = element.FindAttribute("controltype"))
        SetControlType(OxControlType::Parse(*text));
    if (const OxString* text = element.FindAttribute("font"))
        SetFont(OxStdFont::Parse(*text));
    if (const OxString* text = element.FindAttribute("collapsed"))
        SetCollapsed(text->ToInt32());
    if (const OxString* text = element.FindAttribute("layoutplacement"))
        layoutPlacement = (uint8_t)OxAlignment::Parse(*text);
    // A value of 0 does not undo an earlier choice of client control, and a control without a
    // parent ignores the attribute.
    if (parent && element.GetAttribute("clientlayout").ToInt32())
        parent->SetClientControl(this);

    if (const OxString* text = element.FindAttribute("caption"))
        SetCaption(*text, OxCaptionType::Normal);
    if (const OxString* text = element.FindAttribute("captiontype"))
        SetCaptionType(OxCaptionType::Parse(*text));
    // Absent counts as 1, so the help button is added unless the element says 0. A 0 only refrains
    // from adding it and does not take away one that is already set.
    if (element.GetAttribute("showhelp", "1").ToInt32())
        SetCaptionButtons(captionButtons | CaptionHelp);
    if (const OxString* text = element.FindAttribute("help"))
        SetHelp(*text);

    // Runs last, so children are loaded when this control's own attributes are in place.
    OxXmlLoader::LoadChildren(*this, element, false);
}
