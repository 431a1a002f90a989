/*
 * Loads samples stored as 32-bit integers behind a fixed header, after checking that the file is
 * long enough for them, and scales them to floats block by block.
 */
#include "dsp/audiofiles/AudioFile.h"
#include "dsp/audiofiles/FileContents.h"

#include <algorithm>
#include <cmath>

using namespace FileContents;

namespace {
struct Header {
    char magic[4];
    uint8_t unused[32];
    int32_t sampleRate, channels, frames;
    float peak; // what the greatest integer stands for
    uint8_t unused2[8];
};
// The header is read straight from the file, so its fields must lie without padding: 4 + 32 + 12 +
// 4 + 8 bytes.
static_assert(sizeof(Header) == 60);

constexpr char TooShort[] = "Could not load samples.";

void ReadChannel(OxStream& stream, float* samples, int count, double scale)
{
    int32_t block[1024];
    while (count > 0) {
        int n = std::min(count, 1024);
        Read(stream, block, n * (int)sizeof(int32_t), TooShort);
        for (int i = 0; i < n; i++)
            samples[i] = float(block[i] * scale);
        samples += n;
        count -= n;
    }
}
} // namespace

// The samples follow channel after channel.
void ReadKAFFile(OxAudioSample& sample, OxStream& stream)
{
    sample.Free();
    Header header;
    Read(stream, &header, sizeof header, "No KAF header found.");
    if (!HasTag(header.magic, "KAF1") || header.sampleRate <= 0 || header.channels <= 0 ||
        header.frames <= 0 || !std::isfinite(header.peak))
        OxThrowInvalidFile("Invalid KAF header.");
    // Dividing avoids the overflow that multiplying the header's numbers could bring, and the test
    // precedes Prepare so that a false frame count allocates nothing. With 800 bytes left and 2
    // channels, 100 frames pass and 101 don't.
    if ((stream.GetSize() - stream.GetPosition()) / 4 / header.channels < header.frames)
        OxThrowInvalidFile(TooShort);

    sample.Prepare(header.channels, header.sampleRate, header.frames, true);
    sample.BitDepth = 32;
    sample.Peak = header.peak;
    for (int c = 0; c < sample.ChannelCount; c++)
        ReadChannel(stream, sample.Channels[c], sample.Length, header.peak / 2147483647.0);
}
