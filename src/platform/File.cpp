#include "platform/File.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

FileKind GetFileKind(const char* path)
{
    struct stat status;
    if (stat(path, &status) != 0)
        return FileKind::None;
    if (S_ISDIR(status.st_mode))
        return FileKind::Folder;
    errno = ENOTDIR; // which tells callers that a folder was expected
    return FileKind::File;
}

bool IsLink(const char* path)
{
    struct stat status;
    return lstat(path, &status) == 0 && S_ISLNK(status.st_mode);
}

bool CreateFolder(const char* path)
{
    return mkdir(path, 0777) == 0;
}

bool RemoveFolder(const char* path)
{
    return rmdir(path) == 0;
}

bool RemoveFile(const char* path)
{
    return unlink(path) == 0;
}

bool MoveFile(const char* from, const char* to)
{
    if (renameat2(AT_FDCWD, from, AT_FDCWD, to, RENAME_NOREPLACE) == 0)
        return true;
    if (errno != EINVAL && errno != ENOSYS)
        return false;
    // A file system without the safe call.
    if (struct stat status; lstat(to, &status) == 0) {
        errno = EEXIST;
        return false;
    }
    return rename(from, to) == 0;
}

bool GetCurrentFolder(char* path, size_t size)
{
    return getcwd(path, size) != nullptr;
}

struct FolderReader {
    DIR* folder;
};

FolderReader* OpenFolder(const char* path)
{
    DIR* folder = opendir(path);
    return folder ? new FolderReader{folder} : nullptr;
}

const char* ReadFolder(FolderReader* reader, bool& isFolder, bool& isLink)
{
    const dirent* entry = readdir(reader->folder);
    if (!entry)
        return nullptr;
    isFolder = entry->d_type == DT_DIR;
    isLink = entry->d_type == DT_LNK;
    struct stat status;
    int folder = dirfd(reader->folder);
    if (entry->d_type == DT_UNKNOWN && fstatat(folder, entry->d_name, &status, AT_SYMLINK_NOFOLLOW) == 0) {
        isFolder = S_ISDIR(status.st_mode);
        isLink = S_ISLNK(status.st_mode);
    }
    if (isLink)
        isFolder = fstatat(folder, entry->d_name, &status, 0) == 0 && S_ISDIR(status.st_mode);
    return entry->d_name;
}

void CloseFolder(FolderReader* reader)
{
    closedir(reader->folder);
    delete reader;
}

const char* GetErrorText()
{
    return errno ? strerrordesc_np(errno) : nullptr;
}

} // namespace platform
