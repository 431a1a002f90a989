/*
 * Lets the processing run at a multiple of the host's rate: Setup picks the filters, Upsample
 * spreads the host's samples out in the input buffers and smooths them, and Downsample filters the
 * output buffers and takes out the samples for the host. High quality goes through one
 * BlockFilter, which queues samples and convolves them in frames; otherwise a recursive cascade
 * runs in place. Upsample has to come before Downsample for a block, since it also sizes the
 * buffers.
 */
#include "plugin/Upsampler.h"

#include <atomic>
#include <cmath>

namespace {
constexpr float Offset = 1e-15f;
constexpr int MaxChannels = 8;
} // namespace

template <int Taps>
OxUpsampler::BlockFilter<Taps>::BlockFilter(double sampleRate, int factor, int channelCount)
    : fold(factor & -factor)
{
    kernel.Design.DesignLowPass(float(0.49 * sampleRate), float(sampleRate * factor), Taps, 0, true);
    kernel.MakeSpectra();
    lowRate.NormaliseInverse = true;
    lowRate.SetSize(Size / fold);
    static std::atomic<unsigned> instances = 0;
    double place = std::fmod(instances++ * 0.618034, 1); // spreads any number of them evenly
    for (int i = 0; i < channelCount; i++) {
        auto* channel = new Stages;
        // Each wait is shorter than a frame, and together they put the stages at even distances.
        // With Frame 256, fold 2, two channels and place 0, up waits for 0 and 64 low samples,
        // which are 0 and 128 high ones, and down for 64 and 192.
        channel->up.wait = int(Frame / fold * (2 * i + place) / (2 * channelCount));
        channel->down.wait = int(Frame * (2 * i + 1 + place) / (2 * channelCount));
        stages.Add(channel);
    }
}

template <int Taps>
void OxUpsampler::BlockFilter<Taps>::Reset()
{
    for (Stages* channel : stages)
        for (Stage* stage : {&channel->up, &channel->down}) {
            ZeroVector(stage->overlap, Frame);
            ZeroVector(stage->late, Size);
            stage->input.Clear();
            stage->output.Clear();
            // Reading must not outrun the filter: up to one frame is being gathered and less than
            // another is waiting, so two frames of zeros cover both.
            stage->output.WriteRepeated(0, 2 * Frame / (stage == &channel->up ? 1 : fold));
        }
}

// Calls filter(samples, result) for each frame: `inputFrame` samples and as many zeros lead to twice
// `outputFrame` samples.
template <int Taps>
template <class Filter>
void OxUpsampler::BlockFilter<Taps>::ProcessFrames(Stage& stage, int inputFrame, int outputFrame,
                                                   Filter filter)
{
    while (stage.input.GetCount() >= inputFrame + stage.wait) {
        float samples[Size], result[Size];
        stage.input.Read(samples, inputFrame);
        // The zeros leave room for the tail of the convolution, which would otherwise wrap round
        // onto the start of the frame.
        ZeroVector(samples + inputFrame, inputFrame);
        filter(samples, result);
        AddVectorSSE(result, stage.overlap, outputFrame);
        stage.output.Append(result, outputFrame);
        // The second half of the result reaches into the next frame, which adds it to its own
        // first half.
        CopyVector(stage.overlap, result + outputFrame, outputFrame);
    }
}

template <int Taps>
void OxUpsampler::BlockFilter<Taps>::Multiply(Stage& stage, float* result, const float* spectrum)
{
    MultiplySpectra(result, spectrum, kernel.Spectra[0], Size);
    AddVectorSSE(result, stage.late, Size);
    // Has to follow the addition, as it overwrites what the previous frame left for this one.
    MultiplySpectra(stage.late, spectrum, kernel.Spectra[1], Size);
}

template <int Taps>
void OxUpsampler::BlockFilter<Taps>::Raise(int channel, float* values, int count)
{
    Stage& stage = stages[channel]->up;
    stage.input.Append(values, count / fold);
    ProcessFrames(stage, Frame / fold, Frame, [&](float* samples, float* result) {
        float spectrum[Size];
        lowRate.Forward(samples);
        AddConstantSSE(samples, Size / fold, Offset);
        // Zeros between samples repeat the spectrum, so a transform of Size / fold values is
        // enough, and its copies stand in for inserting them.
        RepeatSpectrum(spectrum, samples, Size / fold, fold);
        Multiply(stage, result, spectrum);
        kernel.FFT.Inverse(result);
    });
    stage.output.Read(values, count);
}

