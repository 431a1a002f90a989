#include "core/Encoding.h"

#include "core/Format.h"
#include "core/Stream.h"
#include "core/TextReader.h"
#include "core/TextWriter.h"
#include "core/UTF8.h"

#include <iterator>
#include <utility>

namespace OxEncoding {

struct CodePage {
    const char* names[7];
    char16_t units[128]; // of bytes 0x80 to 0xFF; U+FFFD for those without a character
};

static constexpr CodePage CodePages[] = {
#include "core/CodePages.inc"
};

namespace {

// Decoders turn one byte after the other into up to two code units.
struct ASCIIDecoder {
    int Feed(uint8_t byte, char16_t* units)
    {
        *units = byte;
        return 1;
    }
};

struct UTF16Decoder {
    int Feed(uint8_t byte, char16_t* units)
    {
        *units = (char16_t)(low | byte << 8);
        isHigh = !isHigh;
        low = byte;
        return !isHigh;
    }

    uint8_t low = 0;
    bool isHigh = false; // the next byte is
};

struct TableDecoder {
    int Feed(uint8_t byte, char16_t* units)
    {
        *units = byte < 0x80 ? byte : page.units[byte - 0x80];
        return 1;
    }

    const CodePage& page;
};

// No document has a longer line; one that isn't any may go on for ever.
constexpr int MaxLineLength = 1 << 26;

// Collects code units and appends them to a text in large pieces, the last one by Flush.
class UnitCollector {
public:
    explicit UnitCollector(OxString& text) : text(text) { text.SetEmpty(); }
    void Add(char16_t unit)
    {
        if (count == (int)std::size(units))
            Flush();
        units[count++] = unit;
    }
    void Flush() // throws
    {
        if (text.GetLength() > MaxLineLength)
            OxThrowInvalidFile("A line is too long.");
        text.AppendCodeUnits(units, count);
        count = 0;
    }

private:
    OxString& text;
    char16_t units[256];
    int count = 0;
};

template <class Decoder>
class DecodingCodec : public Codec {
public:
    explicit DecodingCodec(const Decoder& decoder = Decoder()) : decoder(decoder) {}

    OxString Decode(const OxByteBufferRef& bytes) const override
    {
        OxString text;
        UnitCollector collector(text);
        DecodeInto(collector, bytes);
        collector.Flush();
        return text;
    }

    bool ReadText(OxTextReader& reader, OxString& line) const override
    {
        UnitCollector collector(line);
        bool isEnded = ReadLineInto(collector, reader);
        collector.Flush();
        return isEnded || !line.IsEmpty();
    }

private:
    void DecodeInto(UnitCollector& collector, const OxByteBufferRef& bytes) const
    {
        Decoder state = decoder;
        for (int i = 0; i < bytes.GetSize(); i++) {
            char16_t units[2];
            int count = state.Feed(bytes.GetData()[i], units);
            for (int unit = 0; unit < count; unit++) {
                if (units[unit] == 0)
                    return;
                collector.Add(units[unit]);
            }
        }
    }

    bool ReadLineInto(UnitCollector& collector, OxTextReader& reader) const // whether its end was found
    {
        Decoder state = decoder;
        for (int byte; (byte = reader.ReadByte()) >= 0;) {
            char16_t units[2];
            int count = state.Feed((uint8_t)byte, units);
            for (int unit = 0; unit < count; unit++) {
                if (units[unit] == 0 || units[unit] == '\n')
                    return true;
                if (units[unit] != '\r')
                    collector.Add(units[unit]);
            }
        }
        return false;
    }

    Decoder decoder;
};

struct ASCIICodec : DecodingCodec<ASCIIDecoder> {
    OxString GetName() const override { return "ascii"; }
    OxByteBufferRef Encode(const OxString& text, bool terminator) const override
    {
        return text.ToNarrow(terminator);
    }
    void WriteText(OxTextWriter& writer, const OxString& text) const override
    {
        for (int i = 0; i < text.GetLength(); i++) {
            uint8_t byte = (uint8_t)text[i]; // keeps accents, unlike Encode
            writer.Write(&byte, 1);
        }
    }
};

struct UTF8Codec : DecodingCodec<OxUTF8Decoder> {
    OxString GetName() const override { return "utf8"; }
    OxByteBufferRef Encode(const OxString& text, bool terminator) const override
    {
        return text.ToUTF8(terminator);
    }
};

// Little-endian, with a byte-order mark.
struct UTF16Codec : DecodingCodec<UTF16Decoder> {
    OxString GetName() const override { return "utf16"; }
    OxByteBufferRef Encode(const OxString& text, bool terminator) const override
    {
        return text.ToWide(terminator);
    }
    void WriteHeader(OxStream& stream) const override { stream.Write("\xFF\xFE", 2); }
    void ReadHeader(OxStream& stream) const override
    {
        uint8_t mark[2];
        stream.ReadExact(&mark[0], 1);
        stream.ReadExact(&mark[1], 1);
        if (mark[0] != 0xFF || mark[1] != 0xFE)
            OxThrow(OxException::General, "The text is not encoded in UTF-16.");
    }
};

class TableCodec : public DecodingCodec<TableDecoder> {
public:
    explicit TableCodec(const CodePage& page) : DecodingCodec(TableDecoder{page}), page(page) {}

    OxString GetName() const override { return page.names[0]; }
    OxByteBufferRef Encode(const OxString& text, bool terminator) const override
    {
        OxByteBufferRef bytes(text.GetLength() + terminator);
        uint8_t* end = bytes.GetWritableData();
        for (int i = 0; i < text.GetLength(); i++)
            if (int byte = FindByte(text[i]); byte >= 0)
                *end++ = (uint8_t)byte;
        if (terminator)
            *end++ = 0;
        bytes.Resize((int)(end - bytes.GetData()));
        return bytes;
    }
    bool HasName(const OxString& name) const
    {
        for (const char* alias : page.names)
            if (alias && name.EqualsNoCase(alias))
                return true;
        return false;
    }

private:
    int FindByte(char16_t unit) const
    {
        if (unit < 0x80)
            return unit;
        for (int i = 0; i < 128; i++)
            if (page.units[i] == unit)
                return 0x80 + i;
        return -1;
    }

    const CodePage& page;
};

template <size_t... Index>
const TableCodec* FindTableCodec(const OxString& name, std::index_sequence<Index...>)
{
    static const TableCodec codecs[] = {TableCodec(CodePages[Index])...};
    for (const TableCodec& codec : codecs)
        if (codec.HasName(name))
            return &codec;
    return nullptr;
}

} // namespace

void Codec::WriteText(OxTextWriter& writer, const OxString& text) const
{
    OxByteBufferRef bytes = Encode(text);
    writer.Write(bytes.GetData(), bytes.GetSize());
}

void Codec::WriteLine(OxTextWriter& writer, const OxString& text) const
{
    WriteText(writer, text);
    WriteText(writer, "\n");
}

const Codec& GetCodec(const OxString& name)
{
    static const ASCIICodec ascii;
    static const UTF8Codec utf8;
    static const UTF16Codec utf16;
    if (name.IsEmpty())
        return ascii;
    if (name.EqualsNoCase("utf-8") || name.EqualsNoCase("utf8"))
        return utf8;
    if (name.EqualsNoCase("utf-16") || name.EqualsNoCase("utf16"))
        return utf16;
    if (auto* codec = FindTableCodec(name, std::make_index_sequence<std::size(CodePages)>()))
        return *codec;
    OxThrow(OxException::General, "No codec found for encoding {0}.", name);
}

} // namespace OxEncoding
