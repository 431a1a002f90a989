/*
 * Turns partial socket transfers into whole ones by looping until the requested length is done.
 * The platform's receive and send calls get the stream itself, so that they can ask IsOver whether
 * to go on waiting.
 */
#include "core/SocketStream.h"

#include "core/Format.h"
#include "core/Thread.h"
#include "platform/Clock.h"

#include <utility>

int OxSocketStream::Close()
{
    ended = true;
    // The member becomes -1 before the socket is closed, so a second Close, such as the
    // destructor's, finds nothing to do.
    return socket < 0 ? -1 : platform::CloseSocket(std::exchange(socket, -1));
}

void OxSocketStream::SetTimeLimit(int milliseconds)
{
    timeLimit = platform::GetMilliseconds() + milliseconds;
}

bool OxSocketStream::IsOver()
{
    return platform::GetMilliseconds() >= timeLimit || OxThread::IsCurrentToStop();
}

int OxSocketStream::Read(void* buffer, int length)
{
    if (socket < 0)
        OxThrow(OxException::Network, "The network socket stream has not been initialized.");
    int total = 0;
    while (total < length) {
        int count = platform::ReceiveFromSocket(socket, (char*)buffer + total, length - total, *this);
        // Waiting was given up; bytes received so far in this call are not reported.
        if (count == 0)
            OxThrow(OxException::Network, "The server takes too long to answer.");
        if (count < 0) {
            ended = true;
            // Bytes that came before the end count first: 40 of 100 asked return 40, not -1.
            return total ? total : -1;
        }
        total += count;
    }
    return total;
}

int OxSocketStream::SendTo(const void* data, int length, uint32_t address, uint16_t port, int flags)
{
    return platform::SendDatagram(socket, data, length, address, port, flags);
}

void OxSocketStream::Write(const void* data, int length)
{
    // A datagram goes out whole or counts as failed, so there is no loop here.
    if (datagramMode) {
        if (length > 0 && SendTo(data, length, datagramAddress, datagramPort) < length)
            OxThrow(OxException::Network, "Not all data have been sent.");
        return;
    }
    if (socket < 0)
        OxThrow(OxException::Network, "Could not write to socket stream.");
    int total = 0;
    while (total < length) {
        int count = platform::SendToSocket(socket, (const char*)data + total, length - total, *this);
        ended |= count < 0;
        if (count < 0 && total == 0)
            OxThrow(OxException::Network, "All data were not sent before target disconnected.");
        if (count <= 0)
            OxThrow(OxException::Network, "Not all data have been sent.");
        total += count;
    }
}
