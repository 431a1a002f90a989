/*
 * Asks a server over HTTP for the newest version of a product and compares it with the present
 * one, number by number.
 */
#include "korvanta/UpdateCheck.h"

#include "core/Format.h"
#include "core/HTTPStream.h"
#include "core/StringList.h"

// Compares from the left, and the first difference decides: 1.10 is newer than 1.9, since 10 > 9.
// Numbers missing in the present version count as 0, so 1.2.1 is newer than 1.2, while 1.2 isn't
// newer than 1.2.1.
static bool IsNewer(const OxString& version, const OxString& present)
{
    OxStringList numbers, presentNumbers;
    version.Split(u'.', numbers);
    present.Split(u'.', presentNumbers);
    for (int i = 0; i < numbers.GetCount(); i++) {
        int number = numbers[i].ToInt32();
        int presentNumber = i < presentNumbers.GetCount() ? presentNumbers[i].ToInt32() : 0;
        if (number != presentNumber)
            return number > presentNumber;
    }
    return false;
}

OxString OxFindNewerVersion(const OxString& address, const OxString& product, const OxString& version)
{
    OxString host, path;
    uint16_t port;
    OxHTTPStream::SplitURL(address, host, path, port);
    OxHTTPStream::Fields fields;
    fields.Add(new OxAttribute{"cmd", "check"});
    fields.Add(new OxAttribute{"product", product});
    OxHTTPStream connection;
    connection.OpenGet(host, path, &fields, port);
    if (!connection.Request())
        OxThrow(OxException::HTTPReply, "The server has no answer ({0} {1}).", connection.GetStatus(),
                connection.GetReason());
    OxStringList lines;
    connection.ReadMessage().Split(u'\n', lines);
    bool isKnown = !lines.IsEmpty() && lines[0].GetTrimmed().EqualsNoCase("OK");
    // A known product needs a second line with its version. For an unknown one a single line is
    // enough, and the result is empty.
    if (lines.GetCount() < 1 + isKnown)
        OxThrow(OxException::HTTPReply, "The server has sent no answer.");
    return isKnown && IsNewer(lines[1], version) ? lines[1].GetTrimmed() : OxString();
}
