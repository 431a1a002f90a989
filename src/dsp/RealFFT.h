#pragma once

#include "core/List.h"

#include <memory>

// Transforms a power of two of real numbers in place. The spectrum holds the value at 0 Hz, that at half the
// sample rate, then the real and imaginary parts of the bins between. Forward is unscaled.
class OxRealFFT {
public:
    void SetSize(int size); // rounded down to a power of two; does nothing when it is the size already
    void Forward(float* data);
    void Inverse(float* data);
    void Release();

    int GetSize() const { return size; }

    bool NormaliseInverse = false; // the inverse divides by the size
    float InverseScale = 1;        // further factor of the inverse

private:
    struct Factors {
        explicit Factors(int size);

        OxList<float> Twiddles;
        OxList<float> Turns; // cosines, then sines, of 2 pi k / size
    };
    static std::shared_ptr<const Factors> GetFactors(int size);

    int size = 0;
    // By all transforms of this size, and there as long as one of them: hosts may exit while audio runs.
    std::shared_ptr<const Factors> shared;
    OxList<float> work; // only its memory, and only for large sizes
};
