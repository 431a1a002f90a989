/*
 * Feeds a sound to the plug-in block by block and collects the output, including the tail after
 * the input ends. The output is written straight into the result, whose end moves on with each
 * sample that is loud enough. At last the result is cut there and the latency is removed from its
 * start.
 */
#include "host/Render.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <unistd.h>

static void ShowProgress(int done, int total)
{
    static int shown = -1;
    int percent = int(100.0 * done / total);
    // Prints only when the number changes, and nothing when stderr goes to a file or pipe.
    if (percent == shown || !isatty(STDERR_FILENO))
        return;
    shown = percent;
    std::fprintf(stderr, "\r%3d %%%s", percent, done == total ? "\r     \r" : "");
}

Sound Render(Host& host, const Sound& sound, int block)
{
    constexpr double LongestTail = 30, Pause = 1; // seconds; quiet for longer than a pause is the end
    constexpr float Quiet = 3e-5f;
    int frames = sound.GetFrameCount(), latency = host.GetLatency();
    // The latency delays the last input frame, so at least that much more has to run. The tail
    // adds 30 seconds at most.
    int least = frames + latency, most = least + int(LongestTail * sound.sampleRate);
    std::vector<std::vector<float>> inputs(host.GetInputCount(), std::vector<float>(block));
    std::vector<float*> inputPointers, outputPointers(host.GetOutputCount());
    for (auto& input : inputs)
        inputPointers.push_back(input.data());

    Sound result{sound.sampleRate, sound.bits, sound.isFloat, {}};
    // A block more, since the last one starts before the limit but may reach beyond it.
    result.channels.assign(outputPointers.size(), std::vector<float>(most + block));
    int end = least;
    // Goes on for a second after the last loud sample. An echo within that pause moves the end and
    // so prolongs the loop.
    for (int start = 0; start < std::min(most, end + int(Pause * sound.sampleRate)); start += block) {
        // Inputs beyond the first two and beyond the sound's channels, such as a side-chain, keep
        // the zeros they were made with.
        for (size_t c = 0; c < inputs.size() && c < std::max<size_t>(2, sound.channels.size()); c++) {
            const auto& channel = sound.channels[std::min(c, sound.channels.size() - 1)]; // mono to both
            for (int i = 0; i < block; i++)
                inputs[c][i] = start + i < frames ? channel[start + i] : 0;
        }
        for (size_t c = 0; c < outputPointers.size(); c++)
            outputPointers[c] = result.channels[c].data() + start;
        host.Process(inputPointers.data(), outputPointers.data(), block);
        for (const float* output : outputPointers)
            for (int i = 0; i < block; i++)
                if (std::abs(output[i]) > Quiet)
                    end = std::max(end, std::min(start + i + 1, most));
        ShowProgress(std::min(start + block, least), least);
    }
    for (auto& channel : result.channels) {
        // Cut at the end first, as that position still counts the latency. At least the input's
        // length remains.
        channel.resize(end);
        channel.erase(channel.begin(), channel.begin() + latency);
    }
    return result;
}
