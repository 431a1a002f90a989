#pragma once

#include "core/BorrowedPointer.h"
#include "core/List.h"
#include "core/Rectangle.h"
#include "core/Vector2D.h"

class OxControl;
class OxXMLItem;

// What the layouts of a control need, added up by them in their order.
struct OxLayoutSizes {
    int usedWidth = 0, usedHeight = 0;     // by what is docked to the sides
    int clientWidth = 0, clientHeight = 0; // that the rest must offer
    // Room between docked controls and the rest; not needed when nothing is there.
    int trailingLeft = 0, trailingTop = 0, trailingRight = 0, trailingBottom = 0;
};

// Places some of a control's children. A control has a list of layouts: each takes a part of the rectangle
// that those before it left. Layouts belong to the control that they are made for, never the controls in
// them.
class OxLayout : public OxObject {
public:
    // Outer sizes of a control as a layout counts them, borders included
    class SizeComputer {
    public:
        virtual int GetWidth(const OxControl& control) const = 0;
        virtual int GetHeight(const OxControl& control) const = 0;

    protected:
        ~SizeComputer() = default;
    };
    class CurrentSizeComputer;
    class MinimalSizeComputer;

    explicit OxLayout(OxControl* control); // null for one that belongs to another layout
    ~OxLayout() override;

    virtual void LoadFromXml(OxXMLItem& element);
    virtual void LoadControlAttributes(OxControl& /*control*/, OxXMLItem& /*element*/) {}
    virtual void Add(OxControl* control);
    virtual void Remove(OxControl* control);
    virtual void AddFromXml(OxControl* control);
    virtual void Detach(OxControl* control) { Remove(control); }

    virtual OxRectangle Place(OxControl& /*control*/, const OxRectangle& rectangle) { return rectangle; }
    virtual void ComputeSize(OxControl& /*control*/, OxLayoutSizes& /*sizes*/,
                             const SizeComputer& /*computer*/)
    {
    }
    virtual void ComputeMinimalSize(OxControl& control, OxLayoutSizes& sizes);
    virtual void ComputeCurrentSize(OxControl& control, OxLayoutSizes& sizes);
    virtual int GetAdaptFlags() { return 0; } // of OxControl::Adapt

    int GetSpacing() const;
    const OxList<OxBorrowed<OxControl>>& GetControls() const { return controls; }

    int space = 0;                          // on top of the style's
    OxVector2DT<int> defaultBorder{-1, -1}; // for controls that are added; negative leaves theirs

protected:
    OxList<OxBorrowed<OxControl>> controls;
};
