#include "presets/PresetDocument.h"

#include "core/File.h"
#include "core/Format.h"
#include "core/Library.h"
#include "core/Lock.h"
#include "core/MLTokenizer.h"
#include "core/StdFileStream.h"
#include "core/XMLParser.h"
#include "platform/File.h"

#include <algorithm>
#include <cstring>

namespace {

OxByteBufferRef ReadFile(const OxString& path)
{
    OxStdFileStream file(path, OxStdFileStream::ForReading);
    OxByteBufferRef contents((int)std::min<int64_t>(file.GetSize(), INT32_MAX));
    file.ReadExact(contents.GetWritableData(), contents.GetSize());
    return contents;
}

uint64_t GetStamp(const OxString& path)
{
    return platform::GetFileStamp(path.ToUTF8().GetChars());
}

// A preset whose end is missing would pass for a whole one.
void RemoveUnfinishedPreset(OxXMLItem* open)
{
    while (open && !open->GetName().EqualsNoCase("preset"))
        open = open->GetParent();
    if (open && open->GetParent())
        open->Delete();
}

// An empty file is an empty document, which keeps the root's name.
void Parse(const OxByteBufferRef& contents, OxXMLItem& root)
{
    OxString name = root.GetName();
    root.Clear();
    root.SetName(name);
    OxMemoryStream stream;
    stream.SetBuffer(contents);
    OxTextReader reader(stream, "utf-8");
    OxMLTokenizer tokenizer(reader);
    OxXMLParser parser(root);
    try {
        parser.Parse(tokenizer);
        if (parser.GetOpenElement())
            OxThrowInvalidFile("The end is missing.");
    } catch (const OxException&) {
        RemoveUnfinishedPreset(parser.GetOpenElement());
        throw;
    }
}

bool AreEqual(const OxByteBufferRef& a, const OxByteBufferRef& b)
{
    return a.GetSize() == b.GetSize() &&
           (a.GetSize() == 0 || std::memcmp(a.GetData(), b.GetData(), a.GetSize()) == 0);
}

void KeepAside(const OxString& path, const OxByteBufferRef& contents)
{
    OxString copy = path + ".bak";
    for (int i = 2; OxFile::Exists(copy); i++) {
        if (AreEqual(ReadFile(copy), contents))
            return;
        copy = path + ".bak" + OxString::FromInt64(i);
    }
    OxMemoryStream stream;
    stream.SetBuffer(contents);
    OxStdFileStream::Save(copy, stream);
}

} // namespace

void OxPresetDocument::LoadFile(OxXMLItem& target, const OxString& path)
{
    target.Clear();
    Parse(ReadFile(path), target);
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
    OxString name = root.GetName();
    known = OxByteBufferRef();
    root.Clear();
    if (factoryPresets && !OxFile::Exists(path))
        LoadFactoryPresets(root, factoryPresets);
    root.SetName(name);
    if (!OxFile::Exists(path))
        return;
    stamp = GetStamp(path);
    OxByteBufferRef contents = ReadFile(path);
    Parse(contents, root);
    known = contents;
}

// A damaged file leaves the document as it is.
bool OxPresetDocument::Refresh()
{
    uint64_t newStamp = GetStamp(path);
    if (newStamp == stamp || !newStamp)
        return false;
    OxByteBufferRef contents = ReadFile(path);
    stamp = newStamp;
    if (AreEqual(contents, known))
        return false;
    OxXMLItem newer(root.GetName());
    Parse(contents, newer);
    root.CopyFrom(newer);
    known = contents;
    return true;
}

void OxPresetDocument::Save(bool compress)
{
    OxString folder = OxFile::GetDirectory(path);
    OxFile::CreatePath(folder);
    platform::FolderLock lock(folder.ToUTF8().GetChars()); // nobody stores between reading and writing
    TakeOverChanges();
    if (compress)
        CompressPresetElements(root);
    OxMemoryStream contents;
    contents.Reserve(known.GetSize() + known.GetSize() / 8); // it rarely grows by more
    root.WriteDocument(contents);
    contents.Compact();
    OxStdFileStream::Save(path, contents);
    known = contents.GetBuffer();
    stamp = GetStamp(path);
}

// Throws when the file can't be read now: it may be whole.
void OxPresetDocument::TakeOverChanges()
{
    if (!OxFile::Exists(path))
        return;
    OxByteBufferRef contents = ReadFile(path);
    if (AreEqual(contents, known))
        return;
    OxXMLItem base, theirs;
    try {
        Parse(contents, theirs);
    } catch (const OxException&) {
        KeepAside(path, contents);
        return;
    }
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
    int index = parent.GetChildren().IndexOf(&element);
    element.Unlink();
    SaveOr([&] { parent.Adopt(&element, index); });
    delete &element;
}

OxXMLItem& OxPresetDocument::AddFolder(OxXMLItem& parent, const OxString& name)
{
    OxXMLItem& folder = parent.AppendSubItem("Directory");
    folder.SetAttribute("Name", name);
    SaveOr([&] { folder.Delete(); });
    return folder;
}

void OxPresetDocument::RenameFolder(OxXMLItem& folder, const OxString& name)
{
    OxString old = folder.GetAttribute("Name");
    folder.SetAttribute("Name", name);
    SaveOr([&] { folder.SetAttribute("Name", old); });
}

void OxPresetDocument::ImportFolder(OxXMLItem& folder, const OxXMLItem& imported)
{
    OxXMLItem contents;
    contents.CopyFrom(imported);
    contents.SetName(folder.GetName());
    contents.SetText(folder.GetText());
    OxList<OxAttribute*> attributes = folder.GetAttributes();
    contents.TakeAttributes(attributes);
    ReplaceElement(folder, contents);
}
