#pragma once

#include <cstddef>
#include <cstdint>

// IPv4 sockets. Addresses are in network byte order: the first number is the lowest byte.
namespace platform {

// Asked again and again while a call waits for the other side; true ends the call.
class SocketPatience {
public:
    virtual bool IsOver() = 0;

protected:
    ~SocketPatience() = default;
};

bool ResolveHost(const char* name, uint32_t& address, char* officialName, size_t size,
                 SocketPatience& patience);
bool GetLocalHostName(char* name, size_t size);
bool ParseAddress(const char* text, uint32_t& address);

int OpenTCPSocket(); // -1 on failure
int CloseSocket(int socket);
bool ConnectSocket(int socket, uint32_t address, uint16_t port, SocketPatience& patience);

// Bytes moved; 0 when the patience is over, -1 at the end of the connection.
int ReceiveFromSocket(int socket, void* buffer, int size, SocketPatience& patience);
int SendToSocket(int socket, const void* data, int size, SocketPatience& patience);

// Sends one datagram at once: bytes sent, 0 when the socket would have to wait, -1 when nothing was sent.
int SendDatagram(int socket, const void* data, int size, uint32_t address, uint16_t port, int flags);

} // namespace platform
