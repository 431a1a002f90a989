#pragma once

#include "core/Event.h"
#include "core/Rectangle.h"
#include "core/Vector2D.h"
#include "graphics/Color.h"

class OxBitmap;
class OxCaptionButton;
class OxControl;
class OxCursor;
class OxDrawer;
class OxFont;
struct OxSystemEvent;
class OxWindows;
class OxXMLItem;

// The look of all controls: colours, fonts, pictures and sizes, the borders and captions of controls, and how
// each kind of control is painted. A control has the style of its window, or the default style of OxWindows.
// Styles belong to the GUI thread. What a look-up returns stays the style's and keeps its address when the
// style is loaded again.
//
// A drawing state holds bits of OxControl::DrawState. A control may be null where a pointer is taken.
class OxStyle : public OxEventTarget {
public:
    using Point = OxVector2DT<int>;

    // Settings are what the user chose: colours and zoom. They take effect with the next Load, which may run
    // at any time. Lay out all windows afterwards: see OxWindows::ApplyStyle.
    virtual void LoadSettings(const OxXMLItem& /*settings*/) {}
    virtual void SaveSettings(OxXMLItem& /*settings*/) const {}
    virtual void Load(OxWindows* newOwner) { owner = newOwner; }
    virtual bool Configure(OxControl* /*parent*/) { return false; } // lets the user choose; true when changed

    // Look-ups
    virtual OxBitmap* GetIcon(OxStdIcon::Value id, const OxControl* control, int state) = 0;
    virtual OxBitmap* GetBitmap(OxStdBitmap::Value id, const OxControl* control, int state) = 0;
    virtual OxFont* GetFont(OxStdFont::Value id, const OxControl* control, int state) = 0;
    virtual OxCursor* GetCursor(OxStdCursor::Value id, const OxControl* control, int state) = 0;
    virtual OxColor GetColor(OxStdColor::Value id, const OxControl* control, int state) const = 0;
    virtual int GetMetric(OxStdMetric::Value id) const = 0;
    virtual uint8_t GetTextShadowAlpha(const OxControl& /*control*/) const { return 255; }
    virtual int ScaleX(int length) const { return length; } // by the user's zoom
    virtual int ScaleY(int length) const { return length; }

    // Geometry. The outer size of a control is that of its contents plus borders and caption.
    virtual Point GetDefaultSize(const OxControl& control) const = 0;
    virtual Point GetMinimalClientSize(const OxControl& control) const = 0;
    virtual Point GetOuterSize(const OxControl& control, Point clientSize) const = 0;
    virtual Point GetCaptionExtent(const OxControl& control) const = 0; // size when collapsed; 0 keeps it
    virtual int AddBorders(const OxControl& control, bool vertical, int length) const = 0;
    virtual int SubtractBorders(const OxControl& control, bool vertical, int length) const = 0;
    virtual OxRectangle GetContentRect(const OxControl& control) const = 0; // inside borders and caption
    virtual void AdjustClientRect(const OxControl& control, OxRectangle& rectangle) const = 0; // when pressed
    virtual bool HitTest(const OxControl& control, int x, int y) const = 0;
    virtual bool IsInCaption(const OxControl& control, int x, int y) const = 0;

    // Controls. Preparing one places its title and the buttons in it.
    virtual void PrepareControl(OxControl& control) = 0;
    virtual void ReleaseControl(OxControl& control) = 0;                                 // forgets it
    virtual OxControl* GetCaptionButtonControl(const OxCaptionButton& button) const = 0; // null: not shown
    virtual void PaintControl(OxControl& control, OxDrawer& drawer) = 0;                 // its frame

    // Parts of trackers and scroll bars
    virtual double GetTrackerValueAt(const OxControl& tracker, int x) const = 0;  // 0..1 on the track
    virtual OxRectangle GetTrackerHandleRect(const OxControl& tracker) const = 0; // of the value's text
    virtual void HandleScrollBarMouse(OxControl& bar, const OxSystemEvent& event) = 0;
    virtual OxStdCursor::Value GetScrollBarCursor(const OxControl& bar, int x, int y) const = 0;

    // Parts of lists, menus, trees, tab sets and splitters
    enum ItemFlag { ItemEnabled = 4, ItemSelected = 8 };
    virtual void DrawCheckIcon(const OxControl& control, OxDrawer& drawer, int checkState,
                               const OxRectangle& rectangle) = 0;
    virtual void DrawItemBackground(const OxControl& control, OxDrawer& drawer, const OxRectangle& rectangle,
                                    int itemFlags, bool isCurrent) = 0;
    virtual void DrawExpandBox(const OxControl& tree, OxDrawer& drawer, const OxRectangle& rectangle,
                               Point cross, bool isExpanded) = 0;
    virtual void DrawTreeLine(const OxControl& tree, OxDrawer& drawer, Point from, Point to) = 0;
    virtual void DrawTabItem(const OxControl& tabSet, OxDrawer& drawer, const OxRectangle& rectangle,
                             bool isSelected) = 0;
    virtual void DrawMenuBarItem(const OxControl& menuBar, OxDrawer& drawer, const OxRectangle& rectangle,
                                 bool isSelected, bool isEnabled) = 0;
    virtual void DrawSplitter(const OxControl& splitter, OxDrawer& drawer, const OxRectangle& rectangle,
                              bool isVertical, bool isPressed) = 0;

protected:
    OxWindows* owner = nullptr;
};
