#pragma once

#include "gui/layouts/Layout.h"

// Keeps a margin free around what it leaves to the layouts behind it.
class OxLayoutOccupyBorder : public OxLayout {
public:
    explicit OxLayoutOccupyBorder(OxControl* control, int left = 0, int top = 0, int right = 0,
                                  int bottom = 0)
        : OxLayout(control), margins{left, top, right, bottom}
    {
    }

    void LoadFromXml(OxXMLItem& element) override;
    void AddFromXml(OxControl* control) override; // it has no place for controls
    OxRectangle Place(OxControl& control, const OxRectangle& rectangle) override;
    void ComputeSize(OxControl& control, OxLayoutSizes& sizes, SizeComputer computer) override;

private:
    OxRectangle margins; // widths of the four sides
};
