/*
 * Seeks in, tells the position of and truncates stdio files, and replaces whole files by way of a
 * temporary one. ReplaceFile resolves links, has CreateSibling open a file in the same folder and
 * WriteAll fill and sync it, then renames it over the target. Up to that rename the old contents
 * are untouched.
 */
#include "platform/StdioFile.h"

#include "platform/File.h"

#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

bool SeekFile(std::FILE* file, int64_t offset, int origin)
{
    static const int origins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    return origin >= 0 && origin < 3 && fseeko(file, offset, origins[origin]) == 0;
}

int64_t TellFile(std::FILE* file)
{
    return ftello(file);
}

bool TruncateFile(std::FILE* file)
{
    // Buffered data has to reach the file first, or a later flush could write it behind the cut.
    return std::fflush(file) == 0 && ftruncate(fileno(file), ftello(file)) == 0;
}

static bool WriteAll(int file, const char* data, size_t size)
{
    while (size > 0) {
        ssize_t written = write(file, data, size);
        if (written < 0 && errno == EINTR)
            continue;
        if (written <= 0)
            return false;
        data += written;
        size -= written;
    }
    // The data must be stored before the rename, or a crash could leave the target's name on
    // incomplete contents.
    return fsync(file) == 0;
}

// What programs have left that ended while they were saving.
static void RemoveLeftovers(const char* folder)
{
    DIR* entries = opendir(folder);
    while (const dirent* entry = entries ? readdir(entries) : nullptr) {
        int process;
        // Signal 0 only asks whether the process exists. From ".saving-123-4" comes 123, and the
        // file goes only on ESRCH; a living process of another user gives EPERM, and its file
        // stays.
        if (std::sscanf(entry->d_name, ".saving-%d-", &process) == 1 && kill(process, 0) != 0 &&
            errno == ESRCH)
            unlinkat(dirfd(entries), entry->d_name, 0);
    }
    if (entries)
        closedir(entries);
}

// A new hidden file beside `target`, with the target's access rights when it exists.
static int CreateSibling(const char* target, char* path, size_t pathSize)
{
    static std::atomic<unsigned> counter;
    const char* slash = std::strrchr(target, '/');
    int folderLength = slash ? (int)(slash + 1 - target) : 0;
    // For "a/b.txt" folderLength is 2 and the result "a/."; for "b.txt" it is ".", so there is a
    // folder to open either way.
    std::snprintf(path, pathSize, "%.*s.", folderLength, target);
    RemoveLeftovers(path);
    int file;
    do {
        // The process number keeps programs apart, the counter the threads and saves within one.
        std::snprintf(path, pathSize, "%.*s.saving-%d-%u", folderLength, target, (int)getpid(), counter++);
        file = open(path, O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    } while (file < 0 && errno == EEXIST);
    struct stat info;
    // fchmod ignores the umask, so the target's rights are taken over in full.
    if (file >= 0 && stat(target, &info) == 0)
        (void)!fchmod(file, info.st_mode & 0777);
    return file;
}

ReplaceResult ReplaceFile(const char* path, const void* data, size_t size)
{
    char target[PATH_MAX];
    if (!FindLinkedFile(path, target))
        return ReplaceResult::LeadsNowhere;
    // The added name needs at most 29 characters: ".saving-", two numbers of up to 10 digits and a
    // '-'.
    char temporary[PATH_MAX + 32];
    int file = CreateSibling(target, temporary, sizeof temporary);
    if (file < 0)
        return ReplaceResult::CannotCreate;
    bool written = WriteAll(file, (const char*)data, size);
    // close stands first so that it also runs after a failed write; it may itself report a late
    // error.
    written = close(file) == 0 && written;
    if (written && std::rename(temporary, target) == 0)
        return ReplaceResult::Done;
    unlink(temporary);
    return written ? ReplaceResult::CannotCreate : ReplaceResult::CannotWrite;
}

} // namespace platform
