/*
 * Builds small audio files byte by byte in memory, feeds them to the readers and compares the
 * decoded samples, formats and errors with known values. The Make functions write each format
 * through a chainable memory stream, and FLAC data comes from the real encoder by way of stream
 * callbacks. Writing leaves the position at the end, so a stream has to be rewound before it is
 * read, which the two read helpers do. The same small files are then cut short, overwritten in
 * their headers, wrapped in containers or saved to disk under various names.
 */
#include "dsp/audiofiles/AudioFile.h"

#include "core/MemoryStream.h"
#include "core/StdFileStream.h"

#include <FLAC/stream_encoder.h>
#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

using Reader = void (*)(OxAudioSample&, OxStream&);

namespace {
// A memory stream whose writers return the stream itself, so that a file layout reads as one
// chain. The functions below depend on the call order, because each call writes at the current
// position.
struct Bytes : OxMemoryStream {
    Bytes& Text(const char* text)
    {
        // The length comes from strlen, so a terminating or embedded zero is not written; padding
        // zeros need a call of their own.
        Write(text, (int)strlen(text));
        return *this;
    }
    Bytes& Little(uint32_t value, int size = 4)
    {
        // Copies the lowest bytes of the value straight from memory, which gives little-endian
        // output on a little-endian machine only. With size 3, 0x800001 becomes 01 00 80.
        Write(&value, size);
        return *this;
    }
    Bytes& Big(uint32_t value, int size = 4)
    {
        // Goes from the highest byte down, one byte at a time: Big(0x7F81, 2) writes 7F, then 81.
        for (int i = size - 1; i >= 0; i--)
            Little(value >> (8 * i), 1);
        return *this;
    }
    Bytes& Append(const OxMemoryStream& other)
    {
        Write(other.GetBuffer().GetData(), (int)const_cast<OxMemoryStream&>(other).GetSize());
        return *this;
    }
};

Bytes MakeKAF()
{
    Bytes file;
    file.Text("KAF1").WriteZeros(32);
    float peak = 1;
    // Rate, channel count and length per channel, in this order, followed by the peak as a float.
    // The 2 and 3 must match the six values written below.
    file.Little(48000).Little(2).Little(3).Write(&peak, 4);
    file.WriteZeros(8);
    for (int value : {0x7FFFFFFF, 0, -0x7FFFFFFF, 0x40000000, 0, 0})
        file.Little(value);
    return file;
}

// With a longer format chunk and an odd chunk before the samples.
Bytes MakeWAV(int tag, int channels, int bits, const Bytes& data, int extendedTag = 0)
{
    // The RIFF size, the byte rate and the block size stay 0, so a reader passes only if it works
    // out the frame size from channels and bits.
    Bytes file;
    // 16 bytes of basic format plus the 2-byte extension size make 18. The extended form adds 22
    // more, 2 + 4 + 16, which gives 40.
    file.Text("RIFF").Little(0).Text("WAVEfmt ").Little(extendedTag ? 40 : 18).Little(tag, 2);
    file.Little(channels, 2).Little(44100).Little(0).Little(0, 2).Little(bits, 2);
    if (extendedTag)
        file.Little(22, 2).Little(bits, 2).Little(3).Little(extendedTag, 2).WriteZeros(14);
    else
        file.Little(0, 2);
    // The chunk declares 5 bytes but takes 6, since chunks start at even offsets. Text stops at
    // the zero in the literal, so the padding byte is written separately; a reader that doesn't
    // skip it misses the data chunk.
    file.Text("LIST").Little(5).Text("12345\0").Little(0, 1);
    file.Text("data").Little((int)const_cast<Bytes&>(data).GetSize()).Append(data);
    return file;
}

Bytes MakeAIFF(int bits, const Bytes& data)
{
    Bytes file;
    // The NAME chunk has an odd length of 3 and so a padding byte, which the reader has to step
    // over to find COMM.
    file.Text("FORM").Big(0).Text("AIFFNAME").Big(3).Text("abc").Big(0, 1);
    // The rate is an 80-bit float: exponent 0x400E - 0x3FFF = 15 and a mantissa starting with
    // 0xAC44, which is 44100. The frame count says 1 although the tests put two samples behind it
    // and expect both, so the length must come from the sound chunk.
    file.Text("COMM").Big(18).Big(1, 2).Big(1).Big(bits, 2).Big(0x400E, 2).Big(0xAC440000).Big(0);
    // The chunk size covers the 8 bytes of offset and block size, the 2 bytes skipped and the
    // data. The offset of 2 means that the samples start after those two zeros, not right behind
    // the header.
    file.Text("SSND").Big(8 + 2 + (int)const_cast<Bytes&>(data).GetSize()).Big(2).Big(0).Big(0, 2);
    file.Append(data);
    return file;
}

// The last argument is the pointer given to the encoder at initialization, here the Bytes being
// filled. The data goes to the current position, so after a seek it replaces what is there.
FLAC__StreamEncoderWriteStatus OnWrite(const FLAC__StreamEncoder*, const FLAC__byte* data, size_t size,
                                       uint32_t, uint32_t, void* file)
{
    ((Bytes*)file)->Write(data, (int)size);
    return FLAC__STREAM_ENCODER_WRITE_STATUS_OK;
}

// Lets the encoder return to the stream header when it finishes and fill in the sample count and
// checksum, which aren't known before.
FLAC__StreamEncoderSeekStatus OnSeek(const FLAC__StreamEncoder*, FLAC__uint64 offset, void* file)
{
    ((Bytes*)file)->Seek((int64_t)offset, OxStream::FromStart);
    return FLAC__STREAM_ENCODER_SEEK_STATUS_OK;
}

// Goes with the seek callback: the encoder asks for positions while writing so that it can come
// back to them later.
FLAC__StreamEncoderTellStatus OnTell(const FLAC__StreamEncoder*, FLAC__uint64* offset, void* file)
{
    *offset = ((Bytes*)file)->GetPosition();
    return FLAC__STREAM_ENCODER_TELL_STATUS_OK;
}

// 5000 samples of a quarter of the range, on both channels.
Bytes MakeFLAC(int bits, int sampleRate)
{
    // Must outlive the encoder, which writes into it through the callbacks until it is finished.
    Bytes file;
    FLAC__StreamEncoder* encoder = FLAC__stream_encoder_new();
    FLAC__stream_encoder_set_channels(encoder, 2);
    FLAC__stream_encoder_set_bits_per_sample(encoder, bits);
    FLAC__stream_encoder_set_sample_rate(encoder, sampleRate);
    FLAC__stream_encoder_set_streamable_subset(encoder, false);
    FLAC__stream_encoder_init_stream(encoder, OnWrite, OnSeek, OnTell, nullptr, &file);
    // Half of full scale at each depth: with 16 bits, 1 << 14 is 16384, and 16384 / 32768 is 0.5.
    // The right channel gets the negative, so swapped channels would show.
    FLAC__int32 frame[2] = {1 << (bits - 2), -(1 << (bits - 2))};
    for (int i = 0; i < 5000; i++)
        FLAC__stream_encoder_process_interleaved(encoder, frame, 1);
    // Writes the samples still buffered and updates the header, so it has to come before the
    // stream is returned.
    FLAC__stream_encoder_finish(encoder);
    FLAC__stream_encoder_delete(encoder);
    return file;
}

// Layer I, mono, 44.1 kHz, 384 samples a frame: the lowest subband holds a constant.
Bytes MakeMPEG(int frames)
{
    // Frames are identical and independent of each other, so any number of them can be joined, and
    // each can be sent in a packet of its own.
    Bytes file;
    for (int i = 0; i < frames; i++) {
        uint8_t frame[136] = {0xFF, 0xFF, 0x40, 0xC0, 0x70}; // 8 bits for subband 0, none for the others
        // The 4-byte header and 32 allocations of 4 bits, another 16 bytes, come first, so the
        // scale factor starts at byte 20.
        int bit = 8 * 20;
        // Puts the highest bit first and moves the shared bit position on. The count is already
        // reduced when it is used as a shift, so put(3, 6) shifts by 5 down to 0. Bits are only
        // ever set, which relies on the frame starting as zeros.
        auto put = [&](int value, int count) {
            for (; count-- > 0; bit++)
                frame[bit / 8] |= (value >> count & 1) << (7 - bit % 8);
        };
        // The one scale factor, followed by 12 samples of 8 bits for the one subband in use.
        // Twelve samples in each of 32 subbands make the 384 of a frame; the rest of the 136 bytes
        // stays zero.
        put(3, 6);
        for (int k = 0; k < 12; k++)
            put(0xC0, 8);
        file.Write(frame, sizeof frame);
    }
    return file;
}

Bytes Tagged(const Bytes& frames)
{
    Bytes file;
    // An ID3 size holds 7 bits per byte, so 0x2000 stands for 0x20 * 128 = 4096, the number of
    // zeros that follow. Read as a plain number it would be 8192 and reach beyond the first
    // frames.
    file.Text("ID3").Big(0x030000, 3).Big(0x2000).WriteZeros(4096);
    // The closing tag has a fixed size of 128 bytes: 3 letters and 125 zeros.
    file.Append(frames).Text("TAG").WriteZeros(125);
    return file;
}

// Version 2, with stamps and stuffing, and a packet of another stream in between.
Bytes MakeProgramStream(int streamCode)
{
    Bytes file, frames = MakeMPEG(20);
    // The pack header ends in 0xFA, whose lowest three bits count the stuffing bytes: 2, the
    // 0xFFFF after it.
    file.Big(0x1BA).Big(0x44000400).Big(0x04010001).Big(0x03FA, 2).Big(0xFFFF, 2);
    for (int i = 0; i < 20; i++) {
        // The packet of the other stream carries 0xFFFF, which looks like the start of an MPEG
        // frame. A reader that searches the raw bytes instead of following the packets can be
        // misled by it.
        file.Big(0x1E0).Big(2, 2).Big(0xFFFF, 2);
        // The packet length counts one frame of 136 bytes and 8 bytes before it: three of flags
        // and header size, whose last byte says 5, and the five of the time stamp.
        file.Big(0x100 + streamCode).Big(136 + 8, 2).Big(0x808005, 3).Big(0x21000100).Big(1, 1);
        file.Write(frames.GetBuffer().GetData() + 136 * i, 136);
    }
    return file.Big(0x1B9);
}

// Turns a refusal into false. Only OxException counts as one; anything else that is thrown passes
// through and fails the test.
bool TryRead(Reader read, Bytes& file, OxAudioSample& sample)
{
    file.Seek(0, OxStream::FromStart);
    try {
        read(sample, file);
        return true;
    } catch (const OxException&) {
        return false;
    }
}

// Takes the file by value, so that temporaries and const loop variables can be passed, and lets
// exceptions through for EXPECT_THROW.
void ReadBack(Reader read, Bytes file, OxAudioSample& sample)
{
    file.Seek(0, OxStream::FromStart);
    read(sample, file);
}
} // namespace

