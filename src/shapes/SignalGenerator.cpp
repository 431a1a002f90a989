/*
 * Plays a periodic signal from tables of TableSize samples and one more for interpolation. Show
 * publishes a finished table through the atomic pointer current, and if the old shape has been
 * heard, previous keeps it for a crossfade. Render reads both without moving the fade; Advance
 * does that once the samples are rendered. StartPlaying sets the length of the fade, so it has to
 * come before them. ApplyChanges carries out pending changes.
 */
#include "shapes/SignalGenerator.h"

#include "dsp/ProcessorFeatures.h"
#include "dsp/Vectors.h"

#include <algorithm>

OxSignalGeneratorSettings::OperationsRecord::OperationsRecord()
{
    Transform.AddEndPoints(0, 1);
    AmplitudeTransform.AddEndPoints(-1, 1);
}

OxSignalGeneratorSettings::OxSignalGeneratorSettings()
{
    Envelope.AddEndPoints(0, 0);
    // Runs before the inner points are inserted, so only the end points get a fixed y.
    for (OxEnvelopePoint& point : Envelope.Points)
        point.Flags |= OxEnvelopePoint::FixedY;
    Envelope.Points.Insert(1, {0.25, 1});
    Envelope.Points.Insert(2, {0.75, -1});
    for (int i = 0; i < MaxSteps; i++)
        StepValues[i] = GetInitialStep(i);
}

OxSignalGenerator::OxSignalGenerator()
{
    Presets.factoryPresets = "oxshapes";
    // Pointers such as current lead into this memory, so it is allocated in full here and must not
    // move later.
    for (OxList<float>& table : tables)
        table.EnsureCapacity(TableSize + 1);
    current = tables[0].GetData();

    smoothing.Reserve(TableSize, MaxSmoothing);
    Reset();
}

OxSignalGenerator::OxSignalGenerator(const OxSignalGenerator& other) : OxSignalGenerator()
{
    CopyFrom(other);
}

void OxSignalGenerator::CopyFrom(const OxSignalGenerator& other)
{
    if (this == &other)
        return;
    OxLocker locker(*Lock), otherLocker(*other.Lock);
    static_cast<OxSignalGeneratorSettings&>(*this) = other;
    Lock = other.Lock == &other.ownLock ? &ownLock : other.Lock; // which may not outlive the other one
    UpdatePending = other.UpdatePending.load();
    RegenerateHarmonics = other.RegenerateHarmonics.load();
    sourceSample.CopyFrom(other.sourceSample);
    periodSample.CopyFrom(other.periodSample);
    analysis = other.analysis;
    // Copies the samples instead of the pointer, since the table may belong to the other generator
    // and vanish with it.
    float* table = GetNextTable();
    std::copy_n(other.current.load(), TableSize + 1, table);
    Show(table);
}

void OxSignalGenerator::Reset()
{
    ReplaceCount++;
    Mode = OxSignalGeneratorMode::Normal;
    Smoothness = EnvelopeDepth = StepDepth = CustomSampleDepth = 0;
    StepBaseLowest = true;
    CustomSampleEnabled = false;
    Operations.Phase = Operations.Skew = Operations.FullSkew = Operations.Halve = 0;
    std::ranges::fill(Operations.HarmonicLevel, 0);
    std::ranges::fill(Operations.HarmonicPhase, 0);
    Operations.TransformEnable = Operations.AmplitudeTransformEnable = false;
    Harmonics = HarmonicsData();
    Harmonics.Seed = OxGetRandom64().Next();
    Presets.currentPreset = 0;
    // Shape itself is not reset, so it decides here whether the shared sine will do or a table
    // must be computed.
    if (Shape == double(OxSignalShape::Sine))
        ShowSine();
    else
        RebuildWaveform();
}

// Most generators of an instance never play anything else, so their own tables take no memory.
void OxSignalGenerator::ShowSine()
{
    static const struct Sine { // without a destructor, since hosts may exit while audio runs
        Sine() { OxShapeLibrary::BuildSine(values); }

        // BuildSine leaves the last entry at 0, which equals the first, so interpolation runs on
        // smoothly into the next period.
        float values[TableSize + 1] = {};
    } sine;
    Show(sine.values);
    ReserveEnvelopes(); // a later change may come on the audio thread
}

