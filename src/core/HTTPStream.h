#pragma once

#include "core/MemoryStream.h"
#include "core/TCPClient.h"
#include "core/XMLItem.h"

// One HTTP/1.0 request, whose reply is then read from the stream. Open connects, Request sends.
class OxHTTPStream : public OxTCPClient {
public:
    using Fields = OxList<OxAttribute*>;

    void OpenGet(const OxString& newHost, const OxString& newPath, const Fields* fields = nullptr,
                 uint16_t newPort = 80);
    void OpenPost(const OxString& newHost, const OxString& newPath, const Fields* fields = nullptr,
                  uint16_t newPort = 80);
    Fields& GetRequestHeaders() { return requestHeaders; } // sent besides the usual ones
    bool Request(int redirects = 0);                       // whether the server agreed

    int GetStatus() const { return status; } // 200 and so on; -1 before
    OxString GetReason() const { return reason; }
    OxString GetHeader(const OxString& name) const;
    int64_t GetSize() override { return contentLength; } // 0 when the server doesn't tell
    int Read(void* buffer, int length) override;
    OxString ReadMessage(); // what the server says in a few lines; throws when that is a web page
    virtual void AddReplyHeader(const OxString& name, const OxString& value);

    // Throws when the address asks for encryption, since there is none.
    static void SplitURL(const OxString& address, OxString& host, OxString& path, uint16_t& port);
    static OxString EncodePath(const OxString& text);
    static OxString EncodeFormValue(const OxString& text);

    int longestRequest = 20000; // milliseconds from opening to the end of the reply, redirects included

private:
    enum Method { Get, Post };

    void Open(Method newMethod, const OxString& newHost, const OxString& newPath, uint16_t newPort);
    void SendRequest();
    void ReadReplyHeader();
    void ReadStatus(const OxString& line);
    void FollowRedirect();

    Method method = Get;
    OxString host, path;
    uint16_t port = 80;
    OxString formText; // fields that a GET carries in its address
    OxMemoryStream requestBody;
    Fields requestHeaders, replyHeaders;
    int status = -1;
    OxString reason;
    int64_t contentLength = 0;
    int64_t received = 0; // bytes of the header, then of the body
    int64_t longest = 0;  // bytes that `received` may grow to
};
