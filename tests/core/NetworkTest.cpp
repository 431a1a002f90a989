/*
 * Tests HTTP requests, datagrams, host names and the web form against servers on this computer. A
 * LocalServer is given its replies in advance and keeps the requests it receives, so a test checks
 * both what the client makes of a reply and the exact text it has sent. Failures arrive as
 * OxException, with the code or message that tells users what went wrong.
 */
#include "core/HTTPStream.h"
#include "core/Thread.h"
#include "core/WebForm.h"
#include "platform/Clock.h"

#include "support/LocalServer.h"
#include "support/Text.h"

#include <gtest/gtest.h>

static void AddFields(OxHTTPStream::Fields& fields)
{
    fields.Add(new OxAttribute{"a", "x y"});
    // A single byte, E9, which a GET address and a POST body encode differently.
    fields.Add(new OxAttribute{"b", "\xE9"});
}

TEST(HTTP, GetsAndFollowsRedirects)
{
    // "other.php" is relative to the folder of the first path and leads to /dir/other.php, while
    // "/top" starts at the root. Header names come in different cases, and the length of 4 cuts
    // "bodyrest" down to "body".
    LocalServer server({"HTTP/1.0 302 Found\r\nLocation: other.php\r\n\r\n",
                        "HTTP/1.0 301 Moved\r\nlocation: /top\r\n\r\n",
                        "HTTP/1.0 200 All right\r\nX: 1\r\nCONTENT-LENGTH: 4\r\n\r\nbodyrest"});
    OxHTTPStream::Fields fields;
    AddFields(fields);
    OxHTTPStream http;
    http.OpenGet("127.0.0.1", "/dir/page 1", &fields, server.port);
    EXPECT_TRUE(http.Request(2));
    EXPECT_EQ(http.GetStatus(), 200);
    EXPECT_EQ(Text(http.GetReason()), "All right");
    EXPECT_EQ(Text(http.GetHeader("x")), "1");
    // Only the headers of the final reply are kept, so those of the redirects are gone.
    EXPECT_THROW(http.GetHeader("Location"), OxException);
    EXPECT_EQ(Text(http.ReadAllAsText(false)), "body");

    std::string rest =
        " HTTP/1.0\nHost: 127.0.0.1:" + std::to_string(server.port) + "\nConnection: Close\n\n";
    auto& requests = server.GetRequests();
    // The fields go with the first request only. A redirect brings its own address, and nothing is
    // added to it.
    EXPECT_EQ(requests[0], "GET /dir/page%201?a=x%20y&b=%E9" + rest);
    EXPECT_EQ(requests[1], "GET /dir/other.php" + rest);
    EXPECT_EQ(requests[2], "GET /top" + rest);
}

TEST(HTTP, PostsWhatServersCanReadBack)
{
    LocalServer server({"HTTP/1.0 404 Not Found\n\nmissing"});
    OxHTTPStream::Fields fields;
    AddFields(fields);
    fields.Add(new OxAttribute{"c", "R&B +100%"});
    OxHTTPStream http;
    http.OpenPost("127.0.0.1", "/form", &fields, server.port);
    // A status such as 404 makes the result false but isn't an exception, and the body can still
    // be read.
    EXPECT_FALSE(http.Request(1));
    EXPECT_EQ(Text(http.ReadAllAsText(false)), "missing");
    char byte;
    // Reading past the end gives -1 and closes the connection.
    EXPECT_EQ(http.Read(&byte, 1), -1);
    EXPECT_FALSE(http.IsConnected());
    const std::string& request = server.GetRequests()[0];
    // Counts the bytes of the encoded body, in which the accented letter takes two and each
    // escaped character three.
    EXPECT_NE(request.find("Content-Length: 28\n"), std::string::npos);
    EXPECT_EQ(request.substr(request.find("\n\n") + 2), "a=x y&b=\xC3\xA9&c=R%26B %2B100%25");
}

