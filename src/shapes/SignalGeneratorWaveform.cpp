/*
 * Renders one period of a signal generator into a table, either from a spectrum of harmonics or by
 * mixing shapes, an envelope, steps and a custom sample and then reshaping the result. The mixing
 * path works on three scratch buffers behind the members work, source and layer: work holds the
 * current period, and a stage that can't run in place swaps it with source and renders back.
 * Mixing has to come before the operations, as these reuse layer. The finished table is shown only
 * at the end.
 */
#include "shapes/SignalGenerator.h"

#include "core/Rounding.h"
#include "dsp/ProcessorFeatures.h"
#include "dsp/Vectors.h"

#include <numbers>

namespace {

constexpr int Size = OxSignalGenerator::TableSize;
constexpr int Mask = Size - 1;

bool IsActive(double depth)
{
    return depth >= 0.00001;
}

bool IsFull(double depth)
{
    return depth >= 0.99999;
}

void MixShapes(float* out, double position)
{
    const auto& shapes = OxShapeLibrary::Get().Shapes;
    // Capped so that index + 1 exists: the last position gives the last pair with fraction 1, and
    // 2.25 gives shapes 2 and 3 at 0.75 and 0.25.
    int index = std::min((int)position, OxShapeLibrary::ShapeCount - 2);
    float fraction = (float)(position - index);
    MixVectors(out, shapes[index], 1 - fraction, shapes[index + 1], fraction, Size);
}

// out[i] = the period at getPosition(i), in entries.
template <class GetPosition>
void Resample(float* out, const float* period, GetPosition getPosition)
{
    // Size must be a multiple of Block, or the last block would write past out.
    constexpr int Block = 128; // positions are computed several at once, entries are not
    OxRunForProcessor([&]() OX_INLINE {
        for (int first = 0; first < Size; first += Block) {
            int indices[Block];
            float fractions[Block];
            for (int i = 0; i < Block; i++) {
                double position = getPosition(first + i);
                indices[i] = (int)position;
                fractions[i] = (float)(position - indices[i]);
            }
            for (int i = 0; i < Block; i++)
                out[first + i] = period[indices[i] & Mask] * (1 - fractions[i]) +
                                 period[(indices[i] + 1) & Mask] * fractions[i];
        }
    });
}

// x^exponent for x from 0 to 1. Powers are slow, and cubics between every 16th are exact to a millionth of an
// entry but at the very start.
void RenderPower(float* table, double exponent)
{
    constexpr int Step = 16, Pieces = Size / Step;
    constexpr double ToUnit = 1.0 / (Size - 1), Width = Step * ToUnit;
    OxRunForProcessor([&]() OX_INLINE {
        double powers[Pieces + 1];
        for (int i = 0; i <= Pieces; i++)
            powers[i] = OxFastPower(i * Width, exponent);
        // The slope of x^e is e * x^e / x, which can't be computed at 0, so the first knot takes
        // the slope of the chord to the second.
        double slope = powers[1] / Width;
        for (int i = 0; i < Pieces; i++) {
            double nextSlope = exponent * powers[i + 1] / ((i + 1) * Width);
            OxCubicCoefficients curve;
            curve.SetHermite(i * Width, powers[i], slope, (i + 1) * Width, powers[i + 1], nextSlope);
            for (int k = i * Step; k < (i + 1) * Step; k++)
                table[k] = (float)curve.Evaluate(k * ToUnit);
            slope = nextSlope;
        }
    });
}

} // namespace

void OxSignalGenerator::RebuildWaveform()
{
    OxLocker locker(*Lock);
    float* table = GetNextTable();
    float buffers[3][Size]; // here they cost nothing while no shape changes
    // The members point into this stack frame, so they are valid only until the method returns.
    work = buffers[0];
    source = buffers[1];
    layer = buffers[2];
    if (Mode == OxSignalGeneratorMode::Harmonics) {
        SynthesizeHarmonics(table);
    } else {
        ReserveEnvelopes(); // now, while this may be the thread that adds points
        MixLayers();
        ApplyOperations();
        // The gain stops at 10, so a period that peaks at 0.05 reaches 0.5 and silence stays
        // silent.
        ScaleVectorTo(table, work, Size, 1 / std::max(OxPeakOfVector(work, Size), 0.1f));
        if (Operations.AmplitudeTransformEnable) {
            computer.Build(Operations.AmplitudeTransform);
            computer.Map(table, Size);
        }
    }
    // The extra entry repeats the first, so interpolating after the last entry needs no wrap.
    table[Size] = table[0];
    Show(table);
}

