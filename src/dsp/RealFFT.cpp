/*
 * Computes real FFTs in place: by plain sums in double precision up to 16 points, and above that
 * by the passes of FFTPasses.inl, included twice to be compiled for four and for eight lanes.
 * SetSize must come first, as it picks the size, the work memory and the tables, which transforms
 * of equal size share. Forward and Inverse then bundle these in a Tables and choose the AVX or the
 * plain passes at each call.
 */
#include "dsp/RealFFT.h"

#include "core/Lock.h"
#include "dsp/ProcessorFeatures.h"

#include <bit>
#include <cmath>

namespace {
constexpr int SmallSize = 16;        // up to here the sums are computed as they are written
constexpr int LargestOnStack = 8192; // where all transforms of a thread work in the same part of the cache

struct Tables {
    int half; // of the size
    const float* twiddles;
    const float* turns;
    float* work;
};

typedef float Lanes4 __attribute__((vector_size(16)));
typedef float Lanes8 __attribute__((vector_size(32)));

namespace Plain {
#define FFT_TARGET
typedef Lanes4 WideLanes;
#include "dsp/FFTPasses.inl"
#undef FFT_TARGET
} // namespace Plain

namespace AVX {
#define FFT_TARGET [[gnu::target("avx")]]
typedef Lanes8 WideLanes;
#include "dsp/FFTPasses.inl"
#undef FFT_TARGET
} // namespace AVX

// The factors w, w^2, w^3 of each position; `group` positions have their real parts together, then their
// imaginary ones.
float* AddTwiddles(float* out, int size, int group)
{
    for (int p = 0; p < size / 4; p++)
        for (int power = 1; power <= 3; power++) {
            double angle = -6.283185307179586 * power * p / size;
            // With group 4, p = 5 and power 2 land at (1 * 6 + 2) * 4 + 1 = 33, and the sine four
            // places on, at 37.
            float* place = out + (p / group * 6 + (power - 1) * 2) * group + p % group;
            place[0] = float(std::cos(angle));
            place[group] = float(std::sin(angle));
        }
    return out + size / 4 * 6;
}

void TransformSmall(float* data, int size, bool inverse, float scale)
{
    double source[SmallSize], sums[SmallSize] = {};
    for (int i = 0; i < size; i++)
        source[i] = data[i];
    // Place 0 and 1 hold the two real bins, the others a cosine and a sine part each.
    for (int place = 0; place < size; place++) {
        // With size 8, place 1 is bin 4, and places 2 and 3 are the cosine and sine parts of bin
        // 1.
        int bin = place == 1 ? size / 2 : place / 2;
        bool isSine = place > 1 && place % 2;
        // A bin between also stands for its mirror image in the upper half, so it counts twice on
        // the way back; 0 Hz and half the sample rate have none.
        double weight = place > 1 && inverse ? 2 : 1;
        for (int i = 0; i < size; i++) {
            double angle = 6.283185307179586 * (bin * i % size) / size;
            double factor = isSine ? -std::sin(angle) : std::cos(angle);
            if (inverse)
                sums[i] += source[place] * factor * weight;
            else
                sums[place] += source[i] * factor;
        }
    }
    for (int i = 0; i < size; i++)
        data[i] = float(sums[i] * scale);
}
} // namespace

OxRealFFT::Factors::Factors(int size)
{
    int half = size / 2;
    Turns.Resize(half);
    for (int k = 0; k < half / 2; k++) {
        Turns[k] = float(std::cos(6.283185307179586 * k / size));
        Turns[half / 2 + k] = float(std::sin(6.283185307179586 * k / size));
    }
    // The stages take 1.5 * half * (1 + 1/4 + 1/16 ...) floats, which stays below 2 * half: for
    // half = 16 it is 24 + 6 = 30 of 32.
    Twiddles.Resize(2 * half);
    float* out = AddTwiddles(Twiddles.GetData(), half, 4);
    for (int rest = half / 4; rest >= 4; rest /= 4)
        out = AddTwiddles(out, rest, 1);
}

std::shared_ptr<const OxRealFFT::Factors> OxRealFFT::GetFactors(int size)
{
    static OxLock lock;
    static std::shared_ptr<const Factors> all[32]; // by the binary logarithm of the size
    OxLocker locker(lock);
    // Size 1024 has a bit width of 11 and goes to entry 10. An entry is filled once under the lock
    // and is constant from then on, so transforms read it without locking.
    std::shared_ptr<const Factors>& factors = all[std::bit_width(unsigned(size)) - 1];
    if (!factors)
        factors = std::make_shared<Factors>(size);
    return factors;
}

void OxRealFFT::SetSize(int newSize)
{
    // Rounded before the comparison, so asking for 1000 when the size is 512 changes nothing.
    newSize = newSize < 2 ? 2 : int(std::bit_floor(unsigned(newSize)));
    if (newSize == size)
        return;
    Release();
    size = newSize;
    if (size <= SmallSize)
        return;
    if (size > LargestOnStack)
        work.EnsureCapacity(2 * size);
    shared = GetFactors(size);
}

void OxRealFFT::Forward(float* data)
{
    if (size <= SmallSize)
        return TransformSmall(data, size, false, 1);
    // Takes 64 KB of the calling thread's stack; larger sizes work in the memory that SetSize has
    // reserved.
    float stack[2 * LargestOnStack];
    float* memory = size > LargestOnStack ? work.GetData() : stack;
    Tables tables = {size / 2, shared->Twiddles.GetData(), shared->Turns.GetData(), memory};
    (HasAVX ? AVX::Forward : Plain::Forward)(tables, data);
}

void OxRealFFT::Inverse(float* data)
{
    // Without the division, Forward and then Inverse return the input times the size.
    float scale = NormaliseInverse ? InverseScale / size : InverseScale;
    if (size <= SmallSize)
        return TransformSmall(data, size, true, scale);
    float stack[2 * LargestOnStack];
    float* memory = size > LargestOnStack ? work.GetData() : stack;
    Tables tables = {size / 2, shared->Twiddles.GetData(), shared->Turns.GetData(), memory};
    (HasAVX ? AVX::Inverse : Plain::Inverse)(tables, data, scale);
}

void OxRealFFT::Release()
{
    size = 0;
    work.Clear();
}
