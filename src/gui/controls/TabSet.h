#pragma once

#include "gui/controls/Button.h"
#include "gui/controls/ItemRow.h"

class OxMenu;

// Row of tabs of which one is selected. A tab may have a page, which is shown with it, and a flag of its
// owner's with an icon that switches it. Tabs that don't fit are scrolled, unless all share the width. A
// control type other than that of tab sets makes it flat.
class OxTabSet : public OxItemRow {
public:
    struct Tab {
        OxContentDataRef content;
        OxControl* page = nullptr;           // not owned
        int givenWidth = 0;                  // 0: that of the content
        bool* checkFlag = nullptr;           // not owned
        OxRectangle checkRect{0, 0, -1, -1}; // computed, as below
        int start = 0, end = 0;              // in the row, both included
    };

    OxTabSet(OxControl* parent, const OxString& id, bool fitsAllTabs = false);
    ~OxTabSet() override;

    // What it returns is valid until the next one is added.
    Tab& AddTab(const OxContentDataRef& content, OxControl* page = nullptr, int width = 0);
    void ClearTabs(); // the selected position stays: call Actualise when fewer come
    void SetFitAllButtons(bool on);
    void BindSelected(const OxValueBinding<int>& selection, bool notify = false); // empty: its own again

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return fitsAllTabs ? 0 : AdaptBoth; }
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void Actualise() override;
    void BuildHelp(OxXMLItem& item) override;
    bool PreviewEvent(OxControl* child, const OxSystemEvent& event) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;

    OxEvent<OxOnItemParams<int>> OnCheckChanged;
    bool equalWidths = true; // of tabs that share the width; else each has what its content needs and more

protected:
    int GetItemCount() const override { return tabs.GetCount(); }
    int ItemAt(Point point) override;
    void Select(int item, bool notify) override { BindSelected(item, notify); }
    void Press(int item, Point point) override;

private:
    void PlaceTabs();
    OxRectangle GetTabRect(int index);
    void ScrollTo(int index);
    void DrawTab(OxDrawer& drawer, int index);
    void ShowMenu();
    void OnMenuClosed(OxOnNotifyParams*);
    void OnScrollLeft(OxOnClickParams*);
    void OnScrollRight(OxOnClickParams*);
    OxButton* AddScrollButton(const char* buttonId, OxStdIcon icon,
                              void (OxTabSet::*onClick)(OxOnClickParams*));

    OxList<Tab> tabs;
    bool fitsAllTabs;
    int scrollOffset = 0; // pixels
    OxButton *scrollLeft, *scrollRight;
    OxOwnedPointer<OxMenu> menu; // of all tabs; the last that was shown
};
