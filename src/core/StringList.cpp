#include "core/StringList.h"

namespace {

int CompareNames(const OxString& a, const OxString& b)
{
    return a.CompareNoCase(b);
}

} // namespace

OxString OxStringList::Join(const OxString& separator) const
{
    OxString result;
    for (int i = 0; i < GetCount(); i++) {
        if (i > 0)
            result += separator;
        result += GetItem(i);
    }
    return result;
}

int OxStringList::InsertSorted(const OxString& text)
{
    return OxList::InsertSorted(text, CompareNames);
}

int OxStringList::FindSorted(const OxString& text) const
{
    return OxList::FindSorted(text, CompareNames);
}

void OxStringList::Sort()
{
    OxList::Sort(CompareNames);
}
