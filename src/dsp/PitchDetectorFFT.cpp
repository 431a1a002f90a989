/*
 * Turns frame analyses into a steady pitch. CompleteFrame borrows the analysis of a twin that has
 * already heard the same frame, or else has the frame transformed for ProcessFrame. Both ways end
 * in FollowFrame, which records the analysis for further twins, drops quiet or out-of-range
 * frames, waits out the hold time and hands the rest to SetPitch.
 */
#include "dsp/PitchDetectorFFT.h"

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
    countdown = 0;
    pitch = candidate = 0;
    frames = 0;
    isLastSpectrumOwn = true;
    UpdateTimes();
    Configure(1 / (1 - overlapRatio), rate, Size);
}

void OxPitchDetectorFFT::UpdateTimes()
{
    UpdateFrameCount();
    UpdateSmoothing();
}

void OxPitchDetectorFFT::UpdateFrameCount()
{
    holdFrames = int(std::floor(SampleRate / (Size - overlapSamples) * HoldTime + 0.5));
}

void OxPitchDetectorFFT::UpdateSmoothing()
{
    smoothingOn = Smoothing < 1;
    double s = Smoothing * Smoothing;
    // The largest step in decades: Smoothing 0.5 gives 20 * 0.25² + 0.01 = 1.26 a second. While
    // holding, a steady pitch arrives only every holdFrames frames, so the step grows with them.
    smoothingStep = (Size - overlapSamples) / SampleRate * (20 * s * s + 0.01) * std::max(holdFrames, 1);
}

void OxPitchDetectorFFT::SetPitch(double target)
{
    if (smoothingOn && pitch >= 1) {
        double change = std::clamp(std::log10(target / pitch), -smoothingStep, smoothingStep);
        pitch *= std::pow(10, change);
    } else {
        pitch = target;
    }
}

void OxPitchDetectorFFT::CompleteFrame()
{
    for (const OxPitchDetectorFFT* twin = Twin; twin; twin = twin->Twin) {
        int known = (int)std::min(twin->frames, KeptAnalyses);
        int ago = SampleRate == twin->SampleRate ? FindFrameIn(*twin, known) : -1;
        if (ago < 0)
            continue;
        analysis = twin->kept[(twin->frames - 1 - ago) % KeptAnalyses];
        isLastSpectrumOwn = false;
        return FollowFrame();
    }
    // Borrowed frames leave the stored spectra untouched, but Analyze takes phase differences to
    // the frame before, so that one is put in first.
    if (!isLastSpectrumOwn)
        SetLastSpectrum(TransformFrame(1));
    isLastSpectrumOwn = true;
    OxAudioFFTReader::CompleteFrame();
}

void OxPitchDetectorFFT::ProcessFrame(int size, float* frame)
{
    Analyze(size, frame);
    FollowFrame();
}

void OxPitchDetectorFFT::FollowFrame()
{
    kept[frames++ % KeptAnalyses] = analysis;
    auto [peak, frequency] = analysis;
    if (Threshold > 0 && Size / 2 * Threshold > peak)
        return;
    if (!(frequency >= MinFrequency && frequency <= MaxFrequency))
        return;
    if (holdFrames <= 0)
        return SetPitch(frequency);

    // After 100 Hz, 80 to 125 Hz counts as the same pitch. With holdFrames 3, the first frame sets
    // the countdown and the third stable one after it sets the pitch.
    bool isStable = 0.8 * candidate <= frequency && frequency <= 1.25 * candidate;
    candidate = frequency;
    if (isStable && --countdown > 0)
        return;
    if (isStable)
        SetPitch(frequency);
    countdown = holdFrames;
}
