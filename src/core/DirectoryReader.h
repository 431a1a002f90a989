#pragma once

#include "core/FileType.h"

// Entries of one folder in the order of their names. Hidden "." and ".." are left out, and so are names that
// aren't UTF-8.
class OxDirectoryReader {
public:
    struct Entry {
        OxString name;
        bool isDirectory = false;
        bool isLink = false; // never entered by walks, which could else run in circles
    };

    OxDirectoryReader(const OxString& path, bool withDirectories, bool withFiles,
                      const OxFileTypeList* fileTypes = nullptr);
    bool Next(Entry& entry); // false at the end

private:
    OxList<Entry> entries;
    int index = 0;
};
