#pragma once

// Turns the jump where a signal restarts into a ramp of a second, which leads from where the signal was
// heading to where it is.
class OxDeclicker {
public:
    void Reset(double sampleRate);
    void Restart() { restarted = true; } // the next value doesn't continue the last one
    bool IsIdle() const { return !restarted && remaining <= 0; }
    void Process(float* values, int count);

private:
    int length = 44100; // samples
    int remaining = 0;
    bool restarted = false;
    float offset = 0, step = 0;
    float last = 0, secondLast = 0; // previous samples of the output
};
