#pragma once

#include "core/StringList.h"
#include "gui/styles/BaseStyle.h"
#include "gui/styles/StyleElement.h"

// Draws controls with the pictures and colours of its package. Packages are files, of which the user chooses
// one by name; a copy of "Default" lies inside the library.
class OxTexturedStyle : public OxBaseStyle {
public:
    // Title of a control, with the room below it.
    struct Caption : OxStyleElement {
        void Load(OxXMLItem& item, OxBaseStyle& style);

        int height = 0, spaceBelow = 0;
        int imageHeight = 0;     // of the bar that is drawn
        OxRectangle textBorders; // widths of what lies between the bar's edges and the title
        int textOffset = 0;      // downwards
        bool isCentered = true;
        bool lowersFrame = false; // the control's own frame begins below the bar
        OxColor textColor;
        OxStdFont font;
        OxColorOp textOp = OxColorOp::Alphablend; // for titles that are plain text
    };

    void LoadSettings(const OxXMLItem& newSettings) override;
    void SaveSettings(OxXMLItem& target) const override;
    bool Configure(OxControl* parent) override;
    OxStringList GetStyleNames() const; // that can be chosen

    const Caption* GetCaption(const OxControl& control) const; // null when it has none

    Point GetMinimalClientSize(OxControl& control) const override; // with room for the title and its buttons
    Point GetCaptionExtent(const OxControl& control) const override;
    OxRectangle GetContentRect(OxControl& control) const override;
    void AdjustClientRect(OxControl& control, OxRectangle& rectangle) const override;

    void PrepareControl(OxControl& control) override;
    void ReleaseControl(OxControl& control) override;
    OxControl* GetCaptionButtonControl(const OxCaptionButton& button) const override;
    void PaintControl(OxControl& control, OxDrawer& drawer) override;

    void DrawCheckBox(OxControl& control, OxDrawer& drawer, OxCheckBoxState checkState, bool isRadioButton,
                      bool hasMark) override;
    void DrawTracker(OxControl& control, OxDrawer& drawer, double from, double to) override;
    void DrawProgressBar(OxControl& control, OxDrawer& drawer, double value) override;
    void DrawDial(OxControl& control, OxDrawer& drawer, double value) override;
    void DrawScrollBar(OxControl& control, OxDrawer& drawer, int thumbFrom, int thumbTo) override;
    OxRectangle GetCheckMarkRect(OxControl& checkBox) const override;
    double GetTrackerValueAt(OxControl& tracker, int x) const override;
    OxRectangle GetTrackerHandleRect(OxControl& tracker) const override;
    ScrollBarSizes GetScrollBarSizes(OxControl& bar) const override;

    void DrawCheckIcon(OxControl& control, OxDrawer& drawer, OxCheckBoxState checkState,
                       const OxRectangle& rectangle) override;
    void DrawItemBackground(OxControl& control, OxDrawer& drawer, const OxRectangle& rectangle, int itemFlags,
                            bool isCurrent) override;
    void DrawExpandBox(OxControl& tree, OxDrawer& drawer, const OxRectangle& rectangle, Point cross,
                       bool isExpanded) override;
    void DrawTreeLine(OxControl& tree, OxDrawer& drawer, Point from, Point to) override;
    void DrawTabItem(OxControl& tabSet, OxDrawer& drawer, const OxRectangle& rectangle,
                     bool isSelected) override;
    void DrawMenuBarItem(OxControl& menuBar, OxDrawer& drawer, const OxRectangle& rectangle, bool isSelected,
                         bool isEnabled) override;
    void DrawSplitter(OxControl& splitter, OxDrawer& drawer, const OxRectangle& rectangle, bool isVertical,
                      bool isPressed) override;

protected:
    void LoadDefinition(OxXMLItem& root) override;
    int GetCaptionHeight(const OxControl& control) const override;
    Point GetTypeBorders(OxControlType type) const override;

private:
    struct Frame {
        OxStyleElement image;
        Caption captions[3]; // small, normal, large
    };
    struct Button {
        OxStyleElement image;
        Point contentMove; // while pressed
    };
    struct CheckBox {
        OxStyleElement image;
        OxStyleElement marks[3]; // by OxCheckBoxState
    };
    struct Slider {
        OxStyleElement image, selector;
        int overlaysSelector = 0; // the selector is drawn over the image, else in place of it
        int borderSize = 0;
    };
    struct Dial {
        void Load(OxXMLItem& item, OxBaseStyle& style);

        OxStyleElement image, selector;
        OxStyleElement text;      // over a whole knob; takes room below a rotator, and isn't drawn
        double baseAngle = 0;     // from the lowest point to either end of the scale
        double selectorRatio = 0; // of the radius
    };
    struct ScrollBar {
        OxStyleElement image, thumb;
        int arrowSize = 0;
    };
    struct ItemBar {
        OxStyleElement image, item, selectedItem;
    };
    struct ItemBackground {
        OxStyleElement current, selected;
    };

    OxStringList GetStyleFolders() const;
    bool TryLoadPackage(const OxString& name);
    const Frame* GetFrame(OxControlType type) const;
    const OxStyleElement* GetElement(OxControlType type) const; // null: it isn't drawn
    void LoadElements(OxXMLItem& root);
    void LoadNumbers(OxXMLItem& root);
    void RaiseSizes(); // to those of the pictures
    void DrawFrame(const Frame& frame, OxControl& control, OxDrawer& drawer, const OxRectangle& area) const;
    void DrawSlider(const Slider& slider, OxDrawer& drawer, OxRectangle area, double from, double to) const;
    int GetTrackerTextWidth(OxControl& control) const; // 0 when it has none, or no room for it

    Frame window, panel, control, edit, menu;
    Button button, captionButton;
    CheckBox checkBox, radioButton;
    Slider tracker, progressBar;
    OxStyleElement trackerText; // to the right of the track
    Dial rotator, knob;
    ScrollBar hScrollBar, vScrollBar;
    ItemBar tabSet, menuBar;
    OxBitmap checkIcons[3]; // of lists and trees, by OxCheckBoxState
    int checkIconAlpha = 255;
    ItemBackground listItems, menuItems;
    OxStyleElement verticalSplitter, horizontalSplitter;
    OxColor treeLineColor, treeFillColor;
    int treeCrossOffset = 3; // from just outside the box to the cross in it
};
