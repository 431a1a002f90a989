/*
 * Mixes a short piece in two channels: a saw chord for each bar, a kick on each beat, and noise
 * between the beats and on every second one. All parts are added to the same zeroed buffers at
 * fixed starts. The noise is seeded by its position, so each call gives the same sound.
 */
#include "host/DemoSound.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace {

constexpr double Rate = 48000;
constexpr int Beat = 24000; // 120 beats a minute
constexpr int Bar = 4 * Beat;

// Saw whose jump is rounded over two samples, so that it hardly aliases.
struct Saw {
    double step;
    double phase;

    double Next()
    {
        phase += step;
        phase -= std::floor(phase);
        double value = 2 * phase - 1;
        // The jump from 1 to -1 is bent within one step on either side. At phase 0 this adds 1 to
        // -1, which gives 0; just below phase 1 the other branch takes almost 1 from almost 1.
        if (phase < step)
            value += (1 - phase / step) * (1 - phase / step);
        else if (phase > 1 - step)
            value -= (1 - (1 - phase) / step) * (1 - (1 - phase) / step);
        return value;
    }
};

struct Noise {
    uint32_t state = 1;

    double Next()
    {
        state = state * 1664525 + 1013904223;
        return (int32_t)state / 2147483648.0;
    }
};

double GetFrequency(int note)
{
    // Note 69 is 440 Hz and 12 notes make an octave, so 57 gives 220 Hz.
    return 440 * std::exp2((note - 69) / 12.0);
}

void AddChord(Sound& sound, int start, const int (&notes)[4])
{
    for (int note : notes)
        for (int side = 0; side < 2; side++) {
            double detune = side ? 1.003 : 0.997;
            Saw saw{GetFrequency(note) * detune / Rate, note * 0.37 + side * 0.5};
            for (int i = 0; i < Bar; i++) {
                // Rises over 200 samples and falls over the last 2000, so that chords join without
                // a click.
                double fade = std::min({1.0, i / 200.0, (Bar - i) / 2000.0});
                sound.channels[side][start + i] += float(0.09 * fade * saw.Next());
            }
        }
}

void AddKick(Sound& sound, int start)
{
    double phase = 0;
    for (int i = 0; i < Beat; i++) {
        // The pitch falls from 195 towards 45 Hz. Adding up the phase keeps the sine continuous
        // meanwhile.
        phase += (45 + 150 * std::exp(-i / 1200.0)) / Rate;
        auto sample = float(0.45 * std::exp(-i / 5000.0) * std::sin(2 * std::numbers::pi * phase));
        for (auto& channel : sound.channels)
            channel[start + i] += sample;
    }
}

void AddNoise(Sound& sound, int start, double level, double length)
{
    // One generator runs on through both channels, so left and right differ.
    for (Noise noise{(uint32_t)start}; auto& channel : sound.channels) {
        double last = 0;
        for (int i = 0; i < Beat / 2; i++) {
            double next = noise.Next();
            channel[start + i] += float(level * std::exp(-i / length) * (next - last)); // bright
            last = next;
        }
    }
}

} // namespace

Sound MakeDemoSound()
{
    constexpr int Chords[4][4] = {{45, 57, 60, 64}, {41, 57, 60, 65}, {48, 55, 60, 64}, {43, 55, 59, 62}};
    Sound sound;
    sound.sampleRate = Rate;
    sound.channels.assign(2, std::vector<float>(4 * Bar));
    for (int i = 0; i < 4; i++)
        AddChord(sound, i * Bar, Chords[i]);
    for (int i = 0; i < 16; i++) {
        AddKick(sound, i * Beat);
        AddNoise(sound, i * Beat + Beat / 2, 0.05, 900);
        if (i % 2)
            AddNoise(sound, i * Beat, 0.12, 3000);
    }
    return sound;
}
