#pragma once

#include "dsp/RealFFT.h"
#include "dsp/SignalWindow.h"

// Collects a stream into overlapping frames and hands out the spectrum of each.
class OxAudioFFTReader : public OxObject {
public:
    OxAudioFFTReader();

    virtual void Prepare(); // after Size or Overlap has changed
    void Write(const float* source, int n);

    int Size = 4096;    // of a frame: a power of two, 2 to 32768
    double Overlap = 0; // the part of a frame that the next one repeats

protected:
    virtual void CompleteFrame(); // transforms it
    // The spectrum is laid out as OxRealFFT says, and may be changed.
    virtual void ProcessFrame(int size, float* spectrum);
    // How many frames ago the other one has heard what this one has just completed; -1 when it isn't there.
    int FindFrameIn(const OxAudioFFTReader& other, int mostFrames) const;
    float* TransformFrame(int framesAgo); // 0 or 1

    double overlapRatio = 0; // after rounding to samples
    int overlapSamples = 0;

private:
    void PrepareFrames();
    void StartFrame();

    // Only the memory of the lists counts.
    OxList<float> samples; // room for two frames, so that they seldom have to move
    int start = 0;         // of the frame
    int lastStart = -1;    // of the one before, which stays
    int filled = 0;        // samples of it
    OxList<float> spectrum;
    const OxSignalWindow* window = nullptr; // shared by all readers of this size
    OxRealFFT fft;
};
