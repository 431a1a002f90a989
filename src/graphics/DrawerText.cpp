#include "graphics/DrawerToOxBitmap.h"

void OxDrawerToOxBitmap::AlignedTextOut(OxFont&, const OxRectangle&, const OxString&, int, OxColor, int)
{
    // Until there are fonts.
}
