#include "gui/files/DirectoryTreeDynamic.h"

#include "core/DirectoryReader.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/XMLItem.h"

namespace {
template <class Visitor>
void VisitFolders(const OxString& path, Visitor visit) // until it returns false; none in unreadable ones
{
    OxGuard([&] {
        OxDirectoryReader reader(path, true, false);
        for (OxDirectoryReader::Entry entry; reader.Next(entry) && visit(entry.name);) {
        }
    });
}
} // namespace

OxDirectoryTreeDynamic::OxDirectoryTreeDynamic(const OxString& name) : name(name)
{
    isOpen = false;
}

OxString OxDirectoryTreeDynamic::GetPath() const
{
    auto* folder = static_cast<OxDirectoryTreeDynamic*>(GetParent());
    return folder ? OxFile::CombinePath(folder->GetPath(), name) : name;
}

void OxDirectoryTreeDynamic::LoadChildren()
{
    OxStringList hidden; // stand last
    VisitFolders(GetPath(), [&](const OxString& folder) {
        if (folder[0] == '.')
            hidden.Add(folder);
        else
            AddChild(new OxDirectoryTreeDynamic(folder));
        return true;
    });
    for (const OxString& folder : hidden)
        AddChild(new OxDirectoryTreeDynamic(folder));
}

// When it is first seen: a folder may have thousands.
void OxDirectoryTreeDynamic::LoadSettings()
{
    auto* folder = static_cast<OxDirectoryTreeDynamic*>(GetParent());
    if (hasSettings || !folder)
        return;
    hasSettings = true;
    folder->LoadSettings();
    icon = folder->icon;
    OxString picture = OxFile::CombinePath(GetPath(), ".directoryicon");
    OxString settings = OxFile::CombinePath(GetPath(), ".dirsettings");
    OxGuard([&] {
        if (!OxFile::Exists(picture))
            return;
        constexpr int Largest = 256; // anybody may have put it there
        ownIcon.LoadFromFile(picture, Largest);
        icon = &ownIcon;
    });
    OxGuard([&] {
        OxXMLItem root;
        if (OxFile::Exists(settings) && root.LoadFromFile(settings))
            if (const OxString* text = root.FindAttribute("font"))
                font = OxStdFont::Parse(*text);
    });
}

bool OxDirectoryTreeDynamic::IsLeaf()
{
    if (HasLoadedChildren())
        return GetChildren().IsEmpty();
    if (!isLeafKnown) {
        isLeaf = isLeafKnown = true;
        VisitFolders(GetPath(), [&](const OxString&) { return isLeaf = false; });
    }
    return isLeaf;
}

OxContentDataRef OxDirectoryTreeDynamic::GetContent()
{
    OxTextFlags flags = OxTextFlags::Middle | OxTextFlags::SingleLine;
    OxContentDataRef content;
    if (!GetParent()) {
        content = OxContentDataRef::FromText(OxTranslate("Root"), flags);
        content.Change().font = OxStdFont::Italic;
        return content;
    }
    LoadSettings();
    content = OxContentDataRef::FromTextAndIcon(name, OxStdIcon::Directory);
    OxContentData& data = content.Change();
    if (icon)
        data.SetImage(icon);
    data.textFlags = flags;
    data.font = font;
    return content;
}
