#include "dsp/AudioFFTReader.h"

#include "dsp/Vectors.h"

#include <algorithm>

OxAudioFFTReader::OxAudioFFTReader()
{
    FFT.NormaliseInverse = true;
    PrepareFrames();
}

void OxAudioFFTReader::Prepare()
{
    PrepareFrames();
}

void OxAudioFFTReader::PrepareFrames()
{
    Size = std::clamp(Size, 2, 32768);
    FFT.SetSize(Size);
    Size = FFT.GetSize();
    Frame.Resize(Size);
    Spectrum.Resize(Size);
    if (Window.Size != Size || Window.Type != OxSignalWindow::Hann)
        Window.Generate(Size, OxSignalWindow::Hann);
    Filled = std::min(Filled, Size);
    OverlapSamples = std::clamp(int(Size * Overlap), 0, Size - 1);
    OverlapRatio = double(OverlapSamples) / Size;
}

void OxAudioFFTReader::Write(const float* samples, int n)
{
    while (n > 0) {
        int count = std::min(n, Size - Filled);
        CopyVector(Frame.GetData() + Filled, samples, count);
        Filled += count;
        samples += count;
        n -= count;
        if (Filled == Size)
            CompleteFrame();
    }
}

void OxAudioFFTReader::CompleteFrame()
{
    OxMultiplyVectors(Spectrum.GetData(), Frame.GetData(), Window.Values.GetData(), Size);
    FFT.Forward(Spectrum.GetData());
    AddConstantSSE(Spectrum.GetData(), Size, 1e-15f);
    ProcessFrame(Size, Spectrum.GetData());
    CopyVector(Frame.GetData(), Frame.GetData() + Size - OverlapSamples, OverlapSamples);
    Filled = OverlapSamples;
}

void OxAudioFFTReader::ProcessFrame(int, float*) {}
