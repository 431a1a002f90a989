/*
 * Measures the signal processing routines against simple or well-known counterparts. The Add
 * functions only register closures under names of the form subject/name, references first;
 * RunWithRatios then runs them and prints the ratios. Closures for blocks get a fresh Blocks for
 * each run and work on it over and over, so their input has to keep its size from one pass to the
 * next. Filter closures also carry their Sections, whose states go on from block to block.
 */
#include "Ratios.h"

#include "dsp/Cascade.h"
#include "dsp/PitchDetectorFFT.h"
#include "dsp/ProcessorFeatures.h"
#include "dsp/RealFFT.h"
#include "dsp/SmoothingKernel.h"
#include "dsp/Vectors.h"

#include <cmath>
#include <cstring>
#ifdef HAS_FFTW
#include <fftw3.h>
#endif

using namespace OxAudioFilters;

namespace {
constexpr int Length = 512; // samples of a block

struct Blocks {
    Blocks()
    {
        for (int i = 0; i < Length; i++) {
            a[i] = std::sin(i * 0.1f);
            b[i] = std::cos(i * 0.03f);
        }
    }
    alignas(64) float a[Length], b[Length], out[Length] = {}, out2[Length] = {};
};

template <class Body>
void Add(const char* name, Body body)
{
    benchmark::RegisterBenchmark(name, [=](benchmark::State& state) {
        Blocks x;
        // The captured body is const in this lambda, while the filter bodies change their states.
        // The copy makes them callable and lets each run start from the states as registered.
        Body run = body;
        for (auto _ : state) {
            // ClobberMemory, after each pass, makes the compiler treat memory as read, so that it
            // can't drop the results as unused.
            run(x);
            benchmark::ClobberMemory();
        }
    });
}

void AddVectors()
{
    Add("vector/reference", [](Blocks& x) { // as fast as memory allows
        benchmark::DoNotOptimize(x.a);
        memcpy(x.out, x.a, sizeof(x.out));
    });
    // The factor -1 keeps the samples at their size however often it is applied; a smaller one
    // would shrink them to denormals, which many processors compute slowly.
    Add("vector/ScaleVector", [](Blocks& x) { ScaleVector(x.a, Length, -1); });
    Add("vector/ScaleVectorTo", [](Blocks& x) { ScaleVectorTo(x.out, x.a, Length, 2); });
    Add("vector/OxMultiplyVectors", [](Blocks& x) { OxMultiplyVectors(x.out, x.a, x.b, Length); });
    Add("vector/MultiplyAddVector", [](Blocks& x) { MultiplyAddVector(x.out, x.a, Length, 1e-9f); });
    Add("vector/MixVectors", [](Blocks& x) { MixVectors(x.out, x.a, 1, x.b, 2, Length); });
    Add("vector/OxClipVector", [](Blocks& x) { OxClipVector(x.a, Length, -1, 1); });
    Add("vector/OxPeakOfVector", [](Blocks& x) { benchmark::DoNotOptimize(OxPeakOfVector(x.a, Length)); });
    Add("vector/SumOfVector", [](Blocks& x) { benchmark::DoNotOptimize(SumOfVector(x.a, Length)); });
    Add("vector/ExpVector", [](Blocks& x) {
        // ExpVector works in place, and exponentials of its own results would soon be infinite.
        // The copy restores the input, and its time is part of the result.
        CopyVector(x.out, x.a, Length);
        ExpVector(x.out, Length);
    });
}

struct Sections {
    explicit Sections(int count) : count(count)
    {
        DesignSections(filters, count, LowPass, 0, 800, 48000, GetButterworthQ(count));
    }
    void Process(Blocks& x, int channelCount, bool clipped)
    {
        Channel channels[2] = {{states[0], x.a, x.out}, {states[1], x.b, x.out2}};
        (clipped ? ProcessClippedSections : ProcessSections)(filters, count, channels, channelCount, Length);
    }
    // What anybody would write, sample by sample.
    void ProcessPlainly(Blocks& x, int channelCount)
    {
        for (int c = 0; c < channelCount; c++)
            for (int i = 0; i < Length; i++) {
                double value = (c ? x.b : x.a)[i];
                for (int k = 0; k < count; k++) {
                    const Filter<double>& f = filters[k];
                    double* s = states[c][k].history;
                    // The transposed direct form II needs two memories per section. The feedback
                    // coefficients are stored negated, hence added. Each y feeds the next section
                    // as a double and is rounded to float only after the last one.
                    double y = f.b0 * value + s[0];
                    s[0] = f.b1 * value + s[1] + f.negA1 * y;
                    s[1] = f.b2 * value + f.negA2 * y;
                    value = y;
                }
                (c ? x.out2 : x.out)[i] = float(value);
            }
    }

