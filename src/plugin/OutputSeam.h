#pragma once

#include <atomic>

// Hides where the output doesn't continue what was heard: with other settings, and around a block that was
// lost.
class OxOutputSeam {
public:
    // Any thread that holds off the processing
    void Reset() { state = Fresh; } // nothing was heard before the next block
    void Restart();                 // the filters start from silence with the next block

    // Audio thread, for every block in this order
    void Begin(bool isLost);
    void FadeIn(float** inputs, int channelCount, int count); // starts filters from silence without a click
    void FadeOver(float** outputs, int channelCount, int count);

private:
    static constexpr int MaxChannels = 8;
    static constexpr int Length = 512; // samples

    static float GetShare(int position); // share of the new sound at a position of the fade

    enum State { Continuous, Restarted, Fresh };
    std::atomic<int> state = Fresh;
    bool wasLost = false;
    int inputPosition = Length, outputPosition = Length; // samples of each fade that are done
    float start[MaxChannels] = {}, last[MaxChannels] = {};
};
