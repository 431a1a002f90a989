#pragma once

#include "gui/controls/ScrollBar.h"
#include "gui/lists/TreeItem.h"

// Rows of a tree, which the user opens, closes, selects and checks. Whoever adds items calls Actualise.
class OxTreeControlBase : public OxControl {
public:
    explicit OxTreeControlBase(OxControl* parent, const OxString& id = OxString());

    // Items
    void SetRootItem(OxTreeItem* newRoot, bool owned = true);
    void RemoveItem(OxTreeItem* item, bool notify = false); // a selection in it moves up a row
    void ReloadItem(OxTreeItem* item);                      // finds what is in it anew
    OxTreeItem* FindItem(const OxList<OxString>& path);     // the deepest that exists; null without a root

    // Selection and state. `notify` tells of changes as if the user had made them.
    void SetSelectedItem(OxTreeItem* item, bool notify = false);
    void ShowItem(OxTreeItem* item); // opens what it lies in and scrolls to it
    void ToggleOpen(OxTreeItem* item);
    void SetChildrenExpanded(OxTreeItem* item, bool on); // but not what is in them
    void ToggleCheck(OxTreeItem* item);
    void PageUp() { SelectRow(GetItemIndex(selected) - GetVisibleRowCount()); }
    void PageDown() { SelectRow(GetItemIndex(selected) + GetVisibleRowCount()); }

    // Rows: all items that are not inside of closed ones
    int GetRowCount() const { return rows.GetCount(); }
    OxTreeItem* GetItemAtIndex(int index) const;                            // null when there is none
    int GetItemIndex(OxTreeItem* item) const { return rows.IndexOf(item); } // -1 when it has no row
    int GetVisibleRowCount() const { return std::max(0, clientRect.GetHeight()) / GetItemHeight(); }
    OxTreeItem* GetTopItem() const { return GetItemAtIndex(firstRow); } // the first in view
    void SetTopItem(OxTreeItem* item); // opens what it lies in; as far as the rows below it fill the view

    // View
    void SetItemHeight(int height);     // unscaled
    virtual int GetItemHeight() const;  // in pixels
    OxTreeItem* GetItemAt(int y) const; // null below the last
    OxRectangle GetItemRect(OxTreeItem* item) const { return GetRowRect(rows.IndexOf(item)); }

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return AdaptBoth; }
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void Actualise() override;
    void BuildHelp(OxXMLItem& item) override;
    bool IsItemList() const override { return true; }
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    OxOnNotify OnSelect;
    OxEvent<OxOnItemParams<OxTreeItem*>> OnCheck, OnOpen; // also when it is closed
    OxOnNotify OnScroll;

    bool showsRoot = true;
    bool showLines = true; // and boxes to open items
    bool itemChecks = false;
    int minVisibleRows = 2;

protected:
    OxOwnedPointer<OxTreeItem> root;
    OxTreeItem* selected = nullptr;

private:
    static constexpr int StyleItemHeight = -1;

    void AddRows(OxTreeItem& item);
    OxRectangle GetRowRect(int row) const;   // empty when it isn't in view
    void SetOpen(OxTreeItem* item, bool on); // a selection in what closes moves to it
    void OpenParents(OxTreeItem* item);
    void SetFirstRow(int row);
    void OnScrollBarChange(OxOnNotifyParams*) { SetFirstRow(scrollBar->GetPosition()); }
    void SelectRow(int row);
    bool ProcessKey(const OxSystemEvent& event);

    int GetContentLeft(const OxTreeItem& item) const; // of the check box, or of the content
    OxRectangle GetCheckBoxRect(const OxTreeItem& item, const OxRectangle& row) const;
    bool IsCheckBoxAt(const OxTreeItem& item, int x) const;
    bool IsExpandBoxAt(OxTreeItem& item, int x) const;
    void PaintItem(OxDrawer& drawer, OxTreeItem& item, const OxRectangle& row);
    void PaintLines(OxDrawer& drawer, OxTreeItem& item, const OxRectangle& row);

    void SavePath(OxTreeItem* item, OxXMLItem& element, const char* name) const;
    bool SaveItem(OxTreeItem& item, OxXMLItem& element) const;
    OxTreeItem* LoadPath(OxXMLItem& element, const char* name);
    void CloseItem(OxTreeItem& item);
    void LoadItem(OxTreeItem& item, OxXMLItem& element);

    OxList<OxBorrowed<OxTreeItem>> rows;
    int firstRow = 0; // in view
    int itemHeight = StyleItemHeight;
    OxScrollBar* scrollBar;
};

// A tree of items of one kind.
template <class Item>
class OxTreeControlT : public OxTreeControlBase {
public:
    using OxTreeControlBase::OxTreeControlBase;

    Item* GetRoot() const { return static_cast<Item*>(root.Get()); }
    Item* GetSelectedItem() const { return static_cast<Item*>(selected); }
};

class OxTreeControl : public OxTreeControlT<OxTreeControlItem> {
public:
    using OxTreeControlT::OxTreeControlT;
    void LoadFromXml(OxXMLItem& element) override;
};
