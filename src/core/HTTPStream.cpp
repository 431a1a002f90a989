#include "core/HTTPStream.h"

#include "core/Characters.h"
#include "core/File.h"
#include "core/Format.h"
#include "core/TextReader.h"
#include "core/TextWriter.h"

#include <algorithm>

static constexpr int64_t LongestHeader = 1 << 20;
static constexpr int64_t LongestBody = 256 << 20;

template <class IsPlain>
static OxString Encode(const OxString& text, IsPlain isPlain)
{
    OxString encoded;
    for (int i = 0; i < text.GetLength(); i++) {
        char16_t unit = text[i];
        if (isPlain(unit))
            encoded.AppendCodeUnits(&unit, 1);
        else
            encoded += "%" + OxString::FromInt64(unit & 255, 16, 2, '0');
    }
    return encoded;
}

// Servers expect what is posted as it is, but for what would end a value or read as another character.
static OxString EncodePostedValue(const OxString& text)
{
    return Encode(text, [](char16_t unit) { return unit != '&' && unit != '%' && unit != '+'; });
}

static OxString JoinFields(const OxHTTPStream::Fields* fields, OxString (*encodeValue)(const OxString&))
{
    OxString text;
    for (int i = 0; fields && i < fields->GetCount(); i++) {
        const OxAttribute& field = *(*fields)[i];
        text += i ? "&" : "";
        text += field.name;
        text += "=";
        text += encodeValue(field.value);
    }
    return text;
}

void OxHTTPStream::Open(Method newMethod, const OxString& newHost, const OxString& newPath, uint16_t newPort)
{
    method = newMethod;
    status = -1;
    SetTimeLimit(longestRequest);
    Connect(newPort, newHost);
    host = newHost;
    path = newPath;
    port = newPort;
    formText.SetEmpty();
    requestBody.Clear();
}

void OxHTTPStream::OpenGet(const OxString& newHost, const OxString& newPath, const Fields* fields,
                           uint16_t newPort)
{
    Open(Get, newHost, newPath, newPort);
    formText = JoinFields(fields, EncodeFormValue);
}

void OxHTTPStream::OpenPost(const OxString& newHost, const OxString& newPath, const Fields* fields,
                            uint16_t newPort)
{
    Open(Post, newHost, newPath, newPort);
    requestBody.SetBuffer(JoinFields(fields, EncodePostedValue).ToUTF8(false));
}

bool OxHTTPStream::Request(int redirects)
{
    SendRequest();
    ReadReplyHeader();
    if (redirects < 1 || status / 100 != 3)
        return status / 100 == 2;
    FollowRedirect();
    return Request(redirects - 1);
}

void OxHTTPStream::SendRequest()
{
    OxTextWriter writer(*this, "utf-8");
    if (method == Post) {
        writer.WriteLine(OxFormat("POST {0} HTTP/1.0").Arg(EncodePath(path)));
        writer.WriteLine("Content-Type: application/x-www-form-urlencoded");
        writer.WriteLine(OxFormat("Content-Length: {0}").Arg(requestBody.GetSize()));
    } else {
        OxString query = formText.IsEmpty() ? formText : "?" + formText;
        writer.WriteLine(OxFormat("GET {0} HTTP/1.0").Arg(EncodePath(path) + query));
    }
    writer.WriteLine(OxFormat("Host: {0}:{1}").Arg(host).Arg(port));
    writer.WriteLine("Connection: Close");
    for (const OxAttribute* header : requestHeaders)
        writer.WriteLine(OxFormat("{0}: {1}").Arg(header->name).Arg(header->value));
    writer.WriteLine("");
    writer.Close();
    requestBody.Seek(0, FromStart);
    requestBody.CopyTo(*this);
}

void OxHTTPStream::ReadReplyHeader()
{
    replyHeaders.Clear();
    contentLength = received = 0;
    longest = LongestHeader;
    OxTextReader reader(*this, "utf-8", 1); // takes nothing of the body
    OxString line;
    if (!reader.ReadText(line))
        OxThrow(OxException::HTTPReply, "Invalid HTTP reply header.");
    ReadStatus(line);

    int64_t announced = 0;
    while (true) {
        if (!reader.ReadText(line))
            OxThrow(OxException::HTTPReply, "OxHTTPStream reading HTTP reply header.");
        if (line.IsEmpty())
            break;
        int colon = line.Find(':');
        if (colon < 0)
            OxThrow(OxException::HTTPReply, "OxHTTPStream invalid HTTP reply header line.");
        OxString name = line.Mid(0, colon).GetTrimmed();
        OxString value = line.Mid(colon + 1).GetTrimmed();
        AddReplyHeader(name, value);
        if (name.EqualsNoCase("Content-length"))
            announced = std::max<int64_t>(value.ToInt64(), 0);
    }
    contentLength = announced;
    received = 0;
    longest = LongestBody;
}

