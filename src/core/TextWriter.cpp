#include "core/TextWriter.h"

#include <algorithm>
#include <cstring>
#include <utility>

OxTextWriter::OxTextWriter(OxStream& target, const OxString& codecName)
    : target(target), codec(OxEncoding::GetCodec(codecName))
{
    codec.WriteHeader(target);
}

OxTextWriter::~OxTextWriter()
{
    OxGuard([&] { Close(); });
}

void OxTextWriter::Write(const void* data, int length)
{
    const uint8_t* bytes = (const uint8_t*)data;
    while (length > 0) {
        if (used == (int)sizeof buffer)
            Close();
        int count = std::min(length, (int)sizeof buffer - used);
        std::memcpy(buffer + used, bytes, count);
        used += count;
        bytes += count;
        length -= count;
    }
}

void OxTextWriter::Close()
{
    int count = std::exchange(used, 0);
    if (count)
        target.Write(buffer, count);
}
