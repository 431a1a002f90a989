#pragma once

#include <cstdio>
#include <vector>

// Plays through one of the system's players. Without one it takes as long, but nothing is heard.
class Speaker {
public:
    explicit Speaker(double sampleRate);
    Speaker(const Speaker&) = delete;
    ~Speaker();

    void Play(float* const* channels, int frames); // stereo; returns when there is room for more

private:
    double sampleRate;
    FILE* pipe = nullptr;
    std::vector<float> mixed;
};
