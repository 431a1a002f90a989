/*
 * Writes the help of controls into XML items, with attributes for name and purpose and one
 * sub-item for each action, and takes the help button from a caption that has nothing to explain.
 */
#include "gui/ControlHelp.h"

#include "core/Format.h"
#include "core/XMLItem.h"
#include "gui/CaptionButton.h"
#include "gui/Control.h"

void OxDescribeControl(OxXMLItem& item, const char* name, const char* description,
                       std::initializer_list<const char*> actions)
{
    item.SetAttribute("controlname", OxTranslate(name));
    item.SetAttribute("control", OxTranslate(description));
    OxDescribeActions(item, actions);
}

void OxDescribeActions(OxXMLItem& item, std::initializer_list<const char*> actions)
{
    for (const char* action : actions)
        if (action)
            item.AppendSubItem("controlitem").SetText(OxTranslate(action));
}

void OxControl::BuildHelp(OxXMLItem& item)
{
    if (!help.IsEmpty())
        item.SetAttribute("info", help);
}

// There is a help button only where something has help.
void OxControl::UpdateHelpButton()
{
    if (!help.IsEmpty() || IsItemList())
        return;
    bool hasHelp = false;
    // The contents of a group don't count for its own button: without a help text of its own, it
    // loses the button.
    if (!Is(OxControlFlag::HelpGroup)) {
        for (const OxCaptionButton* button : captionButtonList)
            hasHelp |= button->visible && !button->helpText.IsEmpty();
        // Looks at direct children only. A group among them counts even if its help text is empty.
        for (const OxControl* child : children)
            hasHelp |= child->Is(OxControlFlag::Visible) && child->Is(OxControlFlag::InHelp) &&
                       (child->Is(OxControlFlag::HelpGroup) || !child->help.IsEmpty());
    }
    if (!hasHelp)
        captionButtons &= ~CaptionHelp;
}
