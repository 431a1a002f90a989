/*
 * Fills a table with a window function and measures its sum and energy. `Generate` resizes the
 * table, lets `FillWindow` choose the formula, and folds in the complement before it measures, so
 * both figures describe the finished table.
 */
#include "dsp/SignalWindow.h"

#include "core/Rounding.h"
#include "dsp/Vectors.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr double TwoPi = 6.283185307179586;

template <class Function>
void Fill(OxList<float>& values, Function function)
{
    for (int i = 0; i < values.GetCount(); i++)
        values[i] = float(function(i));
}

// Divides by the size, not by size - 1 as the other windows do, so the peak of 1 lies at size / 2.
// With 8 values, x runs from -1 to 0.75; it never leaves -1 to 1, which keeps the root real. An
// attenuation below 20 gives beta 0 and a flat window.
void FillKaiser(OxList<float>& values, double attenuation)
{
    double beta = attenuation < 20 ? 0 : 0.1102 * (attenuation - 8.7);
    double scale = 1 / BesselI0(beta), size = values.GetCount();
    int centre = values.GetCount() / 2;
    Fill(values, [=](int i) {
        double x = 2 * (i - centre) / size;
        return BesselI0(beta * std::sqrt(1 - x * x)) * scale;
    });
}

void FillWindow(OxList<float>& values, int type, double attenuation)
{
    // At least 1, so that a single value doesn't divide by zero.
    double last = std::max(1, values.GetCount() - 1), turn = TwoPi / last;
    switch (type) {
    case OxSignalWindow::Rectangular:
        return Fill(values, [](int) { return 1; });
    case OxSignalWindow::Hamming:
        return Fill(values, [=](int i) { return 0.53836 - 0.46164 * std::cos(turn * i); });
    case OxSignalWindow::Hann:
        return Fill(values, [=](int i) { return 0.5 - 0.5 * std::cos(turn * i); });
    case OxSignalWindow::Blackman:
        return Fill(values,
                    [=](int i) { return 0.42 - 0.5 * std::cos(turn * i) + 0.08 * std::cos(2 * turn * i); });
    case OxSignalWindow::Sine:
        return Fill(values, [=](int i) { return std::sin(turn / 2 * i); });
    case OxSignalWindow::Sinc:
        return Fill(values, [=](int i) {
            double x = 2 * i / last - 1;
            // The middle of an odd size would be 0 / 0; the limit there is 1.
            return OxIsZero(x) ? 1 : std::sin(x) / x;
        });
    case OxSignalWindow::Bartlett:
        return Fill(values, [=](int i) { return 1 - std::fabs(2 * i / last - 1); });
    case OxSignalWindow::Gaussian:
        return Fill(values, [=](int i) {
            double x = (2 * i / last - 1) / 0.4;
            return std::exp(-0.5 * x * x);
        });
    case OxSignalWindow::Kaiser:
        return FillKaiser(values, attenuation);
    default:
        throw OxException("Unknown signal window type.");
    }
}
} // namespace

void OxSignalWindow::Generate(int size, int type, bool complement)
{
    Values.Resize(size);
    FillWindow(Values, type, Attenuation);
    Type = type;
    Size = size;
    // With 8 values, the first becomes 1 minus the fifth. Only the upper half is read and only the
    // lower one written, so the order doesn't matter.
    if (complement)
        for (int i = 0; i < size / 2; i++)
            Values[i] = 1 - Values[i + size / 2];
    SumVectorSSE(Values.GetData(), size, &Sum);
    SumOfSquaresSSE(Values.GetData(), size, &Energy);
}

// Sums the squares of (x / 2)^k / k!, each term made from the last. For x = 2 the terms 1, 1 and
// 0.5 give 1 + 1 + 0.25 so far. It ends when a square no longer matters, or after 25.
double BesselI0(double x)
{
    double sum = 1, term = 1;
    for (int k = 1; k <= 25; k++) {
        term *= x / 2 / k;
        sum += term * term;
        if (term * term < 1e-8 * sum)
            break;
    }
    return sum;
}