TEST(AudioFile, ReadsUncompressedSamples)
{
    Bytes data24, data16, data8, floats;
    // With two channels of 3 bytes, the first 6 bytes are one frame and the last 4 an incomplete
    // one that must be dropped, hence a length of 1. 0x800001 is -0x7FFFFF in 24 bits.
    data24.Little(0x7FFFFF, 3).Little(0x800001, 3).Little(0, 4);
    data16.Big(0x7FFF, 2).Big(0x8001, 2);
    // 8-bit AIFF samples are signed: 0x7F is 127 and 0x81 is -127.
    data8.Big(0x7F81, 2);
    // The NAN has to arrive as 0, the last value expected of both float cases.
    float values[] = {0.25f, NAN};
    floats.Write(values, 8);
    struct {
        Reader read;
        Bytes file;
        int channels, length;
        float first, last; // of the first and last channel
    } cases[] = {{ReadKAFFile, MakeKAF(), 2, 3, 1, 0},
                 {ReadWAVFile, MakeWAV(1, 2, 24, data24), 2, 1, 1, -1},
                 {ReadWAVFile, MakeWAV(3, 1, 32, floats), 1, 2, 0.25f, 0},
                 {ReadWAVFile, MakeWAV(0xFFFE, 2, 24, data24, 1), 2, 1, 1, -1},
                 {ReadWAVFile, MakeWAV(0xFFFE, 1, 32, floats, 3), 1, 2, 0.25f, 0},
                 {ReadAIFFFile, MakeAIFF(16, data16), 1, 2, 1, -1},
                 {ReadAIFFFile, MakeAIFF(8, data8), 1, 2, 1, -1}};
    for (auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        OxAudioSample sample;
        ReadBack(test.read, test.file, sample);
        EXPECT_EQ(sample.SampleRate, test.read == ReadKAFFile ? 48000 : 44100);
        ASSERT_EQ(sample.ChannelCount, test.channels);
        ASSERT_EQ(sample.Length, test.length);
        // The tolerance leaves room for scaling by 127 or by 128, as 127 / 128 is 0.992.
        EXPECT_NEAR(sample.Channels[0][0], test.first, 0.01);
        EXPECT_NEAR(sample.Channels[test.channels - 1][test.length - 1], test.last, 0.01);
    }
}

