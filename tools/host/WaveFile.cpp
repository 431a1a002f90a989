/*
 * Converts between RIFF wave files and sound held as one vector of floats per channel. Reading
 * walks through the chunks, takes the sample layout from the format chunk and decodes the data
 * chunk that comes after it; writing builds the whole file in memory and stores it in one go.
 * Numbers are copied just as they lie in memory, so the code depends on a little-endian machine.
 */
#include "host/WaveFile.h"

#include "host/Files.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <stdexcept>

namespace {

using Bytes = std::vector<uint8_t>;

// Matches the first 16 bytes of a format chunk, field by field and without padding. It is copied
// to and from files as a block, so order and types must stay.
struct Format {
    uint16_t code = 0; // 1 integers, 3 floats
    uint16_t channelCount = 0;
    uint32_t sampleRate = 0;
    uint32_t bytesPerSecond = 0;
    uint16_t frameSize = 0;
    uint16_t bits = 0;
};

template <class T>
T Get(const uint8_t* bytes)
{
    // Copied rather than cast, since a value in a file can lie at an address that isn't aligned
    // for its type.
    T value;
    std::memcpy(&value, bytes, sizeof value);
    return value;
}

void Put(Bytes& bytes, const void* data, size_t size)
{
    bytes.insert(bytes.end(), (const uint8_t*)data, (const uint8_t*)data + size);
}

// The name must have four characters, and the size leaves out these 8 bytes of name and size.
void PutChunk(Bytes& bytes, const char* name, uint32_t size)
{
    Put(bytes, name, 4);
    Put(bytes, &size, 4);
}

float Decode(const uint8_t* sample, const Format& format)
{
    if (format.code == 3)
        return Get<float>(sample);
    int32_t value = 0; // aligned to the highest byte
    // This puts the sample's sign into the sign bit, and one divisor fits all widths. The 24 bit
    // value 0x400000 becomes 0x40000000, which is 0.5.
    std::memcpy((uint8_t*)&value + 4 - format.bits / 8, sample, format.bits / 8);
    return (float)(value / 2147483648.0);
}

void Encode(Bytes& bytes, float sample, const Sound& sound)
{
    if (sound.isFloat)
        return Put(bytes, &sample, 4);
    double scale = std::ldexp(1, sound.bits - 1);
    // There is one step less above zero than below: with 24 bits, 1.0 would be 8388608 and is held
    // at 8388607, while -1.0 fits. Louder samples are clipped instead of wrapping round.
    int32_t value = (int32_t)std::clamp(std::round(sample * scale), -scale, scale - 1);
    Put(bytes, &value, sound.bits / 8);
}

Format ParseFormat(const uint8_t* chunk, size_t size)
{
    Format format;
    // A chunk that is too short leaves the format at zeros, which the check of codes below
    // rejects.
    if (size >= sizeof format)
        std::memcpy(&format, chunk, sizeof format);
    // Here the code begins the sub-format at byte 24, after the 16 common bytes and 8 more, so 26
    // bytes are needed to read it.
    if (format.code == 0xFFFE && size >= 26) // extensible: the code follows
        format.code = Get<uint16_t>(chunk + 24);
    bool integers = format.code == 1 && (format.bits == 16 || format.bits == 24 || format.bits == 32);
    if (!integers && !(format.code == 3 && format.bits == 32))
        throw std::runtime_error("Only waves of 16, 24 or 32 bit integers or 32 bit floats can be read.");
    // DecodeAll divides by the channel count, so zero must not get past here.
    if (format.channelCount == 0 || format.sampleRate == 0)
        throw std::runtime_error("The wave's header is broken.");
    return format;
}

Sound DecodeAll(const uint8_t* data, size_t size, const Format& format)
{
    // Both divisions round down, which drops an incomplete last frame: 100 bytes of 24 bit stereo
    // give 33 samples and 16 frames.
    size_t width = format.bits / 8, frames = size / width / format.channelCount;
    Sound sound{(double)format.sampleRate, format.bits, format.code == 3, {}};
    sound.channels.assign(format.channelCount, std::vector<float>(frames));
    for (size_t i = 0; i < frames; i++)
        for (auto& channel : sound.channels) {
            channel[i] = Decode(data, format);
            data += width;
        }
    return sound;
}

} // namespace

Sound ReadWave(const std::string& path)
{
    Bytes bytes = ReadFile(path);
    if (bytes.size() < 12 || std::memcmp(bytes.data(), "RIFF", 4) || std::memcmp(bytes.data() + 8, "WAVE", 4))
        throw std::runtime_error(path + " is no wave file.");

    Format format;
    for (size_t at = 12; at + 8 <= bytes.size();) {
        const uint8_t* chunk = bytes.data() + at + 8;
        // A chunk that claims more than the file holds is cut at the file's end, so a truncated
        // recording still gives what it has.
        size_t size = std::min<size_t>(Get<uint32_t>(chunk - 4), bytes.size() - at - 8);
        if (!std::memcmp(chunk - 8, "fmt ", 4))
            format = ParseFormat(chunk, size);
        // Data can't be decoded before the format is known. A data chunk that comes first is
        // passed over like an unknown one.
        if (!std::memcmp(chunk - 8, "data", 4) && format.code)
            return DecodeAll(chunk, size, format);
        // Chunks start at even offsets, so an odd size has a padding byte after it: 5 bytes of
        // contents advance by 14.
        at += 8 + size + size % 2;
    }
    throw std::runtime_error(path + " holds no sound.");
}

void WriteWave(const std::string& path, const Sound& sound)
{
    Format format;
    format.code = sound.isFloat ? 3 : 1;
    format.channelCount = (uint16_t)sound.channels.size();
    format.sampleRate = (uint32_t)sound.sampleRate;
    format.bits = (uint16_t)sound.bits;
    format.frameSize = format.channelCount * format.bits / 8;
    format.bytesPerSecond = format.sampleRate * format.frameSize;
    uint32_t size = sound.GetFrameCount() * format.frameSize;

    Bytes bytes;
    // The headers take 44 bytes, and one more may be needed for padding.
    bytes.reserve(size + 45);
    // Counts everything after this size field, the padding included, whereas the data chunk's own
    // size leaves the padding out.
    PutChunk(bytes, "RIFF", 36 + size + size % 2);
    Put(bytes, "WAVE", 4);
    PutChunk(bytes, "fmt ", sizeof format);
    Put(bytes, &format, sizeof format);
    PutChunk(bytes, "data", size);
    // Channels are interleaved frame by frame. The count is that of the first channel, so the
    // others must be at least as long.
    for (int i = 0; i < sound.GetFrameCount(); i++)
        for (const auto& channel : sound.channels)
            Encode(bytes, channel[i], sound);
    if (size % 2)
        bytes.push_back(0);

    WriteFile(path, bytes);
}
