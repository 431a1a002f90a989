#pragma once

#include "gui/controls/ControlValue.h"

// Base of the value controls that are dragged up and down. Meanwhile the pointer is hidden and stays in
// place, so no edge of the screen ends the way. Wheel and keys work as well.
class OxControlValueDrag : public OxControlValue {
public:
    using OxControlValue::OxControlValue;

    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;

protected:
    // A press there starts no drag; the click opens something instead.
    virtual bool IsClickArea(Point point, uint8_t modifiers);
    virtual void OnAreaClick() { AskValue(); }
    virtual void DragTo(Point point, uint8_t modifiers);

    void BeginDrag(const OxSystemEvent& event, Target target);
    void EndDrag();
    Target GetTargetFor(uint8_t modifiers) const; // Alt chooses the upper end of a range

    int dragFactor = 4; // small steps a pixel
    int wheelFactor = 1;
    OxStdCursor idleCursor = OxStdCursor::ArrowUD;
    OxStdCursor dragCursor = OxStdCursor::Hollow;

private:
    bool ProcessKey(const OxSystemEvent& event);

    bool dragging = false;
    Point anchor;                  // where the pointer stays
    double rememberedPosition = 0; // Escape goes back to it
};
