/*
 * Feeds short XML texts to the loader and checks the values, controls and layouts that come out.
 * LoadXml parses a text into an OxXMLItem; CreateValue turns one item into a value, and
 * LoadFromXml fills a control from its item and makes children from the items within. The tables
 * pair an element with what it must become, and the element is printed on failure to tell the
 * cases apart. Names of elements, attributes and types are given in mixed case here and have to be
 * understood all the same.
 */
#include "gui/loader/XmlLoader.h"
#include "gui/controls/Button.h"
#include "gui/controls/Tracker.h"
#include "gui/layouts/LayoutGrid.h"
#include "layouts/LayoutStyle.h"
#include "values/ValueNumber.h"

#include <gtest/gtest.h>

TEST(XmlLoader, MakesValues)
{
    // The position is the value's place in its range, from 0 to 1. For -10 to 10 the value 0 gives
    // (0 + 10) / 20 = 0.5. The frequency runs on a logarithmic scale: 100 Hz has the logarithm 2,
    // the range starts at 1.301, that of 20 Hz, and spans three decades, which gives about 0.233.
    const struct {
        const char* element;
        const char* text; // empty: no value
        double position;
    } cases[] = {
        {"<value type='INT' value='25'/>", "25", 0.25},
        {"<value type='int32' min='-10' max='10'/>", "0", 0.5},
        {"<value type='percents' value='0.25'/>", "25.0%", 0.25},
        {"<value type='frequencylog'/>", "100 Hz", (2 - 1.3010299956639813) / 3},
        {"<value type='pitch'/>", "+1.00", 0.2},
        {"<value type='timems'/>", "1000 ms", 1},
        {"<value type='stdfont' value='bold'/>", "bold", 1 / 7.0},
        {"<value type='checkboxstate'/>", "off", 0},
        {"<value type='colour'/>", "", 0},
    };
    for (auto [element, text, position] : cases) {
        OxXMLItem item;
        LoadXml(item, element);
        // The pointer owns what CreateValue returns, so each value is freed at the end of its
        // round.
        OxOwnedPointer<OxValue> value(OxControl::OxXmlLoader::CreateValue(item));
        ASSERT_EQ((bool)value, *text != 0) << element;
        if (!value)
            continue;
        EXPECT_STREQ(value->GetDisplayText().ToUTF8().GetChars(), text) << element;
        EXPECT_NEAR(value->GetNormalized(), position, 1e-9) << element;
    }
    // A type that isn't known gives no value, as 'colour' above, but an item with no type at all
    // is an error and throws.
    OxXMLItem untyped("value");
    EXPECT_THROW(OxControl::OxXmlLoader::CreateValue(untyped), OxException);
}

TEST(XmlLoader, ReadsWhatControlsHaveInCommon)
{
    // Declared before the control that uses it, so the style is destroyed after the control.
    LayoutStyle style;
    OxControl control(nullptr);
    control.SetStyle(&style);
    OxXMLItem element;
    // Two attributes are negative on purpose: a position may be, so -3 stays, but a layout ratio
    // may not and -5 becomes 0. The placement is a list whose parts are joined as flags.
    LoadXml(element, "<window id='main' POSX='-3' layoutratiox='-5' tabstop='0' enabled='0' caption='Title' "
                     "captiontype='small' layoutplacement='right,top' help='Helps'><control/></window>");
    control.LoadFromXml(element);
    EXPECT_EQ(control.GetID(), "main");
    EXPECT_EQ(control.position.x, -3);
    EXPECT_EQ(control.layoutRatio.x, 0);
    EXPECT_FALSE(control.Is(OxControlFlag::TabStop));
    EXPECT_FALSE(control.IsEnabled());
    EXPECT_EQ(control.GetCaption(), "Title");
    EXPECT_EQ(control.captionType, OxCaptionType::Small);
    EXPECT_EQ(control.layoutPlacement, OxAlignment::Right | OxAlignment::Top);
    EXPECT_EQ(control.help, "Helps");
    EXPECT_EQ(control.GetChildren().GetCount(), 1);
}

