#pragma once

#include "core/MemoryStream.h"
#include "core/XMLItem.h"
#include "core/ZLibStream.h"

// A file inside a resource package.
class OxResourceEntry {
public:
    OxString GetID() const { return id; }
    bool IsCompressed() const { return compressed; }
    const OxXMLItem& GetIndexItem() const { return *indexItem; }
    OxMemoryStream& GetStream(); // rewound; throws for a compressed entry
    OxStream& GetContents();     // rewound, and decompressed when necessary

private:
    friend class OxResourceArchive;

    OxString id;
    OxMemoryStream stream;
    OxZLibStream inflater;
    bool compressed = false;
    const OxXMLItem* indexItem = nullptr;
};

// A package of data files: {0, index length, data length}, an XML index, and the data. The archive is the
// root of the index.
class OxResourceArchive : public OxXMLItem {
public:
    OxResourceArchive() = default;

    void LoadPackageFromMemory(OxMemoryStream& stream); // refers to the stream's bytes
    void LoadPackageFromStream(OxStream& stream);
    void LoadPackageFromFile(const OxString& path);
    void LoadIndex(); // makes the entries from the XML
    void SavePackage(OxStream& stream);
    void Clear();

    bool IsEmpty() const { return entries.IsEmpty() && data.GetSize() == 0; }
    int GetResourceCount() const { return entries.GetCount(); }
    bool HasResource(const OxString& id) const { return Find(id) != nullptr; }
    OxResourceEntry& GetResource(const OxString& id); // throws when there is none

private:
    void LoadParts(const OxByteBufferRef& index, const OxByteBufferRef& newData);
    OxResourceEntry* Find(const OxString& id) const;

    OxList<OxResourceEntry*> entries; // sorted by index
    OxByteBufferRef data;
};
