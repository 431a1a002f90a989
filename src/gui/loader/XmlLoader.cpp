#include "gui/loader/XmlLoader.h"

#include "core/XMLItem.h"
#include "gui/Panel.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/ColorButton.h"
#include "gui/controls/Knob.h"
#include "gui/controls/ProgressBar.h"
#include "gui/controls/Splitter.h"
#include "gui/controls/Static.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/TabSet.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/Vector2DEditor.h"
#include "gui/controls/Zoomer.h"
#include "gui/layouts/LayoutCorner.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/layouts/LayoutSwitch.h"

namespace {
template <class T>
struct Creator {
    const char* name;
    T* (*create)(OxControl& parent);
};

template <class Base, class T>
Base* Make(OxControl& parent)
{
    if constexpr (std::is_base_of_v<OxLayout, T>)
        return new T(&parent);
    else
        return new T(&parent, OxString());
}

template <class T>
OxControl* MakeWithContent(OxControl& parent)
{
    return new T(&parent, OxString(),
                 OxContentDataRef::FromText(OxString(), OxTextFlags::Middle | OxTextFlags::SingleLine));
}

template <class T>
OxControl* MakeVertical(OxControl& parent) // until the element tells
{
    return new T(&parent, OxString(), OxOrientation::Vertical);
}

const Creator<OxLayout> Layouts[] = {
    {"grid", Make<OxLayout, OxLayoutGrid>},         {"top", Make<OxLayout, OxLayoutTop>},
    {"left", Make<OxLayout, OxLayoutLeft>},         {"right", Make<OxLayout, OxLayoutRight>},
    {"bottom", Make<OxLayout, OxLayoutBottom>},     {"corner", Make<OxLayout, OxLayoutCorner>},
    {"vertical", Make<OxLayout, OxLayoutVertical>}, {"horizontal", Make<OxLayout, OxLayoutHorizontal>},
    {"overlay", Make<OxLayout, OxLayoutSwitch>},    {"occupyborder", Make<OxLayout, OxLayoutOccupyBorder>},
};

const Creator<OxControl> Controls[] = {
    {"control", Make<OxControl, OxControl>},
    {"panel", Make<OxControl, OxPanel>},
    {"container", Make<OxControl, OxContainer>},
    {"static", MakeWithContent<OxStatic>},
    {"multilinestatic", Make<OxControl, OxStaticMultiLine>},
    {"button", MakeWithContent<OxButton>},
    {"repeaterbutton", MakeWithContent<OxRepeaterButton>},
    {"colorselectbutton", Make<OxControl, OxColorButton>},
    {"checkbox", MakeWithContent<OxCheckBox>},
    {"switcher", Make<OxControl, OxSwitcher>},
    {"tracker", Make<OxControl, OxTracker>},
    {"rotator", Make<OxControl, OxRotator>},
    {"knob", Make<OxControl, OxKnob>},
    {"scrollbar", MakeVertical<OxScrollBar>},
    {"zoomer", MakeVertical<OxZoomer>},
    {"splitter", Make<OxControl, OxSplitter>},
    {"tabset", Make<OxControl, OxTabSet>},
    {"progressbar", Make<OxControl, OxProgressBar>},
    {"vector2deditor", Make<OxControl, OxVector2DEditor>},
};

template <class T, size_t N>
const Creator<T>* Find(const Creator<T> (&creators)[N], const OxString& name)
{
    for (const Creator<T>& creator : creators)
        if (name.EqualsNoCase(creator.name))
            return &creator;
    return nullptr;
}
} // namespace

void OxControl::OxXmlLoader::LoadChildren(OxControl& parent, OxXMLItem& element, bool addToLayout)
{
    for (OxXMLItem* child : element.GetChildren()) {
        if (auto* creator = Find(Layouts, child->GetName())) {
            creator->create(parent)->LoadFromXml(*child);
            LoadChildren(parent, *child, true);
        } else if (auto* creator = Find(Controls, child->GetName())) {
            OxControl* control = creator->create(parent);
            control->LoadFromXml(*child);
            if (!addToLayout || parent.clientControl == control)
                continue;
            OxLayout* layout = parent.layouts.GetLast();
            layout->AddFromXml(control);
            layout->LoadControlAttributes(*control, *child);
        }
    }
}
