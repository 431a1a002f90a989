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
    auto getNumber = [&] { return element.GetAttribute().ToInt32(); };
    id = element.GetAttribute("id", id);
    for (const auto& row : Flags)
        if (element.HasAttribute(row.name))
            Set(row.flag, getNumber());
    for (const auto& row : Numbers)
        if (element.HasAttribute(row.name))
            this->*row.point.*row.axis = getNumber();
    layoutRatio = {std::max(0, layoutRatio.x), std::max(0, layoutRatio.y)};

    if (element.HasAttribute("visible"))
        SetVisible(getNumber());
    if (element.HasAttribute("enabled"))
        SetEnabled(getNumber());
    if (element.HasAttribute("controltype"))
        SetControlType(OxControlType::Parse(element.GetAttribute()));
    if (element.HasAttribute("font"))
        SetFont(OxStdFont::Parse(element.GetAttribute()));
    if (element.HasAttribute("collapsed"))
        SetCollapsed(getNumber());
    if (element.HasAttribute("layoutplacement"))
        layoutPlacement = (uint8_t)OxAlignment::Parse(element.GetAttribute());
    if (parent && element.GetAttribute("clientlayout").ToInt32())
        parent->SetClientControl(this);

    if (element.HasAttribute("caption"))
        SetCaption(element.GetAttribute(), OxCaptionType::Normal);
    if (element.HasAttribute("captiontype"))
        SetCaptionType(OxCaptionType::Parse(element.GetAttribute()));
    if (element.GetAttribute("showhelp", "1").ToInt32())
        SetCaptionButtons(captionButtons | CaptionHelp);
    if (element.HasAttribute("help"))
        SetHelp(element.GetAttribute());

    OxXmlLoader::LoadChildren(*this, element, false);
}
