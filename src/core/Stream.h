#pragma once

#include "core/Object.h"

// Byte stream. What a concrete stream can't do throws "Service "{0}" is not implemented."; lines, strings,
// zeros and seeking forward are built on Read and Write.
class OxStream : public OxObject {
public:
    enum Origin { FromStart = 0, FromCurrent = 1, FromEnd = 2 };
    enum LineStatus { LineComplete = 0, LineContinues = 1, NoLine = 2 };

    virtual OxStream* GetSubStream();
    virtual void Write(const void* data, int length);
    virtual void WriteZeros(int count);
    virtual int Read(void* buffer, int length); // bytes read; 0 at the end, sockets also -1
    virtual int ReadLine(char* buffer, int size);
    virtual void WriteString(const OxString& text); // UTF-8
    virtual void WriteLine(const OxString& text);
    virtual void Seek(int64_t offset, int origin);
    virtual int64_t GetPosition();
    virtual void Flush();
    virtual bool IsEnd();
    virtual void Truncate();
    virtual int64_t GetSize();
    virtual bool IsOpen() { return true; }

    void ReadExact(void* buffer, int length); // throws when the data ends before
    void RequireData(int64_t length);         // throws when less is left, before anything is allocated for it
    void CopyTo(OxStream& target);            // up to the first short read
    bool TryReadLine(OxString& text);
    OxString ReadLineString();
    OxString ReadAllAsText(bool rewind);
    OxString ReadAllAsHex(bool rewind);
    void WriteFromHex(const OxString& text);

protected:
    [[noreturn]] static void ThrowNotImplemented(const char* service);
};

int HexDigitValue(char16_t digit);