TEST(AudioFile, ReadsFLACOfAnyDepth)
{
    // 12 and 20 bits don't fill whole bytes, so the scale must follow the bit depth and not the
    // storage size.
    for (int bits : {8, 12, 16, 20, 24}) {
        OxAudioSample sample;
        ReadBack(ReadFLACFile, MakeFLAC(bits, 44100), sample);
        ASSERT_EQ(sample.Length, 5000);
        EXPECT_EQ(sample.BitDepth, bits);
        EXPECT_NEAR(sample.Channels[0][0], 0.5, 1e-6);
        EXPECT_NEAR(sample.Channels[1][4999], -0.5, 1e-6);
    }
    OxAudioSample sample;
    // The same sound at 8000 Hz has to be refused, although the encoder accepts it.
    EXPECT_THROW(ReadBack(ReadFLACFile, MakeFLAC(16, 8000), sample), OxException);
    Bytes damaged = MakeFLAC(16, 44100);
    // The offset is 4 bytes of signature, 4 of block header and 18 of stream information. Zeroing
    // the first 4 bytes of the checksum leaves all samples decodable, so the error can only come
    // from comparing it.
    damaged.Seek(26, OxStream::FromStart); // the checksum of the sound
    damaged.Little(0);
    EXPECT_THROW(ReadBack(ReadFLACFile, damaged, sample), OxException);
}

