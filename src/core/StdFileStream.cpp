/*
 * Wraps C stdio files as a stream and turns their failures into exceptions. Open uses one handle
 * for both reading and writing, so both share a single position, and a failed Open leaves the
 * stream closed. Save stands apart: it needs no open stream and leaves the replacing to the
 * platform.
 */
#include "core/StdFileStream.h"

#include "core/File.h"
#include "core/Format.h"
#include "platform/StdioFile.h"

static constexpr char CannotCreate[] =
    "File \"{0}\" could not be created. Make sure there is no write-protected file already existing.";
static constexpr char CannotOpen[] = "File \"{0}\" could not be opened. Make sure it exists.";
static constexpr char CannotWrite[] = "Error writing to file \"{0}\". Probably disk full.";
static constexpr char LeadsNowhere[] = "\"{0}\" leads to a file that is missing.";

void OxStdFileStream::Open(const OxString& newPath, int flags)
{
    Close();
    sizeAtOpen = 0;
    if (!newPath.IsEmpty())
        path = newPath;
    // Stays null when neither reading nor writing is asked for, which ends in the exception below.
    // ForWriting wins over ForReading, as its modes allow both; Create matters only together with
    // it. The "e" keeps the handle from being inherited by programs that the process starts.
    const char* mode = nullptr;
    if (flags & ForWriting)
        mode = flags & Create ? "w+be" : "r+be";
    else if (flags & ForReading)
        mode = "rbe";
    if (flags & ForWriting && flags & Create && !path.IsEmpty())
        try {
            // A failure is ignored here because fopen then decides whether the file can be
            // created.
            OxFile::DeleteFile(path); // a write-protected file can't be emptied
        } catch (const OxException&) {
        }
    if (mode && !OxFile::DirectoryExists(path)) // which could be opened for reading
        readFile = writeFile = std::fopen(path.ToUTF8().GetChars(), mode);
    if (!readFile)
        OxThrow(OxException::CannotOpen, flags & Create ? CannotCreate : CannotOpen, path);
    sizeAtOpen = GetSize();
}

void OxStdFileStream::CloseHandles()
{
    if (readFile)
        std::fclose(readFile);
    // After Open both members hold the same handle, which must be closed only once.
    if (writeFile && writeFile != readFile)
        std::fclose(writeFile);
    readFile = writeFile = nullptr;
}

void OxStdFileStream::CheckOpen()
{
    if (!IsOpen())
        OxThrow(OxException::NotOpen, "File stream is not initialized.");
}

void OxStdFileStream::Write(const void* data, int length)
{
    CheckOpen();
    const char* bytes = (const char*)data;
    while (length > 0) {
        // A partial write goes on with the rest; only a call that writes nothing is an error.
        int written = (int)std::fwrite(bytes, 1, length, writeFile);
        if (written == 0)
            OxThrow(OxException::InvalidData, CannotWrite, path);
        bytes += written;
        length -= written;
    }
}

int OxStdFileStream::Read(void* buffer, int length)
{
    CheckOpen();
    if (length <= 0)
        return 0;
    int count = (int)std::fread(buffer, 1, length, readFile);
    // A short count alone means the end of the file, so it is returned as it is, 0 at the very
    // end. Only the error flag tells a real failure apart.
    if (count < length && std::ferror(readFile))
        OxThrow(OxException::InvalidData, "Error reading from file \"{0}\".", path);
    return count;
}

void OxStdFileStream::Seek(int64_t offset, int origin)
{
    CheckOpen();
    if (!platform::SeekFile(readFile, offset, origin))
        OxThrow(OxException::InvalidData, "Could not perform file seek.");
}

int64_t OxStdFileStream::GetPosition()
{
    CheckOpen();
    return platform::TellFile(readFile);
}

void OxStdFileStream::Flush()
{
    CheckOpen();
    // Written data may wait in the buffer, so a full disk can show up here rather than in Write.
    if (std::fflush(writeFile))
        OxThrow(OxException::InvalidData, CannotWrite, path);
}

bool OxStdFileStream::IsEnd()
{
    // The size is not updated by writing: a file opened with 100 bytes is at its end from position
    // 100 on, however much has been appended.
    return GetPosition() >= sizeAtOpen;
}

void OxStdFileStream::Truncate()
{
    CheckOpen();
    platform::TruncateFile(writeFile);
}

int64_t OxStdFileStream::GetSize()
{
    // The size is found by moving to the end, so the position has to be put back afterwards.
    int64_t position = GetPosition();
    Seek(0, FromEnd);
    int64_t size = GetPosition();
    Seek(position, FromStart);
    return size;
}

void OxStdFileStream::Save(const OxString& path, OxMemoryStream& contents)
{
    // Any result not listed below counts as success.
    auto result = platform::ReplaceFile(path.ToUTF8().GetChars(), contents.GetBuffer().GetData(),
                                        (size_t)contents.GetSize());
    if (result == platform::ReplaceResult::CannotCreate)
        OxThrow(OxException::CannotOpen, CannotCreate, path);
    if (result == platform::ReplaceResult::LeadsNowhere)
        OxThrow(OxException::CannotOpen, LeadsNowhere, path);
    if (result == platform::ReplaceResult::CannotWrite)
        OxThrow(OxException::InvalidData, CannotWrite, path);
}
