#pragma once

#include "core/ByteBuffer.h"
#include "core/Stream.h"

// Growing block of bytes that can be shared without a copy.
class OxMemoryStream : public OxStream {
public:
    void Write(const void* data, int length) override;
    int Read(void* buffer, int length) override;
    int ReadLine(char* buffer, int size) override;
    void Seek(int64_t offset, int origin) override;
    int64_t GetPosition() override { return position; }
    void Flush() override {}
    bool IsEnd() override { return position >= size; }
    int64_t GetSize() override { return size; }
    virtual const uint8_t* GetCurrentData() { return buffer.GetData() + position; }

    void Clear();
    void Reserve(int capacity); // a smaller one cuts the contents
    void Compact();
    void SetData(const void* data, int length); // refers to the caller's bytes
    void SetBuffer(const OxByteBufferRef& newBuffer);
    const OxByteBufferRef& GetBuffer() const { return buffer; }

private:
    OxByteBufferRef buffer;
    int size = 0;
    int position = 0;
};