void OxHTTPStream::ReadStatus(const OxString& line)
{
    int space = line.Find(' ');
    if (space < 0)
        OxThrow(OxException::HTTPReply, "Invalid HTTP reply header line.");
    status = line.Mid(space + 1, 3).ToInt32();
    reason = line.Mid(space + 5).GetTrimmed();
}

void OxHTTPStream::AddReplyHeader(const OxString& name, const OxString& value)
{
    OxInsertAttribute(replyHeaders, name, value);
}

OxString OxHTTPStream::GetHeader(const OxString& name) const
{
    int index = OxFindAttribute(replyHeaders, name);
    if (index < 0)
        OxThrow(OxException::HTTPReply, "Requested HTTP header not found.");
    return replyHeaders[index]->value;
}

// The form of a GET isn't repeated, the body of a POST is sent again.
void OxHTTPStream::FollowRedirect()
{
    OxString location = GetHeader("Location");
    if (location.Find("://") >= 0) {
        SplitURL(location, host, path, port);
    } else if (location.StartsWith("/")) {
        path = location;
    } else {
        path = OxFile::CombinePath(OxFile::GetDirectory(path), location);
        if (!path.StartsWith("/"))
            path = "/" + path;
    }
    formText.SetEmpty();
    Connect(port, host);
}

int OxHTTPStream::Read(void* buffer, int length)
{
    if (contentLength > 0) // some servers leave the connection open behind it
        length = (int)std::min<int64_t>(length, contentLength - received);
    if (received + length > longest)
        OxThrow(OxException::HTTPReply, "The HTTP reply is too long.");
    int count = OxTCPClient::Read(buffer, length);
    received += std::max(count, 0);
    if (contentLength > 0 && count < length)
        OxThrow(OxException::HTTPReply, "The HTTP reply is incomplete.");
    return count;
}

OxString OxHTTPStream::ReadMessage()
{
    constexpr int MostLines = 5, MostCharacters = 300;
    char bytes[4 * MostCharacters];
    OxMemoryStream start;
    start.Write(bytes, std::max(Read(bytes, sizeof bytes), 0));
    OxString text = start.ReadAllAsText(true);
    if (text.GetTrimmed().StartsWith("<")) // of a proxy, of a hotel, or an error of the server's
        OxThrow(OxException::HTTPReply, "The server has answered with a web page ({0} {1}).", status, reason);
    int end = -1;
    for (int line = 0; line < MostLines; line++)
        if ((end = text.Find(u'\n', end + 1)) < 0)
            return text.Mid(0, MostCharacters);
    return text.Mid(0, std::min(end, MostCharacters));
}

void OxHTTPStream::SplitURL(const OxString& address, OxString& host, OxString& path, uint16_t& port)
{
    int scheme = address.Find("://");
    if (scheme >= 0 && !address.Mid(0, scheme).EqualsNoCase("http"))
        OxThrow(OxException::Network, "\"{0}\" can't be used: only http:// is supported, without encryption.",
                address);
    OxString rest = scheme < 0 ? address : address.Mid(scheme + 3);
    int slash = rest.Find('/');
    path = slash < 0 ? "/" : rest.Mid(slash);
    host = slash < 0 ? rest : rest.Mid(0, slash);
    int colon = host.Find(':');
    port = colon < 0 ? 0 : (uint16_t)host.Mid(colon + 1).ToInt32();
    if (port == 0)
        port = 80;
    if (colon >= 0)
        host = host.Mid(0, colon);
}

OxString OxHTTPStream::EncodePath(const OxString& text)
{
    return Encode(text, [](char16_t unit) { return (int8_t)unit > ' '; });
}

OxString OxHTTPStream::EncodeFormValue(const OxString& text)
{
    return Encode(text, [](char16_t unit) { return OxIsLetter(unit) || OxIsDigit(unit); });
}
