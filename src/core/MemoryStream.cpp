/*
 * Keeps a stream in one block of bytes, of which the first size bytes are in use. Reading, writing
 * and seeking share one position, which stays between 0 and size. The block may be larger than its
 * contents, since Reserve grows it by doubling; Compact gives the surplus back.
 */
#include "core/MemoryStream.h"

#include "core/Format.h"

#include <algorithm>
#include <cstring>

void OxMemoryStream::Write(const void* data, int length)
{
    if (length <= 0)
        return;
    // Compared by subtraction, because position + length could overflow an int.
    if (length > INT32_MAX - position)
        OxThrow(OxException::General, "Out of memory.");
    if (position + length > buffer.GetSize())
        Reserve(position + length);
    std::memmove(buffer.GetWritableData() + position, data, length);
    position += length;
    size = std::max(size, position);
}

int OxMemoryStream::Read(void* target, int length)
{
    int count = std::clamp(length, 0, size - position);
    if (count)
        std::memcpy(target, buffer.GetData() + position, count);
    position += count;
    return count;
}

int OxMemoryStream::ReadLine(char* line, int lineSize)
{
    if (position >= size) {
        *line = 0;
        return NoLine;
    }
    int stored = 0;
    while (position < size && stored < lineSize - 1) {
        char byte = (char)buffer.GetData()[position++];
        if (byte == '\n') {
            line[stored] = 0;
            return LineComplete;
        }
        if (byte != '\r')
            line[stored++] = byte;
    }
    line[stored] = 0;
    // A line that just fills the buffer counts as continued: "abc" and a line feed with lineSize 4
    // give "abc", and the next call an empty, complete line.
    return stored == lineSize - 1 ? LineContinues : LineComplete;
}

void OxMemoryStream::Seek(int64_t offset, int origin)
{
    if (origin < FromStart || origin > FromEnd)
        OxThrow(OxException::InvalidSeekOrigin, "Invalid seek origin.");
    int64_t base = origin == FromStart ? 0 : origin == FromCurrent ? position : size;
    // The offset is limited before it is added, so the sum can't overflow: with size 10 and
    // position 4, -9 from the current position becomes -4 and leads to 0.
    position = (int)std::clamp<int64_t>(offset, -base, size - base) + (int)base;
}

void OxMemoryStream::Clear()
{
    buffer = OxByteBufferRef();
    size = position = 0;
}

void OxMemoryStream::Reserve(int capacity)
{
    if (capacity == buffer.GetSize())
        return;
    // Growing from 100 to 250 gives 400. A smaller capacity skips the loop and keeps the block's
    // length; only size and position are cut below.
    int64_t grown = buffer.GetSize() ? buffer.GetSize() : capacity;
    while (grown < capacity)
        grown *= 2;
    buffer.Resize((int)std::min<int64_t>(grown, INT32_MAX));
    size = std::min(size, capacity);
    position = std::min(position, capacity);
}

void OxMemoryStream::Compact()
{
    if (size == 0)
        Clear();
    else if (size != buffer.GetSize())
        buffer.Resize(size);
}

void OxMemoryStream::SetData(const void* data, int length)
{
    buffer = OxByteBufferRef::View(data, length);
    size = length;
    position = 0;
}

void OxMemoryStream::SetBuffer(const OxByteBufferRef& newBuffer)
{
    buffer = newBuffer;
    size = buffer.GetSize();
    position = 0;
}
