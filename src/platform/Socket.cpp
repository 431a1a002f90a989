/*
 * Resolves host names and moves data over IPv4 sockets without blocking the caller beyond its
 * SocketPatience. Lookups, connecting, receiving and sending wait in slices of `Interval` and ask
 * the patience between them. OpenTCPSocket makes its sockets non-blocking, so the system calls
 * return at once and the waiting is left to WaitFor. SendDatagram makes a single attempt instead.
 */
#include "platform/Socket.h"

#include <arpa/inet.h>
#include <cerrno>
#include <cstdio>
#include <memory>
#include <netdb.h>
#include <poll.h>
#include <string>
#include <sys/socket.h>
#include <unistd.h>

namespace platform {

namespace {

constexpr int Interval = 50; // milliseconds between two questions whether to go on waiting

// Holds all that a lookup in the background reads and writes, in one heap object that can outlive
// the call of ResolveHost.
struct HostQuery {
    explicit HostQuery(const char* name) : name(name)
    {
        hints.ai_family = AF_INET;
        hints.ai_socktype = SOCK_STREAM;
        hints.ai_flags = AI_CANONNAME;
        // Points to the copy made above, as the caller's string may be gone while the lookup still
        // runs.
        request.ar_name = this->name.c_str();
        request.ar_request = &hints;
    }
    ~HostQuery()
    {
        if (request.ar_result)
            freeaddrinfo(request.ar_result);
    }

    std::string name;
    addrinfo hints = {};
    gaicb request = {};
};

} // namespace

// The system may be busy for minutes with a name; it does that in a thread of its own.
bool ResolveHost(const char* name, uint32_t& address, char* officialName, size_t size,
                 SocketPatience& patience)
{
    auto query = std::make_unique<HostQuery>(name);
    gaicb* request = &query->request;
    if (*name == 0 || getaddrinfo_a(GAI_NOWAIT, &request, 1, nullptr) != 0)
        return false;
    while (gai_error(request) == EAI_INPROGRESS) {
        if (patience.IsOver()) {
            // A request that is already being worked on can't be cancelled, so its memory is left
            // to it instead of being freed here.
            if (gai_cancel(request) == EAI_NOTCANCELED)
                query.release(); // the answer will still be written there
            return false;
        }
        // 50 * 1000000 nanoseconds are 50 ms. The suspension ends early when the answer arrives,
        // and the loop's condition then sees it.
        timespec interval = {0, Interval * 1000000};
        gai_suspend(&request, 1, &interval);
    }
    if (gai_error(request) != 0)
        return false;
    const addrinfo& found = *request->ar_result;
    // The hints ask for AF_INET alone, which makes this cast valid. The first result is taken.
    address = ((const sockaddr_in*)found.ai_addr)->sin_addr.s_addr;
    std::snprintf(officialName, size, "%s", found.ai_canonname ? found.ai_canonname : name);
    return true;
}

bool GetLocalHostName(char* name, size_t size)
{
    // Needs a size of at least 1.
    name[size - 1] = 0; // a name that is cut may lack its end
    return gethostname(name, size - 1) == 0;
}

bool ParseAddress(const char* text, uint32_t& address)
{
    in_addr parsed;
    // Short forms are accepted as well: "127.1" is 127.0.0.1.
    if (!inet_aton(text, &parsed))
        return false;
    address = parsed.s_addr;
    return true;
}

int OpenTCPSocket()
{
    return socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, IPPROTO_TCP);
}

int CloseSocket(int socket)
{
    return close(socket);
}

// True also when poll reports an error or a hang-up, which the caller's next system call then
// reveals. The patience is asked before the first poll, so one that is already over gives false at
// once.
static bool WaitFor(int socket, short event, SocketPatience& patience)
{
    pollfd watched = {socket, event, 0};
    while (!patience.IsOver())
        if (poll(&watched, 1, Interval) > 0)
            return true;
    return false;
}

static sockaddr_in GetTarget(uint32_t address, uint16_t port)
{
    sockaddr_in target = {};
    target.sin_family = AF_INET;
    target.sin_port = htons(port);
    target.sin_addr.s_addr = address;
    return target;
}

bool ConnectSocket(int socket, uint32_t address, uint16_t port, SocketPatience& patience)
{
    sockaddr_in target = GetTarget(address, port);
    if (connect(socket, (const sockaddr*)&target, sizeof target) == 0)
        return true;
    // Both errors mean that the connection is still being made in the background; the socket
    // becomes writable when that has ended.
    if ((errno != EINPROGRESS && errno != EINTR) || !WaitFor(socket, POLLOUT, patience))
        return false;
    // Writable doesn't mean connected: a refused attempt ends the wait too, and its reason is
    // found here.
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

// Waits for the event, tries the call, and waits again if a signal came or the socket wasn't ready
// after all. The first positive count is returned, so of 1000 bytes perhaps 400 are moved and the
// caller has to go on with the rest.
template <class Call>
static int Transfer(int socket, short event, SocketPatience& patience, Call call)
{
    while (WaitFor(socket, event, patience)) {
        ssize_t count = call();
        if (count > 0)
            return (int)count;
        // For a stream, a count of 0 from recv means that the other side has closed it.
        if (count == 0 || (errno != EINTR && errno != EAGAIN && errno != EWOULDBLOCK))
            return -1;
    }
    return 0;
}

int ReceiveFromSocket(int socket, void* buffer, int size, SocketPatience& patience)
{
    return Transfer(socket, POLLIN, patience, [&] { return recv(socket, buffer, size, 0); });
}

int SendToSocket(int socket, const void* data, int size, SocketPatience& patience)
{
    return Transfer(socket, POLLOUT, patience,
                    [&] { return send(socket, data, size, MSG_NOSIGNAL); }); // a signal would end the host
}

int SendDatagram(int socket, const void* data, int size, uint32_t address, uint16_t port, int flags)
{
    sockaddr_in target = GetTarget(address, port);
    ssize_t count = sendto(socket, data, size, flags | MSG_NOSIGNAL, (const sockaddr*)&target, sizeof target);
    if (count > 0)
        return (int)count;
    // A count of 0 gives -1 too, since 0 is kept for a socket that would have to wait.
    return count < 0 && (errno == EAGAIN || errno == EWOULDBLOCK) ? 0 : -1;
}

} // namespace platform
