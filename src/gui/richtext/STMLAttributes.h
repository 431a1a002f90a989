/*
 * Offers one function name for seven types of item. The overload is chosen by the static type, so
 * a caller must hold the concrete item and not an OxSTMLItem. The item classes are only declared,
 * which spares those who include this their headers.
 */
#pragma once

#include "core/XMLItem.h"

class OxSTMLImage;
class OxSTMLIndicator;
class OxSTMLLine;
class OxSTMLParagraph;
class OxSTMLRectangle;
class OxSTMLTableCell;
class OxSTMLTableRow;

// Set what the attributes of a tag say of its item. Unknown names are ignored.
void OxReadAttributes(OxSTMLParagraph& paragraph, const OxList<OxAttribute*>& attributes);
void OxReadAttributes(OxSTMLTableRow& row, const OxList<OxAttribute*>& attributes);
void OxReadAttributes(OxSTMLTableCell& cell, const OxList<OxAttribute*>& attributes);
void OxReadAttributes(OxSTMLImage& image, const OxList<OxAttribute*>& attributes);
void OxReadAttributes(OxSTMLLine& line, const OxList<OxAttribute*>& attributes);
void OxReadAttributes(OxSTMLRectangle& rectangle, const OxList<OxAttribute*>& attributes);
void OxReadAttributes(OxSTMLIndicator& indicator, const OxList<OxAttribute*>& attributes);