TEST(AudioFile, FindsMPEGFramesInTheirContainers)
{
    Bytes frames = MakeMPEG(20);
    OxAudioSample plain;
    ReadBack(ReadMPEGAudioFile, frames, plain);
    ASSERT_EQ(plain.Length, 20 * 384);
    EXPECT_EQ(plain.ChannelCount, 1);
    // Shows that the frames decode to a real signal; without it the comparisons below would also
    // pass on silence. Sample 4000 lies in the eleventh frame, well after the filters have
    // started.
    EXPECT_GT(std::fabs(plain.Channels[0][4000]), 0.1);

    for (const Bytes& file : {Tagged(frames), MakeWAV(0x55, 1, 0, frames), MakeProgramStream(0xC0)}) {
        OxAudioSample sample;
        ReadBack(ReadMPEGAudioFile, file, sample);
        ASSERT_EQ(sample.Length, plain.Length);
        // The containers hold the same frames, so the output must match bit for bit, without a
        // tolerance.
        EXPECT_EQ(memcmp(sample.Channels[0], plain.Channels[0], plain.Length * sizeof(float)), 0);
    }
    // The same packets under another stream code give no sound to read.
    EXPECT_THROW(ReadBack(ReadMPEGAudioFile, MakeProgramStream(0xC1), plain), OxException);
}

TEST(AudioFile, PassesOverWhatIsNoMPEGFrame)
{
    // Two runs of 20 frames with 5000 zeros between them and a tag and more zeros at the end. The
    // reader has to find the second run again.
    Bytes frames = MakeMPEG(20), file = frames;
    file.WriteZeros(5000);
    file.Append(frames).Text("APETAGEX").WriteZeros(5000);
    OxAudioSample sample;
    ReadBack(ReadMPEGAudioFile, file, sample);
    // One of the 40 frames may be lost when the reader picks up the second run.
    EXPECT_GE(sample.Length, 39 * 384);
}

