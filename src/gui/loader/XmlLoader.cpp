/*
 * Builds the layouts and controls that the child elements of a GUI document describe, by looking
 * each element's name up in two tables of creation functions. LoadChildren asks the layout table
 * first and the control table second. An object is created on its parent before it reads its own
 * element. A layout element leads to a recursive call with the same parent control, so what is
 * nested in it becomes a child of that control and is added to a layout as well.
 */
#include "gui/loader/XmlLoader.h"

#include "core/XMLItem.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/ComboEdit.h"
#include "gui/controls/Knob.h"
#include "gui/controls/ProgressBar.h"
#include "gui/controls/ScrollBar.h"
#include "gui/controls/Splitter.h"
#include "gui/controls/Static.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/TabSet.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/Vector2DEditor.h"
#include "gui/controls/Zoomer.h"
#include "gui/editors/SignalGeneratorEditor.h"
#include "gui/files/FileSelector.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/layouts/LayoutCorner.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutOccupyBorder.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/layouts/LayoutSwitch.h"
#include "gui/lists/ListBox.h"
#include "gui/lists/MenuBar.h"
#include "gui/lists/TreeControl.h"
#include "gui/styles/ColorEditor.h"
#include "gui/styles/ColorSelectButton.h"

namespace {
// A row of a lookup table. The function returns the common base type T, which lets rows for
// different classes share one array.
template <class T>
struct Creator {
    const char* name;
    T* (*create)(OxControl& parent);
};

// The parent goes to the constructor. LoadChildren keeps no pointer to the layout and reaches it
// later through the parent's list of layouts.
template <class T>
OxLayout* Place(OxControl& parent)
{
    return new T(&parent);
}

// The control starts with an empty string as its second argument, and its element is read after
// construction.
template <class T>
OxControl* Make(OxControl& parent)
{
    return new T(&parent, OxString());
}

template <class T>
OxControl* MakeWithText(OxControl& parent)
{
    return new T(&parent, OxString(), OxContentDataRef::FromLabel(OxString()));
}

// The extra constructor arguments are template arguments, so each set of them yields a plain
// function that fits the table. MakeWith<OxProgressBar, 0, 100> runs new OxProgressBar(&parent,
// OxString(), 0, 100).
template <class T, auto First, auto... Others>
OxControl* MakeWith(OxControl& parent)
{
    return new T(&parent, OxString(), First, Others...);
}

// The names are those used in documents and need not follow the class: "overlay" makes an
// OxLayoutSwitch.
const Creator<OxLayout> Layouts[] = {
    {"grid", Place<OxLayoutGrid>},         {"top", Place<OxLayoutTop>},
    {"left", Place<OxLayoutLeft>},         {"right", Place<OxLayoutRight>},
    {"bottom", Place<OxLayoutBottom>},     {"corner", Place<OxLayoutCorner>},
    {"vertical", Place<OxLayoutVertical>}, {"horizontal", Place<OxLayoutHorizontal>},
    {"overlay", Place<OxLayoutSwitch>},    {"occupyborder", Place<OxLayoutOccupyBorder>},
};

// A name added here must not occur in Layouts too, because that table is searched first and would
// win.
const Creator<OxControl> Controls[] = {
    {"control", Make<OxControl>},
    {"panel", Make<OxPanel>},
    {"container", Make<OxContainer>},
    {"static", MakeWithText<OxStatic>},
    {"multilinestatic", Make<OxStaticMultiLine>},
    {"button", MakeWithText<OxButton>},
    {"repeaterbutton", MakeWithText<OxRepeaterButton>},
    {"checkbox", MakeWithText<OxCheckBox>},
    {"tabset", Make<OxTabSet>},
    {"progressbar", MakeWith<OxProgressBar, 0, 100>},
    {"scrollbar", MakeWith<OxScrollBar, OxOrientation::Vertical>},
    {"tracker", Make<OxTracker>},
    {"rotator", Make<OxRotator>},
    {"knob", Make<OxKnob>},
    {"listbox", Make<OxListBox>},
    {"zoomer", MakeWith<OxZoomer, OxOrientation::Horizontal>},
    {"splitter", Make<OxSplitter>},
    {"switcher", Make<OxSwitcher>},
    {"grapheditor", Make<OxGraphEditor>},
    {"vector2deditor", Make<OxVector2DEditor>},
    {"edit", Make<OxEdit>},
    {"multilineedit", Make<OxMultiLineEdit>},
    {"comboedit", Make<OxComboEdit>},
    {"menubar", Make<OxMenuBar>},
    {"treecontrol", Make<OxTreeControl>},
    {"directorytree", Make<OxDirectoryTreeControl>},
    {"filelistbox", Make<OxFileListBox>},
    {"fileselector", Make<OxFileSelector>},
    {"coloreditor", Make<OxColorEditor>},
    {"colorselectbutton", Make<OxColorSelectButton>},
    {"signalgeneratoreditor", Make<OxSignalGeneratorEditor>},
};

// Taking the array by reference lets N be deduced, so a table can grow without a count to
// maintain. The first match wins, and null tells the caller to try elsewhere.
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
            // The parent stays the same and only the flag changes: inside a layout element,
            // controls are put into a layout besides being created.
            LoadChildren(parent, *child, true);
        } else if (auto* creator = Find(Controls, child->GetName())) {
            OxControl* control = creator->create(parent);
            control->LoadFromXml(*child);
            // This is asked after loading, by which time the control may have become the parent's
            // client control. Such a control is not put into a layout.
            if (!addToLayout || parent.clientControl == control)
                continue;
            // The layout is not passed down through the recursion. The one that stands last in the
            // parent's list at this moment receives the control.
            OxLayout* layout = parent.layouts.GetLast();
            layout->AddFromXml(control);
            // The layout reads its settings for this control from the control's own element, after
            // the control has been added to it.
            layout->LoadControlAttributes(*control, *child);
        }
    }
}
