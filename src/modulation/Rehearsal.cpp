#include "modulation/Rehearsal.h"

#include "dsp/Vectors.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "plugin/inner/ModulationPluginBaseSyncSimple.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int SampleRate = 48000, BlockSize = 2400;
constexpr int SoundLength = 2 * SampleRate, LongestTail = 2 * SampleRate + SampleRate / 2;
constexpr int MostDraws = 10;

constexpr double SoundPeak = 0.2;
constexpr double HighestPeak = 0.28;     // other sounds may come out louder
constexpr double LowestLoudness = 0.008; // 20 dB below the sound
constexpr double Silence = 5e-4;

// A saw-tooth of 55 Hz under soft noise
struct Sound {
    void Render(float* channel)
    {
        for (int i = 0; i < BlockSize; i++) {
            seed = seed * 1664525 + 1013904223;
            noise += 0.13 * (seed / 2147483648.0 - 1 - noise);
            saw += 55.0 / SampleRate;
            saw -= std::floor(saw);
            channel[i] = float(SoundPeak * (0.5 - saw + noise));
        }
    }

    uint32_t seed;
    double noise = 0, saw = 0;
};
} // namespace

OxRehearsal::OxRehearsal(Plugin& source) : plugin(source.CreateAnother())
{
    source.StoreSettings({true, original});
    plugin->SetSampleRate(SampleRate);
    plugin->SetHostBlockSize(BlockSize);
    plugin->SetBypass(false);
}

OxRehearsal::~OxRehearsal() = default;

OxRehearsal::Plugin& OxRehearsal::Draw(const std::function<void(Plugin& plugin)>& draw, bool adjustsGain)
{
    for (int i = 0; i < MostDraws; i++) {
        plugin->StoreSettings({false, original});
        draw(*plugin);
        LimitParameters();
        if (Accept(adjustsGain))
            return *plugin;
    }
    plugin->StoreSettings({false, original});
    return *plugin;
}

void OxRehearsal::LimitParameters()
{
    const OxPluginParameterTable& table = plugin->GetEffect()->parameters;
    for (int i = 0; i < table.DescriptorCount; i++) {
        OxParameterInfo& info = table.Descriptors[i];
        info.Float.Value = std::clamp<double>(info.Float.Value, -info.HighestRandom, info.HighestRandom);
    }
}

bool OxRehearsal::Accept(bool adjustsGain)
{
    Impression heard = Listen();
    if (adjustsGain && heard.peak > HighestPeak && plugin->AdjustOutputGain(HighestPeak / 1.3 / heard.peak))
        heard = Listen();
    return heard.peak <= HighestPeak && heard.loudness >= LowestLoudness && heard.ends;
}

// They go through a whole period while the sound lasts.
void OxRehearsal::HurryOscillators()
{
    constexpr double Slowest = (double)SampleRate / SoundLength; // Hz
    if (auto* effect = dynamic_cast<OxModulationPluginBaseSyncSimple*>(plugin->GetEffect())) {
        OxRelaxed<double>& rate = effect->GetRate().Float.Value;
        rate = std::max<double>(rate, std::log10(Slowest));
    }
    for (OxLFO& modulator : plugin->Modulators) {
        OxRelaxed<double>& frequency = modulator.Frequency.Float.Value;
        frequency = std::max<double>(frequency, Slowest);
    }
}

OxRehearsal::Impression OxRehearsal::Listen()
{
    OxXMLItem settings;
    plugin->StoreSettings({true, settings});
    HurryOscillators();
    plugin->InitProcessing(); // forgets what it has heard before
    Impression result;
    Sound sounds[2] = {{1}, {2}}; // all channel modes hear something
    int silence = 0;              // samples of it at the end
    double energies[2] = {};      // of each second
    for (int start = 0; start < SoundLength + LongestTail && !result.ends; start += BlockSize) {
        float inputs[2][BlockSize] = {}, outputs[2][BlockSize];
        float *in[OxAudioPlugin::MaxPointers] = {inputs[0], inputs[1]},
              *out[OxAudioPlugin::MaxPointers] = {outputs[0], outputs[1]};
        bool plays = start < SoundLength;
        for (int i = 0; plays && i < 2; i++)
            sounds[i].Render(inputs[i]);
        plugin->ProcessBlock(in, out, BlockSize, true);
        double peak = 0;
        for (const float* channel : {outputs[0], outputs[1]}) {
            peak = std::max<double>(peak, OxPeakOfVector(channel, BlockSize));
            for (int i = 0; plays && i < BlockSize; i++)
                energies[start / SampleRate] += channel[i] * channel[i];
        }
        result.peak = std::max(result.peak, peak);
        silence = !plays && peak < Silence ? silence + BlockSize : 0;
        result.ends = silence >= SampleRate / 2; // modulation may bring it back
    }
    result.loudness = std::sqrt(std::min(energies[0], energies[1]) / (2 * SampleRate));
    plugin->StoreSettings({false, settings});
    return result;
}
