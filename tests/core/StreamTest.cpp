/*
 * Tests the streams one by one and layered over each other, from the base class's defaults to
 * files on disk. Contents pass through memory streams, which have one position for reading and
 * writing and so must be rewound before anything is read back. Expected failures go through
 * GetThrownCode, which makes the exception's code a value to compare. The file tests need a POSIX
 * system, as they use fork, symbolic links and a limit on file sizes.
 */
#include "core/HexaStream.h"
#include "core/MD5Stream.h"
#include "core/MemoryStream.h"
#include "core/StdFileStream.h"
#include "core/ZLibStream.h"
#include "support/TemporaryFolder.h"

#include <csignal>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

// Returns -1 if the body ends normally. Exceptions of other types pass through and fail the test.
template <class Body>
static int GetThrownCode(Body body)
{
    try {
        body();
    } catch (const OxException& exception) {
        return exception.code;
    }
    return -1;
}

// Leaves the position at the start, so the next read gets the first byte and the next write
// replaces it.
static void Fill(OxMemoryStream& stream, const char* bytes, int length)
{
    stream.Write(bytes, length);
    stream.Seek(0, OxStream::FromStart);
}

static std::string ToString(OxMemoryStream& stream)
{
    // The explicit size keeps zero bytes in the result.
    return std::string(stream.GetBuffer().GetChars(), stream.GetSize());
}

// Only what the base class needs, so that lines and seeking are its own.
class ReadOnlyStream : public OxStream {
public:
    explicit ReadOnlyStream(const char* text) : text(text) {}
    int Read(void* buffer, int length) override
    {
        // At the terminator the count becomes 0, which is how the base class learns of the end,
        // however often it asks.
        int count = std::min(length, (int)std::strlen(text));
        std::memcpy(buffer, text, count);
        text += count;
        return count;
    }

private:
    const char* text;
};

TEST(Stream, BaseReadsLinesInPieces)
{
    // Room for two characters and the terminator. Status 1 means that the line goes on, 0 that it
    // is complete and 2 that nothing was left. "cd" fills the buffer before the line end is seen,
    // so the third call returns an empty piece with status 0, and the fourth is the line that
    // really is empty.
    char line[3];
    ReadOnlyStream stream("abcd\r\n\nx");
    const struct {
        int status;
        const char* text;
    } expected[] = {{1, "ab"}, {1, "cd"}, {0, ""}, {0, ""}, {0, "x"}, {2, ""}};
    for (auto& piece : expected) {
        EXPECT_EQ(stream.ReadLine(line, sizeof line), piece.status);
        EXPECT_STREQ(line, piece.text);
    }
}

TEST(Stream, BaseSeeksForwardOnly)
{
    ReadOnlyStream stream("abcdef");
    stream.Seek(4, OxStream::FromCurrent);
    EXPECT_EQ(stream.ReadLineString(), "ef");
    // Going past the end is no error, although only two bytes were left before they were read as a
    // line.
    stream.Seek(100, OxStream::FromCurrent);
    EXPECT_EQ(GetThrownCode([&] { stream.Seek(-1, OxStream::FromCurrent); }), OxException::NotImplemented);
    EXPECT_EQ(GetThrownCode([&] { stream.Seek(1, 3); }), OxException::InvalidSeekOrigin);
    EXPECT_EQ(GetThrownCode([&] { stream.GetSize(); }), OxException::NotImplemented);
}

TEST(MemoryStream, WritesOverAndClampsPositions)
{
    OxMemoryStream stream;
    Fill(stream, "xyz12", 5);
    stream.Write("abc", 3);
    EXPECT_EQ(ToString(stream), "abc12");
    // The rows run in order on one stream, as origin 1 counts from where the row before ended.
    // With 5 bytes, 3 - 20 is raised to 0 and 5 + 5 from the end is lowered to 5.
    const struct {
        int offset, origin, position;
    } seeks[] = {{-5, 0, 0}, {100, 0, 5}, {3, 0, 3}, {-20, 1, 0}, {5, 2, 5}, {-2, 2, 3}};
    for (auto& seek : seeks) {
        stream.Seek(seek.offset, seek.origin);
        EXPECT_EQ(stream.GetPosition(), seek.position);
    }
}

TEST(MemoryStream, NeverChangesBytesOfOthers)
{
    static const char outside[] = "1234"; // read-only memory
    OxMemoryStream stream;
    stream.SetData(outside, 4);
    // The stream only refers to the array here, so it must take a copy before writing. Writing
    // through would crash.
    stream.Write("ab", 2);
    EXPECT_EQ(ToString(stream), "ab34");
    EXPECT_STREQ(outside, "1234");

    OxMemoryStream other;
    // Both streams now hold the same buffer, and the write below has to separate them.
    other.SetBuffer(stream.GetBuffer());
    other.Write("XY", 2);
    EXPECT_EQ(ToString(stream), "ab34");
    EXPECT_EQ(ToString(other).substr(0, 2), "XY");
}

