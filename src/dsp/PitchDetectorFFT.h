#pragma once

#include "dsp/AudioFFTReader.h"
#include "dsp/PitchFFTBase.h"

// Follows the pitch of one voice.
class OxPitchDetectorFFT : public OxAudioFFTReader, public OxPitchFFTBase<4096> {
public:
    OxPitchDetectorFFT();

    void Prepare() override;
    void SetSampleRate(double rate); // starts again
    double GetPitch() const { return pitch; }
    void UpdateTimes(); // call it after changing the hold time or the smoothing; the pitch goes on as it was

    // Another one that often hears the same, and before this one: its work isn't done again. It may have one
    // itself.
    const OxPitchDetectorFFT* Twin = nullptr;

    // Call Prepare after a change of what isn't read for each frame.
    double SampleRate = 44100;
    double MinFrequency = 50, MaxFrequency = 2000; // Hz, others are ignored
    double Threshold = -1; // frames below it count as silence; relative to full scale, off at 0 and below
    double HoldTime = 0;   // seconds for which a new pitch must last
    double Smoothing = 1;  // 0 slow to 1 off

private:
    void CompleteFrame() override;
    void ProcessFrame(int size, float* spectrum) override;
    void FollowFrame();
    void UpdateFrameCount();
    void UpdateSmoothing();
    void SetPitch(double frequency);

    // Of the last frames, for twins that hear longer blocks after this one
    static constexpr unsigned KeptAnalyses = 16;
    Analysis kept[KeptAnalyses];
    unsigned frames = 0;           // analysed since the set-up
    bool isLastSpectrumOwn = true; // else it is made up for when it is needed

    double pitch = 0;     // Hz, 0 until something has been found
    double candidate = 0; // pitch of the last frame
    double smoothingStep = 0;
    bool smoothingOn = false;
    int holdFrames = 0;
    int countdown = 0;
};
