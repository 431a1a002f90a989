/*
 * Saves and loads elements as documents, plain or compressed, and stores bytes or whole documents
 * as hexadecimal text of an element. Saving goes through OxXMLWriter and loading through
 * OxXMLParser, with a compression stream put in between where needed. Payloads chain streams over
 * a buffer of digits, and reading runs through the same chain in reverse.
 */
#include "core/Format.h"
#include "core/HexaStream.h"
#include "core/MLTokenizer.h"
#include "core/StdFileStream.h"
#include "core/XMLEscaper.h"
#include "core/XMLParser.h"
#include "core/XMLWriter.h"
#include "core/ZLibStream.h"

#include <algorithm>

void OxXMLItem::WriteDocument(OxStream& stream, bool compact, const OxString& codec) const
{
    OxXMLWriter(stream, codec).Write(*this, compact);
}

void OxXMLItem::SaveToFile(const OxString& path, bool compact, const OxString& codec) const
{
    // The document is completed in memory first, so an element that can't be written throws before
    // the file is touched.
    OxMemoryStream document;
    WriteDocument(document, compact, codec);
    OxStdFileStream::Save(path, document);
}

void OxXMLItem::SaveCompressed(OxStream& stream, const OxString& codec) const
{
    OxZLibStream compressor(&stream, true);
    WriteDocument(compressor, true, codec);
    // Compressed data is complete only after this call, which must follow the last write.
    compressor.Finish();
}

void OxXMLItem::SaveCompressedToFile(const OxString& path, const OxString& codec) const
{
    OxMemoryStream document;
    SaveCompressed(document, codec);
    OxStdFileStream::Save(path, document);
}

bool OxXMLItem::LoadFromStream(OxStream& stream)
{
    // The old contents are gone even if parsing fails later, and the empty name serves as a mark
    // for the check below.
    Clear();
    OxTextReader reader(stream, "utf-8");
    OxMLTokenizer tokenizer(reader);
    OxXMLParser parser(*this);
    if (!parser.Parse(tokenizer))
        return false;
    // The parser names the root at its first element, so a name that is still empty means there
    // was none.
    if (name.IsEmpty())
        OxThrow(OxException::General, "The XML does not contain any elements.");
    return true;
}

bool OxXMLItem::LoadFromFile(const OxString& path)
{
    OxStdFileStream file(path, OxStdFileStream::ForReading);
    return LoadFromStream(file);
}

bool OxXMLItem::LoadCompressed(OxStream& stream)
{
    int64_t start = stream.GetPosition();
    // Tries the stream as compressed data first. Any OxException just means that it is read again
    // as a plain document, so a caller sees only the error of the second attempt.
    try {
        OxZLibStream decompressor(&stream, false);
        if (LoadFromStream(decompressor))
            return true;
    } catch (const OxException&) {
    }
    // The decompressor has already consumed bytes; the plain attempt has to start where the first
    // one did.
    stream.Seek(start, OxStream::FromStart);
    return LoadFromStream(stream);
}

OxString OxXMLItem::Escape(const OxString& text)
{
    return OxXMLEscaper::Escape(text);
}

void OxXMLItem::SetPayload(OxStream& source, bool compressed)
{
    if (!compressed) {
        text = source.ReadAllAsHex(true);
        return;
    }
    // Bytes run from the source through the compressor and the encoder into the digits. Each
    // stream is declared after the one it writes to, so it is destroyed before it.
    OxMemoryStream digits;
    OxHexaStream encoder(&digits);
    OxZLibStream compressor(&encoder, true);
    // The whole source is stored, wherever its position was.
    source.Seek(0, OxStream::FromStart);
    source.CopyTo(compressor);
    // Writes the pending rest, so the digits may be taken only after it.
    compressor.Finish();
    digits.Compact();
    text = OxString::FromBytes(digits.GetBuffer());
}

void OxXMLItem::SetPayload(const void* bytes, int length, bool compressed)
{
    OxMemoryStream source;
    source.SetData(bytes, length);
    SetPayload(source, compressed);
}

void OxXMLItem::GetPayload(OxStream& target, bool compressed) const
{
    int64_t start = target.GetPosition();
    if (compressed) {
        OxMemoryStream digits;
        digits.SetBuffer(text.ToNarrow(false));
        OxHexaStream decoder(&digits);
        OxZLibStream(&decoder, false).CopyTo(target);
    } else {
        target.WriteFromHex(text);
    }
    target.Seek(start, OxStream::FromStart);
}

void OxXMLItem::GetPayload(void* bytes, int length, bool compressed) const
{
    if (compressed) {
        OxMemoryStream digits;
        digits.SetBuffer(text.ToNarrow(false));
        OxHexaStream decoder(&digits);
        // Fewer bytes than requested are an error here, whereas the uncompressed branch below
        // accepts a shorter text.
        if (OxZLibStream(&decoder, false).Read(bytes, length) != length)
            OxThrow(OxException::General, "Value doesn't have correct format.");
        return;
    }
    // Two digits make a byte. For the text 1F2 and a length of 4, the count is 1: the first byte
    // becomes 31, the odd digit is ignored and the other three bytes keep their values.
    int count = std::min(length, text.GetLength() / 2);
    for (int i = 0; i < count; i++)
        ((uint8_t*)bytes)[i] = (uint8_t)(HexDigitValue(text[2 * i]) << 4 | HexDigitValue(text[2 * i + 1]));
}

void OxXMLItem::SetXMLAsPayload(const OxXMLItem& item, bool compressed)
{
    OxMemoryStream document;
    item.WriteDocument(document);
    SetPayload(document, compressed);
}

bool OxXMLItem::LoadXMLFromPayload(OxXMLItem& target, bool compressed) const
{
    OxMemoryStream document;
    // Leaves the document at its beginning, where the parser has to start.
    GetPayload(document, compressed);
    return target.LoadFromStream(document);
}
