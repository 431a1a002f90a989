#pragma once

#include "gui/lists/ListItem.h"

class OxMenu;

// A row of a menu: usually an icon and a text, and perhaps a menu that opens beside it.
class OxMenuItem : public OxListItem {
public:
    static constexpr int NoIcon = -1;

    OxMenuItem(const OxContentDataRef& content, int id);
    // Texts are markup: put names of the user through OxSTML::Escape.
    OxMenuItem(const OxString& text, int icon, int id);             // icons are of OxStdIcon
    OxMenuItem(const OxString& text, const OxBitmap* icon, int id); // as large as an icon, not taken
    OxMenuItem(const OxString& title, const OxString& description, int icon, int id);
    ~OxMenuItem() override;

    OxContentDataRef GetContent() override { return content; }

    int id;                         // tells the menu's caller what was chosen
    OxOwnedPointer<OxMenu> submenu; // with one, the item itself can't be chosen
    OxOwnedPointer<OxObject> attached;
    OxOnNotify OnNotify; // it was chosen

private:
    OxContentDataRef content;
};
