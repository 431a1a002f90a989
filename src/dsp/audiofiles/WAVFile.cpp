/*
 * Loads WAV files of integer or float samples. ReadWAVHeader goes from chunk to chunk, filling the
 * header from the format chunk, until it meets the data chunk; the format must therefore come
 * first. The samples are then read as a whole and converted by ImportPCM according to that header.
 */
#include "dsp/audiofiles/AudioFile.h"
#include "dsp/audiofiles/FileContents.h"

#include <cmath>

using namespace FileContents;

namespace {
struct Header {
    bool isFloat = false;
    int channels = 0, bits = 0;
    int sampleRate = 0;
    int64_t dataLength = 0;
};

uint32_t ReadLength(OxStream& stream, const char* error)
{
    uint8_t bytes[4];
    Read(stream, bytes, 4, error);
    return GetLittle32(bytes);
}

void ReadFormat(OxStream& stream, Header& header)
{
    static constexpr char Missing[] = "No format chunk found.";
    constexpr uint32_t Shortest = 16, Extended = 26; // with the tag of the samples behind the usual fields
    uint8_t format[Extended];
    uint32_t length = ReadLength(stream, Missing);
    if (length < Shortest)
        OxThrowInvalidFile(Missing);
    Read(stream, format, Shortest, Missing);
    uint32_t tag = GetLittle16(format), done = Shortest;
    // The extended format carries the real tag 24 bytes in, so ten more bytes are read to reach
    // it, and it replaces the first one.
    if (tag == 0xFFFE && length >= Extended) {
        Read(stream, format + Shortest, Extended - Shortest, Missing);
        tag = GetLittle16(format + 24);
        done = Extended;
    }
    if (tag != 1 && tag != 3)
        OxThrowInvalidFile("Invalid WAVE file format tag contents.");
    header.isFloat = tag == 3;
    header.channels = (int)GetLittle16(format + 2);
    header.sampleRate = (int)GetLittle32(format + 4);
    header.bits = (int)GetLittle16(format + 14);
    // Passes over what the chunk holds beyond the fields read: 14 bytes of an extended one of 40.
    stream.Seek(length - (int64_t)done, OxStream::FromCurrent);
}

// Leaves the stream at the first sample.
Header ReadWAVHeader(OxStream& stream)
{
    uint8_t riff[12];
    Read(stream, riff, sizeof riff, "No WAVE header found.");
    if (!HasTag(riff, "RIFF"))
        OxThrowInvalidFile("The stream is not a RIFF standard file.");
    if (!HasTag(riff + 8, "WAVE"))
        OxThrowInvalidFile("Not a WAVE file.");

    Header header;
    for (;;) {
        char identifier[4];
        Read(stream, identifier, 4, "No chunk identifier found.");
        if (HasTag(identifier, "fmt ")) {
            ReadFormat(stream, header);
        } else if (HasTag(identifier, "data")) {
            // As a signed number, a length of 2 GB or more turns negative and is refused below.
            header.dataLength = (int32_t)ReadLength(stream, "No data chunk length found.");
            if (header.dataLength <= 0)
                OxThrowInvalidFile("Invalid data chunk length.");
            return header;
        } else {
            // Kept in 64 bits so that adding the padding byte of an odd length can't wrap around.
            int64_t length = ReadLength(stream, "No unknown chunk length found.");
            stream.Seek(length + (length & 1), OxStream::FromCurrent);
        }
    }
}

void SilenceInvalidSamples(OxAudioSample& sample)
{
    for (int c = 0; c < sample.ChannelCount; c++)
        for (int i = 0; i < sample.Length; i++)
            if (!std::isfinite(sample.Channels[c][i]))
                sample.Channels[c][i] = 0;
}
} // namespace

void ReadWAVFile(OxAudioSample& sample, OxStream& stream)
{
    sample.Free();
    Header header = ReadWAVHeader(stream);
    // Still 0 when the data chunk came before any format chunk; a rate of 2^31 or more has turned
    // negative.
    if (header.sampleRate <= 0)
        OxThrowInvalidFile("Invalid sample rate.");
    OxByteBufferRef data = ReadBytes(stream, header.dataLength, "Could not load WAV samples.");
    sample.SampleRate = header.sampleRate;
    sample.BitDepth = header.bits;
    sample.IsFloat = header.isFloat;
    sample.ImportPCM(data.GetData(), data.GetSize(), header.bits, header.channels, header.isFloat);
    // Integer samples can't be NaN or infinite, so only float files need this pass.
    if (header.isFloat)
        SilenceInvalidSamples(sample);
}
