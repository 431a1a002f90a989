#include "dsp/PitchDetectorFFT.h"

#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

OxPitchDetectorFFT::OxPitchDetectorFFT()
{
    Overlap = 0.5;
    OxPitchDetectorFFT::Prepare();
}

void OxPitchDetectorFFT::Prepare()
{
    Size = std::min(Size, 4096);
    OxAudioFFTReader::Prepare();
    SetSampleRate(SampleRate);
}

void OxPitchDetectorFFT::SetSampleRate(double rate)
{
    SampleRate = rate;
    Countdown = 0;
    Pitch = Candidate = 0;
    UpdateTimes();
    Configure(1 / (1 - OverlapRatio), rate, Size);
}

void OxPitchDetectorFFT::UpdateTimes()
{
    UpdateFrameCount();
    UpdateSmoothing();
}

void OxPitchDetectorFFT::UpdateFrameCount()
{
    HoldFrames = int(std::floor(SampleRate / (Size - OverlapSamples) * HoldTime + 0.5));
}

void OxPitchDetectorFFT::UpdateSmoothing()
{
    SmoothingOn = Smoothing < 1;
    double s = Smoothing * Smoothing;
    SmoothingStep = (Size - OverlapSamples) / SampleRate * (20 * s * s + 0.01) * std::max(HoldFrames, 1);
}

void OxPitchDetectorFFT::SetPitch(double frequency)
{
    if (SmoothingOn && Pitch >= 1) {
        double change = std::clamp(std::log10(frequency / Pitch), -SmoothingStep, SmoothingStep);
        Pitch *= std::pow(10, change);
    } else {
        Pitch = frequency;
    }
}

void OxPitchDetectorFFT::CompleteFrame()
{
    for (const OxPitchDetectorFFT* twin = Twin; twin; twin = twin->Twin)
        if (SampleRate == twin->SampleRate && IsLastFrameOf(*twin)) {
            TakeAnalysis(*twin);
            return FollowFrame();
        }
    OxAudioFFTReader::CompleteFrame();
}

void OxPitchDetectorFFT::ProcessFrame(int size, float* spectrum)
{
    Analyze(size, spectrum);
    FollowFrame();
}

void OxPitchDetectorFFT::FollowFrame()
{
    if (Threshold > 0 && Size / 2 * Threshold > Peak)
        return;
    double frequency = Frequency;
    if (!(frequency >= MinFrequency && frequency <= MaxFrequency))
        return;
    if (HoldFrames <= 0)
        return SetPitch(frequency);

    bool isStable = 0.8 * Candidate <= frequency && frequency <= 1.25 * Candidate;
    Candidate = frequency;
    if (isStable && --Countdown > 0)
        return;
    if (isStable)
        SetPitch(frequency);
    Countdown = HoldFrames;
}
