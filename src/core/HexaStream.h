#pragma once

#include "core/DispatchStream.h"

// Bytes as hexadecimal text in the inner stream, two digits each.
class OxHexaStream : public OxDispatchStream {
public:
    using OxDispatchStream::OxDispatchStream;

    void Write(const void* data, int length) override;
    int Read(void* buffer, int length) override;
    void Seek(int64_t offset, int origin) override { inner->Seek(offset, origin); } // counted in digits
    int64_t GetPosition() override { return inner->GetPosition() / 2; }
    void Flush() override { inner->Flush(); }
    bool IsEnd() override { return inner->IsEnd(); }
    int64_t GetSize() override { return inner->GetSize() / 2; }
    bool IsOpen() override { return inner != nullptr; }
};
