/*
 * Keeps a tree of presets in step with a file that others may store as well. `known` holds the
 * file contents last taken over or written, and `stamp` tells cheaply whether the file may have
 * changed since. Refresh takes over a newer file, while Save first merges what others have stored
 * and then writes. The editing methods change the tree, save it, and take their change back when
 * saving throws.
 */
#include "presets/PresetDocument.h"

#include "core/DocumentFile.h"
#include "core/File.h"
#include "core/Format.h"
#include "core/Library.h"
#include "core/Lock.h"
#include "core/StdFileStream.h"
#include "platform/File.h"

namespace {

uint64_t GetStamp(const OxString& path)
{
    return platform::GetFileStamp(path.ToUTF8().GetChars());
}

void Parse(const OxByteBufferRef& contents, OxXMLItem& root)
{
    OxDocumentFile::Parse(contents, root, "preset");
}

} // namespace

void OxPresetDocument::LoadFile(OxXMLItem& target, const OxString& path)
{
    // Cleared before the reading, so the target is left empty if the file can't be read.
    target.Clear();
    Parse(OxDocumentFile::Read(path), target);
}

void OxPresetDocument::LoadFactoryPresets(OxXMLItem& target, const char* resource)
{
    static OxLock lock; // all plug-ins read the same resource
    OxLocker locker(lock);
    OxModule* module = OxGetModule();
    if (module && module->GetResources().HasResource(resource))
        target.LoadFromStream(module->GetResources().GetResource(resource).GetContents());
}

void OxPresetDocument::Load()
{
    // Put back below, as the factory document may bring a name of its own.
    OxString name = root.GetName();
    known = OxByteBufferRef();
    root.Clear();
    // Only without a file: factory presets that were deleted from a stored one must not come back.
    if (factoryPresets && !OxFile::Exists(path))
        LoadFactoryPresets(root, factoryPresets);
    root.SetName(name);
    if (!OxFile::Exists(path))
        return;
    // Taken before the reading. If somebody stores in between, the stamp is too old and Refresh
    // reads once more; the other way round that change would go unnoticed.
    stamp = GetStamp(path);
    OxByteBufferRef contents = OxDocumentFile::Read(path);
    Parse(contents, root);
    // Set only after parsing. If that throws, `known` stays empty, so a later Save finds the
    // contents unfamiliar and keeps the damaged file aside.
    known = contents;
}

// A damaged file leaves the document as it is.
bool OxPresetDocument::Refresh()
{
    uint64_t newStamp = GetStamp(path);
    if (newStamp == stamp || !newStamp)
        return false;
    OxByteBufferRef contents = OxDocumentFile::Read(path);
    // Remembered before parsing, so a damaged file isn't read again until it changes. If the
    // reading itself throws, the old stamp stays and the next call tries again.
    stamp = newStamp;
    if (contents == known)
        return false;
    OxXMLItem newer(root.GetName());
    Parse(contents, newer);
    root.CopyFrom(newer);
    known = contents;
    return true;
}

void OxPresetDocument::Save(bool compress)
{
    OxFile::CreatePath(OxFile::GetDirectory(path));
    platform::FileLock lock(path.ToUTF8().GetChars()); // nobody stores between reading and writing
    // Has to happen under the file lock and before writing, or presets stored by others in the
    // meantime would be lost.
    TakeOverChanges();
    if (compress)
        CompressPresetElements(root);
    OxMemoryStream contents;
    // 8000 known bytes reserve 9000.
    contents.Reserve(known.GetSize() + known.GetSize() / 8); // it rarely grows by more
    root.WriteDocument(contents);
    contents.Compact();
    OxStdFileStream::Save(path, contents);
    // Still under the lock, so both belong to this very file, and the next Refresh doesn't take it
    // for someone else's. When saving throws, they go on describing the earlier file.
    known = contents.GetBuffer();
    stamp = GetStamp(path);
}

