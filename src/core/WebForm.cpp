#include "core/WebForm.h"

#include "core/ByteBuffer.h"
#include "core/Format.h"
#include "core/HTTPStream.h"
#include "core/MD5Stream.h"

static OxString GetHash(const OxString& text)
{
    OxByteBufferRef bytes = text.ToNarrow(false);
    OxMD5Stream hash;
    hash.Write(bytes.GetData(), bytes.GetSize());
    hash.Finish();
    return hash.GetDigestHex();
}

OxString OxComputeFormCheckValue()
{
    return OxString::FromInt64(-4703193850713521671);
}

void OxSendWebForm(const OxString& address, const OxString& subject, const OxString& checkText,
                   const OxString& text, const OxString& email, const OxString& attachmentName,
                   const OxString& attachment, bool isHexadecimal)
{
    OxHTTPStream::Fields fields;
    fields.Add(new OxAttribute{"email", email});
    fields.Add(new OxAttribute{"text", text});
    fields.Add(new OxAttribute{"subject", subject});
    fields.Add(new OxAttribute{"hash", GetHash(checkText + subject + email)});
    if (!attachmentName.IsEmpty()) {
        fields.Add(new OxAttribute{"attachementname", attachmentName});
        fields.Add(new OxAttribute{isHexadecimal ? "attachementhex" : "attachement", attachment});
    }

    OxString host, path;
    uint16_t port;
    OxHTTPStream::SplitURL(address, host, path, port);
    OxHTTPStream connection;
    connection.OpenPost(host, path, &fields, port);
    bool accepted = connection.Request(1);
    OxString complaint = connection.ReadMessage();
    if (!complaint.IsEmpty())
        throw OxException(complaint);
    if (!accepted)
        OxThrow(OxException::HTTPReply, "The server did not accept the form ({0} {1}).",
                connection.GetStatus(), connection.GetReason());
}

void OxSendNote(const OxString& address, const OxString& subject, const OxString& checkText,
                const OxString& note, const OxString& email)
{
    if (note.IsEmpty())
        OxThrow(OxException::General, "You did not specify any note.");
    OxSendWebForm(address, subject, checkText, note, email);
}

OxString OxPresetNote::GetText() const
{
    OxString text = "TESTING PRESET\n";
    const struct {
        const char* label;
        const OxString& value;
    } lines[] = {{"Name: ", name}, {"E-mail: ", email}, {"WWW: ", website}, {"Notes: ", notes}};
    for (auto& line : lines)
        if (!line.value.IsEmpty())
            text += line.label + line.value + "\n";
    return text;
}

void OxSendPreset(const OxPresetNote& note, OxStream& preset, const OxString& address,
                  const OxString& subject, const OxString& checkText, const OxString& attachmentName)
{
    OxSendWebForm(address, subject, checkText, note.GetText(), note.email, attachmentName,
                  preset.ReadAllAsHex(true), true);
}

void OxSendPreset(const OxPresetNote& note, const OxXMLItem& preset, const OxString& address,
                  const OxString& subject, const OxString& checkText, const OxString& attachmentName)
{
    OxMemoryStream document;
    preset.WriteDocument(document);
    OxSendPreset(note, document, address, subject, checkText, attachmentName);
}
