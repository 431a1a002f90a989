#pragma once

#include "core/String.h"

// The package of the built-in style holds every picture drawn at these sizes, so that none is ever stretched
// to the user's zoom. Others may have one size only.
constexpr double OxPictureScales[] = {0.8, 0.9, 1, 1.1, 1.2, 1.3, 1.4, 1.5, 1.6, 1.7, 1.8, 1.9, 2};

inline OxString OxGetPictureName(const OxString& id, double scale)
{
    return scale == 1 ? id : id + "@" + OxString::FromDouble(scale, 1);
}
