/*
 * Items of a folder tree that read the disk as late as they can: children when they are loaded,
 * icon and font when the content is first asked for. An item knows only its name, and the path is
 * put together from its parents.
 */
#include "gui/files/DirectoryTreeDynamic.h"

#include "core/DirectoryReader.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/XMLItem.h"

OxDirectoryTreeDynamic::OxDirectoryTreeDynamic(const OxString& name, OxDirectoryTreeOptions options,
                                               bool isFile)
    : name(name), options(options), isFile(isFile), isLeaf(isFile), isLeafKnown(isFile)
{
    isOpen = false;
}

// Goes up to the root, whose name is a whole path: "b" in "a" below the root "/home" gives
// "/home/a/b". After SetName the paths of all items below are right at once.
OxString OxDirectoryTreeDynamic::GetPath() const
{
    auto* folder = static_cast<OxDirectoryTreeDynamic*>(GetParent());
    return folder ? OxFile::CombinePath(folder->GetPath(), name) : name;
}

template <class Visitor>
void OxDirectoryTreeDynamic::VisitEntries(Visitor visit) // until it returns false; none in unreadable ones
{
    OxGuard([&] {
        OxDirectoryReader reader(GetPath(), true, options.showFiles);
        for (OxDirectoryReader::Entry entry; reader.Next(entry) && visit(entry);) {
        }
    });
}

void OxDirectoryTreeDynamic::LoadChildren()
{
    if (isFile)
        return;
    OxList<OxDirectoryReader::Entry> groups[4]; // folders, hidden folders, files, hidden files
    VisitEntries([&](const OxDirectoryReader::Entry& entry) {
        // The index sorts the entries into the four groups: folder "src" gets 0, folder ".git" 1,
        // file "a.txt" 2 and file ".profile" 3. Within a group the order of the reader is kept.
        groups[2 * !entry.isDirectory + (entry.name[0] == '.')].Add(entry);
        return true;
    });
    for (const auto& group : groups)
        for (const OxDirectoryReader::Entry& entry : group)
            AddChild(new OxDirectoryTreeDynamic(entry.name, options, !entry.isDirectory));
}

// When it is first seen: a folder may have thousands.
void OxDirectoryTreeDynamic::LoadSettings()
{
    auto* folder = static_cast<OxDirectoryTreeDynamic*>(GetParent());
    if (hasSettings || !folder || isFile)
        return;
    hasSettings = true;
    // The folder above must be done first, because its icon is taken over below. The font isn't
    // inherited.
    folder->LoadSettings();
    icon = folder->icon;
    OxString picture = OxFile::CombinePath(GetPath(), ".directoryicon");
    OxString settings = OxFile::CombinePath(GetPath(), ".dirsettings");
    OxGuard([&] {
        if (!OxFile::Exists(picture))
            return;
        constexpr int Largest = 256; // anybody may have put it there
        ownIcon.LoadFromFile(picture, Largest);
        // Reached only after the picture was loaded, so a broken one leaves the inherited icon in
        // place.
        icon = &ownIcon;
    });
    // This has its own guard, so that a failure with the picture doesn't cost the font.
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
        // The assignment also gives false to the visit, so reading stops at the first entry. With
        // no entry the folder stays a leaf, and the answer is remembered.
        VisitEntries([&](const OxDirectoryReader::Entry&) { return isLeaf = false; });
    }
    return isLeaf;
}

OxContentDataRef OxDirectoryTreeDynamic::GetContent()
{
    if (ownContent)
        return ownContent;
    if (!options.showIcons)
        return OxContentDataRef::FromLabel(name);
    LoadSettings();
    OxContentDataRef content =
        OxContentDataRef::FromTextAndIcon(name, isFile ? OxStdIcon::Report : OxStdIcon::Directory);
    OxContentData& data = content.Change();
    if (icon)
        data.SetImage(icon);
    data.textFlags = OxTextFlags::Middle | OxTextFlags::SingleLine;
    data.font = font;
    return content;
}
