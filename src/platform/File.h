#pragma once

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

// Keeps other programs that lock the same folder waiting. Where that takes too long, or the system can't
// lock, it goes on.
class FolderLock {
public:
    explicit FolderLock(const char* path);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

private:
    int folder;
};

const char* GetErrorText(); // null when there is none

} // namespace platform