template <int Taps>
void OxUpsampler::BlockFilter<Taps>::Lower(int channel, float* values, int count)
{
    Stage& stage = stages[channel]->down;
    stage.input.Append(values, count);
    ProcessFrames(stage, Frame, Frame / fold, [&](float* samples, float* result) {
        float spectrum[Size];
        kernel.FFT.Forward(samples);
        AddConstantSSE(samples, Size, Offset);
        Multiply(stage, spectrum, samples);
        // Folding the spectrum equals dropping samples in time, so the inverse computes only those
        // that are kept.
        FoldSpectrum(result, spectrum, Size / fold, fold);
        lowRate.Inverse(result);
    });
    stage.output.Read(values, count / fold);
}

void OxUpsampler::Setup(double newSampleRate, int newFactor, bool newHighQuality, int newChannelCount)
{
    int channelCount = newFactor < 2 ? 0 : newChannelCount;
    if (sampleRate == newSampleRate && factor == newFactor && highQuality == newHighQuality &&
        channels.GetCount() == channelCount)
        return Silence(); // since the effect between the filters starts anew, too
    sampleRate = newSampleRate;
    factor = newFactor;
    highQuality = newHighQuality;
    bool isLong = sampleRate * factor > 200000;
    // Each way costs 2 * Frame in the queues and Frame in the symmetric filter, 6 * Frame
    // together: 6 * 256 = 1536 or 6 * 1024 = 6144 high samples. At 48000 and factor 4 the short
    // filter serves 192000 and takes 384 host samples.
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
        longFilter.Set(new BlockFilter<2049>(sampleRate, factor, channelCount));
    else
        filter.Set(new BlockFilter<513>(sampleRate, factor, channelCount));
    // New filters need this too, since Reset fills their output queues.
    Silence();
}

void OxUpsampler::Silence()
{
    for (Channel* channel : channels)
        for (int i = 0; i < 10; i++) {
            channel->up[i].Release();
            channel->down[i].Release();
        }
    WithFilter([](auto& used) { used.Reset(); });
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
                stage->input.Reserve(count + 2 * used.Frame);
                stage->output.Reserve(count + 2 * used.Frame);
            }
    });
}

// A signal with zeros between its samples, as far as the filter doesn't see to them.
int OxUpsampler::GetSpacing() const
{
    // The block filter sees to the zeros for fold: factor 6 has fold 2, which leaves 3 places for
    // each sample, and factor 8 leaves 1. The recursive filters need all of them written out.
    return highQuality ? factor / (factor & -factor) : factor;
}

void OxUpsampler::Upsample(const float* const* inputs, int count)
{
    Reserve(count);
    for (int c = 0; c < channels.GetCount(); c++) {
        float* high = GetInput(c);
        int spacing = GetSpacing();
        std::fill_n(high, count * spacing, Offset);
        // With factor 4 one place in four carries the signal, so the gain makes up for the level
        // lost to the zeros.
        for (int i = 0; i < count; i++)
            high[i * spacing] = (inputs[c][i] + Offset) * factor;
        WithFilter([&](auto& used) { used.Raise(c, high, count * factor); });
        ZeroVector(GetOutput(c), count * factor);
    }
    if (!highQuality)
        RunCascade(&Channel::input, &Channel::up, count * factor);
}

void OxUpsampler::Downsample(float* const* outputs, int count)
{
    // Has to run before samples are dropped, or what lies above the host's range would fold back
    // into it.
    if (!highQuality)
        RunCascade(&Channel::output, &Channel::down, count * factor);
    for (int c = 0; c < channels.GetCount(); c++) {
        float* high = GetOutput(c);
        WithFilter([&](auto& used) { used.Lower(c, high, count * factor); });
        for (int i = 0, spacing = GetSpacing(); i < count; i++)
            outputs[c][i] = high[i * spacing];
    }
}

void OxUpsampler::RunCascade(OxList<float> Channel::* samples, OxIIRState (Channel::*states)[10], int count)
{
    OxAudioFilters::Channel together[MaxChannels];
    for (int c = 0; c < channels.GetCount(); c++) {
        float* values = (channels[c]->*samples).GetData();
        together[c] = {channels[c]->*states, values, values};
    }
    OxAudioFilters::ProcessSections(cascade.filters, cascade.stageCount, together, channels.GetCount(),
                                    count);
}
