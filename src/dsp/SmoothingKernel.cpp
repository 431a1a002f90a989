/*
 * Smooths a table that repeats, by convolving it with a bell whose taps add up to 1. `SetLength`
 * makes the taps; `Filter` copies the table with its surroundings into `work`, then either adds up
 * shifted copies or multiplies spectra. The kernel's spectrum is kept between calls and made again
 * when the taps or the transform size change.
 */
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
    // 1024 entries with radius 40 need a transform of 1024 only; 1000 entries need 1080 and get
    // 2048.
    bool goesRound = std::has_single_bit(unsigned(count)) && count > 2 * radius; // as the table does
    return goesRound ? count : int(std::bit_ceil(unsigned(count + 2 * radius)));
}
} // namespace

OxSmoothingKernel::OxSmoothingKernel()
{
    fft.NormaliseInverse = true;
    taps.Add(1);
}

void OxSmoothingKernel::Reserve(int count, double maxWidth)
{
    int maxRadius = int(std::ceil(maxWidth));
    int size = GetTransformSize(count, maxRadius);
    taps.EnsureCapacity(2 * maxRadius + 1);
    work.EnsureCapacity(count + 2 * maxRadius);
    kernelSpectrum.EnsureCapacity(size);
    fft.SetSize(size);
}

void OxSmoothingKernel::SetLength(double width)
{
    int newRadius = int(std::ceil(width));
    if (newRadius == radius)
        return;
    radius = newRadius;
    // The kept spectrum belongs to the old taps.
    transformSize = 0;
    Grow(taps, 2 * radius + 1);
    float* centre = taps.GetData() + radius;
    centre[0] = 1;
    // x is 2k / width, so the bell has fallen to exp(-4), about 0.018, at k = width. With width 0
    // the step is infinite, but the loop doesn't run and the single tap stays 1.
    double sum = 1, step = 2 / width, x = step;
    for (int k = 1; k <= radius; k++, x += step) {
        centre[k] = centre[-k] = float(std::exp(-x * x));
        sum += 2 * centre[k];
    }
    ScaleVector(taps.GetData(), 2 * radius + 1, float(1 / sum));
}

OxRealFFT& OxSmoothingKernel::GetTransform(int size)
{
    // Otherwise `PrepareKernel` would find its spectrum valid and return early, with the transform
    // still set to the other size.
    if (fft.GetSize() != size)
        transformSize = 0;
    fft.SetSize(size);
    return fft;
}

int OxSmoothingKernel::PrepareKernel(int count, bool fast)
{
    int size = fast ? GetTransformSize(count, radius) : count + 2 * radius;
    Grow(work, size);
    if (!fast || size == transformSize)
        return size;
    transformSize = size;
    Grow(kernelSpectrum, size);
    // The taps start at index 0, not around it, which delays the result by `radius`.
    CopyVector(kernelSpectrum.GetData(), taps.GetData(), 2 * radius + 1);
    ZeroVector(kernelSpectrum.GetData() + 2 * radius + 1, size - 2 * radius - 1);
    fft.SetSize(size);
    fft.Forward(kernelSpectrum.GetData());
    AddConstantSSE(kernelSpectrum.GetData(), size, 1e-15f);
    return size;
}

// The table goes round, beginning `radius` entries before its start.
void OxSmoothingKernel::Extend(const float* table, int count, int size)
{
    // For 8 entries and radius 3 this is 5. The remainder also allows a radius beyond the count: 4
    // entries and radius 10 start at 2.
    int from = (count - radius % count) % count;
    for (int done = 0; done < size;) {
        int run = std::min(size - done, count - from);
        CopyVector(work.GetData() + done, table + from, run);
        done += run;
        from = 0;
    }
}

void OxSmoothingKernel::Filter(float* output, const float* table, int count, bool fast)
{
    if (count <= 0)
        return;
    fast = fast && radius > MaxDirectRadius;
    int size = PrepareKernel(count, fast);
    Extend(table, count, size);
    float* extended = work.GetData();
    if (fast) {
        fft.Forward(extended);
        AddConstantSSE(extended, size, 1e-15f);
        MultiplySpectra(extended, extended, kernelSpectrum.GetData(), size);
        fft.Inverse(extended);
        // The result starts 2 `radius` late: half from the taps, half from the surroundings. Where
        // the transform is as long as the table, its end has wrapped to the front: with 1024
        // entries and radius 40, 944 come from here and 80 from the start. Otherwise `last` is the
        // whole count.
        int last = std::min(count, size - 2 * radius);
        CopyVector(output, extended + 2 * radius, last);
        CopyVector(output + last, extended, count - last);
        return;
    }
    // The taps are symmetrical, so they needn't be reversed. The output is written only after the
    // table was copied, so the two may be the same.
    ScaleVectorTo(output, extended, count, taps[0]);
    for (int k = 1; k <= 2 * radius; k++)
        MultiplyAddVector(output, extended + k, count, taps[k]);
}
