#pragma once

#include "host/Host.h"

#include <functional>
#include <random>
#include <stdexcept>

struct Failure : std::runtime_error {
    using runtime_error::runtime_error;
};

inline void Expect(bool holds, const std::string& otherwise)
{
    if (!holds)
        throw Failure(otherwise);
}

// For what comes about a moment later, however busy the machine is. `pass` lets some time go by.
void Await(const std::function<bool()>& holds, const std::string& otherwise,
           const std::function<void()>& pass = nullptr);

// Uses a plug-in again and again, and expects that nothing remains of it when it has been let go.
void ExpectNoTrace(const std::string& plugin, int times, const std::function<void()>& use);
int CountOpenFiles();

// Runs checks one by one and prints a line for each.
class Report {
public:
    explicit Report(std::string only) : only(std::move(only)) {}

    // A check throws when the plug-in fails it, and may answer with a remark.
    void Check(const char* name, const std::function<std::string()>& check);
    int Finish() const; // prints the sum; the program's exit code

private:
    std::string only; // checks whose names hold this text
    int passed = 0;
    int failed = 0;
};

void RunCommonChecks(Report& report, const std::string& plugin);
void RunEditorChecks(Report& report, const std::string& plugin);
void RunVst2Checks(Report& report, const std::string& plugin);
void RunVst3Checks(Report& report, const std::string& plugin);

// Feeds a plug-in and looks at all that comes back.
class Player {
public:
    Player(Host& host, double sampleRate, int maxFrames, bool sideChain = false);

    void FillNoise(float level);
    void Fill(float value);
    void Play(int frames, std::span<const MidiMessage> midi = {}); // throws Failure
    void PlayNoise(int frames, float level = 0.5f);                // in full blocks

    float GetPeak() const { return peak; } // of the last block
    std::vector<std::vector<float>> inputs;
    std::vector<std::vector<float>> outputs;

private:
    void CheckOutputs(int frames);

    Host& host;
    int maxFrames;
    std::vector<float*> inputPointers;
    std::vector<float*> outputPointers;
    std::vector<std::vector<float>> copies;
    std::minstd_rand random;
    float peak = 0;
};
