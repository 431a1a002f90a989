#include "platform/Socket.h"

#include <arpa/inet.h>
#include <cerrno>
#include <cstdio>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace platform {

bool ResolveHost(const char* name, uint32_t& address, char* officialName, size_t size)
{
    addrinfo hints = {};
    hints.ai_family = AF_INET;
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = AI_CANONNAME;
    addrinfo* found = nullptr;
    if (*name == 0 || getaddrinfo(name, nullptr, &hints, &found) != 0)
        return false;
    address = ((const sockaddr_in*)found->ai_addr)->sin_addr.s_addr;
    std::snprintf(officialName, size, "%s", found->ai_canonname ? found->ai_canonname : name);
    freeaddrinfo(found);
    return true;
}

bool GetLocalHostName(char* name, size_t size)
{
    name[size - 1] = 0;
    return gethostname(name, size - 1) == 0;
}

bool ParseAddress(const char* text, uint32_t& address)
{
    in_addr parsed;
    if (!inet_aton(text, &parsed))
        return false;
    address = parsed.s_addr;
    return true;
}

int OpenTCPSocket()
{
    int result = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, IPPROTO_TCP);
    timeval longest = {20, 0}; // a silent server must not stop the program that waits
    setsockopt(result, SOL_SOCKET, SO_RCVTIMEO, &longest, sizeof longest);
    setsockopt(result, SOL_SOCKET, SO_SNDTIMEO, &longest, sizeof longest);
    return result;
}

int CloseSocket(int socket)
{
    return close(socket);
}

bool ConnectSocket(int socket, uint32_t address, uint16_t port)
{
    sockaddr_in target = {};
    target.sin_family = AF_INET;
    target.sin_port = htons(port);
    target.sin_addr.s_addr = address;
    if (connect(socket, (const sockaddr*)&target, sizeof target) == 0)
        return true;
    if (errno != EINTR)
        return false;
    pollfd wait = {socket, POLLOUT, 0}; // a signal came; the connection goes on being made
    while (poll(&wait, 1, 20000) < 0 && errno == EINTR) {
    }
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

template <class Call>
static int Transfer(Call call)
{
    ssize_t count;
    do {
        count = call();
    } while (count < 0 && errno == EINTR);
    if (count > 0)
        return (int)count;
    return count < 0 && (errno == EAGAIN || errno == EWOULDBLOCK) ? 0 : -1;
}

int ReceiveFromSocket(int socket, void* buffer, int size)
{
    return Transfer([&] { return recv(socket, buffer, size, 0); });
}

int SendToSocket(int socket, const void* data, int size)
{
    return Transfer([&] { return send(socket, data, size, MSG_NOSIGNAL); }); // a signal would end the host
}

} // namespace platform
