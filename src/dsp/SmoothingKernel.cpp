#include "dsp/SmoothingKernel.h"

#include "dsp/FIRDesign.h"
#include "dsp/Vectors.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace {
constexpr int MaxDirectRadius = 30;

void Grow(OxList<float>& list, int count)
{
    if (list.GetCount() < count)
        list.Resize(count);
}

int GetTransformSize(int count, int radius)
{
    bool goesRound = std::has_single_bit(unsigned(count)) && count > 2 * radius; // as the table does
    return goesRound ? count : int(std::bit_ceil(unsigned(count + 2 * radius)));
}
} // namespace

OxSmoothingKernel::OxSmoothingKernel()
{
    FFT.NormaliseInverse = true;
    Taps.Add(1);
}

void OxSmoothingKernel::Reserve(int count, double maxWidth)
{
    int radius = int(std::ceil(maxWidth));
    int size = GetTransformSize(count, radius);
    Grow(Taps, 2 * radius + 1);
    Grow(Work, count + 2 * radius);
    Grow(KernelSpectrum, size);
    FFT.SetSize(size);
}

void OxSmoothingKernel::SetLength(double width)
{
    int radius = int(std::ceil(width));
    if (radius == Radius)
        return;
    Radius = radius;
    TransformSize = 0;
    Grow(Taps, 2 * radius + 1);
    float* centre = Taps.GetData() + radius;
    centre[0] = 1;
    double sum = 1, step = 2 / width, x = step;
    for (int k = 1; k <= radius; k++, x += step) {
        centre[k] = centre[-k] = float(std::exp(-x * x));
        sum += 2 * centre[k];
    }
    ScaleVector(Taps.GetData(), 2 * radius + 1, float(1 / sum));
}

OxRealFFT& OxSmoothingKernel::GetTransform(int size)
{
    if (FFT.GetSize() != size)
        TransformSize = 0;
    FFT.SetSize(size);
    return FFT;
}

int OxSmoothingKernel::PrepareKernel(int count, bool fast)
{
    int size = fast ? GetTransformSize(count, Radius) : count + 2 * Radius;
    Grow(Work, size);
    if (!fast || size == TransformSize)
        return size;
    TransformSize = size;
    Grow(KernelSpectrum, size);
    CopyVector(KernelSpectrum.GetData(), Taps.GetData(), 2 * Radius + 1);
    ZeroVector(KernelSpectrum.GetData() + 2 * Radius + 1, size - 2 * Radius - 1);
    FFT.SetSize(size);
    FFT.Forward(KernelSpectrum.GetData());
    AddConstantSSE(KernelSpectrum.GetData(), size, 1e-15f);
    return size;
}

// The table goes round, beginning `Radius` entries before its start.
void OxSmoothingKernel::Extend(const float* table, int count, int size)
{
    int from = (count - Radius % count) % count;
    for (int done = 0; done < size;) {
        int run = std::min(size - done, count - from);
        CopyVector(Work.GetData() + done, table + from, run);
        done += run;
        from = 0;
    }
}

void OxSmoothingKernel::Filter(float* output, const float* table, int count, bool fast)
{
    if (count <= 0)
        return;
    fast = fast && Radius > MaxDirectRadius;
    int size = PrepareKernel(count, fast);
    Extend(table, count, size);
    float* work = Work.GetData();
    if (fast) {
        FFT.Forward(work);
        AddConstantSSE(work, size, 1e-15f);
        MultiplySpectra(work, KernelSpectrum.GetData(), size);
        FFT.Inverse(work);
        int last = std::min(count, size - 2 * Radius);
        CopyVector(output, work + 2 * Radius, last);
        CopyVector(output + last, work, count - last);
        return;
    }
    ScaleVectorTo(output, work, count, Taps[0]);
    for (int k = 1; k <= 2 * Radius; k++)
        MultiplyAddVector(output, work + k, count, Taps[k]);
}
