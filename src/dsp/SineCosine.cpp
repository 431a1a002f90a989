#include "dsp/SineCosine.h"

#include "dsp/ProcessorFeatures.h"

#include <algorithm>
#include <cmath>

namespace {
struct Precise {
    double value, rest; // the rest is below the last bit
};

struct Point {
    Precise sine, cosine;
};

// Sines and cosines, from which the others are less than a 64th away.
struct Table {
    static constexpr int Steps = 32; // for each radian
    static constexpr int Count = int(3.1416 * Steps) + 2;

    Table()
    {
        for (int i = 0; i < Count; i++) {
            long double angle = (long double)i / Steps;
            points[i] = {Split(std::sin(angle)), Split(std::cos(angle))};
        }
    }
    static Precise Split(long double x) { return {double(x), double(x - double(x))}; }

    Point points[Count];
};
const Table table;

// a cos(t) + b sin(t), from what the two differ from a and b t. Returns whether the standard functions are
// certain to give the same: they may give either neighbour of a value that lies halfway between the two,
// give or take 3 % of their distance.
OX_INLINE inline bool Turn(Precise a, Precise b, double t, double cosineLess1, double sineLessT,
                           double& result)
{
    double product = b.value * t, productRest = std::fma(b.value, t, -product);
    double sum = a.value + product, added = sum - a.value;
    double sumRest = (a.value - (sum - added)) + (product - added);
    double rest =
        a.value * cosineLess1 + (b.value * sineLessT + (b.rest * t + a.rest)) + (sumRest + productRest);
    double value = sum + rest;
    rest += sum - value;
    double doubt = std::fabs(value) * (0.03 * 0x1p-52) + std::fabs(a.value) * 0x1p-63; // own errors, too
    result = value;
    return (value + (rest + doubt) == value) & (value + (rest - doubt) == value);
}

constexpr int Block = 32;

[[gnu::target("avx2,fma")]] void ComputeBlock(const double* angles, int count, double* sines, double* cosines,
                                              long* certain)
{
    double base[Block];
    Point points[Block];
    for (int i = 0; i < count; i++) { // by itself, as compilers don't look up several at once
        int k = int(angles[i] * Table::Steps + 0.5);
        base[i] = k * (1.0 / Table::Steps);
        points[i] = table.points[k];
    }
#pragma GCC ivdep // none of the arrays overlap
    for (int i = 0; i < count; i++) {
        double t = angles[i] - base[i], square = t * t;
        double cosineLess1 = square * (-1 / 2.0 + square * (1 / 24.0 - square * (1 / 720.0)));
        double sineLessT = t * square * (-1 / 6.0 + square * (1 / 120.0 - square * (1 / 5040.0)));
        auto [s, c] = points[i];
        certain[i] = Turn(s, c, t, cosineLess1, sineLessT, sines[i]) &
                     Turn(c, {-s.value, -s.rest}, t, cosineLess1, sineLessT, cosines[i]);
    }
}
} // namespace

void OxSineCosine(const double* angles, int count, double* sines, double* cosines)
{
    for (int done = 0; done < count; done += Block) {
        long certain[Block];
        int end = std::min(done + Block, count);
        if (HasAVX2)
            ComputeBlock(angles + done, end - done, sines + done, cosines + done, certain);
        for (int i = done; i < end; i++)
            if (double angle = angles[i]; !HasAVX2 || !certain[i - done]) {
                sines[i] = std::sin(angle);
                cosines[i] = std::cos(angle);
            }
    }
}
