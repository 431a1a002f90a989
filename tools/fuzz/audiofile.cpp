/*
 * Loads a sound with one of five readers and then reads all its samples; empty input has no byte
 * to choose with and ends at once.
 */
#include "dsp/audiofiles/AudioFile.h"
#include "core/MemoryStream.h"

// The first byte chooses the format.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    constexpr void (*readers[])(OxAudioSample&, OxStream&) = {ReadKAFFile, ReadWAVFile, ReadAIFFFile,
                                                              ReadMPEGAudioFile, ReadFLACFile};
    if (size == 0)
        return 0;
    OxMemoryStream stream;
    stream.SetData(data + 1, (int)size - 1);
    OxAudioSample sample;
    try {
        readers[data[0] % 5](sample, stream);
    } catch (const OxException&) {
        return 0;
    }
    // Whatever loads can be played.
    float sum = 0;
    // Index -1 and index Length are read too, so a channel must have a readable sample on either
    // side.
    for (int c = 0; c < sample.ChannelCount; c++)
        for (int i = -1; i <= sample.Length && sample.Length; i++)
            sum += sample.Channels[c][i];
    // Using the sum keeps the compiler from dropping the reads.
    return sum == 0.12345f;
}
