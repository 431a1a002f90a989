#pragma once

#include "graphics/Bitmap.h"
#include "gui/lists/TreeItem.h"

// A folder of the disk, read when it is opened. A picture ".directoryicon" in a folder is its icon and that
// of the folders in it; a document ".dirsettings" may name its font.
class OxDirectoryTreeDynamic : public OxTreeItem {
public:
    explicit OxDirectoryTreeDynamic(const OxString& name); // a path, for the root

    OxString GetPath() const;
    void SetName(const OxString& newName) { name = newName; }

    OxContentDataRef GetContent() override;
    OxString GetText() override { return name; }
    bool IsLeaf() override;

protected:
    void LoadChildren() override;
    void OnClosed() override { UnloadChildren(); } // the disk may change meanwhile

private:
    void LoadSettings();

    OxString name;
    const OxBitmap* icon = nullptr; // its own or that of a folder above
    OxBitmap ownIcon;
    bool hasSettings = false;
    OxStdFont font = OxStdFont::Own;
    bool isLeaf = false, isLeafKnown = false;
};
