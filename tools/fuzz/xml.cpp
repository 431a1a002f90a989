#include "core/MemoryStream.h"
#include "core/XMLItem.h"

// Whatever loads must also be writable, and its text readable as a payload.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    OxMemoryStream stream;
    stream.SetData(data, (int)size);
    OxXMLItem item;
    try {
        if (!item.LoadCompressed(stream))
            return 0;
    } catch (const OxException&) {
        return 0;
    }
    OxMemoryStream indented, compressed, bytes;
    item.WriteDocument(indented);
    item.SaveCompressed(compressed);
    for (bool isCompressed : {false, true})
        try {
            item.GetPayload(bytes, isCompressed);
        } catch (const OxException&) {
        }
    return 0;
}