TEST(HexaStream, TurnsBytesIntoDigitsAndBack)
{
    OxMemoryStream digits;
    OxHexaStream hexa(&digits);
    // 0xFE is negative as a signed char, so a sign carried into the digits would show. The zero
    // byte proves that lengths count, not terminators.
    std::string bytes(300, '\xFE');
    bytes[1] = 0;
    hexa.Write(bytes.data(), 300);
    EXPECT_EQ(ToString(digits).substr(0, 6), "FE00FE");
    // The size is in bytes, half the number of digits below.
    EXPECT_EQ(hexa.GetSize(), 300);
    digits.Seek(0, OxStream::FromStart);
    std::string read(400, 'x');
    EXPECT_EQ(hexa.Read(read.data(), 400), 300);
    EXPECT_EQ(read.substr(0, 300), bytes);

    OxMemoryStream decoded;
    // Digits of either case are taken, and the fifth has no partner and is dropped.
    decoded.WriteFromHex("0aFf1");
    EXPECT_EQ(ToString(decoded), "\x0A\xFF");
    EXPECT_EQ(GetThrownCode([&] { decoded.WriteFromHex("zz"); }), OxException::General);
}

// Lengths that fill the reader's block exactly are the delicate ones.
class ZLibStream : public testing::TestWithParam<int> {};

TEST_P(ZLibStream, GivesBackWhatWasWritten)
{
    int length = GetParam();
    OxMemoryStream source, packed, unpacked;
    for (int i = 0; i < length; i++) {
        // The square is unsigned because from 46341 on it no longer fits an int, and overflow of a
        // signed value is undefined. For i = 20 the byte is 400 >> 7 = 3.
        uint8_t byte = (uint8_t)((unsigned)i * i >> 7);
        source.Write(&byte, 1);
    }
    source.Seek(0, OxStream::FromStart);
    OxZLibStream compressor(&packed, true);
    source.CopyTo(compressor);
    // Closing without Finish is refused, as the packed data would lack their end. The compressor
    // stays usable, so Finish can still follow.
    EXPECT_EQ(GetThrownCode([&] { compressor.Close(); }), OxException::InvalidData);
    compressor.Finish();
    // The position counts bytes before compression.
    EXPECT_EQ(compressor.GetPosition(), length);

    packed.Seek(0, OxStream::FromStart);
    OxZLibStream(&packed, false).CopyTo(unpacked);
    EXPECT_EQ(ToString(unpacked), ToString(source));

    // Takes the last packed byte away. Unpacking must then throw and not pass off what it got as
    // the whole.
    packed.Reserve((int)packed.GetSize() - 1);
    packed.Seek(0, OxStream::FromStart);
    OxMemoryStream rest;
    EXPECT_EQ(GetThrownCode([&] { OxZLibStream(&packed, false).CopyTo(rest); }), OxException::General);
}

INSTANTIATE_TEST_SUITE_P(Lengths, ZLibStream, testing::Values(0, 1, 4095, 4096, 8192, 32768, 100000));

TEST(ZLibStreamErrors, RefusesWhatItCantUnpack)
{
    char buffer[100];
    OxMemoryStream text;
    Fill(text, "no compressed data", 18);
    // Data that were never compressed give another code than data that break off, which give
    // General above.
    EXPECT_EQ(GetThrownCode([&] { OxZLibStream(&text, false).Read(buffer, 100); }), OxException::InvalidData);

    OxMemoryStream bomb;
    OxZLibStream compressor(&bomb, true);
    compressor.WriteZeros(100 << 20);
    compressor.Finish();
    bomb.Seek(0, OxStream::FromStart);
    OxZLibStream decompressor(&bomb, false);
    // To seek forward, a decompressor has to unpack all that lies between. A run of 100 MB of
    // zeros from so little input is expected to be refused.
    EXPECT_EQ(GetThrownCode([&] { decompressor.Seek(100 << 20, OxStream::FromStart); }),
              OxException::InvalidData);
}

