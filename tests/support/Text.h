#pragma once

#include "core/String.h"

#include <string>

inline std::string Text(const OxString& text) // which test messages can show
{
    return text.ToUTF8().GetChars();
}
