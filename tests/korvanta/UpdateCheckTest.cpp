/*
 * Gives a local HTTP server one prepared reply per case, asks it for a version newer than 7.10 and
 * checks the answer and the request.
 */
#include "korvanta/UpdateCheck.h"
#include "core/ByteBuffer.h"
#include "core/Format.h"
#include "support/LocalServer.h"
#include "support/Text.h"

#include <gtest/gtest.h>

TEST(UpdateCheck, AsksForTheNewestVersion)
{
    // An empty newer means that there is none. 7.9 is older than 7.10, since the parts count as
    // whole numbers, not as decimals.
    struct {
        const char *reply, *newer; // null: it fails
    } const cases[] = {{"OK\n7.10\n", ""}, {"ok\r\n7.20\r\n", "7.20"}, {"UNKNOWN\n9.99\n", ""},
                       {"OK\n7.9\n", ""},  {"OK\n", nullptr},          {"<html>Please sign in", nullptr},
                       {"", nullptr}};
    for (const auto& [reply, newer] : cases) {
        LocalServer server({std::string("HTTP/1.0 200 OK\r\n\r\n") + reply});
        OxString address = OxFormat("127.0.0.1:{0}/updatecheck.php").Arg((int)server.port);
        if (newer)
            EXPECT_EQ(Text(OxFindNewerVersion(address, "Some Filter", "7.10")), newer) << reply;
        else
            EXPECT_THROW(OxFindNewerVersion(address, "Some Filter", "7.10"), OxException) << reply;
        EXPECT_NE(server.GetRequests()[0].find("/updatecheck.php?cmd=check&product=Some"), std::string::npos);
    }
}
