#include "dsp/AudioFFTReader.h"

#include "core/Lock.h"
#include "dsp/Vectors.h"

#include <algorithm>
#include <bit>
#include <cstring>

static const OxSignalWindow& GetWindow(int size)
{
    static OxLock lock;
    static OxSignalWindow windows[16]; // by the binary logarithm of the size
    OxLocker locker(lock);
    OxSignalWindow& window = windows[std::bit_width(unsigned(size)) - 1];
    if (window.Size != size)
        window.Generate(size, OxSignalWindow::Hann);
    return window;
}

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
    Samples.Resize(2 * Size);
    Spectrum.Resize(Size);
    if (!Window || Window->Size != Size)
        Window = &GetWindow(Size);
    Filled = std::min(Filled, Size);
    Start = std::min(Start, Size);
    LastStart = std::min(LastStart, Size);
    OverlapSamples = std::clamp(int(Size * Overlap), 0, Size - 1);
    OverlapRatio = double(OverlapSamples) / Size;
}

void OxAudioFFTReader::Write(const float* samples, int n)
{
    while (n > 0) {
        if (Filled == Size)
            StartFrame();
        int count = std::min(n, Size - Filled);
        CopyVector(Samples.GetData() + Start + Filled, samples, count);
        Filled += count;
        samples += count;
        n -= count;
        if (Filled == Size)
            CompleteFrame();
    }
}

void OxAudioFFTReader::StartFrame()
{
    Filled = OverlapSamples;
    LastStart = Start;
    Start += Size - OverlapSamples;
    if (Start <= Size)
        return;
    CopyVector(Samples.GetData(), Samples.GetData() + LastStart, Size);
    Start -= LastStart;
    LastStart = 0;
}

void OxAudioFFTReader::CompleteFrame()
{
    OxMultiplyVectors(Spectrum.GetData(), Samples.GetData() + Start, Window->Values.GetData(), Size);
    FFT.Forward(Spectrum.GetData());
    AddConstantSSE(Spectrum.GetData(), Size, 1e-15f);
    ProcessFrame(Size, Spectrum.GetData());
}

void OxAudioFFTReader::ProcessFrame(int, float*) {}

bool OxAudioFFTReader::IsLastFrameOf(const OxAudioFFTReader& other) const
{
    int start = other.Filled == other.Size ? other.Start : other.LastStart;
    return start >= 0 && Size == other.Size && OverlapSamples == other.OverlapSamples &&
           std::memcmp(Samples.GetData() + Start, other.Samples.GetData() + start, Size * sizeof(float)) == 0;
}
