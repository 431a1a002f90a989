#include "core/ByteBuffer.h"

#include <algorithm>
#include <cstring>

OxByteBufferRef::OxByteBufferRef(int size) : OxByteBufferRef()
{
    Resize(size);
}

OxByteBufferRef& OxByteBufferRef::operator=(const OxByteBufferRef& other)
{
    OxByteBufferRef copy(other);
    std::swap(buffer, copy.buffer);
    return *this;
}

OxByteBufferRef OxByteBufferRef::View(const void* data, int size)
{
    OxByteBufferRef view;
    view.buffer->data = (uint8_t*)data;
    view.buffer->size = size;
    view.buffer->notOwned = true;
    return view;
}

OxByteBufferRef OxByteBufferRef::Copy(const void* data, int size)
{
    OxByteBufferRef copy = View(data, size);
    copy.MakeUnique();
    return copy;
}

void OxByteBufferRef::MakeUnique()
{
    if (IsShared() || buffer->notOwned)
        Resize(GetSize());
}

void OxByteBufferRef::Resize(int size)
{
    size = std::max(size, 0);
    if (IsShared() || buffer->notOwned) {
        OxByteBufferRef copy(size);
        if (std::min(size, GetSize()) > 0)
            std::memcpy(copy.buffer->data, buffer->data, std::min(size, GetSize()));
        std::swap(buffer, copy.buffer);
        return;
    }
    buffer->data = (uint8_t*)OxReallocate(buffer->data, size);
    buffer->size = size;
}

void OxByteBufferRef::Release()
{
    if (--buffer->references > 0)
        return;
    if (!buffer->notOwned && buffer->data)
        OxFree(buffer->data);
    delete buffer;
}

bool OxByteBufferRef::operator==(const OxByteBufferRef& other) const
{
    return GetSize() == other.GetSize() &&
           (GetSize() == 0 || std::memcmp(GetData(), other.GetData(), GetSize()) == 0);
}