void OxSignalGenerator::ReserveEnvelopes()
{
    for (const OxEnvelope* envelope : {&Envelope, &Operations.Transform, &Operations.AmplitudeTransform})
        computer.Reserve(envelope->Points.GetCount());
}

void OxSignalGenerator::MixLayers()
{
    Shape = std::clamp<double>(Shape, 0.0, OxShapeLibrary::ShapeCount - 1.0);
    double custom = CustomSampleEnabled ? CustomSampleDepth.Get() : 0;
    if (IsFull(custom)) {
        CopyVector(work, CustomTable.GetData(), Size);
        return;
    }
    // Full steps go straight into work; otherwise they wait in layer until what lies below them is
    // ready.
    bool onlySteps = IsFull(StepDepth) && !IsActive(custom);
    if (IsActive(StepDepth))
        RenderSteps(onlySteps ? work : layer, StepDepth);
    if (onlySteps)
        return;

    float steps = (float)StepDepth;
    if (IsFull(StepDepth)) {
        ScaleVectorTo(work, layer, Size, steps);
    } else if (IsFull(EnvelopeDepth)) {
        RenderEnvelope(Envelope, work, 1.0 / Size);
        if (IsActive(StepDepth) && !IsActive(custom)) { // here the steps are added at their full level
            MixVectors(work, layer, 1, work, 1 - steps, Size);
            return;
        }
    } else {
        MixShapes(work, Shape);
        if (IsActive(EnvelopeDepth)) {
            // Rendered into source because layer may already hold the steps.
            RenderEnvelope(Envelope, source, 1.0 / Size);
            MixVectors(work, work, (float)(1 - EnvelopeDepth), source, (float)EnvelopeDepth, Size);
        }
    }
    // The layer already contains the level, so it counts twice here: at a depth of 0.5 a constant
    // step of 1 adds 0.25.
    if (IsActive(StepDepth) && !IsFull(StepDepth))
        MixVectors(work, work, 1 - steps, layer, steps, Size);
    if (IsActive(custom))
        MixVectors(work, work, (float)(1 - custom), CustomTable.GetData(), (float)custom, Size);
}

void OxSignalGenerator::RenderSteps(float* table, double level) const
{
    int first = 0;
    for (int i = 0; i < StepItemCount; i++) {
        // Each step starts where the last one ended, so rounding leaves no gaps: 3 steps over 1024
        // entries would end at 341, 682 and 1024.
        int end = Size * (i + 1) / StepItemCount;
        int length = end - first;
        float value = (float)(StepValues[i] * level);
        if (StepTypes[i] == 0) {
            std::fill_n(table + first, length, value);
        } else {
            int type = std::clamp<int>(StepTypes[i], 0, OxShapeLibrary::StepCurveCount - 1);
            const float* curve = OxShapeLibrary::Get().StepCurves[type];
            // With base 1 a curve value of 0 gives -1 and 1 gives the step's value; with base 0
            // the curve starts from 0 instead.
            float base = StepBaseLowest ? 1 : 0;
            // k * curve size / length, by a reciprocal that is exact for all k of a step
            uint64_t scale = ((uint64_t)OxShapeLibrary::StepCurveSize << 36) / length + 1;
            for (int k = 0; k < length; k++)
                table[first + k] = (value + base) * curve[k * scale >> 36] - base;
        }
        first = end;
    }
}

// The caller's dx decides where the last entry lies: 1 / Size stops one entry short of 1, as suits
// a period, and 1 / (Size - 1) reaches it.
void OxSignalGenerator::RenderEnvelope(const OxEnvelope& envelope, float* table, double dx)
{
    computer.Build(envelope);
    computer.RenderFloat(table, 0, dx, Size);
}

