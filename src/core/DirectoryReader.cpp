#include "core/DirectoryReader.h"

#include "core/ByteBuffer.h"
#include "core/File.h"
#include "platform/File.h"

#include <cstring>

namespace {

int CompareEntries(const OxDirectoryReader::Entry& a, const OxDirectoryReader::Entry& b)
{
    int order = a.name.CompareNoCase(b.name);
    return order ? order : a.name.CompareNoAccent(b.name);
}

bool IsSkipped(const char* name)
{
    return name[0] == '.' && (!name[1] || name[1] == '.' || !name[2]);
}

} // namespace

OxDirectoryReader::OxDirectoryReader(const OxString& path, bool withDirectories, bool withFiles,
                                     const OxFileTypeList* fileTypes)
{
    if (path.IsEmpty()) {
        OxStringList drives;
        if (withDirectories)
            OxFile::GetLogicalDrives(drives);
        for (const OxString& drive : drives)
            entries.Add({drive, true, false});
        return;
    }
    platform::FolderReader* folder = platform::OpenFolder(path.ToUTF8().GetChars());
    if (!folder && !OxFile::DirectoryExists(path))
        OxThrowSystemError("Could not access path \"{0}\" to get file list.", path);
    if (!folder) // one that this user may not read
        return;
    Entry entry;
    while (const char* name = platform::ReadFolder(folder, entry.isDirectory, entry.isLink)) {
        if (IsSkipped(name))
            continue;
        entry.name = OxString::FromUTF8(name);
        if (std::strcmp(entry.name.ToUTF8().GetChars(), name) != 0) // it would name another file
            continue;
        if (entry.isDirectory ? withDirectories
                              : withFiles && (!fileTypes || fileTypes->MatchesFile(entry.name)))
            entries.Add(entry);
    }
    platform::CloseFolder(folder);
    entries.Sort(CompareEntries);
}

bool OxDirectoryReader::Next(Entry& entry)
{
    if (index >= entries.GetCount())
        return false;
    entry = entries[index++];
    return true;
}