TEST(HTTP, ReportsBrokenReplies)
{
    // In turn: no reply, no status line, headers that break off, a header without a colon, a
    // redirect without a target, and five bytes of body where nine are announced.
    for (const char* reply : {"", "nonsense\n\n", "HTTP/1.0 200 OK\n", "HTTP/1.0 200 OK\nheader\n\n",
                              "HTTP/1.0 302 Found\n\n", "HTTP/1.0 200 OK\nContent-length: 9\n\nshort"}) {
        LocalServer server({reply});
        OxHTTPStream http;
        http.OpenGet("127.0.0.1", "/", nullptr, server.port);
        try {
            http.Request(1);
            // The last reply has proper headers, so its missing bytes are noticed only here.
            http.ReadAllAsText(false);
            ADD_FAILURE() << reply;
        } catch (const OxException& exception) {
            EXPECT_EQ(exception.code, OxException::HTTPReply) << reply;
        }
    }
}

TEST(HTTP, NamesTheServerThatDoesNotAnswer)
{
    // The temporary server is gone at the end of this statement, which leaves a port where most
    // likely nobody listens.
    uint16_t port = LocalServer({}).port; // closed again
    OxHTTPStream http;
    try {
        http.OpenGet("127.0.0.1", "/", nullptr, port);
        ADD_FAILURE();
    } catch (const OxException& exception) {
        EXPECT_EQ(Text(exception.message), "Could not connect to a TCP server (host 127.0.0.1, port " +
                                               std::to_string(port) + ", code -1).");
    }
    EXPECT_THROW(http.OpenGet("", "/"), OxException); // no server is set
}

// Answers a byte of a header every 50 ms, for ever.
TEST(HTTP, WaitsForNoServerThatNeverEnds)
{
    // At 50 ms a byte, the whole text would take 50 seconds, far more than the limits below. Each
    // of the two runs gets its own copy.
    std::string endless(1000, 'H');
    LocalServer server({endless, endless}, 50);
    struct Request : OxThread {
        // Stops the thread while its stream still exists, since members are destroyed only after
        // this body.
        ~Request() override { Stop(); }
        int Run() override
        {
            http.OpenGet("127.0.0.1", "/", nullptr, port);
            // Both runs end in an exception: the first because it is stopped, the second because
            // its time is up.
            EXPECT_THROW(http.Request(), OxException);
            return 0;
        }
        OxHTTPStream http;
        uint16_t port;
    } request;
    request.port = server.port;
    uint64_t start = platform::GetMilliseconds();
    request.Start();
    EXPECT_FALSE(request.WaitFor(200));
    request.Stop(); // as when the user cancels
    // Set between the runs, while no thread is using the stream.
    request.http.longestRequest = 300;
    request.Start();
    EXPECT_TRUE(request.WaitFor(5000));
    // About 200 ms for the first run and 300 ms for the second leave plenty of room for a slow
    // machine.
    EXPECT_LT(platform::GetMilliseconds() - start, 3000);
}

TEST(HTTP, SplitsAddresses)
{
    const struct {
        const char *address, *host, *path;
        int port;
    } cases[] = {
        {"host:8080/a/b", "host", "/a/b", 8080},
        {"http://host", "host", "/", 80},
        {"host:/x:1", "host", "/x:1", 80},
    };
    for (auto& example : cases) {
        OxString host, path;
        uint16_t port;
        OxHTTPStream::SplitURL(example.address, host, path, port);
        EXPECT_EQ(Text(host), example.host);
        EXPECT_EQ(Text(path), example.path);
        EXPECT_EQ(port, example.port);
    }
    OxString text;
    uint16_t port;
    EXPECT_THROW(OxHTTPStream::SplitURL("https://host", text, text, port), OxException);
}