// 250 samples of a sine of 16 samples, as lame compresses them: at 8 kHz to 8 kbit/s.
TEST(AudioFile, ReadsMP3)
{
    // clang-format off
    constexpr uint8_t Data[] = {
        0xFF, 0xE3, 0x18, 0xC4, 0x00, 0x0A, 0x40, 0x02, 0xF5, 0xB9, 0x43, 0x00, 0x02, 0xFF, 0xC1, 0x06, 0xDB, 0x00,
        0x01, 0xF0, 0x7C, 0x1F, 0x7C, 0xA0, 0x20, 0x18, 0xC1, 0xF0, 0x7D, 0xF1, 0x06, 0x5C, 0x10, 0x0C, 0x6E, 0x58,
        0x3E, 0xFF, 0xF9, 0x40, 0xFF, 0x07, 0x0E, 0x65, 0x01, 0xFE, 0x04, 0x39, 0xA0, 0x3F, 0xC0, 0x8E, 0xEF, 0xE8,
        0x48, 0xC8, 0xC9, 0x13, 0x25, 0x9E, 0x31, 0xF3, 0x12, 0x89, 0xB1, 0x34, 0xC5, 0xE3, 0x22, 0x7B, 0xC8, 0x71,
        0xFF, 0xE3, 0x18, 0xC4, 0x12, 0x10, 0x60, 0xFE, 0xCC, 0x01, 0x92, 0x98, 0x00, 0x3A, 0x29, 0x10, 0x94, 0x91,
        0xAE, 0x29, 0x11, 0xA3, 0xE0, 0x37, 0x91, 0x61, 0x20, 0x27, 0x0D, 0x8B, 0xD1, 0xC9, 0x27, 0x09, 0x93, 0x03,
        0xFF, 0xA6, 0xC8, 0xA0, 0xE9, 0x2E, 0x64, 0x05, 0x12, 0xB0, 0xF7, 0x43, 0x3A, 0xC7, 0x82, 0x24, 0x58, 0xEF,
        0xFD, 0x63, 0x12, 0xD6, 0xFF, 0xFE, 0xA5, 0x58, 0x20, 0x00, 0xEA, 0xCE, 0xC1, 0x53, 0xA0, 0xD3, 0xC1, 0x67,
        0xFF, 0xE3, 0x18, 0xC4, 0x0B, 0x0B, 0x58, 0x05, 0xA8, 0x15, 0xC0, 0x00, 0x00, 0xE9, 0x2C, 0xF1, 0x2B, 0x8A,
        0x82, 0xA5, 0x83, 0xA5, 0x43, 0xBF, 0xE5, 0x5C, 0x22, 0xFF, 0xFF, 0xF6, 0xCF, 0x44, 0x4F, 0x12, 0xFF, 0xF0,
        0xEC, 0xEC, 0xAD, 0x3F, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF, 0xFD, 0x72, 0xCA, 0x4C, 0x41, 0x4D, 0x45, 0x33, 0x2E,
        0x31, 0x30, 0x30, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA, 0xAA,
    };
    // clang-format on
    Bytes file;
    // The data is three frames of 72 bytes: 576 samples at 8 kHz last 0.072 s, which is 72 bytes
    // at 8 kbit/s.
    file.Write(Data, sizeof Data);
    OxAudioSample sample;
    ReadBack(ReadMPEGAudioFile, file, sample);
    ASSERT_EQ(sample.Length, 3 * 576);
    EXPECT_EQ(sample.SampleRate, 8000);
    constexpr int Delay = 576 + 529; // of encoder and decoder
    // Leaves out 20 samples at either end of the 250, where the sine starts and stops abruptly.
    // The wide tolerance allows for the loss at this low bit rate.
    for (int i = 20; i < 230; i++)
        ASSERT_NEAR(sample.Channels[0][Delay + i], 0.5 * std::sin(i * M_PI / 8), 0.1) << i;
}

// Each proper prefix of a valid file, from no bytes to all but the last, must raise an OxException
// and not return a shorter sample. The cases leave out MPEG, whose frames stand on their own.
TEST(AudioFile, RefusesWhatIsCutShort)
{
    Bytes data;
    data.Big(0x7FFF7FFF);
    struct {
        Reader read;
        Bytes file;
    } cases[] = {{ReadKAFFile, MakeKAF()},
                 {ReadWAVFile, MakeWAV(1, 1, 16, data)},
                 {ReadAIFFFile, MakeAIFF(16, data)},
                 {ReadFLACFile, MakeFLAC(16, 44100)}};
    for (auto& test : cases)
        for (int length = 0; length < test.file.GetSize(); length++) {
            Bytes part;
            part.Write(test.file.GetBuffer().GetData(), length);
            OxAudioSample sample;
            ASSERT_FALSE(TryRead(test.read, part, sample)) << &test - cases << " " << length;
        }
}

