#pragma once

#include "core/ByteBuffer.h"
#include "core/XMLItem.h"

// XML files that the user can't do without and that several programs change. Whoever changes one holds a
// platform::FileLock from reading to writing.
class OxDocumentFile {
public:
    static OxByteBufferRef Read(const OxString& path);

    // Throws when the end is missing or anything but comments follows it, too. What was readable stays then,
    // except for the innermost open element of the name `whole`: it would pass for a complete one.
    // An empty file is an empty document, which keeps the root's name.
    static void Parse(const OxByteBufferRef& contents, OxXMLItem& root, const char* whole);

    // Under that name, numbered when other contents have it. Returns where they are now.
    static OxString KeepAside(const OxString& name, const OxByteBufferRef& contents,
                              const OxString& extension = OxString());
};
