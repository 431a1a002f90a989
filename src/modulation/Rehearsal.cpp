#include "modulation/Rehearsal.h"

#include "dsp/Vectors.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "plugin/inner/ModulationPluginBase_NoSignalGenerator.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int HighestSampleRate = 48000;
constexpr int BlocksPerSecond = 20, LongestBlock = HighestSampleRate / BlocksPerSecond;
constexpr int SoundLength = 2 * BlocksPerSecond, LongestTail = 5 * BlocksPerSecond / 2; // blocks
constexpr int MostDraws = 50;

constexpr double TonePeak = 0.07;
constexpr double HighestPeak = 0.25;    // other sounds may come out louder
constexpr double LowestLoudness = 0.01; // 17 dB below the sound
constexpr double Silence = 5e-4;

// Three tones a decade apart that glide through a decade each, and so meet every resonance
class Sound {
public:
    Sound(int blockSize, bool rises)
        : growth(std::pow(10, (rises ? 1.0 : -1.0) / (SoundLength * blockSize))),
          step(std::ldexp(rises ? 20 : 200, 32) / (BlocksPerSecond * blockSize))
    {
    }

    void Render(float* channel, int count)
    {
        for (int i = 0; i < count; i++) {
            step *= growth;
            phase += uint32_t(step);
            double sum = 0;
            for (uint32_t ratio : {1, 10, 100})
                sum += std::ldexp(1.0, -30) * std::abs(double(int32_t(phase * ratio))) - 1; // a triangle
            channel[i] = float(TonePeak * sum);
        }
    }

private:
    double growth, step; // of the lowest tone's phase
    uint32_t phase = 0;  // 2^32 is a period
};
} // namespace

OxRehearsal::OxRehearsal(Plugin& source, bool adjustsGain)
    : adjustsGain(adjustsGain), plugin(source.CreateAnother()),
      blockSize(std::clamp(int(source.SampleRate / BlocksPerSecond), 1, LongestBlock))
{
    source.StoreSettings({true, original});
    plugin->SetSampleRate(BlocksPerSecond * blockSize);
    plugin->SetHostBlockSize(blockSize);
    plugin->SetBypass(false);
}

OxRehearsal::~OxRehearsal() = default;

OxRehearsal::Plugin& OxRehearsal::Draw(const std::function<void(Plugin& plugin)>& draw)
{
    worst = {HighestPeak, LowestLoudness, true};
    if (!adjustsGain)
        AcceptOriginal();
    int gain = plugin->GetOutputGainParameter();
    for (int i = 0; i < MostDraws; i++) {
        plugin->StoreSettings({false, original});
        if (adjustsGain) // from where it starts, or it would fall from one draw to the next
            plugin->SetParameter(gain, plugin->GetParameterDefaultValue(gain), true);
        draw(*plugin);
        LimitParameters();
        if (Accept())
            return *plugin;
    }
    plugin->StoreSettings({false, original});
    return *plugin;
}

void OxRehearsal::AcceptOriginal()
{
    plugin->StoreSettings({false, original});
    worst.peak = 1e100; // hears it to its end
    Impression heard = Listen();
    worst = {std::max(HighestPeak, heard.peak), std::min(LowestLoudness, heard.loudness), heard.ends};
}

void OxRehearsal::LimitParameters()
{
    const OxPluginParameterTable& table = plugin->GetEffect()->parameters;
    for (int i = 0; i < table.DescriptorCount; i++) {
        OxParameterInfo& info = table.Descriptors[i];
        info.Float.Value = std::clamp<double>(info.Float.Value, -info.HighestRandom, info.HighestRandom);
    }
}

bool OxRehearsal::Accept()
{
    Impression heard = Listen();
    if (adjustsGain && heard.peak > worst.peak && plugin->AdjustOutputGain(HighestPeak / 1.6 / heard.peak))
        heard = Listen();
    return heard.peak <= worst.peak && heard.loudness >= worst.loudness && (heard.ends || !worst.ends);
}

// They go through several periods while the sound lasts, so that its tones meet most of what they do.
void OxRehearsal::HurryOscillators()
{
    constexpr double Slowest = 3.0 * BlocksPerSecond / SoundLength; // Hz
    if (auto* effect = dynamic_cast<OxModulationPluginBase_NoSignalGenerator*>(plugin->GetEffect())) {
        OxRelaxed<double>& rate = effect->GetRate().Float.Value;
        rate = std::max<double>(rate, std::log10(Slowest));
    }
    for (OxLFO& modulator : plugin->Modulators) {
        modulator.Mode = OxLFOMode::Normal; // other sounds and notes may lead it anywhere
        modulator.HostSync.Enabled = false;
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
    Sound sounds[2] = {{blockSize, true}, {blockSize, false}}; // all channel modes hear something
    int silence = 0;                                           // blocks of it at the end
    double energies[2] = {};                                   // of each half of the sound
    int length = SoundLength + LongestTail;
    for (int block = 0; block < length && !result.ends; block++) {
        float inputs[2][LongestBlock] = {}, outputs[2][LongestBlock];
        float *in[OxAudioPlugin::MaxPointers] = {inputs[0], inputs[1]},
              *out[OxAudioPlugin::MaxPointers] = {outputs[0], outputs[1]};
        bool plays = block < SoundLength;
        for (int i = 0; plays && i < 2; i++)
            sounds[i].Render(inputs[i], blockSize);
        plugin->ProcessBlock(in, out, blockSize, true);
        double peak = 0;
        for (const float* channel : {outputs[0], outputs[1]}) {
            peak = std::max<double>(peak, OxPeakOfVector(channel, blockSize));
            for (int i = 0; plays && i < blockSize; i++)
                energies[2 * block / SoundLength] += channel[i] * channel[i];
        }
        result.peak = std::max(result.peak, peak);
        if (result.peak > worst.peak)
            length = adjustsGain ? SoundLength : 0; // too loud, however it ends
        silence = !plays && peak < Silence ? silence + 1 : 0;
        result.ends = silence >= BlocksPerSecond / 2; // modulation may bring it back
    }
    result.loudness = std::sqrt(std::min(energies[0], energies[1]) / (SoundLength * blockSize));
    plugin->StoreSettings({false, settings});
    return result;
}
