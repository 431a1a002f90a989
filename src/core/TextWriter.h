#pragma once

#include "core/Encoding.h"
#include "core/Stream.h"

// Writes text into a stream, which must outlive it. Close writes the rest; without it an error in the
// destructor would go unseen.
class OxTextWriter {
public:
    OxTextWriter(OxStream& target, const OxString& codecName);
    OxTextWriter(const OxTextWriter&) = delete;
    ~OxTextWriter();

    void WriteText(const OxString& text) { codec.WriteText(*this, text); }
    void WriteLine(const OxString& text) { codec.WriteLine(*this, text); }
    void Write(const void* data, int length); // bytes that are encoded already
    void Close();

private:
    OxStream& target;
    const OxEncoding::Codec& codec;
    uint8_t buffer[1024];
    int used = 0;
};
