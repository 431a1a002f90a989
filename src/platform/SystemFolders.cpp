/*
 * Finds the folder of a given kind and writes it as a terminated path into the caller's buffer.
 * The kind picks the source: a fixed system path, an environment variable or, for documents and
 * desktop, the user's settings file. The user's own folders fall back on the home folder, which
 * comes from HOME or else from the user database. Results pass through one bounded concatenation,
 * so a path that does not fit gives false. Nothing here creates a folder or checks that it exists.
 */
#include "platform/SystemFolders.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <pwd.h>
#include <unistd.h>

namespace platform {

namespace {

bool Join(char* path, size_t size, const char* folder, const char* name)
{
    // The return value is the length that the whole text needs, not what was written: "/home/me"
    // needs 8, so a size of 9 holds it and 8 fails. After a failure the buffer may hold a cut
    // path.
    int length = std::snprintf(path, size, "%s%s", folder, name);
    return length > 0 && (size_t)length < size;
}

bool GetHome(char* path, size_t size)
{
    const char* home = std::getenv("HOME");
    if (home && *home == '/')
        return Join(path, size, home, "");
    char buffer[4096];
    passwd entry, *found = nullptr;
    // An unknown user is no error to this call: it returns 0 and leaves `found` null, hence
    // ENOENT. The entry's texts lie in `buffer`, so they are copied before it goes.
    if (int error = getpwuid_r(getuid(), &entry, buffer, sizeof buffer, &found); !found) {
        errno = error ? error : ENOENT;
        return false;
    }
    return Join(path, size, found->pw_dir, "");
}

// A base folder of the desktop: from the environment when it is absolute there, else in the home folder.
bool GetBase(const char* variable, const char* usual, char* path, size_t size)
{
    const char* value = std::getenv(variable);
    if (value && *value == '/')
        return Join(path, size, value, "");
    char home[PATH_MAX];
    return GetHome(home, sizeof home) && Join(path, size, home, usual);
}

// The line KEY="$HOME/Documents" or KEY="/absolute" of the user's settings.
bool ReadUserFolder(const char* key, const char* home, char* path, size_t size)
{
    char settings[PATH_MAX], file[PATH_MAX];
    if (!GetBase("XDG_CONFIG_HOME", "/.config", settings, sizeof settings) ||
        !Join(file, sizeof file, settings, "/user-dirs.dirs"))
        return false;
    std::FILE* stream = std::fopen(file, "re");
    if (!stream)
        return false;
    bool found = false;
    char line[PATH_MAX + 64];
    size_t keyLength = std::strlen(key);
    while (std::fgets(line, sizeof line, stream)) {
        if (std::strncmp(line, key, keyLength) != 0 || std::strncmp(line + keyLength, "=\"", 2) != 0)
            continue;
        char* value = line + keyLength + 2;
        value[std::strcspn(value, "\"\n")] = 0;
        bool inHome = std::strncmp(value, "$HOME", 5) == 0;
        // With home /home/me, "$HOME/Desk" becomes /home/me/Desk; 5 is the length of $HOME. The
        // loop goes on, so the last line for a key decides.
        found = (inHome || *value == '/') && Join(path, size, inHome ? home : "", inHome ? value + 5 : value);
    }
    std::fclose(stream);
    return found;
}

bool GetUserFolder(const char* key, const char* usual, char* path, size_t size)
{
    char home[PATH_MAX];
    if (!GetHome(home, sizeof home))
        return false;
    return ReadUserFolder(key, home, path, size) || Join(path, size, home, usual);
}

} // namespace

bool GetSystemFolder(SystemFolder kind, char* path, size_t size)
{
    switch (kind) {
    case SystemFolder::UserData:
        return GetBase("XDG_DATA_HOME", "/.local/share", path, size);
    case SystemFolder::Home:
        return GetHome(path, size);
    case SystemFolder::Documents:
        return GetUserFolder("XDG_DOCUMENTS_DIR", "/Documents", path, size);
    case SystemFolder::Desktop:
        return GetUserFolder("XDG_DESKTOP_DIR", "/Desktop", path, size);
    case SystemFolder::UserMenu:
        // The base is already in `path`; the rest is appended at its terminator, with the
        // remaining room as the limit.
        return GetBase("XDG_DATA_HOME", "/.local/share", path, size) &&
               Join(path + std::strlen(path), size - std::strlen(path), "/applications", "");
    case SystemFolder::Temporary:
        if (const char* folder = std::getenv("TMPDIR"); folder && *folder == '/')
            return Join(path, size, folder, "");
        return Join(path, size, "/tmp", "");
    case SystemFolder::SharedData:
        return Join(path, size, "/usr/share", "");
    case SystemFolder::Programs:
        return Join(path, size, "/usr/lib", "");
    case SystemFolder::Menu:
        return Join(path, size, "/usr/share/applications", "");
    case SystemFolder::System:
        return Join(path, size, "/usr", "");
    case SystemFolder::Fonts:
        return Join(path, size, "/usr/share/fonts", "");
    }
    return false;
}

} // namespace platform
