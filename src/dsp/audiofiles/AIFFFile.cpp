/*
 * Walks the chunks of an AIFF stream, takes the format from COMM and imports the samples of SSND.
 * Everything in the file is big-endian, so the sample bytes are reversed in place before
 * ImportPCM, which expects little-endian data. The format travels from one chunk to the other in a
 * local Format, so COMM has effect only ahead of SSND. Reading ends with the sound; later chunks
 * are not looked at.
 */
#include "core/Rounding.h"
#include "dsp/audiofiles/AudioFile.h"
#include "dsp/audiofiles/FileContents.h"

#include <cmath>
#include <utility>

using namespace FileContents;

namespace {
struct Format {
    int channels, bits;
    double sampleRate;
};

// Big-endian IEEE 754 number of 80 bits.
double ConvertExtended(const uint8_t* bytes)
{
    int exponent = (int)GetBig16(bytes) & 0x7FFF;
    uint64_t mantissa = (uint64_t)GetBig32(bytes + 2) << 32 | GetBig32(bytes + 6);
    // The mantissa holds its leading 1 explicitly, with 63 bits behind it. For 44100 the exponent
    // is 16398 and the mantissa 44100 x 2^48, scaled by 2^(16398 - 16383 - 63) = 2^-48.
    double value = exponent == 0x7FFF ? INFINITY : std::ldexp((double)mantissa, exponent - 16383 - 63);
    return bytes[0] & 0x80 ? -value : value;
}

Format ReadCommonChunk(OxStream& stream, uint32_t size)
{
    uint8_t common[18]; // channels, frames, bits, sample rate
    stream.ReadExact(common, sizeof common);
    int64_t sampleRate = OxRoundHalfUp(ConvertExtended(common + 8));
    if (size < sizeof common || sampleRate <= 0 || sampleRate > INT32_MAX)
        OxThrowInvalidFile("Invalid sample rate.");
    // Skips what a longer chunk holds beyond the 18 bytes read, and the pad byte after an odd
    // size: size 18 moves by 0, size 19 by 2.
    stream.Seek((int64_t)size + (size & 1) - (int64_t)sizeof common, OxStream::FromCurrent);
    // Channels and bits may come out negative or odd here; Resize and ImportPCM reject such values
    // later.
    return {(int16_t)GetBig16(common), (int16_t)GetBig16(common + 6), (double)sampleRate};
}

// Into the form of interleaved samples that the container imports.
void SwapSampleBytes(uint8_t* data, int count, int bytesPerSample)
{
    // The count is in bytes. A single byte only has its sign bit flipped, so -128 becomes 0; with
    // 3 bytes the outer two change places and the middle one stays.
    if (bytesPerSample == 1)
        for (int i = 0; i < count; i++)
            data[i] ^= 0x80; // signed here, unsigned there
    else if (bytesPerSample > 1 && bytesPerSample <= 4)
        for (int i = 0; i + bytesPerSample <= count; i += bytesPerSample)
            for (int low = i, high = i + bytesPerSample - 1; low < high; low++, high--)
                std::swap(data[low], data[high]);
}

void ReadSoundChunk(OxAudioSample& sample, OxStream& stream, uint32_t size, const Format& format)
{
    uint8_t start[8]; // offset of the first sample, block size
    stream.ReadExact(start, sizeof start);
    uint32_t offset = GetBig32(start);
    stream.Seek(offset, OxStream::FromCurrent);
    // The chunk size includes the 8 bytes just read and the offset: size 1008 with offset 0 leaves
    // 1000 bytes of samples. The sum is done in 64 bits so that a large offset cannot wrap around.
    OxByteBufferRef data =
        ReadBytes(stream, (int64_t)size - offset - (int64_t)sizeof start, "Could not load AIFF samples.");
    SwapSampleBytes(data.GetWritableData(), data.GetSize(), format.bits / 8);
    sample.SampleRate = format.sampleRate;
    sample.BitDepth = format.bits;
    sample.IsFloat = false;
    sample.ImportPCM(data.GetData(), data.GetSize(), format.bits, format.channels, false);
}
} // namespace

void ReadAIFFFile(OxAudioSample& sample, OxStream& stream)
{
    sample.Free();
    uint8_t form[12];
    stream.ReadExact(form, sizeof form);
    if (!HasTag(form, "FORM") || !HasTag(form + 8, "AIFF"))
        OxThrowInvalidFile("The stream is not an AIFF standard file.");
    // Free keeps these fields, so they serve as the format if no COMM chunk comes before the
    // sound.
    Format format = {sample.ChannelCount, sample.BitDepth, sample.SampleRate};
    // Left only by the return at SSND or by an exception.
    for (;;) {
        uint8_t chunk[8];
        stream.ReadExact(chunk, sizeof chunk);
        uint32_t size = GetBig32(chunk + 4);
        if (HasTag(chunk, "SSND"))
            return ReadSoundChunk(sample, stream, size, format);
        if (HasTag(chunk, "COMM"))
            format = ReadCommonChunk(stream, size);
        else
            stream.Seek((int64_t)size + (size & 1), OxStream::FromCurrent);
    }
}
