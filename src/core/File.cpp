#include "core/File.h"

#include "core/ByteBuffer.h"
#include "core/DirectoryReader.h"
#include "platform/File.h"

namespace {

// Paths go out as UTF-8, since any other conversion loses letters.
struct SystemPathText {
    explicit SystemPathText(const OxString& path) : bytes(path.ToUTF8()) {}
    operator const char*() const { return bytes.GetChars(); }

    OxByteBufferRef bytes;
};

platform::FileKind GetKind(const OxString& path)
{
    return platform::GetFileKind(SystemPathText(path));
}

void Walk(OxDirectoryListing& listing, const OxString& path, const OxString& prefix)
{
    if (listing.directoryCheck && !listing.directoryCheck->Accepts(path))
        return;
    OxDirectoryReader reader(path, listing.recurse || listing.withDirectories, listing.withFiles,
                             listing.fileTypes);
    for (OxDirectoryReader::Entry entry; reader.Next(entry);) {
        OxString name = OxFile::CombinePath(prefix, entry.name);
        if (!entry.isDirectory || listing.withDirectories)
            listing.result.Add(name);
        if (entry.isDirectory && !entry.isLink && listing.recurse)
            Walk(listing, OxFile::CombinePath(path, entry.name), name);
    }
}

} // namespace

OxString OxFile::GetSystemErrorText()
{
    const char* text = platform::GetErrorText();
    return text ? text : "No error description available.";
}

bool OxFile::Exists(const OxString& path)
{
    return path.IsEmpty() || GetKind(path) != platform::FileKind::None;
}

bool OxFile::PathExists(const OxString& path)
{
    return (path.GetLength() == 2 && path[1] == ':') || DirectoryExists(path);
}

bool OxFile::DirectoryExists(const OxString& path)
{
    return path.IsEmpty() || GetKind(path) == platform::FileKind::Folder;
}

void OxFile::ListDirectory(OxDirectoryListing& listing)
{
    OxString path = NormalizePath(listing.path);
    OxString prefix = path;
    if (!listing.basePath.IsEmpty())
        prefix = GetRelativePath(path, NormalizePath(listing.basePath));
    if (PathExists(path)) {
        Walk(listing, path, prefix);
        if (!listing.recurse)
            listing.result.Sort();
        return;
    }
    bool matches = !listing.fileTypes || listing.fileTypes->MatchesFile(path);
    if (listing.withFiles && matches && Exists(path))
        listing.result.Add(prefix);
}

void OxFile::WalkTree(const OxString& path, OxTreeVisitor& visitor, bool keepFolder)
{
    if (!DirectoryExists(path)) {
        visitor.Visit(path, false);
        return;
    }
    OxDirectoryReader reader(path, true, true);
    for (OxDirectoryReader::Entry entry; reader.Next(entry);) {
        OxString entryPath = CombinePath(path, entry.name);
        if (entry.isDirectory && !entry.isLink)
            WalkTree(entryPath, visitor);
        else
            visitor.Visit(entryPath, false);
    }
    if (!keepFolder)
        visitor.Visit(path, true);
}

void OxFile::CreateDirectory(const OxString& path)
{
    if (PathExists(path) || platform::CreateFolder(SystemPathText(path)))
        return;
    OxString reason = GetSystemErrorText();
    if (!PathExists(path)) // else another process was faster
        throw OxException(OxFormat(OxTranslate("Could not create path \"{0}\".")).Arg(path).GetString() +
                          " " + reason);
}

void OxFile::CreatePath(const OxString& path)
{
    if (PathExists(path))
        return;
    for (int i = path.Find('/', 1); i >= 0; i = path.Find('/', i + 1))
        CreateDirectory(path.Mid(0, i));
    CreateDirectory(path);
}

void OxFile::Rename(const OxString& oldPath, const OxString& newPath)
{
    if (oldPath == newPath)
        return;
    if (!platform::MoveFile(SystemPathText(oldPath), SystemPathText(newPath)))
        OxThrowSystemError("Could not rename file \"{0}\" to \"{1}\".", oldPath, newPath);
}

void OxFile::DeleteFile(const OxString& path)
{
    if (!platform::RemoveFile(SystemPathText(path)))
        OxThrowSystemError("Could not delete file \"{0}\".", path);
}

void OxFile::RemoveDirectory(const OxString& path)
{
    if (!platform::RemoveFolder(SystemPathText(path)))
        OxThrowSystemError("Could not remove directory \"{0}\".", path);
}

void OxFile::DeleteDirectoryTree(const OxString& path, bool keepFolder)
{
    struct Remover : OxTreeVisitor {
        void Visit(const OxString& path, bool isDirectory) override
        {
            isDirectory ? RemoveDirectory(path) : DeleteFile(path);
        }
    } remover;
    if (path.IsEmpty() || NormalizePath(path) == "/") // everything that the user owns
        throw OxException(OxFormat(OxTranslate("Could not remove directory \"{0}\".")).Arg(path));
    if (!keepFolder && platform::IsLink(SystemPathText(path)))
        DeleteFile(path);
    else
        WalkTree(path, remover, keepFolder);
}
