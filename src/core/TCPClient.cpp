#include "core/TCPClient.h"

#include "core/Format.h"
#include "platform/Socket.h"

void OxTCPClient::Connect(uint16_t port, const OxString& host)
{
    CreateSocket();
    uint32_t address;
    if (IsNumericAddress(host, address))
        server.SetAddress(address);
    else
        server.ResolveName(host);
    ConnectTo(port);
}

void OxTCPClient::CreateSocket()
{
    Close();
    socket = platform::OpenTCPSocket();
    if (socket < 0)
        OxThrow(OxException::Network, "Could not create TCP socket.");
    try {
        ResolveLocalHost();
    } catch (const OxException&) { // many computers don't know their own name, and can connect all the same
    }
}

void OxTCPClient::ConnectTo(uint16_t port)
{
    if (port)
        server.SetPort(port);
    if (!platform::ConnectSocket(socket, server.GetAddress(), server.GetPort()))
        OxThrow(OxException::Network, "Could not connect to a TCP server (host {0}, port {1}, code {2}).",
                server.GetAddressText(), server.GetPort(), -1);
    ended = false;
}
