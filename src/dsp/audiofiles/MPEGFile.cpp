/*
 * Decodes MPEG audio through mpg123 into 16-bit samples. The first ten bytes decide how the frames
 * are reached: a program stream is unpacked into memory, a WAV file is narrowed to its data chunk,
 * and anything else loses its tags. Each way yields a Source, a window onto a stream, which the
 * decoder reads through two callbacks. The decoded bytes gather in memory and reach the sample
 * only when the decoder has come to the end without an error.
 */
#include "dsp/audiofiles/AudioFile.h"
#include "dsp/audiofiles/FileContents.h"
#include "dsp/audiofiles/MPEGProgramStream.h"

#include <algorithm>
#include <mpg123.h>

using namespace FileContents;

namespace {
// The part of a stream that holds the frames, as the decoder's file.
struct Source {
    OxStream& stream;
    int64_t begin, end;
    int64_t position = 0;
};

// Exceptions must not pass through the decoder, which is written in C.
mpg123_ssize_t ReadSource(void* handle, void* buffer, size_t length)
{
    Source& source = *(Source*)handle;
    int64_t rest = source.end - source.begin - source.position;
    return OxGuard(mpg123_ssize_t(-1), [&]() -> mpg123_ssize_t {
        // At the end of the window rest is 0, and a count of 0 tells the decoder that the file is
        // over.
        int count = source.stream.Read(buffer, (int)std::min<int64_t>({(int64_t)length, rest, INT32_MAX}));
        source.position += std::max(count, 0);
        return count;
    });
}

off_t SeekSource(void* handle, off_t offset, int origin)
{
    Source& source = *(Source*)handle;
    int64_t size = source.end - source.begin;
    int64_t base = origin == SEEK_SET ? 0 : origin == SEEK_CUR ? source.position : size;
    return OxGuard(off_t(-1), [&] {
        // The offset is limited before the base is added, so the sum can't overflow and stays
        // between 0 and size. With size 1000 and position 900, a seek by 200 from there ends at
        // 1000.
        source.position = std::clamp<int64_t>(offset, -base, size - base) + base;
        source.stream.Seek(source.begin + source.position, OxStream::FromStart);
        return (off_t)source.position;
    });
}

struct Decoder {
    Decoder() : handle(mpg123_new(nullptr, nullptr)) {}
    Decoder(const Decoder&) = delete;
    ~Decoder() { mpg123_delete(handle); }
    operator mpg123_handle*() const { return handle; }

    mpg123_handle* handle;
};

void Check(bool works, const char* error)
{
    if (!works)
        OxThrowInvalidFile(error);
}

void Decode(OxAudioSample& sample, Source source)
{
    static constexpr char CannotStart[] = "Error initializing MPEG decoder.";
    static constexpr char CannotDecode[] = "Error decompressing MPEG stream.";
    constexpr int BothModes = MPG123_MONO | MPG123_STEREO;
    Decoder decoder;
    long rate = 0;
    int channels = 0, encoding = 0;
    source.stream.Seek(source.begin, OxStream::FromStart);
    // The order matters: the formats are cleared before 16 bits are allowed at any rate, the
    // callbacks are set before the handle is opened, and only then can the format of the first
    // frame be asked for.
    Check(decoder.handle && mpg123_param(decoder, MPG123_ADD_FLAGS, MPG123_QUIET, 0) == MPG123_OK &&
              mpg123_format_none(decoder) == MPG123_OK &&
              mpg123_format2(decoder, 0, BothModes, MPG123_ENC_SIGNED_16) == MPG123_OK &&
              mpg123_replace_reader_handle(decoder, ReadSource, SeekSource, nullptr) == MPG123_OK &&
              mpg123_open_handle(decoder, &source) == MPG123_OK &&
              mpg123_getformat(decoder, &rate, &channels, &encoding) == MPG123_OK,
          CannotStart);
    // Damaged places and tags behind the frames are passed over, however long they are.
    mpg123_param(decoder, MPG123_RESYNC_LIMIT, -1, 0);
    // Frames of another format are converted to that of the first.
    mpg123_format_none(decoder);
    Check(mpg123_format(decoder, rate, channels, MPG123_ENC_SIGNED_16) == MPG123_OK, CannotStart);

    OxMemoryStream samples;
    int status;
    do {
        uint8_t block[32768];
        size_t count = 0;
        status = mpg123_read(decoder, block, sizeof block, &count);
        // Written before the status is looked at, since the last call may bring samples too.
        samples.Write(block, (int)count);
        // At two bytes a sample, 2^28 samples are 2^29 bytes, which still fit the int passed to
        // ImportPCM.
        Check(samples.GetSize() <= MaxDecodedSamples * 2, CannotDecode);
    } while (status == MPG123_OK || status == MPG123_NEW_FORMAT);
    Check(status == MPG123_DONE, CannotDecode);

    sample.SampleRate = (double)rate;
    sample.BitDepth = 16;
    sample.ImportPCM(samples.GetBuffer().GetData(), (int)samples.GetSize(), 16, channels, true);
}

// The contents of the data chunk of a WAV file.
Source FindWAVData(OxStream& stream)
{
    static constexpr char Error[] = "Invalid MPEG header in WAVE file.";
    stream.Seek(12, OxStream::FromStart);
    for (;;) {
        uint8_t chunk[8];
        Read(stream, chunk, sizeof chunk, Error);
        int64_t length = GetLittle32(chunk + 4), begin = stream.GetPosition();
        if (HasTag(chunk, "data"))
            return {stream, begin, std::min(begin + length, stream.GetSize())};
        // Chunks are padded to an even length, so one of 7 bytes takes 8. Without a data chunk the
        // loop ends when Read throws.
        stream.Seek(length + (length & 1), OxStream::FromCurrent);
    }
}

// All but the tags before and behind the frames. The decoder itself finds the first frame.
Source FindFrames(OxStream& stream, const uint8_t* start)
{
    int64_t begin = 0, end = stream.GetSize();
    // INFO has a head of eight bytes with a plain length. ID3 has one of ten, with seven bits of
    // the length in each of the last four, so 0, 0, 2, 1 means 2 * 128 + 1 = 257 and the frames
    // begin at 267.
    if (HasTag(start, "INFO"))
        begin = 8 + (int64_t)GetBig32(start + 4);
    else if (HasTag(start, "ID3"))
        begin = 10 + (start[6] << 21) + (start[7] << 14) + (start[8] << 7) + start[9];
    // A length beyond the file leaves an empty window.
    begin = std::min(begin, end);
    if (end - begin >= 128) {
        char tag[3];
        stream.Seek(end - 128, OxStream::FromStart);
        if (stream.Read(tag, 3) == 3 && HasTag(tag, "TAG"))
            end -= 128;
    }
    return {stream, begin, end};
}
} // namespace

void ReadMPEGAudioFile(OxAudioSample& sample, OxStream& stream)
{
    sample.Free();
    // Zeroed because a short file may fill only part of it.
    uint8_t start[10] = {};
    stream.Read(start, sizeof start);
    if (GetBig32(start) == 0x1BA) {
        OxMemoryStream audio;
        stream.Seek(0, OxStream::FromStart);
        ReadProgramStreamAudio(stream, audio);
        Check(audio.GetSize() > 0, "MPEG stream header error.");
        Decode(sample, {audio, 0, audio.GetSize()});
    } else if (HasTag(start, "RIFF")) {
        Decode(sample, FindWAVData(stream));
    } else {
        Decode(sample, FindFrames(stream, start));
    }
}
