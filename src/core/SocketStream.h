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

protected:
    bool IsOver() override;

    int socket = -1;
    bool ended = true;

private:
    uint64_t timeLimit = UINT64_MAX; // on the system's clock
};
