#include "plugin/Upsampler.h"

namespace {
constexpr float Offset = 1e-15f;
}

template <int Taps, int Size>
void OxUpsampler::BlockFilter<Taps, Size>::Stage::Reset()
{
    ZeroVector(overlap, Frame);
    input.Clear();
    output.Clear();
    output.WriteRepeated(0, Frame);
}

template <int Taps, int Size>
void OxUpsampler::BlockFilter<Taps, Size>::Design(double sampleRate, int factor)
{
    kernel.Design.DesignLowPass(float(0.49 * sampleRate), float(sampleRate * factor), Taps, 0, true);
    kernel.MakeSpectrum();
}

template <int Taps, int Size>
void OxUpsampler::BlockFilter<Taps, Size>::Process(Stage& stage, float* values, int count)
{
    stage.input.Append(values, count);
    while (stage.input.GetCount() >= Frame) {
        float work[Size];
        stage.input.Read(work, Frame);
        ZeroVector(work + Frame, Frame);
        kernel.FFT.Forward(work);
        AddConstantSSE(work, Size, Offset);
        MultiplySpectra(work, kernel.KernelSpectrum, Size);
        kernel.FFT.Inverse(work);
        AddVectorSSE(work, stage.overlap, Frame);
        stage.output.Append(work, Frame);
        CopyVector(stage.overlap, work + Frame, Frame);
    }
    stage.output.Read(values, count);
}

void OxUpsampler::Setup(double newSampleRate, int newFactor, bool newHighQuality)
{
    if (sampleRate == newSampleRate && factor == newFactor && highQuality == newHighQuality)
        return;
    sampleRate = newSampleRate;
    factor = newFactor;
    highQuality = newHighQuality;
    bool isLong = sampleRate * factor > 200000;
    latency = factor < 2 || !highQuality ? 0 : (isLong ? 6144 : 1536) / factor;
    filter.Release();
    longFilter.Release();
    highRateInput.Clear();
    highRateOutput.Clear();
    if (factor < 2)
        return;
    if (!highQuality) {
        OxAudioFilters::SetupCascade(cascade, OxAudioFilters::LowPass, 20000 / 44100.0 * sampleRate,
                                     sampleRate * factor, 10);
        return Silence();
    }
    if (isLong)
        longFilter.Set(new BlockFilter<2049, 4096>);
    else
        filter.Set(new BlockFilter<513, 1024>);
    WithFilter([&](auto& used) { used.Design(sampleRate, factor); });
    Silence();
}

void OxUpsampler::Silence()
{
    up.ReleaseStates();
    down.ReleaseStates();
    if (filter || longFilter)
        WithFilter([](auto& used) {
            used.up.Reset();
            used.down.Reset();
        });
}

void OxUpsampler::Reserve(int frames)
{
    int count = frames * factor;
    if (factor < 2 || highRateInput.GetCount() >= count)
        return;
    highRateInput.Resize(count);
    highRateOutput.Resize(count);
    if (!highQuality)
        return;
    WithFilter([&](auto& used) {
        for (auto* stage : {&used.up, &used.down}) {
            stage->input.Reserve(count + used.Frame);
            stage->output.Reserve(count + 2 * used.Frame);
        }
    });
}

void OxUpsampler::Upsample(const float* input, int count)
{
    Reserve(count);
    float* high = highRateInput.GetData();
    std::fill_n(high, count * factor, Offset);
    for (int i = 0; i < count; i++)
        high[i * factor] = (input[i] + Offset) * factor;
    if (highQuality)
        WithFilter([&](auto& used) { used.Process(used.up, high, count * factor); });
    else
        OxAudioFilters::ProcessCascade(cascade, up.states, high, high, count * factor);
    ZeroVector(highRateOutput.GetData(), count * factor);
}

void OxUpsampler::Downsample(float* output, int count)
{
    float* high = highRateOutput.GetData();
    if (highQuality)
        WithFilter([&](auto& used) { used.Process(used.down, high, count * factor); });
    else
        OxAudioFilters::ProcessCascade(cascade, down.states, high, high, count * factor);
    for (int i = 0; i < count; i++)
        output[i] = high[i * factor];
}
