/*
 * Gives the identifier of a value and finds the value of an identifier.
 */
#include "values/EnumIdentifierTable.h"

#include <algorithm>

OxString OxEnumIdentifierTable::GetIdentifier(int value) const
{
    return identifiers[std::clamp(value, 0, identifierCount - 1)];
}

int OxEnumIdentifierTable::Find(const OxString& text) const
{
    if (text.IsEmpty())
        return -1;
    // Every position holds a value, so only the comparisons tell that a text is absent.
    int position = OxEnumIdentifierHash(text, std::min(text.GetLength(), prefixLength)) % count;
    for (; position < count; position = next[position])
        if (text.EqualsNoCase(identifiers[slots[position]]))
            return slots[position];
    return -1;
}