TEST(AudioFile, SurvivesHostileHeaders)
{
    // The values written below matter in both byte orders: 0x80 is stored as 80 00 00 00, which a
    // big-endian reader takes for 0x80000000, and 0xF0FFFFFF becomes 0xFFFFFFF0, or -16.
    Bytes data;
    data.Big(0x7FFF7FFF);
    struct {
        Reader read;
        Bytes file;
    } cases[] = {{ReadKAFFile, MakeKAF()},           {ReadWAVFile, MakeWAV(1, 1, 16, data)},
                 {ReadAIFFFile, MakeAIFF(16, data)}, {ReadFLACFile, MakeFLAC(16, 44100)},
                 {ReadMPEGAudioFile, MakeMPEG(4)},   {ReadMPEGAudioFile, MakeProgramStream(0xC0)}};
    for (auto& test : cases)
        for (int offset = 0; offset < 100 && offset + 4 < test.file.GetSize(); offset++)
            for (uint32_t value : {0u, 0xFFFFFFFFu, 0x7FFFFFFFu, 0x80000000u, 0x80u, 0xF0FFFFFFu}) {
                // Starts from the intact file each time, so that one field at a time is changed
                // and a failure can be traced to its offset and value.
                Bytes file = test.file;
                file.Seek(offset, OxStream::FromStart);
                file.Little(value);
                OxAudioSample sample;
                bool loads = TryRead(test.read, file, sample);
                // A changed header may be refused or may load, but a bogus length must not lead to
                // a huge sample; the intact files give at most 10000 values. The product is taken
                // in 64 bits because it could overflow an int.
                ASSERT_TRUE(!loads || (int64_t)sample.Length * sample.ChannelCount <= 100000)
                    << &test - cases << ' ' << offset << ' ' << value << ' ' << sample.Length;
            }
}

TEST(AudioFile, IsOpenedByNameOrContent)
{
    // A writable array, since mkdtemp puts the real name in place of the X's.
    char folder[] = "/tmp/audiofileXXXXXX";
    ASSERT_TRUE(mkdtemp(folder));
    auto save = [&](const char* name, Bytes contents) {
        OxString path = OxString::FromChars(folder) + "/" + name;
        OxStdFileStream::Save(path, contents);
        return path;
    };
    Bytes data, oneByte;
    data.Big(0x7FFF7FFF);
    // One byte is less than a 16-bit frame, so the file is well formed but holds no sample.
    oneByte.Little(1, 1);
    OxAudioSample sample;
    // The extension is recognized in capitals too.
    OpenAudioFile(sample, save("Loop.WAV", MakeWAV(1, 1, 16, data)));
    EXPECT_EQ(sample.Length, 2);
    // This extension says nothing, so the format has to be found from the content. The 4 bytes are
    // one frame in stereo.
    OpenAudioFile(sample, save("take.dat", MakeWAV(1, 2, 16, data)));
    EXPECT_EQ(sample.Length, 1);
    OpenAudioFile(sample, save("song.aiff", MakeAIFF(16, data)));
    EXPECT_EQ(sample.Length, 2);

    // The second case shows that a known extension wins over the content: a WAV named .aifc goes
    // to the AIFF reader and fails there. The third has neither a usable name nor known content.
    struct {
        OxString path, message;
    } faults[] = {{save("short.wav", MakeWAV(1, 1, 16, oneByte)), "Empty audio file."},
                  {save("song.aifc", MakeWAV(1, 1, 16, data)),
                   "Invalid file contents. The stream is not an AIFF standard file."},
                  {save("noise", data), "Unknown audio format " + OxString::FromChars(folder) + "/noise."}};
    for (const auto& fault : faults)
        try {
            OpenAudioFile(sample, fault.path);
            // Reached only if the file opened; without it a missing exception would go unnoticed.
            ADD_FAILURE() << "no exception";
        } catch (const OxException& exception) {
            EXPECT_EQ(exception.message, fault.message);
        }
    std::filesystem::remove_all(folder);
}