// Throws when the file can't be read now: it may be whole.
void OxPresetDocument::TakeOverChanges()
{
    if (!OxFile::Exists(path))
        return;
    OxByteBufferRef contents = OxDocumentFile::Read(path);
    if (contents == known)
        return;
    OxXMLItem base, theirs;
    try {
        Parse(contents, theirs);
    } catch (const OxException&) {
        // What can't be parsed can't be merged either. It is kept under another name, and Save
        // goes on to replace the file.
        OxDocumentFile::KeepAside(path + ".bak", contents);
        return;
    }
    // The last common state is needed to judge a preset that is in their tree but not in this one:
    // if the base has it, it was deleted here; if not, others have added it.
    Parse(known, base);
    for (OxXMLItem* tree : {&base, &theirs, &root}) // else the same presets may look different
        CompressPresetElements(*tree);
    OxTakeOverPresets(root, base, theirs);
}

template <class Undo>
void OxPresetDocument::SaveOr(Undo undo)
{
    try {
        Save();
    } catch (...) {
        // Takes back only the caller's own change; what Save has merged from others before it
        // failed stays in the tree. The exception goes on to the caller.
        undo();
        throw;
    }
}

void OxPresetDocument::ReplaceElement(OxXMLItem& element, const OxXMLItem& contents)
{
    OxXMLItem old;
    old.CopyFrom(element);
    element.CopyFrom(contents);
    SaveOr([&] { element.CopyFrom(old); });
}

void OxPresetDocument::RemoveElement(OxXMLItem& element)
{
    OxXMLItem& parent = *element.GetParent();
    // The position lets the undo put the element back in its old place. The element must have a
    // parent.
    int index = parent.GetChildren().IndexOf(&element);
    // Only unlinked at first, as the undo needs the same object; it is deleted once the file is
    // stored. The caller's reference is invalid after that.
    element.Unlink();
    SaveOr([&] { parent.Adopt(&element, index); });
    delete &element;
}

static void SetFolderName(OxXMLItem& folder, const OxString& name)
{
    OxString freeName = name;
    // Otherwise the search would find the folder itself, and renaming "Bass" to "Bass" would make
    // it "Bass 2".
    folder.RemoveAttribute("Name");
    // With "Bass" and "Bass 2" taken, the third becomes "Bass 3". The folder must already be in
    // its parent, whose direct subfolders are searched.
    for (int i = 2; folder.GetParent()->FindSubItemWithAttribute("Directory", "Name", freeName); i++)
        freeName = name.GetTrimmed() + " " + OxString::FromInt64(i);
    folder.SetAttribute("Name", freeName);
}

OxXMLItem& OxPresetDocument::AddFolder(OxXMLItem& parent, const OxString& name)
{
    OxXMLItem& folder = parent.AppendSubItem("Directory");
    SetFolderName(folder, name);
    SaveOr([&] { folder.Delete(); });
    return folder;
}

void OxPresetDocument::RenameFolder(OxXMLItem& folder, const OxString& name)
{
    OxString old = folder.GetAttribute("Name");
    SetFolderName(folder, name);
    // The old name is set directly; searching for a free one could change it.
    SaveOr([&] { folder.SetAttribute("Name", old); });
}

void OxPresetDocument::KeepReplaced(const OxXMLItem& folder)
{
    if (folder.GetChildren().IsEmpty())
        return;
    OxMemoryStream contents;
    folder.WriteDocument(contents);
    contents.Compact();
    OxFile::CreatePath(OxFile::GetDirectory(path));
    platform::FileLock lock(path.ToUTF8().GetChars()); // two may look for a free name
    OxDocumentFile::KeepAside(path.GetBeforeLastDot() + "-replaced", contents.GetBuffer(), ".oxpresets");
}

void OxPresetDocument::ImportFolder(OxXMLItem& folder, const OxXMLItem& imported)
{
    // Comes first: if the old contents can't be kept, this throws while the folder is still
    // untouched.
    KeepReplaced(folder);
    OxXMLItem contents;
    contents.CopyFrom(imported);
    // The import supplies the contents, but the folder keeps its own element name, text and
    // attributes. All this happens in a copy, so the imported tree stays as it is and the folder
    // changes in a single step that can be undone.
    contents.SetName(folder.GetName());
    contents.SetText(folder.GetText());
    OxList<OxAttribute*> attributes = folder.GetAttributes();
    contents.TakeAttributes(attributes);
    ReplaceElement(folder, contents);
}
