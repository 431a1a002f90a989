#pragma once

#include "core/List.h"
#include "core/Stream.h"

// Digests what is written, block by block.
class OxHashStream : public OxStream {
public:
    explicit OxHashStream(int blockSize = 0) { block.Resize(blockSize); }

    void Write(const void* data, int length) override;
    virtual void Reset() { pending = 0; }
    virtual void Finish(); // once, after the last Write
    virtual void WriteDigest(OxStream& target) = 0;
    virtual int GetDigestSize() const = 0;
    OxString GetDigestHex(); // call Finish first

protected:
    virtual void TransformBlock(const uint8_t*) {}
    int GetPendingCount() const { return pending; }

private:
    OxList<uint8_t> block;
    int pending = 0; // bytes that wait in the block
};
