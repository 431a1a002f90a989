#include "core/File.h"

#include "platform/DynamicLibrary.h"
#include "platform/File.h"
#include "platform/SystemFolders.h"

#include <algorithm>

namespace {

constexpr int MaxPathBytes = 4096;
constexpr char Maker[] = "Korvanta";

using enum platform::SystemFolder;
constexpr platform::SystemFolder SystemFolders[] = {
    // by OxFile::SystemPath
    SharedData, UserData, Home,     Documents, Documents, Programs, Programs, Menu,
    UserMenu,   Menu,     UserMenu, Desktop,   Desktop,   System,   Fonts,    Temporary,
};

int FindLastSeparator(const OxString& path)
{
    int index = path.ReverseFind('\\');
    return index >= 0 ? index : path.ReverseFind('/');
}

bool EndsWithSlash(const OxString& path)
{
    return !path.IsEmpty() && path[path.GetLength() - 1] == '/';
}

OxString GetFolder(platform::SystemFolder kind)
{
    char path[MaxPathBytes];
    if (!platform::GetSystemFolder(kind, path, sizeof path))
        OxThrowSystemError("Could not retrieve system path.");
    return OxFile::NormalizePath(OxString::FromUTF8(path));
}

// Data for all users travel with the library: in its bundle, or in a folder beside it. Only without them are
// those of an installation used.
OxString GetSharedDataPath()
{
    OxString folder = OxFile::GetDirectory(OxString::FromUTF8(platform::GetOwnPath()));
    OxString contents = OxFile::GetDirectory(folder);
    if (OxFile::GetFileNamePart(contents) == "Contents")
        return OxFile::CombinePath(contents, "Resources");
    OxString beside = OxFile::CombinePath(folder, Maker);
    if (OxFile::DirectoryExists(beside))
        return beside;
    return OxFile::CombinePath(GetFolder(SharedData), Maker);
}

} // namespace

OxString OxFile::NormalizePath(const OxString& path)
{
    if (path.IsEmpty())
        return path;
    OxString result = path;
    result.ReplaceChar('\\', "/");
    if (result[0] != '/' && result[1] != ':') {
        OxString folder = GetCurrentDirectory();
        result = (EndsWithSlash(folder) ? folder : folder + "/") + result;
    }
    if (result.GetLength() > 1 && EndsWithSlash(result))
        result.Delete(result.GetLength() - 1, 1);
    return result;
}

OxString OxFile::CombinePath(const OxString& folder, const OxString& name)
{
    if (folder.IsEmpty())
        return name;
    if (name.IsEmpty())
        return folder;
    OxString path = EndsWithSlash(folder) ? folder : folder + "/";
    OxString rest = name[0] == '/' ? name.Mid(1) : name;
    while (rest == ".." || rest.StartsWith("../")) {
        int length = path.GetLength();
        if (path == "/") { // nothing is above it
            rest = rest.Mid(3);
            continue;
        }
        if (length < 2 || path == "../" || (length >= 4 && path.Mid(length - 4) == "/../"))
            break;
        rest = rest.Mid(3);
        path = path.Mid(0, path.ReverseFind('/', length - 2) + 1);
    }
    return path + rest;
}

OxString OxFile::ResolvePath(const OxString& reference, const OxString& name)
{
    return CombinePath(GetDirectory(reference), name);
}

OxString OxFile::GetDirectory(const OxString& path)
{
    int index = FindLastSeparator(path);
    if (index == 0 && path.GetLength() > 1 && path[0] == '/')
        return "/";
    return path.Mid(0, std::max(index, 0));
}

OxString OxFile::GetFileNamePart(const OxString& path)
{
    return path.Mid(FindLastSeparator(path) + 1);
}

OxString OxFile::GetNameWithoutExtension(const OxString& path)
{
    OxString name = GetFileNamePart(path);
    int dot = name.ReverseFind('.');
    return dot >= 0 ? name.Mid(0, dot) : name;
}

OxString OxFile::AddExtension(const OxString& path, const OxString& extension)
{
    return path + "." + extension;
}

OxString OxFile::ChangeExtension(const OxString& path, const OxString& extension)
{
    int dot = path.ReverseFind('.');
    return AddExtension(dot > FindLastSeparator(path) ? path.Mid(0, dot) : path, extension);
}

OxString OxFile::GetRelativePath(const OxString& path, const OxString& base)
{
    if (path.EqualsNoCase(base))
        return OxString();
    OxStringList parts, baseParts;
    path.Split('/', parts);
    base.Split('/', baseParts);
    int common = 0;
    int limit = std::min(parts.GetCount(), baseParts.GetCount());
    while (common < limit && parts[common].EqualsNoCase(baseParts[common]))
        common++;
    if (common == 0)
        return path;
    OxStringList result;
    for (int i = common; i < baseParts.GetCount(); i++)
        result.Add("..");
    for (int i = common; i < parts.GetCount(); i++)
        result.Add(parts[i]);
    return result.Join("/");
}

OxString OxFile::GetSystemPath(int kind)
{
    if (kind == Data)
        return GetSharedDataPath();
    OxString folder = GetFolder(SystemFolders[kind]);
    return kind == UserData ? CombinePath(folder, Maker) : folder;
}

OxString OxFile::GetCurrentDirectory()
{
    char path[MaxPathBytes];
    if (!platform::GetCurrentFolder(path, sizeof path))
        return "/"; // it has been deleted
    return OxString::FromUTF8(path);
}

void OxFile::GetLogicalDrives(OxStringList& drives)
{
    drives.Add("/");
}
