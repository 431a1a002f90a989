#include "core/Clipboard.h"

#include "core/File.h"

namespace {

void Check(platform::ClipboardResult result)
{
    static constexpr const char* Messages[] = {
        nullptr,
        "System memory error occurred. ",
        "Error opening system clipboard. ",
        "Error accessing clipboard. ",
        "No data present in clipboard. ",
    };
    if (result == platform::ClipboardResult::Done)
        return;
    OxString reason;
    if (result != platform::ClipboardResult::NoData) // nothing failed there
        reason = OxFile::GetSystemErrorText();
    throw OxException(OxTranslate(Messages[(int)result]) + reason);
}

} // namespace

void OxClipboard::PutData(int format, const OxByteBufferRef& data)
{
    if (data.GetSize() > 0)
        Check(platform::WriteClipboard(format, data.GetData(), data.GetSize()));
}

void OxClipboard::PutText(const OxString& text)
{
    OxByteBufferRef bytes = text.ToUTF8(false);
    Check(platform::WriteClipboard(Text, bytes.GetData(), bytes.GetSize()));
}

void OxClipboard::PutStream(int format, OxMemoryStream& stream)
{
    PutData(format, OxByteBufferRef::View(stream.GetBuffer().GetData(), (int)stream.GetSize()));
}

void OxClipboard::GetData(int format, OxByteBufferRef& data)
{
    const void* bytes = nullptr;
    int size = 0;
    Check(platform::ReadClipboard(format, bytes, size));
    data = OxByteBufferRef::Copy(bytes, size);
}

OxString OxClipboard::GetText()
{
    OxByteBufferRef data;
    GetData(Text, data);
    return OxString::FromUTF8(data.GetChars(), data.GetSize());
}

void OxClipboard::GetStream(int format, OxMemoryStream& stream)
{
    OxByteBufferRef data;
    GetData(format, data);
    stream.SetBuffer(data);
}

int OxRegisterClipboardFormat(const OxString& name)
{
    return platform::RegisterClipboardFormat(name.ToUTF8().GetChars());
}
