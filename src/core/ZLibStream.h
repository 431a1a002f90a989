#pragma once

#include "core/Stream.h"

struct z_stream_s;

// Compresses what is written into another stream, or decompresses what is read from it. The other stream
// must outlive this one.
class OxZLibStream : public OxStream {
public:
    OxZLibStream() = default;
    OxZLibStream(OxStream* inner, bool compress, int quality = 100) { Open(inner, compress, quality); }
    OxZLibStream(const OxZLibStream&) = delete;
    ~OxZLibStream() override { Release(); }

    void Open(OxStream* newInner, bool compress, int quality = 100); // 1 to 100
    OxStream* GetSubStream() override { return inner; }
    void Write(const void* data, int length) override;
    int Read(void* buffer, int length) override;
    int64_t GetPosition() override { return total; }
    void Flush() override { inner->Flush(); }
    bool IsEnd() override { return compressing ? inner->IsEnd() : ended; }
    virtual void Close();
    virtual void Finish(); // completes the compressed data

private:
    void Deflate(int flush);
    void Release();
    [[noreturn]] static void ThrowInvalid(int code);

    bool compressing = false;
    bool ended = false; // the end of the compressed data has been read
    OxStream* inner = nullptr;
    z_stream_s* state = nullptr;
    int64_t total = 0;    // uncompressed bytes
    uint8_t buffer[4096]; // compressed bytes
};
