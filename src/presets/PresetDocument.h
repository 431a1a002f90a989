#pragma once

#include "core/ByteBuffer.h"
#include "presets/PresetTree.h"

// A presets file in memory. Saving never loses what the file holds: contents that can't be understood are
// kept beside it, and what others have stored since it was loaded is taken over. Changes below save as well;
// when that fails, the document is as before.
class OxPresetDocument {
public:
    // A resource may stand in for a file that doesn't exist yet.
    OxPresetDocument(const OxString& path, const OxString& rootName, const char* factoryPresets = nullptr)
        : path(path), root(rootName), factoryPresets(factoryPresets)
    {
    }

    // Without both of them the document is empty. A damaged one throws; what was readable can be used.
    void Load();
    bool Refresh(); // loads what others have stored, if anything; a damaged file throws once
    void Save(bool compress = true);

    void ReplaceElement(OxXMLItem& element, const OxXMLItem& contents);
    void RemoveElement(OxXMLItem& element);
    OxXMLItem& AddFolder(OxXMLItem& parent, const OxString& name); // numbered when there is one of that name
    void RenameFolder(OxXMLItem& folder, const OxString& name);    // likewise
    // Replaces what the folder holds, which is kept in a file that can be imported.
    void ImportFolder(OxXMLItem& folder, const OxXMLItem& imported);

    OxXMLItem& GetRoot() { return root; }
    OxString GetPath() const { return path; }

    static void LoadFile(OxXMLItem& target, const OxString& path); // throws when its end is missing, too
    static void LoadFactoryPresets(OxXMLItem& target, const char* resource); // if there is such a resource

private:
    void TakeOverChanges();
    void KeepReplaced(const OxXMLItem& folder);
    template <class Undo>
    void SaveOr(Undo undo);

    OxString path;
    OxXMLItem root;
    const char* factoryPresets;
    OxByteBufferRef known; // the file as this document has last read or written it
    uint64_t stamp = 0;    // of the file at that time, or when Refresh has looked
};
