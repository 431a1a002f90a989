#pragma once

#include "core/MemoryStream.h"

#include <cstdio>

// A buffered disk file.
class OxStdFileStream : public OxStream {
public:
    enum Flags { ForReading = 1, ForWriting = 2, Create = 4 };

    OxStdFileStream(const OxString& path, int flags) : OxStdFileStream(nullptr, nullptr)
    {
        Open(path, flags);
    }
    OxStdFileStream(const OxStdFileStream&) = delete;
    ~OxStdFileStream() override { CloseHandles(); }

    void Open(const OxString& newPath, int flags); // an empty path opens the last one again
    void Write(const void* data, int length) override;
    int Read(void* buffer, int length) override;
    void Seek(int64_t offset, int origin) override;
    int64_t GetPosition() override;
    void Flush() override;
    bool IsEnd() override; // compares with the size that the file had when it was opened
    void Truncate() override;
    int64_t GetSize() override;
    bool IsOpen() override { return readFile || writeFile; }
    virtual void Close() { CloseHandles(); }

    // Replaces the whole file by the stream's contents. The old file stays as it was if that fails.
    static void Save(const OxString& path, OxMemoryStream& contents);

protected:
    OxStdFileStream(std::FILE* readFile, std::FILE* writeFile) : readFile(readFile), writeFile(writeFile) {}
    void CheckOpen();
    void CloseHandles();

    OxString path;
    std::FILE* readFile = nullptr;
    std::FILE* writeFile = nullptr;
    int64_t sizeAtOpen = 0;
};
