#pragma once

#include "gui/lists/Menu.h"

// Row of titles with menus that drop down below them. While one is open, the others open as the mouse or the
// arrow keys come to them. A title without a menu is a command itself.
class OxMenuBar : public OxControl {
public:
    class Item : public OxEventTarget {
    public:
        Item(const OxContentDataRef& content, OxMenu* menu, bool ownsMenu);
        ~Item() override;

        OxContentDataRef content;
        OxOwnedPointer<OxMenu> menu; // empty as soon as someone else deletes it
        OxOwnedPointer<OxObject> attached;
        bool isEnabled = true;
        OxOnNotify OnNotify; // one without a menu was clicked

    private:
        friend class OxMenuBar;
        struct MenuEnd;
        MenuEnd* menuEnd = nullptr;
        int start = 0, end = 0; // pixels along the bar, both included
    };

    explicit OxMenuBar(OxControl* parent, const OxString& id = OxString());
    ~OxMenuBar() override { CloseMenus(); } // a borrowed one would stay open and report to it

    Item* AddItem(const OxContentDataRef& content, OxMenu* menu = nullptr, bool ownsMenu = true);

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;

    OxEvent<OxOnMenuParams> OnMenu; // any command: an OxMenuItem of a menu, or an Item without one

private:
    static constexpr int None = -1;

    int GetItemAt(int x) const;
    OxRectangle GetItemRect(const Item& item) const;
    void SetHotItem(int index);
    void CloseMenus();
    void PaintItem(OxDrawer& drawer, int index);
    void Press(int index);
    void Step(int distance);

    OxList<Item*> items;
    int hotItem = None;
    bool opensMenus = false; // as soon as a title becomes hot
    Item* openItem = nullptr;
};
