#pragma once

#include "gui/Control.h"
#include "gui/Orientation.h"

class OxStoreContext;

// Shows and moves a page within a range of whole numbers, both ends included. OnNotify tells of moves by the
// user, and of others on request.
class OxScrollBar : public OxControl {
public:
    OxScrollBar(OxControl* parent, const OxString& id, OxOrientation orientation, int min = 0, int max = 100,
                int position = 0, int page = 10, int step = 1);

    int GetPosition() const { return position; }
    int GetPage() const { return page; }
    void SetOrientation(OxOrientation orientation);
    void SetRange(int newMin, int newMax, int newPosition, int newPage, bool notify = false);
    void SetPosition(int newPosition, bool notify = false); // the page stays within the range
    void Disable(bool notify = false);                      // there is nothing to scroll

    void StepBack(bool notify = false) { Move(-(int64_t)step, notify); }
    void StepForward(bool notify = false) { Move(step, notify); }
    void PageBack(bool notify = false) { Move(-(int64_t)page, notify); }
    void PageForward(bool notify = false) { Move(page, notify); }
    void GoToStart(bool notify = false) { SetPosition(min, notify); }
    void GoToEnd(bool notify = false) { SetPosition(max, notify); }

    void LoadFromXml(OxXMLItem& element) override;
    void PaintFrame(OxDrawer& drawer) override;
    bool ProcessEvent(const OxSystemEvent& event) override;
    OxStdCursor GetCursor(int x, int y, OxCursor*& own) override;
    bool SaveState(OxXMLItem& element) override;
    void LoadState(OxXMLItem& element) override;

    int step;

private:
    struct Track { // pixels along the bar, both ends included
        int start, end;
        int thumbStart, thumbEnd;
    };
    static constexpr int NoDrag = -1;

    bool IsVertical() const { return controlType == OxControlType::VScrollBar; }
    int GetAlong(Point point) const { return IsVertical() ? point.y : point.x; }
    double GetCount() const { return (double)max - min + 1; }
    Track GetTrack();
    void Press(int at);
    void DragTo(int at);
    void Move(int64_t distance, bool notify);
    void StoreRange(const OxStoreContext& context);

    int min, max, position, page;
    int dragOffset = NoDrag; // of the pointer within the thumb
};
