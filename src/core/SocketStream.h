#pragma once

#include "core/NetEntity.h"
#include "core/Stream.h"

// The bytes of a socket. Calls wait for the other side, but not if it is silent for 20 seconds. The entity is
// the local host.
class OxSocketStream : public OxStream, public OxNetEntity {
public:
    OxSocketStream() = default;
    OxSocketStream(const OxSocketStream&) = delete;
    ~OxSocketStream() override { Close(); }

    void Write(const void* data, int length) override;
    int Read(void* buffer, int length) override; // fills the buffer; -1 at the end
    int Close();                                 // the system's result, -1 without a socket
    bool IsConnected() const { return !ended; }  // until the other side closes

protected:
    void CheckOpen();

    int socket = -1;
    bool ended = true;
};
