/*
 * Adds a menu of proposals to a text field. The button and the arrow keys both lead to ShowItems,
 * and the choice comes back through OnItemChoice, which puts the item's text into the field. The
 * items are kept here and turned into menu entries anew each time the menu is shown.
 */
#include "gui/controls/ComboEdit.h"

#include "core/XMLItem.h"
#include "gui/ControlHelp.h"
#include "gui/controls/Button.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/lists/Menu.h"

OxComboEdit::OxComboEdit(OxControl* parent, const OxString& id, const OxString& text)
    : OxEdit(parent, id, text)
{
    auto* button = new OxButton(this, "Menu", OxContentDataRef::FromStdIcon(OxStdIcon::Down), this,
                                &OxComboEdit::OnButtonClick);
    button->SetButtonLook(false);
    button->Set(OxControlFlag::TabStop, false);
    (new OxLayoutRight(this))->Add(button);
}

void OxComboEdit::ShowItems()
{
    auto* menu = new OxMenu;
    popup.Set(menu);
    // The index serves as the id of the entry, which OnItemChoice uses to find the text again.
    for (int i = 0; i < items.GetCount(); i++)
        menu->AddItem(new OxMenuItem(OxContentDataRef::FromLabel(items[i]), i));
    menu->OnClose.AddHandler(this, &OxComboEdit::OnItemChoice);
    menu->ShowModalAsync(this);
}

void OxComboEdit::OnItemChoice(OxOnNotifyParams* params)
{
    int index = static_cast<OxMenu*>(params->sender)->chosenId;
    // Ids outside the list leave the text as it is. The upper bound matters because SetItems may
    // have put in a shorter list since the menu was built.
    if (index >= 0 && index < items.GetCount())
        SetText(items[index]);
}

bool OxComboEdit::ProcessEvent(const OxSystemEvent& event)
{
    bool isDown = event.type == OxSystemEvent::KeyDown;
    if (!(isDown || event.type == OxSystemEvent::KeyUp) ||
        (event.key != OxKey::Up && event.key != OxKey::Down))
        return OxEdit::ProcessEvent(event);
    // Only the press opens the menu; the release is consumed too, so the edit field gets neither
    // half of the stroke.
    if (isDown)
        ShowItems();
    return true;
}

void OxComboEdit::LoadFromXml(OxXMLItem& element)
{
    OxEdit::LoadFromXml(element);
    // Emptied first, so loading again replaces the proposals instead of appending to them.
    items.Clear();
    for (OxXMLItemIterator i(element.AddSubItem("items"), "item"); OxXMLItem* item = i.Next();)
        items.Add(item->GetRequiredAttribute("text"));
}

void OxComboEdit::BuildHelp(OxXMLItem& item)
{
    OxEdit::BuildHelp(item);
    OxDescribeControl(item, "Combo-edit",
                      "Combo-edit control is editable like normal editor, however you can use button located "
                      "on the right side to show a menu containing predefined values ",
                      {"<control>Up, Down or Space key</control> or a click on the button shows the menu."});
}
