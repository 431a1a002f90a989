#include "korvanta/UpdateCheck.h"

#include "core/HTTPStream.h"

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
    connection.Request();
    if (!connection.ReadLineString().EqualsNoCase("OK"))
        return OxString();
    OxString newest = connection.ReadLineString();
    return newest.EqualsNoCase(version) ? OxString() : newest;
}
