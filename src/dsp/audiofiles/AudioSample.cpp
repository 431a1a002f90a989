/*
 * Owns the channel memory of a sample and converts interleaved PCM into it. Changes of shape go
 * through Resize, which gives each channel its own block with a zero on either side; the channel
 * pointers stand one float inside these blocks, and Free steps back accordingly. Channels marked
 * as external are merely forgotten on Free.
 */
#include "dsp/audiofiles/AudioSample.h"

#include "dsp/ChannelBuffers.h"
#include "dsp/Vectors.h"

#include <cmath>
#include <cstdint>

namespace {
// Hands each sample's first byte to `read`.
template <class Read>
void Deinterleave(OxAudioSample& sample, const void* data, int bytesPerSample, Read read)
{
    // A frame holds one sample of each channel, so each channel starts c samples into the data and
    // advances by whole frames.
    int stride = bytesPerSample * sample.ChannelCount;
    for (int c = 0; c < sample.ChannelCount; c++) {
        const uint8_t* source = (const uint8_t*)data + c * bytesPerSample;
        for (int i = 0; i < sample.Length; i++, source += stride)
            sample.Channels[c][i] = float(read(source));
    }
}

template <class T>
T Get(const uint8_t* source)
{
    // Copying the bytes avoids a misaligned read, since the data may start at any address.
    T value;
    memcpy(&value, source, sizeof(value));
    return value;
}
} // namespace

void OxAudioSample::Free()
{
    // Goes over all slots, not just ChannelCount, so blocks left by an interrupted Resize are
    // released too. Channel count, rate and bit depth survive.
    for (float*& channel : Channels) {
        if (channel && !ExternalBuffers)
            OxFree(channel - 1);
        channel = nullptr;
    }
    Length = 0;
    ExternalBuffers = ForceReallocate = false;
}

void OxAudioSample::Resize(int channelCount, int length)
{
    // Tested before anything is released, so a refused shape leaves the sample as it was.
    if (channelCount < 1 || channelCount > MaxChannels || length < 0)
        throw OxException("Invalid audio format.");
    // External buffers of the same shape are kept as well, and later writes go into them. Straight
    // after Free, a length of 0 with the same channel count also returns here, with the channels
    // still null.
    if (channelCount == ChannelCount && length == Length && !ForceReallocate)
        return;
    Free();
    ChannelCount = channelCount;
    for (int c = 0; c < channelCount; c++) {
        // Two floats more than the length, for the zeros at both ends; widening first keeps the
        // sum from overflowing an int. The samples themselves are not initialised here.
        float* block = (float*)OxAllocate((size_t(length) + 2) * sizeof(float));
        block[0] = block[size_t(length) + 1] = 0;
        Channels[c] = block + 1;
    }
    // Set last, so that an exception while allocating leaves a length of 0.
    Length = length;
}

void OxAudioSample::Prepare(int channelCount, double sampleRate, int length, bool clear)
{
    SampleRate = sampleRate;
    Resize(channelCount, length);
    if (clear)
        for (int c = 0; c < ChannelCount; c++)
            ZeroVector(Channels[c], Length);
}

void OxAudioSample::CopyFrom(const OxAudioSample& source)
{
    if (this == &source)
        return;
    SampleRate = source.SampleRate;
    Peak = source.Peak;
    BitDepth = source.BitDepth;
    IsFloat = source.IsFloat;
    // Without this, Resize could keep external buffers of the same shape and the copy would
    // overwrite memory that belongs to others.
    if (ExternalBuffers)
        Free();
    Resize(source.ChannelCount, source.Length);
    for (int c = 0; c < ChannelCount; c++)
        CopyVector(Channels[c], source.Channels[c], Length);
}

void OxAudioSample::ImportPCM(const void* data, int byteCount, int bitsPerSample, int channelCount,
                              bool isFloat)
{
    int bytes = bitsPerSample / 8;
    if (bitsPerSample % 8 || bytes < 1 || bytes > 4)
        throw OxException("Invalid source bitrate.");
    // Whole frames only: 10 bytes of 16-bit stereo make 10 / 4 = 2. A channel count below 1 skips
    // the division and is then rejected by Resize.
    Resize(channelCount, channelCount > 0 ? byteCount / (channelCount * bytes) : 0);

    // The factors are floats near 1 / full scale.
    if (bytes == 1)
        Deinterleave(*this, data, 1, [](const uint8_t* s) { return (*s - 127) * 0.007874015718698502; });
    else if (bytes == 2)
        Deinterleave(*this, data, 2,
                     [](const uint8_t* s) { return Get<int16_t>(s) * 3.0518509447574615e-05; });
    else if (bytes == 3)
        Deinterleave(*this, data, 3, [](const uint8_t* s) {
            // Only the top byte is signed and carries the sign: FF FF FF gives -65536 + 65280 +
            // 255 = -1.
            return (int8_t(s[2]) * 65536 + s[1] * 256 + s[0]) * 1.1920930376163597e-07;
        });
    else if (isFloat)
        Deinterleave(*this, data, 4, Get<float>);
    else
        Deinterleave(*this, data, 4,
                     [](const uint8_t* s) { return Get<int32_t>(s) * 4.656613150633165e-10; });
}
