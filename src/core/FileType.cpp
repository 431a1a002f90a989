#include "core/FileType.h"

void OxFileTypeList::AddType(const OxString& name, const OxString& extensions)
{
    auto* type = new OxFileType;
    type->name = name;
    extensions.Split(u';', type->extensions);
    Add(type);
}

bool OxFileTypeList::MatchesFile(const OxString& name) const
{
    OxString extension = name.GetAfterLastDot();
    for (const OxFileType* type : *this)
        for (const OxString& candidate : type->extensions)
            if (candidate.EqualsNoCase(extension))
                return true;
    return false;
}

OxString OxFileTypeList::GetOnlyExtension() const
{
    OxString only;
    for (const OxFileType* type : *this)
        for (const OxString& extension : type->extensions) {
            if (!only.IsEmpty())
                return OxString();
            only = extension;
        }
    return only;
}
