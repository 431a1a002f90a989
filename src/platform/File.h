#pragma once

#include <climits>
#include <cstddef>
#include <cstdint>

// Files and folders; paths are UTF-8. What fails leaves its reason for GetErrorText.
namespace platform {

enum class FileKind { None, File, Folder };

FileKind GetFileKind(const char* path); // of what a link leads to
bool IsLink(const char* path);
uint64_t GetFileStamp(const char* path); // another one after each change; 0 when there is no file
bool CreateFolder(const char* path);
bool RemoveFolder(const char* path);
bool RemoveFile(const char* path);
bool MoveFile(const char* from, const char* to); // never onto an existing one
bool GetCurrentFolder(char* path, size_t size);

struct FolderReader;
FolderReader* OpenFolder(const char* path);                                 // null when it can't be read
const char* ReadFolder(FolderReader* reader, bool& isFolder, bool& isLink); // null at the end
void CloseFolder(FolderReader* reader);

// Where a file lies that may be reached through links; false for a link that leads nowhere.
bool FindLinkedFile(const char* path, char (&target)[PATH_MAX]);

// Keeps other programs waiting that lock the same file or another one beside it. Where that takes too long,
// or the system can't lock, it goes on.
class FileLock {
public:
    explicit FileLock(const char* path); // the file needn't exist, but its folder
    FileLock(const FileLock&) = delete;
    ~FileLock();

private:
    int folder;
};

const char* GetErrorText(); // null when there is none

} // namespace platform