// What a document says of a control's look and place holds over what the kind of control brings along.
TEST(XmlLoader, AttributesHoldOverDefaults)
{
    // The ratio is the vertical one. A plain edit gets 0 and a multiline one 100, yet a ratio of
    // 70 in the document wins over both. In the same way a splitter has no background until
    // controltype or background says otherwise.
    const struct {
        const char* element;
        OxControlType type;
        int ratio;
    } cases[] = {
        {"<edit/>", OxControlType::Edit, 0},
        {"<edit multiline='1'/>", OxControlType::Edit, 100},
        {"<edit layoutratioy='70'/>", OxControlType::Edit, 70},
        {"<multilineedit layoutratioy='70'/>", OxControlType::Edit, 70},
        {"<button/>", OxControlType::Button, 100},
        {"<button controltype='panel'/>", OxControlType::Panel, 100},
        {"<button showbackground='0'/>", OxControlType::NoBackground, 100},
        {"<splitter/>", OxControlType::NoBackground, 100},
        {"<splitter controltype='panel'/>", OxControlType::Panel, 100},
        {"<splitter background='1'/>", OxControlType::Control, 100},
    };
    for (auto [element, type, ratio] : cases) {
        OxControl window(nullptr);
        OxXMLItem item;
        // The element is wrapped in a window so that it is made as a child, the way the loader
        // meets it in a document.
        LoadXml(item, std::string("<window>") + element + "</window>");
        window.LoadFromXml(item);
        OxControl& control = *window.GetChildren()[0];
        EXPECT_EQ(control.controlType, type) << element;
        EXPECT_EQ(control.layoutRatio.y, ratio) << element;
        window.DeleteChildren();
    }
}

TEST(XmlLoader, KnowsEveryKindOfControl)
{
    OxControl window(nullptr);
    for (const char* name : {"control",         "panel",
                             "container",       "static",
                             "multilinestatic", "button",
                             "checkbox",        "repeaterbutton",
                             "comboedit",       "edit",
                             "multilineedit",   "tabset",
                             "listbox",         "treecontrol",
                             "menubar",         "progressbar",
                             "scrollbar",       "tracker",
                             "rotator",         "knob",
                             "zoomer",          "splitter",
                             "switcher",        "directorytree",
                             "coloreditor",     "colorselectbutton",
                             "filelistbox",     "fileselector",
                             "grapheditor",     "signalgeneratoreditor",
                             "vector2deditor"}) {
        OxXMLItem element("window");
        // The item has a name and nothing else, so every kind in the list must be able to load
        // without attributes or values.
        element.AppendSubItem(name);
        window.LoadFromXml(element);
        EXPECT_EQ(window.GetChildren().GetCount(), 1) << name;
        // The window serves all rounds; without this the count would grow past 1 from the second
        // name on.
        window.DeleteChildren();
    }
}

TEST(XmlLoader, MakesControlsWithTheirValues)
{
    LayoutStyle style;
    OxControl window(nullptr);
    window.SetStyle(&style);
    OxXMLItem element;
    LoadXml(element,
            "<window><grid columns='2'><static text='Gain'/><Tracker><value type='percents' value='0.25'/>"
            "<maxvalue type='percents' value='0.5'/></Tracker></grid><button text='OK'/></window>");
    window.LoadFromXml(element);
    // The grid is a layout and not a child, and the two values belong to the tracker. That leaves
    // the static, the tracker and the button.
    ASSERT_EQ(window.GetChildren().GetCount(), 3);
    auto* tracker = dynamic_cast<OxTracker*>((OxControl*)window.GetChildren()[1]);
    ASSERT_TRUE(tracker);
    EXPECT_EQ(tracker->GetValue()->GetNormalized(), 0.25);
    // Being written inside the grid is what ties a control to it: the tracker has the window's
    // first layout as its owner, the button after the grid has none.
    EXPECT_EQ(tracker->owningLayout, window.layouts[0]);
    auto* button = dynamic_cast<OxButton*>((OxControl*)window.GetChildren()[2]);
    ASSERT_TRUE(button);
    EXPECT_EQ(button->GetContent().GetText(), "OK");
    EXPECT_FALSE(button->owningLayout);

    // The label takes its ID from the new control's, "new" and "Label". The pair goes into the
    // grid, whose two columns are filled by the static and the tracker, so a second row appears.
    OxControl* label =
        window.AddLabeledControl(OxContentDataRef::FromText("Label"), new OxControl(&window, "new"));
    EXPECT_EQ(label->GetID(), "newLabel");
    EXPECT_EQ(static_cast<OxLayoutGrid*>(window.layouts[0])->GetRowCount(), 2);
    window.DeleteChildren();
}
