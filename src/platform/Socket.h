#pragma once

#include <cstddef>
#include <cstdint>

// Blocking IPv4 sockets. Addresses are in network byte order: the first number is the lowest byte.
namespace platform {

bool ResolveHost(const char* name, uint32_t& address, char* officialName, size_t size);
bool GetLocalHostName(char* name, size_t size);
bool ParseAddress(const char* text, uint32_t& address);

int OpenTCPSocket(); // -1 on failure
int CloseSocket(int socket);
bool ConnectSocket(int socket, uint32_t address, uint16_t port);

// Bytes moved; 0 when nothing has moved for 20 seconds, -1 at the end of the connection.
int ReceiveFromSocket(int socket, void* buffer, int size);
int SendToSocket(int socket, const void* data, int size);

} // namespace platform
