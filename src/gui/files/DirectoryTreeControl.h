#pragma once

#include "gui/files/DirectoryTreeDynamic.h"
#include "gui/lists/TreeControl.h"

struct OxOnClickParams;

// The folders of the disk.
class OxDirectoryTreeControl : public OxTreeControlT<OxDirectoryTreeDynamic> {
public:
    explicit OxDirectoryTreeControl(OxControl* parent, const OxString& id = OxString());

    // Icons need room, whatever the style.
    int GetItemHeight() const override { return std::max(ScaleY(18), OxTreeControlT::GetItemHeight()); }
    OxString GetSelectedPath() const;
    // Or the deepest folder above it that exists, and false
    bool SelectPath(const OxString& path, bool notify = false);

    void OnCreateDirectory(OxOnClickParams*);
    void OnRenameDirectory(OxOnClickParams*);
    void OnDeleteDirectory(OxOnClickParams*);

private:
    bool CanChange() const { return selected && selected->GetParent(); } // never the whole disk
};
