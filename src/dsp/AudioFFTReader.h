#pragma once

#include "dsp/RealFFT.h"
#include "dsp/SignalWindow.h"

#include <cstdint>
#include <memory>

// Collects a stream into overlapping frames and hands out the spectrum of each.
class OxAudioFFTReader : public OxObject {
public:
    OxAudioFFTReader();

    virtual void Prepare(); // call it after changing Size or Overlap
    void Restart();         // forgets what it has heard
    void Write(const float* source, int n);

    int Size = 4096;    // samples in a frame: a power of two, 2 to 32768
    double Overlap = 0; // the part of a frame that the next one repeats

protected:
    virtual void CompleteFrame(); // transforms it
    // The spectrum is laid out as OxRealFFT says, and may be changed.
    virtual void ProcessFrame(int size, float* spectrum);
    // How many frames ago the other one has heard what this one has just completed; -1 when it isn't there.
    int FindFrameIn(const OxAudioFFTReader& other, int mostFrames);
    float* TransformFrame(int framesAgo); // 0 or 1

    double overlapRatio = 0; // what Overlap became when rounded to samples
    int overlapSamples = 0;

private:
    void PrepareFrames();
    void StartFrame();

    // Only the memory of the lists counts.
    OxList<float> samples; // room for two frames, so that they seldom have to move
    int start = 0;         // where the frame begins in `samples`
    int lastStart = -1;    // where the frame before begins, which stays; -1: nowhere
    int filled = 0;        // samples of it
    int64_t position = 0;  // of the frame in all that was heard
    struct {
        const OxAudioFFTReader* reader = nullptr;
        int64_t distance = 0; // from here to the same samples there
        int64_t end = 0;
    } equal; // what has been found to be the same, and needn't be compared again
    OxList<float> spectrum;
    // Shared by all readers of this size, and there as long as one of them: hosts may exit while audio runs.
    std::shared_ptr<const OxSignalWindow> window;
    OxRealFFT fft;
};
