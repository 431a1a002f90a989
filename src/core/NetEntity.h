#pragma once

#include "core/String.h"
#include "platform/Socket.h"

// An end of a connection: a host and a port.
class OxNetEntity {
public:
    void ResolveName(const OxString& name, platform::SocketPatience& patience);
    void ResolveLocalHost(platform::SocketPatience& patience); // by the computer's own name

    void SetAddress(uint32_t newAddress); // the first number is the lowest byte
    void SetPort(uint16_t newPort) { port = newPort; }

    bool IsResolved() const { return resolved; }
    OxString GetHostName() const { return hostName; }
    uint32_t GetAddress() const { return address; }
    uint16_t GetPort() const { return port; }
    OxString GetAddressText() const; // "127.0.0.1"

    static bool IsNumericAddress(const OxString& text, uint32_t& address);

private:
    bool resolved = false;
    OxString hostName;
    uint32_t address = 0;
    uint16_t port = 0;
};
