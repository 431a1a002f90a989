/*
 * Loads the bytes as a package in two ways, from a stream and in place from memory, and copies out
 * the contents of its entries.
 */
#include "core/ResourceArchive.h"

// Every byte of every entry of a package that loads must be readable.
static void Read(OxResourceArchive& archive)
{
    for (OxXMLItem* group : archive.GetChildren())
        for (OxXMLItem* item : group->GetChildren())
            try {
                // The try is inside the loops, so an entry that throws does not keep the later
                // ones from being read.
                OxMemoryStream copy;
                archive.GetResource(item->GetAttribute("id")).GetContents().CopyTo(copy);
            } catch (const OxException&) {
            }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    for (bool inPlace : {false, true})
        try {
            // A new stream and archive for each way, so that the second starts at the first byte,
            // even after the first has thrown.
            OxMemoryStream stream;
            stream.SetData(data, (int)size);
            OxResourceArchive archive;
            inPlace ? archive.LoadPackageFromMemory(stream) : archive.LoadPackageFromStream(stream);
            Read(archive);
        } catch (const OxException&) {
        }
    return 0;
}
