#include "core/TextReader.h"

OxTextReader::OxTextReader(OxStream& source, const OxString& codecName, int bufferSize)
    : source(source), codec(&OxEncoding::GetCodec(codecName)), buffer(bufferSize),
      bytes(buffer.GetWritableData())
{
    codec->ReadHeader(source);
}

bool OxTextReader::Refill()
{
    position = 0;
    filled = source.Read(bytes, buffer.GetSize());
    return filled > 0;
}
