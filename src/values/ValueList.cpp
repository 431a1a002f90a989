/*
 * Fetches an entry from whichever of two sources the constructor set, and selects the first entry
 * that equals a text apart from case.
 */
#include "values/ValueList.h"

#include <algorithm>

OxString OxValueList::GetEntry(int index) const
{
    // An empty list has to leave here, since std::clamp needs a lower bound that isn't above the
    // upper one.
    if (count <= 0)
        return OxString();
    index = std::clamp(index, 0, count - 1);
    return names ? OxString(names[index]) : texts->GetItem(index);
}

bool OxValueList::ParseText(const OxString& text)
{
    for (int i = 0; i < count; i++)
        if (GetEntry(i).EqualsNoCase(text))
            return MoveTo(i);
    return false;
}
