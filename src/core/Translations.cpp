#include "core/Translations.h"

#include "core/Format.h"

static OxTranslations* Installed = nullptr;

void OxInstallTranslations(OxTranslations* translations)
{
    delete std::exchange(Installed, translations);
}

OxString OxTranslate(const OxString& text, const OxString& context)
{
    const OxString* translation = Installed ? Installed->Find(text, context) : nullptr;
    return translation ? *translation : text;
}

int OxTranslations::GetBucket(const OxString& text, const OxString& context)
{
    return (context.GetHash() ^ text.GetHash()) & (BucketCount - 1);
}

int OxTranslations::Compare(const Entry& a, const Entry& b)
{
    int order = a.text.CompareNoCase(b.text);
    return order ? order : a.context.CompareNoCase(b.context);
}

void OxTranslations::Add(const OxString& text, const OxString& context, const OxString& translation)
{
    buckets[GetBucket(text, context)].InsertSorted({text, context, translation}, Compare);
}

const OxString* OxTranslations::Find(const OxString& text, const OxString& context) const
{
    const OxList<Entry>& bucket = buckets[GetBucket(text, context)];
    int index = bucket.FindSorted(Entry{text, context, OxString()}, Compare);
    return index < 0 ? nullptr : &bucket[index].translation;
}