    int count;
    // The arrays hold up to 10 sections for up to 2 channels; nothing checks the counts given to
    // the constructor and the methods.
    Filter<double> filters[10];
    OxIIRState states[2][10];
};

void AddSections(int count, int channelCount)
{
    std::string subject = std::to_string(count) + " sections, " + std::to_string(channelCount) + " channels";
    Add((subject + "/reference").c_str(),
        [=, s = Sections(count)](Blocks& x) mutable { s.ProcessPlainly(x, channelCount); });
    Add((subject + "/ProcessSections").c_str(),
        [=, s = Sections(count)](Blocks& x) mutable { s.Process(x, channelCount, false); });
    Add((subject + "/ProcessClippedSections").c_str(),
        [=, s = Sections(count)](Blocks& x) mutable { s.Process(x, channelCount, true); });
}

// One direct-form section with its memory in local variables.
void RunBareRecurrence(const Filter<double>& f, double* h, const float* source, float* out)
{
    // Local variables spare a load and a store through h for each sample. The order here, x2, y2,
    // x1, y1, differs from the two sums that ProcessPlainly keeps in the same array, so the two
    // can't continue each other's states.
    double x2 = h[0], y2 = h[1], x1 = h[2], y1 = h[3];
    for (int i = 0; i < Length; i++) {
        double x = source[i], y = f.b0 * x + f.b1 * x1 + f.b2 * x2 + f.negA2 * y2 + f.negA1 * y1;
        // The older samples must move first, or x2 and y2 would get the new values.
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        out[i] = float(y);
    }
    h[0] = x2, h[1] = y2, h[2] = x1, h[3] = y1;
}

void AddTransforms(int size)
{
    std::string subject = "real FFT of " + std::to_string(size);
#ifdef HAS_FFTW
    // Without FFTW this subject has no reference, and its transforms are printed without a ratio.
    benchmark::RegisterBenchmark((subject + "/reference").c_str(), [=](benchmark::State& state) {
        float* in = fftwf_alloc_real(size);
        fftwf_complex* out = fftwf_alloc_complex(size / 2 + 1);
        fftwf_plan plan = fftwf_plan_dft_r2c_1d(size, in, out, FFTW_MEASURE);
        // Planning with FFTW_MEASURE overwrites both arrays, so the input is filled only
        // afterwards.
        std::fill_n(in, size, 0.5f);
        for (auto _ : state)
            fftwf_execute(plan);
        fftwf_destroy_plan(plan);
        fftwf_free(in);
        fftwf_free(out);
    });
#endif
    for (bool inverse : {false, true})
        benchmark::RegisterBenchmark(
            (subject + (inverse ? "/Inverse" : "/Forward")).c_str(), [=](benchmark::State& state) {
                OxList<float> data;
                data.Resize(size);
                OxRealFFT fft;
                fft.SetSize(size);
                for (auto _ : state)
                    inverse ? fft.Inverse(data.GetData()) : fft.Forward(data.GetData());
            });
}

void AddUsers()
{
    // The names here hold no slash, so their times stand alone.
    benchmark::RegisterBenchmark("smoothing a table of 8192", [](benchmark::State& state) {
        OxSmoothingKernel kernel;
        OxList<float> table;
        table.Resize(8192, 0.5f);
        kernel.SetLength(100);
        for (auto _ : state)
            kernel.Filter(table.GetData(), table.GetData(), 8192, true);
    });
    benchmark::RegisterBenchmark("pitch detection, one frame", [](benchmark::State& state) {
        OxPitchDetectorFFT detector;
        // In a frame of 4096 samples this overlap leaves 64 new ones, the length of one block, so
        // that one Write brings one frame. The 4096.0 matters: integer division would give 0 and
        // an overlap of 1.
        detector.Overlap = 1 - 64 / 4096.0;
        detector.Prepare();
        float block[64];
        int time = 0;
        for (auto _ : state) {
            // time runs on across the blocks, which keeps the sine free of jumps; computing it is
            // part of the measured time.
            for (float& value : block)
                value = std::sin(time++ * 0.05f);
            detector.Write(block, 64);
        }
    });
}
} // namespace

int main(int argc, char** argv)
{
    DetectProcessorFeatures();
    AddVectors();
    // A single section on one channel, where the bare loop shows what the general routine costs
    // beyond the arithmetic.
    Add("one section/reference", [s = Sections(1)](Blocks& x) mutable {
        RunBareRecurrence(s.filters[0], s.states[0][0].history, x.a, x.out);
    });
    Add("one section/ProcessSections", [s = Sections(1)](Blocks& x) mutable { s.Process(x, 1, false); });
    for (int count : {1, 2, 3, 5, 10})
        AddSections(count, 2);
    AddSections(10, 1);
    for (int size : {1024, 4096, 16384})
        AddTransforms(size);
    AddUsers();
    return RunWithRatios(argc, argv);
}