TEST(Network, SendsDatagrams)
{
    sockaddr_in address = {};
    // The port stays 0, so the system picks a free one when the socket is bound. getsockname then
    // tells which.
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    int receiver = socket(AF_INET, SOCK_DGRAM, 0);
    ASSERT_EQ(bind(receiver, (sockaddr*)&address, size), 0);
    getsockname(receiver, (sockaddr*)&address, &size);

    struct Sender : OxSocketStream {
        explicit Sender(const sockaddr_in& target)
        {
            socket = ::socket(AF_INET, SOCK_DGRAM, 0);
            datagramMode = true;
            // The address stays in network byte order, as the system stores it, whereas the port
            // is converted to the order of the machine.
            datagramAddress = target.sin_addr.s_addr;
            datagramPort = ntohs(target.sin_port);
        }
    } sender(address);
    sender.Write("one", 3);
    EXPECT_EQ(sender.SendTo("three", 5, address.sin_addr.s_addr, ntohs(address.sin_port)), 5);
    char text[9];
    // Each datagram arrives on its own. The buffer could hold all eight bytes, so 3 and then 5
    // show that the two weren't merged.
    EXPECT_EQ(recv(receiver, text, sizeof text, 0), 3);
    EXPECT_EQ(recv(receiver, text, sizeof text, 0), 5);
    // More than a UDP datagram can carry, so the system refuses it and Write has to report that.
    std::string tooLong(70000, 'x');
    EXPECT_THROW(sender.Write(tooLong.data(), (int)tooLong.size()), OxException);
    close(receiver);
}

TEST(Network, KnowsTheComputerItself)
{
    struct : platform::SocketPatience {
        bool IsOver() override { return false; }
    } patience;
    char name[256] = "";
    gethostname(name, sizeof name);
    OxNetEntity computer;
    try {
        computer.ResolveLocalHost(patience);
        EXPECT_NE(computer.GetAddress(), 0u);
    } catch (const OxException& exception) { // the system needn't know an address for its name
        EXPECT_EQ(Text(exception.message), "Could not resolve network name \"" + std::string(name) + "\".");
    }
}

TEST(WebForm, SendsPresetsAndThrowsComplaints)
{
    // One reply for each of the first four calls: an empty body means success, a text is a
    // complaint to show, a web page is too long to show, and the last has a failing status.
    LocalServer server({"HTTP/1.0 200 OK\n\n", "HTTP/1.0 200 OK\n\nNo more.\r\n",
                        "HTTP/1.0 200 OK\n\n<!DOCTYPE html>" + std::string(100000, '.'),
                        "HTTP/1.0 500 Failed\n\n"});
    OxString address = OxString("127.0.0.1:") + OxString::FromInt64(server.port) + "/submit";
    OxPresetNote note;
    note.email = "m\xE9@x";
    OxMemoryStream preset;
    preset.Write("AB", 2);
    OxSendPreset(note, preset, address, "S", "-7", "name");
    try {
        OxSendNote(address, "S", "-7", "text", "");
        ADD_FAILURE();
    } catch (const OxException& complaint) {
        // The complaint becomes the message of the exception, with its line end reduced to a
        // single newline.
        EXPECT_EQ(Text(complaint.message), "No more.\n");
    }
    try {
        OxSendNote(address, "S", "-7", "text", "");
        ADD_FAILURE();
    } catch (const OxException& complaint) {
        // The page itself is left out, and the message gives the status line instead.
        EXPECT_EQ(Text(complaint.message), "The server has answered with a web page (200 OK).");
    }
    EXPECT_THROW(OxSendNote(address, "S", "-7", "text", ""), OxException);
    // An empty text has to fail as well, although the server has no reply left for it.
    EXPECT_THROW(OxSendNote(address, "S", "-7", "", ""), OxException);

    const std::string& request = server.GetRequests()[0];
    // The address is sent as UTF-8, both in its own field and within the text. The preset follows
    // as hexadecimal digits, so "AB" becomes 4142.
    EXPECT_EQ(request.substr(request.find("\n\n") + 2),
              "email=m\xC3\xA9@x&text=TESTING PRESET\nE-mail: m\xC3\xA9@x\n&subject=S"
              "&hash=FE71A9D56C086592941D80710A55A475&attachementname=name&attachementhex=4142");
}
