#pragma once

#include "gui/controls/ScrollBar.h"

// Window on a larger container, which scroll bars move.
class OxScroller : public OxControl {
public:
    enum Bars { HorizontalBar = 1, VerticalBar = 2, BothBars = 3 };

    OxScroller(OxControl* parent, const OxString& id, int shownBars = BothBars,
               OxControlType type = OxControlType::Empty);

    OxControl& GetContainer() { return *container; } // for the contents

    void LoadFromXml(OxXMLItem& element) override;
    void GetContentSize(int& width, int& height) override;
    uint8_t GetAdaptFlags() override { return AdaptBoth; }
    void ArrangeChildren() override;
    bool ProcessEvent(const OxSystemEvent& event) override;

private:
    Point GetNeededSize(int width);
    void OnScroll(OxOnNotifyParams*) { UpdateLayout(); }

    OxScrollBar *horizontal, *vertical;
    OxControl* container;
};

// Shows a long text in a shape that suits the screen.
class OxViewer : public OxScroller {
public:
    OxViewer(OxControl* parent, const OxString& id, const OxContentDataRef& content, bool fitsScreen = true);
};
