#include "plugin/Upsampler.h"

namespace {
constexpr float Offset = 1e-15f;
constexpr int MaxChannels = 8;
} // namespace

template <int Taps, int Size>
void OxUpsampler::BlockFilter<Taps, Size>::Stage::Reset()
{
    ZeroVector(overlap, Frame);
    input.Clear();
    output.Clear();
    output.WriteRepeated(0, Frame);
}

template <int Taps, int Size>
OxUpsampler::BlockFilter<Taps, Size>::BlockFilter(double sampleRate, int factor, int channelCount)
{
    kernel.Design.DesignLowPass(float(0.49 * sampleRate), float(sampleRate * factor), Taps, 0, true);
    kernel.MakeSpectrum();
    for (int i = 0; i < channelCount; i++)
        stages.Add(new Stages);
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

void OxUpsampler::Setup(double newSampleRate, int newFactor, bool newHighQuality, int newChannelCount)
{
    int channelCount = newFactor < 2 ? 0 : newChannelCount;
    if (sampleRate == newSampleRate && factor == newFactor && highQuality == newHighQuality &&
        channels.GetCount() == channelCount)
        return;
    sampleRate = newSampleRate;
    factor = newFactor;
    highQuality = newHighQuality;
    bool isLong = sampleRate * factor > 200000;
    latency = factor < 2 || !highQuality ? 0 : (isLong ? 6144 : 1536) / factor;
    filter.Release();
    longFilter.Release();
    channels.Clear();
    for (int i = 0; i < channelCount; i++)
        channels.Add(new Channel);
    if (factor < 2)
        return;
    if (!highQuality)
        OxAudioFilters::SetupCascade(cascade, OxAudioFilters::LowPass, 20000 / 44100.0 * sampleRate,
                                     sampleRate * factor, 10);
    else if (isLong)
        longFilter.Set(new BlockFilter<2049, 4096>(sampleRate, factor, channelCount));
    else
        filter.Set(new BlockFilter<513, 1024>(sampleRate, factor, channelCount));
    Silence();
}

void OxUpsampler::Silence()
{
    for (Channel* channel : channels)
        for (int i = 0; i < 10; i++) {
            channel->up[i].Release();
            channel->down[i].Release();
        }
    WithFilter([](auto& used) {
        for (auto* stages : used.stages) {
            stages->up.Reset();
            stages->down.Reset();
        }
    });
}

void OxUpsampler::Reserve(int frames)
{
    int count = frames * factor;
    if (channels.IsEmpty() || channels[0]->input.GetCount() >= count)
        return;
    for (Channel* channel : channels) {
        channel->input.Resize(count);
        channel->output.Resize(count);
    }
    WithFilter([&](auto& used) {
        for (auto* stages : used.stages)
            for (auto* stage : {&stages->up, &stages->down}) {
                stage->input.Reserve(count + used.Frame);
                stage->output.Reserve(count + 2 * used.Frame);
            }
    });
}

void OxUpsampler::Upsample(const float* const* inputs, int count)
{
    Reserve(count);
    for (int c = 0; c < channels.GetCount(); c++) {
        float* high = GetInput(c);
        std::fill_n(high, count * factor, Offset);
        for (int i = 0; i < count; i++)
            high[i * factor] = (inputs[c][i] + Offset) * factor;
        WithFilter([&](auto& used) { used.Process(used.stages[c]->up, high, count * factor); });
        ZeroVector(GetOutput(c), count * factor);
    }
    if (!highQuality)
        RunCascade(&Channel::input, &Channel::up, count * factor);
}

void OxUpsampler::Downsample(float* const* outputs, int count)
{
    if (!highQuality)
        RunCascade(&Channel::output, &Channel::down, count * factor);
    for (int c = 0; c < channels.GetCount(); c++) {
        float* high = GetOutput(c);
        WithFilter([&](auto& used) { used.Process(used.stages[c]->down, high, count * factor); });
        for (int i = 0; i < count; i++)
            outputs[c][i] = high[i * factor];
    }
}

void OxUpsampler::RunCascade(OxList<float> Channel::*samples, OxIIRState (Channel::*states)[10], int count)
{
    OxAudioFilters::Channel together[MaxChannels];
    for (int c = 0; c < channels.GetCount(); c++) {
        float* values = (channels[c]->*samples).GetData();
        together[c] = {channels[c]->*states, values, values};
    }
    OxAudioFilters::ProcessSections(cascade.filters, cascade.stageCount, together, channels.GetCount(),
                                    count);
}
