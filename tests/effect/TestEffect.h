#pragma once

#include "effect/ZarvexAudioEffectPlugin.h"
#include "support/Signals.h"

#include <algorithm>
#include <cmath>
#include <vector>

// An effect as a host drives it, at 48 kHz.
class TestEffect : public ZarvexAudioEffectPlugin {
public:
    using Effect = ZarvexAudioEffectPlugin;

    explicit TestEffect(int channels = 2) : channels(channels) { Prepare(); }

    void Prepare()
    {
        SetupProcessing(channels, 48000);
        Update();
        ResetEditValues();
    }

    // As a value that has been there for long
    TestEffect& Set(int parameter, double value)
    {
        parameters.Descriptors[parameter].SetValue(value);
        Update();
        ResetEditValues();
        return *this;
    }
    TestEffect& SetFilter(int number, int parameter, double value)
    {
        return Set(Effect::FirstFilter + (number - 1) * FilterStage::ParameterCount + parameter, value);
    }
    // Nothing but the 20 Hz high-pass is left.
    TestEffect& MakeNeutral()
    {
        SetFilter(1, FilterStage::Enable, false);
        return *this;
    }

    // Both channels get the same signal unless there is a second one; the side-chain is optional.
    std::vector<Samples> Run(const Samples& input, int block = 256, const Samples* sideChain = nullptr)
    {
        int length = (int)input.size();
        std::vector<Samples> outputs(channels, Samples(length));
        for (int start = 0; start < length; start += block) {
            float *in[16] = {}, *out[8] = {};
            for (int i = 0; i < channels; i++) {
                in[i] = const_cast<float*>(input.data()) + start;
                in[8 + i] = const_cast<float*>((sideChain ? *sideChain : input).data()) + start;
                out[i] = outputs[i].data() + start;
            }
            Process(host, in, out, std::min(block, length - start));
        }
        return outputs;
    }

    OxMIDIState host;

private:
    int channels;
};
