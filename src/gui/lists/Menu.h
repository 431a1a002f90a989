#pragma once

#include "gui/lists/ListBox.h"
#include "gui/lists/MenuItem.h"

// Pop-up menu, a list in a window of its own. It closes when an item is chosen, on Escape, and when the user
// turns elsewhere. Its caller reads `chosenId` after RunModal, or when OnClose tells that an asynchronous run
// is over. Submenus form a chain with the menu that they open from.
class OxMenu : public OxListBoxT<OxMenuItem> {
public:
    static constexpr int NothingChosen = -1;

    explicit OxMenu(OxControl* owner = nullptr, const OxString& id = OxString());

    void AddSeparator();
    void PopupAt(Point point, OxControl& styleSource, OxControl* newResultReceiver);
    void CloseSubmenu() { OpenSubmenu(nullptr, 0); }

    int RunModal(OxControl* newOwner) override; // OK when something was chosen, else Cancel
    void ShowModalAsync(OxControl* newOwner) override;
    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;

    // Of the last run, in the menu that was opened first
    OxMenuItem* chosenItem = nullptr;
    int chosenId = NothingChosen;

protected:
    int MeasureItem(int index, OxDrawer& drawer) override;
    void DrawItemContent(OxDrawer& drawer, const OxContentDataRef& content, OxRectangle rectangle,
                         int index) override;
    void SelectFromInput(const OxSystemEvent& event, int index) override;

private:
    void Prepare(Point point); // on the screen
    void PrepareAtCursor(OxControl* newOwner);
    OxMenu* GetRootMenu();
    bool IsInChain(const OxControl* window);
    void OnSelectionChange(OxOnNotifyParams*) { OpenItemSubmenu(current); }
    void OpenItemSubmenu(int index);
    void OpenSubmenu(OxMenu* submenu, int index);
    void ActivateCurrent();
    void Cancel();
    void Close(int result);
    bool ProcessMenuKey(const OxSystemEvent& event);
    int GetArrowWidth(OxDrawer& drawer) const; // 0 when no item has a submenu

    bool isLargerThanScreen = false;
    OxMenu* openSubmenu = nullptr;
    OxMenu* parentMenu = nullptr;
    OxControl* resultReceiver = nullptr; // is told of the result and closes the menu; null: the menu does
};
