#pragma once

#include "core/Encoding.h"
#include "core/Stream.h"

// Reads the lines of a text out of a stream, which must outlive it.
class OxTextReader {
public:
    OxTextReader(OxStream& source, const OxString& codecName, int bufferSize = 1024);

    bool ReadText(OxString& line) { return codec->ReadText(*this, line); }
    void SetCodec(const OxString& name)
    {
        codec = &OxEncoding::GetCodec(name);
    } // applies to the lines to come
    int ReadByte() { return position < filled || Refill() ? bytes[position++] : -1; }

private:
    bool Refill();

    OxStream& source;
    const OxEncoding::Codec* codec;
    OxByteBufferRef buffer;
    uint8_t* bytes;
    int filled = 0;
    int position = 0;
};
