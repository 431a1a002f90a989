/*
 * Fills in a host's address and name, by a lookup through the platform layer or from a number
 * given directly. A failed lookup throws and leaves the resolved flag as it was.
 */
#include "core/NetEntity.h"

#include "core/ByteBuffer.h"
#include "core/Format.h"

void OxNetEntity::ResolveName(const OxString& name, platform::SocketPatience& patience)
{
    char officialName[256];
    if (!platform::ResolveHost(name.ToUTF8().GetChars(), address, officialName, sizeof officialName,
                               patience))
        OxThrow(OxException::Network, "Could not resolve network name \"{0}\".", name);
    // The parameter may be hostName itself, as in ResolveLocalHost, so it must not be read after
    // this assignment.
    hostName = OxString::FromUTF8(officialName);
    resolved = true;
}

void OxNetEntity::ResolveLocalHost(platform::SocketPatience& patience)
{
    char name[256];
    if (!platform::GetLocalHostName(name, sizeof name))
        OxThrow(OxException::Network, "Could not resolve host network name.");
    hostName = OxString::FromUTF8(name);
    ResolveName(hostName, patience);
}

void OxNetEntity::SetAddress(uint32_t newAddress)
{
    address = newAddress;
    hostName.SetEmpty();
    resolved = true;
}

OxString OxNetEntity::GetAddressText() const
{
    return OxFormat("{0}.{1}.{2}.{3}")
        .Arg(address & 255)
        .Arg(address >> 8 & 255)
        .Arg(address >> 16 & 255)
        .Arg(address >> 24);
}

bool OxNetEntity::IsNumericAddress(const OxString& text, uint32_t& address)
{
    return platform::ParseAddress(text.ToNarrow().GetChars(), address);
}
