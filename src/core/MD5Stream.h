/*
 * Computes MD5 over data that arrives in pieces: the base class is given the block length of 64
 * bytes, and the four 32-bit words of state make up the 16-byte digest.
 */
#pragma once

#include "core/HashStream.h"

// MD5 (RFC 1321) of what is written.
class OxMD5Stream : public OxHashStream {
public:
    OxMD5Stream() : OxHashStream(64) {}

    void Write(const void* data, int length) override;
    void Reset() override;
    void Finish() override;
    void WriteDigest(OxStream& target) override;
    int GetDigestSize() const override { return 16; }

protected:
    void TransformBlock(const uint8_t* block) override;

private:
    static constexpr uint32_t InitialState[4] = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};

    uint64_t bitCount = 0;
    uint32_t state[4] = {InitialState[0], InitialState[1], InitialState[2], InitialState[3]};
};
