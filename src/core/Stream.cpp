/*
 * Supplies the defaults of a stream: basic operations throw, while lines, hex, copying and forward
 * seeking are put together from Read, Write, GetPosition and GetSize. The calls are virtual, so a
 * stream that overrides Read gets line reading and copying with it. Data is consumed as it is
 * read, so a call that fails halfway leaves the position advanced.
 */
#include "core/Stream.h"

#include "core/ByteBuffer.h"
#include "core/Characters.h"
#include "core/Format.h"

#include <algorithm>

// Declared noreturn, which is why the defaults below that have a result need no return statement.
void OxStream::ThrowNotImplemented(const char* service)
{
    OxThrow(OxException::NotImplemented, "Service \"{0}\" is not implemented.", service);
}

OxStream* OxStream::GetSubStream()
{
    ThrowNotImplemented("return substream");
}

void OxStream::Write(const void*, int)
{
    ThrowNotImplemented("write to stream");
}

int OxStream::Read(void*, int)
{
    ThrowNotImplemented("read from stream");
}

int64_t OxStream::GetPosition()
{
    ThrowNotImplemented("get stream position");
}

void OxStream::Flush()
{
    ThrowNotImplemented("flush stream");
}

bool OxStream::IsEnd()
{
    ThrowNotImplemented("end of stream test");
}

void OxStream::Truncate()
{
    ThrowNotImplemented("truncate stream");
}

int64_t OxStream::GetSize()
{
    ThrowNotImplemented("stream size detection");
}

void OxStream::WriteZeros(int count)
{
    static const uint8_t zeros[1024] = {};
    // 2500 zeros go out as 1024, 1024 and 452.
    for (; count > 0; count -= (int)sizeof zeros)
        Write(zeros, std::min(count, (int)sizeof zeros));
}

// Reads byte by byte so that nothing behind the line is consumed. Size must be at least 1, as the
// terminator is stored in any case. With size 4, "abcd\n" gives "abc" with LineContinues, then "d"
// with LineComplete.
int OxStream::ReadLine(char* buffer, int size)
{
    int stored = 0;
    int status = size > 1 ? NoLine : LineContinues;
    for (char byte; status != LineContinues && Read(&byte, 1) == 1;) {
        if (byte == 0 || byte == '\n') {
            status = LineComplete;
            break;
        }
        if (byte == '\r')
            continue;
        buffer[stored++] = byte;
        status = stored < size - 1 ? LineComplete : LineContinues;
    }
    buffer[stored] = 0;
    return status;
}

void OxStream::WriteString(const OxString& text)
{
    OxByteBufferRef bytes = text.ToUTF8(false);
    Write(bytes.GetData(), bytes.GetSize());
}

void OxStream::WriteLine(const OxString& text)
{
    WriteString(text);
    Write("\n", 1);
}

// Forward only, by reading.
void OxStream::Seek(int64_t offset, int origin)
{
    // Becomes the way from the current position: at 100 of 500 bytes, -50 from the end is -50 +
    // 400 = 350. FromCurrent doesn't ask for the position, so it needs only Read.
    int64_t distance = offset;
    if (origin == FromStart)
        distance -= GetPosition();
    else if (origin == FromEnd)
        distance += GetSize() - GetPosition();
    else if (origin != FromCurrent)
        OxThrow(OxException::InvalidSeekOrigin, "Invalid seek origin.");
    if (distance < 0)
        ThrowNotImplemented("backward seek in a stream");

    char skipped[1024];
    while (distance > 0) {
        int length = (int)std::min<int64_t>(distance, sizeof skipped);
        // The end of the data stops the seek short of its target, without an error.
        if (Read(skipped, length) < length)
            return;
        distance -= length;
    }
}

static void RequireAll(bool complete)
{
    if (!complete)
        OxThrow(OxException::InvalidData, "Could not read required data from stream.");
}

void OxStream::ReadExact(void* buffer, int length)
{
    RequireAll(Read(buffer, length) == length);
}

void OxStream::RequireData(int64_t length)
{
    RequireAll(length >= 0 && length <= GetSize() - GetPosition());
}

void OxStream::CopyTo(OxStream& target)
{
    char buffer[4096];
    int length;
    // A length that is a multiple of 4096 takes one more Read, which returns 0.
    do {
        length = Read(buffer, sizeof buffer);
        if (length > 0)
            target.Write(buffer, length);
    } while (length == (int)sizeof buffer);
}

bool OxStream::TryReadLine(OxString& text)
{
    char piece[256];
    int status;
    text.SetEmpty();
    do {
        status = ReadLine(piece, sizeof piece);
        text.Append(OxString::FromChars(piece));
    } while (status == LineContinues);
    // A last line that exactly fills the piece and has no newline gives LineContinues, then
    // NoLine, so the collected text decides.
    return status != NoLine || !text.IsEmpty();
}

OxString OxStream::ReadLineString()
{
    OxString text;
    if (!TryReadLine(text))
        OxThrow(OxException::InvalidData, "Could not load a line from stream.");
    return text;
}

OxString OxStream::ReadAllAsText(bool rewind)
{
    // The inherited Seek can't go back, so a stream that keeps it can rewind only at position 0.
    if (rewind)
        Seek(0, FromStart);
    OxString text;
    uint8_t bytes[256];
    for (int length; (length = Read(bytes, sizeof bytes)) > 0;) {
        char16_t units[sizeof bytes];
        int count = 0;
        for (int i = 0; i < length; i++) {
            char16_t unit = bytes[i] ? bytes[i] : '\n';
            if (unit >= ' ' || unit == '\t' || unit == '\n')
                units[count++] = unit;
        }
        text.AppendCodeUnits(units, count);
    }
    return text;
}

OxString OxStream::ReadAllAsHex(bool rewind)
{
    if (rewind)
        Seek(0, FromStart);
    OxString text;
    uint8_t bytes[128];
    for (int length; (length = Read(bytes, sizeof bytes)) > 0;) {
        char16_t digits[2 * sizeof bytes];
        for (int i = 0; i < length; i++) {
            digits[2 * i] = "0123456789ABCDEF"[bytes[i] >> 4];
            digits[2 * i + 1] = "0123456789ABCDEF"[bytes[i] & 15];
        }
        text.AppendCodeUnits(digits, 2 * length);
    }
    return text;
}

void OxStream::WriteFromHex(const OxString& text)
{
    // An odd digit at the end is ignored. Each pair is written at once, so the bytes before an
    // invalid digit are already out when it throws. "4F" writes 4 * 16 + 15 = 79.
    for (int i = 0; i + 1 < text.GetLength(); i += 2) {
        uint8_t byte = (uint8_t)(HexDigitValue(text[i]) << 4 | HexDigitValue(text[i + 1]));
        Write(&byte, 1);
    }
}

int HexDigitValue(char16_t digit)
{
    int value = OxDigitValue(digit);
    if (value < 0)
        OxThrow(OxException::General, "Invalid character to be converted to a number.");
    return value;
}
