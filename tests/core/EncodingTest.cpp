/*
 * Exercises the text codecs by name, by single byte and through whole streams. Decode and Encode
 * join the lookup of a codec with one conversion, so the tests can compare plain strings. The
 * later tests send lines through OxTextReader and OxTextWriter, with different buffer sizes and
 * with input that never ends.
 */
#include "core/Encoding.h"
#include "core/MemoryStream.h"
#include "core/TextReader.h"
#include "core/TextWriter.h"

#include <cstring>
#include <gtest/gtest.h>

static OxString Decode(const char* codec, const std::string& bytes)
{
    return OxEncoding::GetCodec(codec).Decode(OxByteBufferRef::Copy(bytes.data(), (int)bytes.size()));
}

static std::string Encode(const char* codec, const OxString& text)
{
    OxByteBufferRef bytes = OxEncoding::GetCodec(codec).Encode(text);
    // The size is given because encoded text can hold zero bytes, as UTF-16 does.
    return std::string(bytes.GetChars(), bytes.GetSize());
}

TEST(Encoding, FindsCodecsByEveryName)
{
    // Case, spaces and hyphens may vary. The empty name selects the codec called ascii, yet asking
    // for "ascii" by name throws below.
    const struct {
        const char *name, *codec;
    } cases[] = {{"", "ascii"},
                 {"UTF-8", "utf8"},
                 {"Utf16", "utf16"},
                 {"latin2", "ISO-8859-2"},
                 {"iso 8859-8-i", "ISO-8859-8"},
                 {"ISO-8859-1", "windows-1252"}};
    for (auto& example : cases)
        EXPECT_TRUE(OxEncoding::GetCodec(example.name).GetName() == example.codec) << example.name;
    for (const char* name : {"ascii", "ISO-8859-15", "ISO-8859-8-I"})
        EXPECT_THROW(OxEncoding::GetCodec(name), OxException) << name;
}

TEST(Encoding, MapsBytesOfCodePages)
{
    // ISO-8859-1 is served by windows-1252, which is why its byte 0x80 gives the euro sign 0x20AC
    // and not a control character.
    const struct {
        const char* codec;
        int byte;
        char16_t unit;
        // False for bytes without a character: they decode to the replacement 0xFFFD, from which
        // the byte can't be recovered.
        bool back = true;
    } cases[] = {
        {"ISO-8859-1", 0xE9, 0xE9},          {"ISO-8859-1", 0x80, 0x20AC},    {"KOI8-R", 0xC1, 0x430},
        {"ISO-8859-8", 0xAF, 0x203E},        {"Apple Roman", 0xF0, 0xF8FF},   {"CP874", 0x80, 0x20AC},
        {"ISO-8859-7", 0xA4, 0xFFFD, false}, {"roman8", 0x9F, 0xFFFD, false}, {"latin10", 0xA4, 0x20AC},
    };
    for (auto& example : cases) {
        std::string byte(1, (char)example.byte);
        EXPECT_EQ(Decode(example.codec, byte)[0], example.unit) << example.codec;
        if (example.back) {
            EXPECT_EQ(Encode(example.codec, OxString::FromCodeUnit(example.unit)), byte) << example.codec;
        }
    }
    // 0x4E2D has no place in this code page and is dropped without a substitute.
    char16_t text[] = {'A', 0x4E2D, 'B', 0};
    EXPECT_EQ(Encode("windows-1252", text), "AB");
    // A zero byte ends the decoded text, although three bytes are passed.
    EXPECT_TRUE(Decode("windows-1252", std::string("A\0B", 3)) == "A");
}

TEST(Encoding, ReadsLinesOfEveryWidth)
{
    // Each case spells the same three lines: the character 0xE9, an empty line, and an exclamation
    // mark with no line end after it. Both "\r\n" and "\n" end a line.
    const struct {
        const char* codec;
        std::string bytes;
    } cases[] = {
        {"", "\xE9\r\n\n!"},
        {"utf-8", "\xC3\xA9\r\n\n!"},
        {"utf-16", std::string("\xFF\xFE\xE9\0\r\0\n\0\n\0!\0", 12)},
        {"CP1250", "\xE9\r\n\n!"},
    };
    // The lines must not depend on the buffer size, not even at 1, where the first line and its
    // end can't fit in at once.
    for (auto& example : cases)
        for (int bufferSize : {1, 3, 1000}) {
            OxMemoryStream stream;
            stream.SetData(example.bytes.data(), (int)example.bytes.size());
            OxTextReader reader(stream, example.codec, bufferSize);
            OxString line;
            for (const char* expected : {"\xE9", "", "!"}) {
                EXPECT_TRUE(reader.ReadText(line));
                EXPECT_TRUE(line == expected) << example.codec;
            }
            EXPECT_FALSE(reader.ReadText(line));
        }
    OxMemoryStream bigEndian;
    // The byte order mark of big-endian UTF-16 makes the constructor itself throw.
    bigEndian.SetData("\xFE\xFF", 2);
    EXPECT_THROW(OxTextReader(bigEndian, "utf-16"), OxException);
}

// A few bytes of a compressed document can stand for it.
TEST(Encoding, RefusesEndlessLines)
{
    // Each Read fills the whole request with x, so neither a line end nor the end of the data
    // comes and the reader has to give up by itself.
    struct : OxMemoryStream {
        int Read(void* data, int length) override
        {
            std::memset(data, 'x', length);
            return length;
        }
    } stream;
    OxTextReader reader(stream, "utf-8", 1 << 16);
    OxString line;
    EXPECT_THROW(reader.ReadText(line), OxException);
}

TEST(Encoding, WritesInBlocks)
{
    OxMemoryStream stream;
    OxTextWriter writer(stream, "utf-16");
    OxString text;
    // 749 characters and a line end of one unit make 750 units, or 1500 bytes, after the 2 bytes
    // of the byte order mark. A block of 1024 is written at once, and the rest waits for Close.
    text.AppendChars('x', 749);
    writer.WriteLine(text);
    EXPECT_EQ(stream.GetSize(), 2 + 1024);
    writer.Close();
    EXPECT_EQ(stream.GetSize(), 2 + 1500);
}