void OxSignalGenerator::ApplyOperations()
{
    constexpr double ToUnit = 1.0 / (Size - 1);
    const OperationsRecord& operations = Operations;

    // The mask wraps the shift into one period: 0.25 moves the period right by a quarter, -0.25 by
    // three quarters, and a whole number not at all.
    int shift = (int)OxRoundHalfUp(operations.Phase * Size) & Mask;
    if (shift) {
        std::swap(work, source);
        CopyVector(work, source + Size - shift, shift);
        CopyVector(work + shift, source, Size - shift);
    }
    if (!OxIsZero(operations.Skew)) {
        std::swap(work, source);
        OxCubicCoefficients curve;
        // Skew 0 would give a straight line; 1 gives slope 3 at both ends, where the curve just
        // stands still in the middle.
        double slope = std::pow(3, operations.Skew);
        curve.SetHermite(0, 0, slope, 1, 1, slope);
        Resample(work, source, [=](int i) { return curve.Evaluate(i * ToUnit) * (Size - 1); });
    }
    if (!OxIsZero(operations.FullSkew)) {
        std::swap(work, source);
        // FullSkew 1 gives exponent 10, so the middle reads the source at about 0.001 of the
        // period. Negative values mirror the curve and stretch the end instead of the start.
        double exponent = std::pow(10, std::abs(operations.FullSkew));
        const float* power = layer;
        RenderPower(layer, exponent);
        if (operations.FullSkew > 0)
            Resample(work, source, [=](int i) { return power[i] * (Size - 1.0); });
        else
            Resample(work, source, [=](int i) { return (1 - power[Size - 1 - i]) * (Size - 1.0); });
    }
    constexpr int Half = Size / 2;
    // Keeps middle from 2 to Size - 2, so neither divisor below falls to 0.
    int middle = Half + (int)(std::clamp<double>(operations.Halve, -1.0, 1.0) * (Half - 2));
    if (middle != Half) {
        std::swap(work, source);
        double first = (Half - 1.0) / (middle - 1), second = (Half - 1.0) / (Size - middle - 1);
        Resample(work, source, [=](int i) { return i < middle ? i * first : Half + (i - middle) * second; });
    }
    AddHarmonicCopies();
    if (operations.TransformEnable) {
        std::swap(work, source);
        RenderEnvelope(operations.Transform, layer, ToUnit);
        Resample(work, source, [this](int i) { return (double)layer[i] * Size; });
    }
    if (double width = MaxSmoothing * Smoothness; width > 0) { // notes may lead below
        smoothing.SetLength(width);
        smoothing.Filter(work, work, Size, true);
    }
}

void OxSignalGenerator::AddHarmonicCopies()
{
    bool copied = false;
    for (int number = 2; number <= 8; number++) {
        float level = (float)Operations.HarmonicLevel[number];
        if (OxIsZero(level))
            continue;
        // The copies are read from the period as it was, since work changes while they are added.
        if (!copied)
            CopyVector(source, work, Size);
        copied = true;

        double phase = Operations.HarmonicPhase[number];
        // Subtracting the floor brings the phase into one period, so -0.25 starts at 0.75.
        double position = (phase - std::floor(phase)) * Size;
        unsigned index = (unsigned)position;
        float fraction = (float)(position - index);
        float first = level * (1 - fraction), second = level * fraction;
        for (int i = 0; i < Size; i++, index += number)
            work[i] += source[index & Mask] * first + source[(index + 1) & Mask] * second;
    }
}

// The table first holds the spectrum, of which each bin is a harmonic.
void OxSignalGenerator::SynthesizeHarmonics(float* table)
{
    // Entries 0 and 1 stay zero, so the period has no constant part.
    ZeroVector(table, Size);
    int count = std::clamp<int>(Harmonics.Count, 0, MaxHarmonics);
    for (int k = 0; k < count; k++) {
        float amplitude = Harmonics.Magnitudes[k] * Harmonics.Magnitudes[k];
        if (amplitude == 0)
            continue;
        // Phases count in turns: 0 puts the harmonic into the imaginary part, as a sine, and 0.25
        // into the real part, as a cosine.
        double angle = 2 * std::numbers::pi * Harmonics.Phases[k];
        table[2 * (k + 1)] = amplitude * (float)std::sin(angle);
        table[2 * (k + 1) + 1] = -amplitude * (float)std::cos(angle);
    }
    smoothing.GetTransform(Size).Inverse(table);
    float peak = OxPeakOfVector(table, Size);
    if (peak > 1e-10f)
        ScaleVector(table, Size, 1 / peak);
}
