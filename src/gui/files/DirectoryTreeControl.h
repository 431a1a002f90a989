#pragma once

#include "gui/files/DirectoryTreeDynamic.h"
#include "gui/lists/TreeControl.h"

struct OxOnClickParams;

// The folders below one of the disk, at first all.
class OxDirectoryTreeControl : public OxTreeControlT<OxDirectoryTreeDynamic> {
public:
    explicit OxDirectoryTreeControl(OxControl* parent, const OxString& id = OxString(),
                                    const OxString& rootPath = "/", OxDirectoryTreeOptions options = {});

    // Icons need room, whatever the style.
    int GetItemHeight() const override
    {
        return std::max(options.showIcons ? ScaleY(18) : 0, OxTreeControlT::GetItemHeight());
    }
    OxString GetRootPath() const { return GetRoot()->GetPath(); }
    void SetRootPath(const OxString& path, bool notify = false);
    void SetRootContent(const OxContentDataRef& content); // until there is another root
    OxString GetSelectedPath() const;
    OxString GetRelativePath() const; // of the selected folder below the root; whole when that is the disk
    // A whole path, or one below the root. Or the deepest folder above it that exists, and false; outside of
    // the root nothing changes.
    bool SelectPath(const OxString& path, bool notify = false);

    void OnCreateDirectory(OxOnClickParams*);
    void OnRenameDirectory(OxOnClickParams*);
    void OnDeleteDirectory(OxOnClickParams*);

private:
    bool CanChange() const { return selected && selected->GetParent(); } // never the root

    const OxDirectoryTreeOptions options;
};
