#pragma once

#include "core/Event.h"
#include "core/Rectangle.h"
#include "core/Vector2D.h"
#include "graphics/Color.h"

class OxAlphaMask;
class OxBitmap;
class OxCaptionButton;
class OxControl;
class OxCursor;
class OxDrawer;
class OxFont;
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
    virtual OxString TakeLoadError() { return OxString(); } // once, when what the user chose is damaged
    virtual bool Configure(OxControl* /*parent*/) { return false; } // lets the user choose; true when changed

    // Look-ups
    virtual OxBitmap* GetIcon(OxStdIcon id, const OxControl* control, int state) = 0;
    virtual OxBitmap* GetBitmap(OxStdBitmap id, const OxControl* control, int state) = 0;
    virtual OxFont* GetFont(OxStdFont id, const OxControl* control, int state) = 0;
    virtual OxCursor* GetCursor(OxStdCursor id, const OxControl* control, int state) = 0;
    virtual OxColor GetColor(OxStdColor id, const OxControl* control, int state) const = 0;
    virtual int GetMetric(OxStdMetric id) const = 0;
    virtual uint8_t GetTextShadowAlpha(const OxControl* /*control*/) const { return 255; }
    virtual int ScaleX(int length) const { return length; } // by the user's zoom
    virtual int ScaleY(int length) const { return length; }

    // Geometry. The outer size of a control is that of its contents plus borders and caption.
    virtual Point GetDefaultSize(const OxControl& control) const = 0;
    virtual Point GetMinimalClientSize(OxControl& control) const = 0;
    virtual Point GetOuterSize(const OxControl& control, Point clientSize) const = 0;
    virtual Point GetCaptionExtent(const OxControl& control) const = 0; // size when collapsed; 0 keeps it
    virtual int AddBorders(const OxControl& control, bool vertical, int length) const = 0;
    virtual int SubtractBorders(const OxControl& control, bool vertical, int length) const = 0;
    virtual OxRectangle GetContentRect(OxControl& control) const = 0; // inside borders and caption
    virtual void AdjustClientRect(OxControl& control, OxRectangle& rectangle) const = 0; // when pressed
    virtual bool HitTest(const OxControl& control, int x, int y) const = 0;
    virtual bool IsInCaption(const OxControl& control, int x, int y) const = 0;

    // Controls. Preparing one places its title and the buttons in it.
    virtual void PrepareControl(OxControl& control) = 0;
    virtual void ReleaseControl(OxControl& control) = 0;                                 // forgets it
    virtual OxControl* GetCaptionButtonControl(const OxCaptionButton& button) const = 0; // null: not shown
    virtual void PaintControl(OxControl& control, OxDrawer& drawer) = 0;                 // its frame
    virtual void BuildWindowShape(OxControl& /*window*/, OxAlphaMask& /*shape*/) {}      // else a rectangle

    // Frames of controls that show a state or a value: they replace PaintControl by these. Values are 0..1.
    virtual void DrawCheckBox(OxControl& control, OxDrawer& drawer, OxCheckBoxState checkState,
                              bool isRadioButton, bool hasMark) = 0; // else the control draws its own
    virtual void DrawTracker(OxControl& control, OxDrawer& drawer, double from, double to) = 0;
    virtual void DrawProgressBar(OxControl& control, OxDrawer& drawer, double value) = 0;
    virtual void DrawDial(OxControl& control, OxDrawer& drawer, double value) = 0; // rotators, knobs
    virtual void DrawScrollBar(OxControl& control, OxDrawer& drawer, int thumbFrom, int thumbTo) = 0;

    virtual OxRectangle GetCheckMarkRect(OxControl& checkBox) const = 0;
    virtual double GetTrackerValueAt(OxControl& tracker, int x) const = 0;  // beyond 0..1 outside
    virtual OxRectangle GetTrackerHandleRect(OxControl& tracker) const = 0; // of the value's text
    struct ScrollBarSizes {
        int arrow;        // at each end; 0 for none
        int minimalThumb; // length
    };
    virtual ScrollBarSizes GetScrollBarSizes(OxControl& bar) const = 0;

    // Parts of lists, menus, trees, tab sets and splitters
    enum ItemFlag { ItemEnabled = 4, ItemSelected = 8 };
    virtual void DrawCheckIcon(OxControl& control, OxDrawer& drawer, OxCheckBoxState checkState,
                               const OxRectangle& rectangle) = 0;
    virtual void DrawItemBackground(OxControl& control, OxDrawer& drawer, const OxRectangle& rectangle,
                                    int itemFlags, bool isCurrent) = 0;
    virtual void DrawExpandBox(OxControl& tree, OxDrawer& drawer, const OxRectangle& rectangle, Point cross,
                               bool isExpanded) = 0;
    virtual void DrawTreeLine(OxControl& tree, OxDrawer& drawer, Point from, Point to) = 0;
    virtual void DrawTabItem(OxControl& tabSet, OxDrawer& drawer, const OxRectangle& rectangle,
                             bool isSelected) = 0;
    virtual void DrawMenuBarItem(OxControl& menuBar, OxDrawer& drawer, const OxRectangle& rectangle,
                                 bool isSelected, bool isEnabled) = 0;
    virtual void DrawSplitter(OxControl& splitter, OxDrawer& drawer, const OxRectangle& rectangle,
                              bool isVertical, bool isPressed) = 0;

    OxString stylesFolder; // set before the settings are loaded, packages are looked for there alone

protected:
    OxWindows* owner = nullptr;
};
