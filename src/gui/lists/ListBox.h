#pragma once

#include "gui/Control.h"
#include "gui/controls/ScrollBar.h"
#include "gui/lists/ListItem.h"

// Rows in one or more columns, of which one is the current one; several may be selected, checked and moved.
// Operations ignore indices that don't exist.
class OxListBoxBase : public OxControl {
public:
    explicit OxListBoxBase(OxControl* parent, const OxString& id = OxString());
    ~OxListBoxBase() override;

    // Items
    int GetCount() const { return items.GetCount(); }
    bool IsValidIndex(int index) const { return index >= 0 && index < items.GetCount(); }
    OxListItem* GetListItem(int index) { return items[index]; }
    void AddListItem(OxListItem* item);               // takes it
    void AddListItems(OxList<OxListItem*>& newItems); // takes them, and lays them out once
    void RemoveItem(int index);
    void RemoveItemByPointer(OxListItem* item) { RemoveItem(items.IndexOf(item)); }
    void ClearItems();
    int FindItemByText(const OxString& text); // in other case if need be; -1 when absent

    // Selection and checks. `notify` tells of changes as if the user had made them.
    int GetSelected() const { return current; }
    void SetSelected(int index, bool notify = false); // makes it the current one and scrolls to it
    void SelectIndex(int index, bool notify = false); // and the only selected one
    void SetItemSelected(int index, bool selected, bool notify = false);
    void SelectAll(bool selected, bool notify = false);
    int GetFirstSelected() const; // -1 when there is none
    void SetCheck(int index, OxCheckBoxState state, bool notify = false);
    void SetCheckOfSelected(OxCheckBoxState state, bool notify = false);
    void ToggleCheck(int index, bool notify = false);
    void ClearChecksAndSelection();

    // View
    void SetItemHeight(int height); // unscaled; 0: each row as its content needs
    void SetColumnCount(int count);
    void SetComputeColumnCount(bool on);
    virtual int GetItemHeight() const;        // in pixels
    OxRectangle GetItemRect(int index) const; // empty when it isn't in view
    OxRectangle GetCheckBoxRect(int index) const;
    int ItemFromPoint(int x, int y) const; // the nearest; -1 in an empty list
    int GetFirstVisible() const { return firstVisible; }
    void SetFirstVisible(int index);
    void EnsureVisible(int index);
    void InvalidateItem(int index) { InvalidateRect(GetItemRect(index)); }

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return AdaptBoth; }
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void Actualise() override;
    void BuildHelp(OxXMLItem& item) override;
    bool IsItemList() const override { return true; }
    bool IsClickable(Point point) const override; // not where there are no items
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    OxOnNotify OnChange; // of the selection
    OxEvent<OxOnItemParams<OxListItem*>> OnCheck;
    OxOnNotify OnScroll;
    OxOnNotify OnItemMove;    // by each step of a drag
    OxOnNotify OnItemMoveEnd; // when the drag ends
    OxOnNotify OnActivate;    // Return on the current item

    bool ownsItems = true; // else those that are removed live on
    bool multiSelect = false;
    bool selectOnMove = false; // the row under the mouse becomes the current one
    bool itemChecks = false;
    bool itemMovable = false;
    bool skipDisabled = false;  // the current row is never a disabled one
    bool rawItemHeight = false; // the item height counts in pixels
    int spacing = 4;            // around check boxes
    int columnWidth = 10;
    int minVisibleRows = 2;

protected:
    static constexpr int StyleItemHeight = -1;

    virtual int MeasureItem(int index, OxDrawer& drawer); // its height
    virtual void DrawItemContent(OxDrawer& drawer, const OxContentDataRef& content, OxRectangle rectangle,
                                 int index);
    virtual void SelectFromInput(const OxSystemEvent& event, int index);

    OxList<OxListItem*> items;
    int current = 0;
    int itemHeight = StyleItemHeight;
    int columnCount = 1;
    OxScrollBar* scrollBar;

private:
    // The rows in view, from the first visible one on.
    struct View {
        OxList<OxRectangle> rows;
        int pageCount = 0; // those that are seen whole
    };

    void ReleaseItems();
    View LayOut(int first);
    void UpdateScrollBar();
    void PaintItem(OxDrawer& drawer, const OxRectangle& row, int index);
    void OnScrollBarChange(OxOnNotifyParams*) { SetFirstVisible(scrollBar->GetPosition()); }
    bool ProcessKey(const OxSystemEvent& event);
    bool ActivateItem();
    int FindBeside(int columns) const;
    void ScrollOrStep(const OxSystemEvent& event);
    void MoveTo(int index);
    void SelectSeveral(const OxSystemEvent& event, int index);
    bool IsCheckBoxAt(int index, Point point) const;

    bool computeColumnCount = false;
    int anchor = 0; // where a range of selected items starts
    int firstVisible = 0;
    View view;
    bool isPressed = false;
    bool hasMoved = false; // items, since the button went down
};

// A list of items of one kind.
template <class Item>
class OxListBoxT : public OxListBoxBase {
public:
    using OxListBoxBase::OxListBoxBase;

    Item* GetItem(int index) { return static_cast<Item*>(items[index]); }
    Item* GetSelectedItem() { return IsValidIndex(current) ? GetItem(current) : nullptr; }
    void AddItem(Item* item) { AddListItem(item); }
};

class OxListBox : public OxListBoxT<OxListBoxItem> {
public:
    using OxListBoxT::OxListBoxT;
    void LoadFromXml(OxXMLItem& element) override;
};

using OxStringListBox = OxListBoxT<OxStringListBoxItem>;
