/*
 * Takes four margins off the rectangle and off the client size, without placing controls. Margins
 * come from the constructor or from XML, where a missing attribute keeps the value that is set.
 */
#include "gui/layouts/LayoutOccupyBorder.h"

#include "core/Format.h"
#include "core/XMLItem.h"

void OxLayoutOccupyBorder::LoadFromXml(OxXMLItem& element)
{
    OxLayout::LoadFromXml(element);
    margins = {element.GetInt32("x1", margins.x1), element.GetInt32("y1", margins.y1),
               element.GetInt32("x2", margins.x2), element.GetInt32("y2", margins.y2)};
}

void OxLayoutOccupyBorder::AddFromXml(OxControl*)
{
    OxThrow(OxException::NotImplemented, "Service \"{0}\" is not implemented.",
            OxTranslate("add control to occupy-space layout"));
}

OxRectangle OxLayoutOccupyBorder::Place(OxControl&, const OxRectangle& r)
{
    int x1 = r.x1 + margins.x1, y1 = r.y1 + margins.y1;
    // Margins wider than the rectangle leave a single pixel, not a reversed rectangle: 0 to 9 with
    // 8 on both sides gives 8 to 8.
    return {x1, y1, std::max(x1, r.x2 - margins.x2), std::max(y1, r.y2 - margins.y2)};
}

void OxLayoutOccupyBorder::ComputeSize(OxControl&, OxLayoutSizes& sizes, SizeComputer)
{
    Point border{margins.x1 + margins.x2, margins.y1 + margins.y2};
    sizes.used = sizes.used + border;
    sizes.client = {std::max(0, sizes.client.x - border.x), std::max(0, sizes.client.y - border.y)};
    sizes.trailingFirst = sizes.trailingLast = {};
}
