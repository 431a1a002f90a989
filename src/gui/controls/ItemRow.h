#pragma once

#include "gui/Control.h"
#include "values/ValueBinding.h"

// Base of controls that show items beside each other, of which one is selected by a click or the arrow keys.
class OxItemRow : public OxControl {
public:
    OxItemRow(OxControl* parent, const OxString& id);

    int GetSelected() const { return selected.Get(); }

    bool ProcessEvent(const OxSystemEvent& event) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

protected:
    static constexpr int None = -1;

    virtual int GetItemCount() const = 0;
    virtual int ItemAt(Point point) = 0; // None beside them
    virtual void Select(int item, bool notify) = 0;
    virtual void Press(int item, Point /*point*/) { Select(item, true); }

    OxValueBinding<int> selected;
    int hovered = None;

private:
    void SetHovered(int item);
};
