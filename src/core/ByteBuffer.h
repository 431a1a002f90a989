#pragma once

#include "core/Object.h"

#include <atomic>

// Reference-counted block of bytes; who changes it makes it unique first.
struct OxByteBuffer {
    std::atomic<int> references{1};
    uint8_t* data = nullptr;
    int size = 0;
    bool notOwned = false; // the bytes are somebody else's
    OxString keepAlive;    // the string whose storage `data` is a view of
};

// Handle that holds one reference to a buffer; never null.
class OxByteBufferRef {
public:
    OxByteBufferRef() : buffer(new OxByteBuffer) {}
    explicit OxByteBufferRef(int size); // owned, not cleared
    OxByteBufferRef(const OxByteBufferRef& other) : buffer(other.buffer) { buffer->references++; }
    ~OxByteBufferRef() { Release(); }
    OxByteBufferRef& operator=(const OxByteBufferRef& other);

    static OxByteBufferRef View(const void* data, int size); // the caller keeps the bytes
    static OxByteBufferRef Copy(const void* data, int size);

    const uint8_t* GetData() const { return buffer->data; }
    const char* GetChars() const { return (const char*)buffer->data; }
    uint8_t* GetWritableData()
    {
        MakeUnique();
        return buffer->data;
    }
    int GetSize() const { return buffer->size; }
    bool operator==(const OxByteBufferRef& other) const; // compares the bytes
    bool IsShared() const { return buffer->references > 1; }

    void MakeUnique();     // a private, owned copy when it is shared or not owned
    void Resize(int size); // keeps the first bytes; makes it unique
    OxByteBuffer* Get() const { return buffer; }

private:
    void Release();

    OxByteBuffer* buffer;
};
