#pragma once

#include "core/List.h"

class OxStringList : public OxList<OxString> {
public:
    OxString Join(const OxString& separator) const;
    int InsertSorted(const OxString& text);     // sorted by CompareNoCase; equal ones come behind it
    int FindSorted(const OxString& text) const; // -1 when absent
    void Sort();
};
