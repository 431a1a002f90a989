#pragma once

#include "core/Stream.h"
#include "platform/Socket.h"

// The bytes of a socket. Calls wait for the other side until the time is over or the thread that they run in
// is asked to stop, which throws.
class OxSocketStream : public OxStream, protected platform::SocketPatience {
public:
    OxSocketStream() = default;
    OxSocketStream(const OxSocketStream&) = delete;
    ~OxSocketStream() override { Close(); }

    void SetTimeLimit(int milliseconds); // for all calls from now on together
    void Write(const void* data, int length) override;
    int Read(void* buffer, int length) override; // fills the buffer; -1 at the end
    int Close();                                 // the system's result, -1 without a socket
    bool IsConnected() const { return !ended; }  // until the other side closes

    // Sends one datagram: bytes sent, 0 when the socket would have to wait, -1 when nothing was sent.
    int SendTo(const void* data, int length, uint32_t address, uint16_t port, int flags = 0);

protected:
    bool IsOver() override;

    int socket = -1;
    bool ended = true;
    bool datagramMode = false; // each Write is a datagram to this target
    uint32_t datagramAddress = 0;
    uint16_t datagramPort = 0;

private:
    uint64_t timeLimit = UINT64_MAX; // on the system's clock
};
