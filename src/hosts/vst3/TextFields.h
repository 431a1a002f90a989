#pragma once

#include "core/String.h"

namespace Vst3 {

// Text fields of records hold one code unit less than they are long, and no half of a pair at their end.
template <class Unit, int Size>
void SetField(Unit (&field)[Size], const char* text) // Latin letters only
{
    int i = 0;
    for (; text[i] && i < Size - 1; i++)
        field[i] = (Unit)text[i];
    field[i] = 0;
}

inline void SetText128(char16_t* field, const OxString& text)
{
    int length = text.GetLength() < 127 ? text.GetLength() : 127;
    if (length > 0 && (text[length - 1] & 0xFC00) == 0xD800)
        length--;
    for (int i = 0; i < length; i++)
        field[i] = text[i];
    field[length] = 0;
}

} // namespace Vst3
