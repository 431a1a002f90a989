#pragma once

#include "gui/Control.h"
#include "values/Value.h"

// Row or column of items of which one is selected. With a value it shows one item for each of its steps.
class OxSelector : public OxControl {
public:
    OxSelector(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false);

    void BindValue(OxValue* newValue, bool ownsValue = false); // null: items are added one by one
    void AddItem(const OxContentDataRef& content);
    void ClearItems();

    int GetSelected() const { return selected.Get(); }
    void SetSelected(const OxValueBinding<int>& selection, bool notify = false); // empty: its own again

    void GetContentSize(int& width, int& height) override;
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void Actualise() override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    // Look; before it is shown
    bool vertical = false;
    bool raised = false;        // the selected item stands out instead of being tinted
    bool hasBackground = false; // also without the focus

private:
    static constexpr int None = -1;

    OxRectangle GetItemRect(int index);
    int ItemAt(Point point); // None beside them
    void SetHovered(int item);

    OxList<OxContentDataRef> items;
    OxOwnedPointer<OxValue> value;
    OxValueBinding<int> selected;
    int hovered = None;
};
