#pragma once

#include "gui/Control.h"
#include "values/ValueBinding.h"

// Edits a direction as a line from the middle of a circle. The vector has the length 1.
class OxVector2DEditor : public OxControl {
public:
    using Vector = OxVector2DT<double>;

    OxVector2DEditor(OxControl* parent, const OxString& id,
                     const OxValueBinding<Vector>& value = OxValueBinding<Vector>());

    Vector GetValue() const { return value.Get(); }
    void SetValue(const OxValueBinding<Vector>& newValue); // empty: its own again

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    void Paint(OxDrawer& drawer) override;
    void BuildHelp(OxXMLItem& item) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    bool yUp = false; // positive y points up on the screen

private:
    Point GetCenter();

    OxValueBinding<Vector> value;
};
