#pragma once

#include "core/Rectangle.h"
#include "core/Vector2D.h"

// Cut a segment to a rectangle, border included, and put its left end first. False when nothing is left.
bool OxClipLineToRect(const OxRectangle& rectangle, OxVector2DT<int>& p, OxVector2DT<int>& q);

bool OxClipLineToRect(const OxSmoothRectangle& rectangle, OxVector2DT<double>& p, OxVector2DT<double>& q);
