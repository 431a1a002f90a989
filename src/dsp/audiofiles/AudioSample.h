#pragma once

#include "core/Object.h"

// Sound in memory: up to 8 channels of floats. Before the first and behind the last sample of each channel
// lies a readable 0.
class OxAudioSample : public OxObject {
public:
    static constexpr int MaxChannels = 8;

    OxAudioSample() = default;
    OxAudioSample(const OxAudioSample&) = delete;
    OxAudioSample& operator=(const OxAudioSample&) = delete;
    ~OxAudioSample() override { Free(); }

    void Free();
    void Resize(int channelCount, int length); // keeps the samples when the shape is the same
    void Prepare(int channelCount, double sampleRate, int length, bool clear);
    void CopyFrom(const OxAudioSample& source); // all but the file name

    // Interleaved little-endian samples of 8, 16, 24 or 32 bits; an incomplete last frame is dropped.
    void ImportPCM(const void* data, int byteCount, int bitsPerSample, int channelCount, bool isFloat);

    float* Channels[MaxChannels] = {};
    int ChannelCount = 1;
    int Length = 0; // samples per channel
    double SampleRate = 44100;
    float Peak = 0;    // full scale as the file tells it, or 0
    int BitDepth = 16; // bits per sample in the source
    bool IsFloat = true;
    OxString FileName;

    bool ExternalBuffers = false; // the channels lie in memory of others, which stays when they are freed
    bool ForceReallocate = false; // the next Resize takes new memory, also for the same shape
};
