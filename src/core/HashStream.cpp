#include "core/HashStream.h"

#include "core/Format.h"
#include "core/MemoryStream.h"

#include <algorithm>
#include <cstring>

void OxHashStream::Write(const void* data, int length)
{
    if (block.IsEmpty())
        OxThrow(OxException::General, "Cryptographic hash stream has not been initialized.");
    const uint8_t* bytes = (const uint8_t*)data;
    while (length > 0) {
        int count = std::min(length, block.GetCount() - pending);
        std::memcpy(&block[pending], bytes, count);
        pending += count;
        bytes += count;
        length -= count;
        if (pending < block.GetCount())
            return;
        TransformBlock(block.GetData());
        pending = 0;
    }
}

void OxHashStream::Finish()
{
    if (pending == 0)
        return;
    std::memset(&block[pending], 0, block.GetCount() - pending);
    TransformBlock(block.GetData());
    pending = 0;
}

OxString OxHashStream::GetDigestHex()
{
    OxMemoryStream digest;
    WriteDigest(digest);
    return digest.ReadAllAsHex(true);
}
