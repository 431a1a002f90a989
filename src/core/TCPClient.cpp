#include "core/TCPClient.h"

#include "core/Format.h"

void OxTCPClient::Connect(uint16_t port, const OxString& host)
{
    Close();
    datagramMode = false;
    socket = platform::OpenTCPSocket();
    if (socket < 0)
        OxThrow(OxException::Network, "Could not create TCP socket.");
    uint32_t address;
    if (OxNetEntity::IsNumericAddress(host, address))
        server.SetAddress(address);
    else
        server.ResolveName(host, *this);
    ConnectTo(port);
}

void OxTCPClient::ConnectTo(uint16_t port)
{
    if (port)
        server.SetPort(port);
    if (!platform::ConnectSocket(socket, server.GetAddress(), server.GetPort(), *this))
        OxThrow(OxException::Network, "Could not connect to a TCP server (host {0}, port {1}, code {2}).",
                server.GetAddressText(), server.GetPort(), -1);
    ended = false;
}
