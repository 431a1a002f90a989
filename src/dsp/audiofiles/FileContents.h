#pragma once

#include "core/ByteBuffer.h"
#include "core/Format.h"
#include "core/Stream.h"

#include <cstdint>
#include <cstring>

// What the readers of audio files have in common.
namespace FileContents {
// Compressed silence can unfold to any length; beyond this many samples of all channels a file is refused.
constexpr int64_t MaxDecodedSamples = 1 << 28;

inline bool HasTag(const void* bytes, const char* tag)
{
    return !memcmp(bytes, tag, strlen(tag));
}

inline void Read(OxStream& stream, void* buffer, int length, const char* error)
{
    if (stream.Read(buffer, length) != length)
        OxThrowInvalidFile(error);
}

// Allocates only what the file really holds.
inline OxByteBufferRef ReadBytes(OxStream& stream, int64_t length, const char* error)
{
    if (length <= 0 || length > INT32_MAX || length > stream.GetSize() - stream.GetPosition())
        OxThrowInvalidFile(error);
    OxByteBufferRef bytes((int)length);
    Read(stream, bytes.GetWritableData(), (int)length, error);
    return bytes;
}

inline uint32_t GetLittle16(const uint8_t* bytes)
{
    return bytes[0] | bytes[1] << 8;
}
inline uint32_t GetLittle32(const uint8_t* bytes)
{
    return GetLittle16(bytes) | GetLittle16(bytes + 2) << 16;
}
inline uint32_t GetBig16(const uint8_t* bytes)
{
    return bytes[0] << 8 | bytes[1];
}
inline uint32_t GetBig32(const uint8_t* bytes)
{
    return GetBig16(bytes) << 16 | GetBig16(bytes + 2);
}
} // namespace FileContents
