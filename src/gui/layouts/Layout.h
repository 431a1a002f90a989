#pragma once

#include "core/BorrowedPointer.h"
#include "core/List.h"
#include "core/Rectangle.h"
#include "core/Vector2D.h"

class OxControl;
class OxXMLItem;

// What the layouts of a control need, added up by them in their order.
struct OxLayoutSizes {
    using Point = OxVector2DT<int>;

    Point used;   // by what is docked to the sides
    Point client; // that the rest must offer
    // Room between docked controls and the rest, at its upper left and lower right; not needed when nothing
    // is there.
    Point trailingFirst, trailingLast;
};

// Places some of a control's children. A control has a list of layouts: each takes a part of the rectangle
// that those before it left. Layouts belong to the control that they are made for, never the controls in
// them.
class OxLayout : public OxObject {
public:
    using Point = OxVector2DT<int>;
    using Axis = int Point::*; // lets one piece of code work in both directions
    static constexpr Axis X = &Point::x, Y = &Point::y;

    // Outer size of a control as a layout counts it, borders included
    using SizeComputer = Point (*)(OxControl& control);
    static Point CurrentSizeComputer(OxControl& control);
    static Point MinimalSizeComputer(OxControl& control);

    explicit OxLayout(OxControl* control); // null for one that belongs to another layout
    OxLayout(const OxLayout&) = delete;
    ~OxLayout() override;

    virtual void LoadFromXml(OxXMLItem& element);
    virtual void LoadControlAttributes(OxControl& /*control*/, OxXMLItem& /*element*/) {}
    virtual void Add(OxControl* control);
    virtual void Remove(OxControl* control);
    virtual void AddFromXml(OxControl* control); // to the next free place

    // Places the controls and returns what is left of the rectangle.
    virtual OxRectangle Place(OxControl& control, const OxRectangle& rectangle) = 0;
    virtual void ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer) = 0;
    virtual int GetAdaptFlags() { return 0; } // of OxControl::Adapt

    int GetSpacing() const; // between controls
    const OxList<OxBorrowed<OxControl>>& GetControls() const { return controls; }

    int space = 0;               // on top of the style's
    Point defaultBorder{-1, -1}; // for controls that are added; negative leaves theirs

protected:
    static Axis GetOther(Axis axis) { return axis == X ? Y : X; }
    static bool IsVisible(const OxControl& control);
    static int GetCurrentLength(OxControl& control, Axis axis);
    // What a plastic control needs along an axis when it has that room across it. Both include its borders.
    static int GetPlasticLength(OxControl& control, Axis axis, int room);
    static int GetStretchFlags(OxControl& control); // the directions in which it wants more room
    OxList<OxBorrowed<OxControl>> GetVisibleControls() const;

    OxList<OxBorrowed<OxControl>> controls;
};
