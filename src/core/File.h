#pragma once

#include "core/FileType.h"
#include "core/Format.h"

// Decides which folders a listing enters.
class OxDirectoryCheck {
public:
    virtual bool Accepts(const OxString& folder) = 0;

protected:
    ~OxDirectoryCheck() = default;
};

// What OxFile::ListDirectory is to collect.
struct OxDirectoryListing {
    bool withDirectories = false, withFiles = true;
    OxString basePath; // entries are given relative to it; absolute when empty
    OxString path;
    bool recurse = false;
    OxStringList result; // appended to
    const OxFileTypeList* fileTypes = nullptr;
    OxDirectoryCheck* directoryCheck = nullptr;
};

// Receives files and, after their contents, folders.
class OxTreeVisitor {
public:
    virtual void Visit(const OxString& path, bool isDirectory) = 0;

protected:
    ~OxTreeVisitor() = default;
};

// The file system. Paths are absolute, with '/' between their parts and none at the end; the empty path is
// the root above all drives, of which there is one, "/". Failures throw an OxException that a user can read.
class OxFile {
public:
    enum SystemPath {
        Data,     // the maker's folder for all users
        UserData, // the maker's folder for this user
        User,
        Documents,
        UserDocuments,
        ProgramFiles,
        Components,
        StartMenu,
        UserStartMenu,
        StartMenuPrograms,
        UserStartMenuPrograms,
        Desktop,
        UserDesktop,
        System,
        Fonts,
        Temp,
    };

    // Texts of paths
    static OxString NormalizePath(const OxString& path); // relative ones start at the current directory
    static OxString CombinePath(const OxString& folder, const OxString& name); // resolves leading ".."
    static OxString ResolvePath(const OxString& reference,
                                const OxString& name); // looks beside the reference
    static OxString GetDirectory(const OxString& path);
    static OxString GetFileNamePart(const OxString& path);
    static OxString GetNameWithoutExtension(const OxString& path);
    static OxString AddExtension(const OxString& path, const OxString& extension);
    static OxString ChangeExtension(const OxString& path, const OxString& extension);
    static OxString GetRelativePath(const OxString& path, const OxString& base);

    // Places
    static OxString GetSystemPath(int kind);
    static OxString GetCurrentDirectory();
    static void GetLogicalDrives(OxStringList& drives);

    // Files and folders
    static bool Exists(const OxString& path);
    static bool PathExists(const OxString& path);      // a folder; any "X:" counts
    static bool DirectoryExists(const OxString& path); // a folder that answers
    static void ListDirectory(OxDirectoryListing& listing);
    static void WalkTree(const OxString& path, OxTreeVisitor& visitor, bool keepFolder = false);
    static void CreateDirectory(const OxString& path);
    static void CreatePath(const OxString& path); // creates the folders above it too
    static void Rename(const OxString& oldPath, const OxString& newPath);
    static void DeleteFile(const OxString& path);
    static void RemoveDirectory(const OxString& path);
    static void DeleteDirectoryTree(const OxString& path, bool keepFolder = false);

    // Programs, documents and addresses, opened by what the desktop provides for them. The exit code when
    // waited for.
    static int Execute(const OxString& file, const OxStringList* arguments = nullptr,
                       const OxString& workingFolder = OxString(), bool wait = false);
    static void ExecuteWWW(const OxString& address);
    static void ExecuteMail(const OxString& address, const OxString& subject = OxString());

    static OxString GetSystemErrorText(); // says why the last operation failed
};

// Throws the translated pattern, filled with the arguments and followed by the system's reason.
template <class... Args>
[[noreturn]] void OxThrowSystemError(const char* pattern, const Args&... args)
{
    OxString reason = OxFile::GetSystemErrorText(); // first, before anything else fails
    OxFormat message(OxTranslate(pattern));
    (message.Arg(args), ...);
    throw OxException(message.GetString() + " " + reason);
}
