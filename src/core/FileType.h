#pragma once

#include "core/StringList.h"

// A kind of file as a user chooses it.
struct OxFileType {
    OxString name;           // shown, e.g. "Preset directories"
    OxStringList extensions; // written without dots

    OxString GetFirstExtension() const { return extensions.IsEmpty() ? OxString() : extensions[0]; }
};

class OxFileTypeList : public OxList<OxFileType*> {
public:
    OxFileTypeList() = default;
    OxFileTypeList(const OxString& name, const OxString& extensions) { AddType(name, extensions); }
    void AddType(const OxString& name, const OxString& extensions); // as "wav;flac"

    bool MatchesFile(const OxString& name) const; // its extension is one of any type
    OxString GetOnlyExtension() const;            // empty when there are several or none
};