void OxSignalGenerator::StartPlaying(double sampleRate)
{
    // 10 ms, which is 480 samples at 48000 Hz. At least 1, because Render divides by it.
    blendLength = std::max(int(0.01 * sampleRate), 1);
    previous = nullptr;
    isHeard = false;
}

bool OxSignalGenerator::ApplyChanges()
{
    // Cleared before the work, so a change that arrives meanwhile sets it again for the next call.
    // RegenerateHarmonics has no effect until this flag is set too.
    if (!UpdatePending.exchange(false))
        return false;
    if (RegenerateHarmonics.exchange(false))
        CombineHarmonics(); // what has changed is never the source itself
    RebuildWaveform();
    return true;
}

// Interpolates linearly and wraps whole periods: phase 1.25 gives position 10240 and index 2048.
// The phase must not be negative, and must stay below 262144 for the position to fit an int. At
// index 8191 the extra sample is read.
static OX_INLINE inline float ReadTable(const float* table, double phase)
{
    constexpr int Size = OxSignalGenerator::TableSize;
    double position = phase * Size;
    int whole = (int)position; // 64 bits would keep loops from being vectorised
    float fraction = (float)(position - whole);
    int index = whole & (Size - 1);
    return table[index] * (1 - fraction) + table[index + 1] * fraction;
}

float OxSignalGenerator::GetValue(double phase) const
{
    return ReadTable(current.load(std::memory_order_acquire), phase);
}

void OxSignalGenerator::GetCycle(float* values, int count) const
{
    for (int i = 0; i < count; i++)
        values[i] = GetValue((double)i / count);
}

void OxSignalGenerator::Render(float* values, double phase, double step, int count) const
{
    const float *table = current.load(std::memory_order_acquire), *last = previous;
    OxRunForProcessor([=]() OX_INLINE {
#pragma GCC ivdep
        for (int i = 0; i < count; i++)
            values[i] = ReadTable(table, phase + i * step);
    });
    if (!last)
        return;
    // The fade goes on from where Advance left it. With 240 of 480 samples done, the first value
    // is half old and half new; the limit of 1 serves a block that outlasts the fade.
    float start = (float)blended, scale = 1.0f / blendLength;
    OxRunForProcessor([=]() OX_INLINE {
#pragma GCC ivdep
        for (int i = 0; i < count; i++) {
            float share = std::min((start + i) * scale, 1.0f);
            values[i] = ReadTable(last, phase + i * step) * (1 - share) + values[i] * share;
        }
    });
}

float OxSignalGenerator::Render(double phase) const
{
    float value;
    Render(&value, phase, 0, 1);
    return value;
}

void OxSignalGenerator::Advance(int count)
{
    isHeard = true;
    if (previous && (blended += count) >= blendLength)
        previous = nullptr;
}

// Two tables may be excluded, so there must be at least three for one to be found.
float* OxSignalGenerator::GetTableBeside(const float* first, const float* second)
{
    return std::ranges::find_if(
               tables,
               [=](OxList<float>& table) { return table.GetData() != first && table.GetData() != second; })
        ->GetData();
}

// Blending goes on from what is heard now.
void OxSignalGenerator::Show(const float* table)
{
    if (!BlendsShapes) {
        previous = nullptr;
    } else if (isHeard && !previous) {
        // The first change after something was heard starts a fade from the table in use.
        previous = current;
        blended = 0;
    } else if (previous && blended) {
        // A fade is under way, so its present mixture becomes the new start: after 120 of 480
        // samples, 0.75 of previous and 0.25 of current. The target may be the table of previous,
        // but neither the new one nor current. If blended is still 0, nothing of current was heard
        // and previous simply stays.
        float *mixed = GetTableBeside(table, current), share = (float)blended / blendLength;
        MixVectors(mixed, previous, 1 - share, current, share, TableSize + 1);
        previous = mixed;
        blended = 0;
    }
    // Pairs with the acquiring loads, so whoever sees the pointer also sees the samples written
    // before it.
    current.store(table, std::memory_order_release);
}
