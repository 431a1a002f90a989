#pragma once

#include "graphics/Bitmap.h"
#include "gui/lists/TreeItem.h"

// The same for a whole tree.
struct OxDirectoryTreeOptions {
    bool showFiles = false; // as leaves, after the folders
    bool showIcons = true;  // and fonts, as the folders name them
};

// A folder of the disk, read when it is opened. A picture ".directoryicon" in a folder is its icon and that
// of the folders in it; a document ".dirsettings" may name its font.
class OxDirectoryTreeDynamic : public OxTreeItem {
public:
    // The root has its path for a name.
    OxDirectoryTreeDynamic(const OxString& name, OxDirectoryTreeOptions options, bool isFile = false);

    OxString GetPath() const;
    void SetName(const OxString& newName) { name = newName; }

    OxContentDataRef GetContent() override;
    OxString GetText() override { return name; }
    bool IsLeaf() override;

    OxContentDataRef ownContent; // shown in place of name and icon

protected:
    void LoadChildren() override;
    void OnClosed() override { UnloadChildren(); } // the disk may change meanwhile

private:
    template <class Visitor>
    void VisitEntries(Visitor visit);
    void LoadSettings();

    OxString name;
    const OxDirectoryTreeOptions options;
    const bool isFile;
    const OxBitmap* icon = nullptr; // its own or that of a folder above
    OxBitmap ownIcon;
    bool hasSettings = false;
    OxStdFont font = OxStdFont::Own;
    bool isLeaf, isLeafKnown;
};
