#pragma once

#include "core/List.h"

// The user's language: what stands in place of the texts of this program. A text can have translations for
// several contexts.
class OxTranslations : public OxObject {
public:
    void Add(const OxString& text, const OxString& context, const OxString& translation);
    const OxString* Find(const OxString& text, const OxString& context) const; // null when there is none

private:
    struct Entry {
        OxString text, context, translation;
    };

    static constexpr int BucketCount = 256;
    static int GetBucket(const OxString& text, const OxString& context);
    static int Compare(const Entry& a, const Entry& b);

    OxList<Entry> buckets[BucketCount];
};

// OxTranslate looks texts up in these from now on. Takes them over, until the module ends; null for none.
// To be called before other threads use the library.
void OxInstallTranslations(OxTranslations* translations);
