#pragma once

#include "gui/controls/ItemRow.h"
#include "values/Value.h"

// Row or column of items of which one is selected. With a value it shows one item for each of its steps.
class OxSelector : public OxItemRow {
public:
    OxSelector(OxControl* parent, const OxString& id, OxValue* value = nullptr, bool ownsValue = false);

    void BindValue(OxValue* newValue, bool ownsValue = false); // null: items are added one by one
    void AddItem(const OxContentDataRef& content);

    void SetSelected(const OxValueBinding<int>& selection, bool notify = false); // empty: its own again

    void GetContentSize(int& width, int& height) override;
    void ArrangeChildren() override;
    void Paint(OxDrawer& drawer) override;
    void Actualise() override;

    // Look; before it is shown
    bool vertical = false;
    bool raised = false;        // the selected item stands out instead of being tinted
    bool hasBackground = false; // also without the focus

protected:
    int GetItemCount() const override { return items.GetCount(); }
    int ItemAt(Point point) override;
    void Select(int item, bool notify) override { SetSelected(item, notify); }

private:
    OxRectangle GetItemRect(int index);

    OxList<OxContentDataRef> items;
    OxOwnedPointer<OxValue> value;
};
