#pragma once

#include "core/StdFileStream.h"

// The process's standard input and output, which stay open.
class OxConsoleStream : public OxStdFileStream {
public:
    OxConsoleStream() : OxStdFileStream(stdin, stdout) {}
    ~OxConsoleStream() override { readFile = writeFile = nullptr; }

    int ReadLine(char* buffer, int size) override;
    void Close() override { readFile = writeFile = nullptr; }
};
