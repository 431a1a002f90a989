#pragma once

#include "core/NetEntity.h"
#include "core/SocketStream.h"

class OxTCPClient : public OxSocketStream {
public:
    void Connect(uint16_t port, const OxString& host); // a name or a dotted address
    const OxNetEntity& GetServer() const { return server; }

private:
    void ConnectTo(uint16_t port);

    OxNetEntity server;
};
