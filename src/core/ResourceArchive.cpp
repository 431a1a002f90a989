/*
 * Reads and writes packages made of a fixed header, a compressed XML index and one block of data.
 * Loading from memory makes views of the caller's bytes, while loading from a stream or file
 * copies them; both then meet in LoadParts. From there LoadIndex turns each index item into an
 * entry that covers its range of the block.
 */
#include "core/ResourceArchive.h"

#include "core/Format.h"
#include "core/StdFileStream.h"

#include <algorithm>

namespace {

// Read and written as raw memory, so the order and size of these fields are the file format.
struct Header {
    uint32_t reserved = 0;
    uint32_t indexLength = 0;
    uint32_t dataLength = 0;
};

// Up to `length` bytes, in pieces, since a damaged header can promise any number.
OxByteBufferRef ReadBytes(OxStream& stream, uint32_t length)
{
    constexpr uint32_t Piece = 65536;
    OxMemoryStream bytes;
    char buffer[Piece];
    while (length > 0) {
        int count = stream.Read(buffer, (int)std::min(length, Piece));
        // A stream that ends early just gives a shorter result; LoadIndex then drops the entries
        // that reach beyond it.
        if (count <= 0)
            break;
        bytes.Write(buffer, count);
        length -= count;
    }
    bytes.Compact();
    return bytes.GetBuffer();
}

// Nothing is copied, so the stream's memory must outlive the view. A length beyond the end is cut
// to what is left: 500 asked with 80 remaining gives 80. The position moves past the view, ready
// for the next part.
OxByteBufferRef ViewBytes(OxMemoryStream& stream, uint32_t length)
{
    int count = (int)std::min<int64_t>(length, stream.GetSize() - stream.GetPosition());
    OxByteBufferRef bytes = OxByteBufferRef::View(stream.GetCurrentData(), count);
    stream.Seek(count, OxStream::FromCurrent);
    return bytes;
}

} // namespace

OxMemoryStream& OxResourceEntry::GetStream()
{
    if (compressed)
        OxThrow(OxException::General, "Attempt to attach compressed resource using memory-stream.");
    stream.Seek(0, OxStream::FromStart);
    return stream;
}

OxStream& OxResourceEntry::GetContents()
{
    stream.Seek(0, OxStream::FromStart);
    if (!compressed)
        return stream;
    // The inflater reads from the entry's own stream, which therefore has to be rewound first.
    inflater.Open(&stream, false);
    return inflater;
}

void OxResourceArchive::LoadPackageFromMemory(OxMemoryStream& stream)
{
    Clear();
    Header header;
    stream.ReadExact(&header, sizeof header);
    OxByteBufferRef index = ViewBytes(stream, header.indexLength);
    LoadParts(index, ViewBytes(stream, header.dataLength));
}

void OxResourceArchive::LoadPackageFromStream(OxStream& stream)
{
    Clear();
    Header header;
    stream.ReadExact(&header, sizeof header);
    OxByteBufferRef index = ReadBytes(stream, header.indexLength);
    LoadParts(index, ReadBytes(stream, header.dataLength));
}

void OxResourceArchive::LoadPackageFromFile(const OxString& path)
{
    OxStdFileStream file(path, OxStdFileStream::ForReading);
    LoadPackageFromStream(file);
}

void OxResourceArchive::LoadParts(const OxByteBufferRef& index, const OxByteBufferRef& newData)
{
    OxMemoryStream document;
    document.SetBuffer(index);
    LoadCompressed(document);
    // Must be set before LoadIndex, which checks every range against it and points the entries
    // into it.
    data = newData;
    LoadIndex();
}

void OxResourceArchive::LoadIndex()
{
    entries.Clear();
    OxXMLItemPrefixIterator items(AddSubItem("resources"), "resource");
    while (const OxXMLItem* item = items.Next()) {
        OxString id = item->GetRequiredAttribute("id");
        int64_t size = item->GetRequiredAttribute("size").ToInt64();
        int64_t offset = item->GetRequiredAttribute("offset").ToInt64();
        // Subtracting avoids the overflow that offset + size could have, and the size is checked
        // first to keep the difference from going negative. With 100 bytes of data and size 10,
        // offset 90 passes and 95 is skipped.
        if (size < 0 || offset < 0 || size > data.GetSize() || offset > data.GetSize() - size)
            continue; // the package is damaged
        auto* entry = new OxResourceEntry;
        entries.Add(entry);
        entry->id = id;
        entry->stream.SetData(data.GetData() + offset, (int)size);
        entry->compressed = item->GetAttribute("compressed").ToInt32() != 0;
        entry->indexItem = item;
    }
}

void OxResourceArchive::SavePackage(OxStream& stream)
{
    OxMemoryStream index;
    // The index is compressed into memory first because its length has to stand in the header
    // before it.
    SaveCompressed(index);
    Header header = {0, (uint32_t)index.GetSize(), (uint32_t)data.GetSize()};
    stream.Write(&header, sizeof header);
    stream.Write(index.GetBuffer().GetData(), (int)index.GetSize());
    stream.Write(data.GetData(), data.GetSize());
}

void OxResourceArchive::Clear()
{
    // Entries go first, since they point to index items and into the data.
    entries.Clear();
    OxXMLItem::Clear();
    data = OxByteBufferRef();
}

OxResourceEntry& OxResourceArchive::GetResource(const OxString& id)
{
    OxResourceEntry* entry = Find(id);
    if (!entry)
        OxThrow(OxException::General, "Cannot find requested resource ({0}).", id);
    entry->stream.Seek(0, OxStream::FromStart);
    return *entry;
}

OxResourceEntry* OxResourceArchive::Find(const OxString& id) const
{
    // A linear search that ignores case; of several equal names the first one wins.
    for (OxResourceEntry* entry : entries)
        if (entry->id.EqualsNoCase(id))
            return entry;
    return nullptr;
}
