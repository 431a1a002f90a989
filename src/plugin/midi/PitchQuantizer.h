#pragma once

// Snaps a gliding pitch to the nearest note of a scale, and glides into it. Pitches are note numbers.
class OxPitchQuantizer {
public:
    void Update();                   // call it after each change of speed, smoothing or sample rate
    int Quantize(double note) const; // -1 when there is none
    void Process(double note, int samples);

    double Speed = 0.5, Smoothing = 0.5; // 0..1
    double SampleRate = 0;
    int CurrentNote = -1; // snapped to in the last block
    double InputNote = -1, OutputNote = -1;
    bool Scale[12] = {true, true, true, true, true, true,
                      true, true, true, true, true, true}; // the twelve notes, C first

private:
    double Blend = 0;            // part of the way into the note that is done
    double BlendStep = 1;        // per sample
    double Deviation = 0;        // smoothed distance to the note
    double SmoothingSamples = 0; // its time constant
};
