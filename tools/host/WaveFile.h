#pragma once

#include <string>
#include <vector>

// Sound in memory, and the files with 16, 24 or 32 bit integers or 32 bit floats that hold it.
struct Sound {
    double sampleRate = 48000;
    int bits = 24;
    bool isFloat = false;
    std::vector<std::vector<float>> channels;

    int GetFrameCount() const { return channels.empty() ? 0 : (int)channels[0].size(); }
};

Sound ReadWave(const std::string& path); // both throw std::runtime_error
void WriteWave(const std::string& path, const Sound& sound);