TEST(MD5Stream, DigestsAsPublished)
{
    // With 56 bytes, MD5's padding and its 8-byte length no longer fit the 64-byte block and need
    // a second one. The 80 digits cross a block in the text itself.
    const struct {
        std::string text;
        const char* digest;
    } cases[] = {
        {"", "D41D8CD98F00B204E9800998ECF8427E"},
        {"abc", "900150983CD24FB0D6963F7D28E17F72"},
        {std::string(56, '1'), "16E54833B88A6CC06966D83D05C271B3"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57EDF4A22BE3C955AC49DA2E2107B67A"},
    };
    for (auto& example : cases) {
        OxMD5Stream whole, single;
        whole.Write(example.text.data(), (int)example.text.size());
        whole.Finish();
        // Single bytes must give the same digest, so a block that is partly filled has to survive
        // between calls.
        for (char byte : example.text)
            single.Write(&byte, 1);
        single.Finish();
        EXPECT_EQ(whole.GetDigestHex(), example.digest) << example.text;
        EXPECT_EQ(single.GetDigestHex(), example.digest) << example.text;
    }
}

class FileStream : public testing::Test {
protected:
    OxString GetPath(const char* name) { return OxString::FromUTF8((folder / name).c_str()); }

    // Has to stay above folder, which is initialised from its path.
    const TemporaryFolder temporary;
    const std::filesystem::path folder = temporary.path;
};

TEST_F(FileStream, WritesReadsAndCuts)
{
    OxString path = GetPath("d\xC3\xA9j\xC3\xA0");
    OxStdFileStream file(path, OxStdFileStream::ForWriting | OxStdFileStream::Create);
    file.WriteZeros(100);
    EXPECT_EQ(file.GetSize(), 100);
    file.Seek(10, OxStream::FromStart);
    file.Truncate();
    file.Open("", OxStdFileStream::ForReading);
    char buffer[100];
    // Truncate cut at the position, 10, so a tenth of what is asked for is there.
    EXPECT_EQ(file.Read(buffer, 100), 10);
    EXPECT_TRUE(file.IsEnd());
    EXPECT_EQ(GetThrownCode([&] { file.Open(GetPath("missing"), OxStdFileStream::ForWriting); }),
              OxException::CannotOpen);
    // POSIX lets a directory be opened for reading, so the stream has to turn it down itself.
    EXPECT_EQ(GetThrownCode([&] { file.Open("/", OxStdFileStream::ForReading); }), OxException::CannotOpen);
    // A failed Open leaves no file open, not even the one from before.
    EXPECT_EQ(GetThrownCode([&] { file.Read(buffer, 1); }), OxException::NotOpen);
}

TEST_F(FileStream, SavesWholeFilesOrNothing)
{
    OxMemoryStream contents;
    Fill(contents, "new", 3);
    OxString path = GetPath("file");
    // Longer than its replacement, so a remainder would show if Save merely wrote over it.
    OxStdFileStream(path, 6).WriteString("old contents");
    std::filesystem::create_symlink(folder / "file", folder / "link");
    OxStdFileStream::Save(GetPath("link"), contents);
    EXPECT_EQ(OxStdFileStream(path, 1).ReadAllAsText(false), "new");
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "link"));
    std::filesystem::create_symlink("missing", folder / "lost");
    // One path lies in a folder that doesn't exist, the other is a link to a missing file. Save
    // must throw for both and leave the link alone.
    for (const char* name : {"none/file", "lost"})
        EXPECT_EQ(GetThrownCode([&] { OxStdFileStream::Save(GetPath(name), contents); }),
                  OxException::CannotOpen);
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "lost"));

    // The child ends at once and is waited for, so its id belongs to no running process, while the
    // parent's id does. Files named after both stand for saves that were broken off and saves that
    // still go on.
    pid_t gone = fork();
    if (gone == 0)
        _exit(0);
    waitpid(gone, nullptr, 0);
    for (pid_t process : {gone, getppid()})
        std::ofstream(folder / (".saving-" + std::to_string(process) + "-0"));

    rlimit usual; // a disk that is full after 100 bytes
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered, because an ordinary process can't raise its hard limit
    // again.
    rlimit full = {100, usual.rlim_max};
    // By default this signal ends the process. Ignored, it lets the write fail with an error
    // instead.
    auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    contents.WriteZeros(1000);
    int code = GetThrownCode([&] { OxStdFileStream::Save(path, contents); });
    // The limit holds for the whole process, so it goes back before anything else is written or
    // checked.
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(code, OxException::InvalidData);
    EXPECT_EQ(OxStdFileStream(path, 1).ReadAllAsText(false), "new");

    int count = 0;
    for (auto& entry : std::filesystem::directory_iterator(folder))
        count += !entry.path().empty();
    // The four are file, link, lost and the parent's unfinished save. The one of the ended process
    // must be gone.
    EXPECT_EQ(count, 4); // nothing is left behind but what another program is saving
}
