#pragma once

#include "core/ByteBuffer.h"

class OxStream;
class OxTextReader;
class OxTextWriter;

// Conversions between texts and their bytes in files and on the wire.
namespace OxEncoding {

// What can't be represented is dropped or replaced, never an error.
class Codec {
public:
    virtual OxString GetName() const = 0;
    virtual OxString Decode(const OxByteBufferRef& bytes) const = 0; // up to the first zero
    virtual OxByteBufferRef Encode(const OxString& text, bool terminator = false) const = 0;
    virtual void ReadHeader(OxStream&) const {}
    virtual void WriteHeader(OxStream&) const {}
    virtual bool ReadText(OxTextReader& reader, OxString& line) const = 0; // false: there was none left
    virtual void WriteText(OxTextWriter& writer, const OxString& text) const;
    void WriteLine(OxTextWriter& writer, const OxString& text) const;

protected:
    ~Codec() = default;
};

// By its name or one of its aliases, in any case. An empty name gives the 8-bit codec.
const Codec& GetCodec(const OxString& name);

} // namespace OxEncoding
