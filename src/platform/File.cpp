/*
 * Wraps the system's calls for files and folders; failures come back as false, null or zero, and
 * GetErrorText turns errno into words. A folder is listed through a reader that OpenFolder
 * allocates, ReadFolder advances and CloseFolder frees. FindLinkedFile resolves links, and
 * FileLock builds on it to lock the folder in which the real file lies.
 */
#include "platform/File.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <libgen.h>
#include <sys/file.h>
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

uint64_t GetFileStamp(const char* path)
{
    struct stat status;
    if (stat(path, &status) != 0)
        return 0;
    uint64_t time = (uint64_t)status.st_mtim.tv_sec * 1000000000 + (uint64_t)status.st_mtim.tv_nsec;
    // The inode number tells apart files written within one tick, and the lowest bit is set
    // because 0 means that there is no file.
    return (time ^ ((uint64_t)status.st_ino << 32)) | 1; // a clock may tick too slowly for two files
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
    // These two say that the flag or the call isn't supported; another error, such as EEXIST, is
    // the final answer.
    if (errno != EINVAL && errno != ENOSYS)
        return false;
    // A file system without the safe call.
    if (struct stat status; lstat(to, &status) == 0) {
        // The same error that renameat2 gives. As lstat doesn't follow links, one that leads
        // nowhere also counts as existing.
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

// The name belongs to the folder's stream: copy it before the next read or CloseFolder.
const char* ReadFolder(FolderReader* reader, bool& isFolder, bool& isLink)
{
    const dirent* entry = readdir(reader->folder);
    if (!entry)
        return nullptr;
    isFolder = entry->d_type == DT_DIR;
    isLink = entry->d_type == DT_LNK;
    struct stat status;
    int folder = dirfd(reader->folder);
    // Some file systems don't report the type with the entry, so it is asked for separately.
    if (entry->d_type == DT_UNKNOWN && fstatat(folder, entry->d_name, &status, AT_SYMLINK_NOFOLLOW) == 0) {
        isFolder = S_ISDIR(status.st_mode);
        isLink = S_ISLNK(status.st_mode);
    }
    // For a link, `isFolder` describes its target, so both flags may be true; a link that leads
    // nowhere gives false.
    if (isLink)
        isFolder = fstatat(folder, entry->d_name, &status, 0) == 0 && S_ISDIR(status.st_mode);
    return entry->d_name;
}

void CloseFolder(FolderReader* reader)
{
    closedir(reader->folder);
    delete reader;
}

bool FindLinkedFile(const char* path, char (&target)[PATH_MAX])
{
    if (realpath(path, target))
        return true;
    // realpath also fails for a file that doesn't exist yet; its path is then taken as given,
    // provided that it fits.
    return !IsLink(path) && std::snprintf(target, PATH_MAX, "%s", path) < PATH_MAX;
}

static int OpenFolderOf(const char* path)
{
    char file[PATH_MAX];
    if (!FindLinkedFile(path, file))
        return -1;
    // dirname may change its argument, which is why it gets the local copy.
    return open(dirname(file), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
}

FileLock::FileLock(const char* path) : folder(OpenFolderOf(path))
{
    constexpr int Attempts = 15000; // half a minute: on a busy machine others may need seconds
    constexpr useconds_t Pause = 2000;
    // EWOULDBLOCK means that another holder has the lock. Other errors, such as that for a folder
    // of -1, end the loop at once.
    for (int i = 0; i < Attempts && flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; i++)
        usleep(Pause);
}

FileLock::~FileLock()
{
    // Closing the descriptor gives up the lock too.
    if (folder >= 0)
        close(folder);
}

const char* GetErrorText()
{
    return errno ? strerrordesc_np(errno) : nullptr;
}

} // namespace platform
