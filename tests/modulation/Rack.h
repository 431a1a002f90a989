/*
 * Lets tests run modulators and multi-parameters without any audio effect. Rack plugs Knobs into
 * the plug-in adapter, aims the first modulator at knob 0 and hands out the sample rate; tests
 * then change settings, call Run with samples and look at what arrived in the knobs. Further
 * targets are connected with Aim, before the Run that is to move them.
 */
#pragma once

#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "support/Text.h"
#include "values/Formatters.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <string>
#include <vector>

// Parameters "A" to "H" that remember what they were told, and read as 0 to 1000.
struct Knobs : OxAutomationAdapter {
    // Has to match the size of values and the number of letters in the names.
    Knobs() { parameterCount = 8; }
    void SetParameter(int index, double value, bool) override { values[index] = value; }
    double GetParameter(int index) override { return values[index]; }
    OxString GetParameterName(int index) override { return OxString::FromChars(&"ABCDEFGH"[index], 1); }
    OxString GetParameterValueNameFrom01(int, double value) override
    {
        return OxString::FromDouble(value * 1000, 3);
    }
    OxString GetParameterValueName(int index) override
    {
        return GetParameterValueNameFrom01(index, values[index]);
    }
    double ParseParameterValueName(int, const OxString& text) override { return ParseNumber(text) / 1000; }

    double values[8] = {};
};

// The modulation without an effect: it moves knobs.
class Rack {
public:
    static constexpr int Cell = 32, Rate = 48000;

    Rack()
    {
        plugin.AddAutomationAdapter(knobs);
        plugin.UpdateParameterIndices();
        // While the position is negative, Run leaves it alone; a test that wants a moving host
        // sets both.
        host.Position = host.Tempo = -1;
        for (OxLFO& modulator : plugin.Modulators)
            modulator.InitProcessing(Rate);
        for (OxMultiParameter& multiParameter : plugin.MultiParameters)
            multiParameter.SampleRate = Rate;
        modulator.Enabled.Switch.Value = true;
        Aim(modulator, 0);
    }

    // Over the whole range of a knob
    template <class Owner>
    typename Owner::Target& Aim(Owner& owner, int knob)
    {
        // The first target is used while it is free, and later calls add one. The constructor has
        // already aimed the modulator at knob 0, so Aim(modulator, 1) makes a second target.
        auto* target = &owner.GetFirstTarget();
        if (target->ParameterEnabled) {
            target = new typename Owner::Target;
            owner.AddTarget(target);
        }
        target->AssignParameter(knob, plugin);
        target->ParameterEnabled = true;
        target->RangeMode = OxRangeMode::FullRange;
        return *target;
    }

    // Processes stereo input in pieces of a length; returns the first knob in each cell.
    template <class Owner>
    std::vector<double> Run(Owner& owner, const std::vector<float>& input, int piece = Cell)
    {
        std::vector<double> values;
        float* channels[16];
        for (int done = 0; done < (int)input.size();) {
            // No piece crosses the border of a cell: pieces of 20 become 20, 12, 20, 12.
            int place = done % Cell, length = std::min({piece, Cell - place, (int)input.size() - done});
            std::fill_n(channels, 16, const_cast<float*>(input.data()) + done);
            plugin.GetProcessingState().NewBlock();
            OxModulationBlock block = {host, channels, 2, length, place == 0, Cell};
            owner.ProcessBlock(block);
            // Owners without Listen can be run too.
            if constexpr (requires { owner.Listen(block); })
                owner.Listen(block);
            // One value for each cell begun, read after its first piece, so 96000 samples give
            // 3000 values.
            if (place == 0)
                values.push_back(knobs->values[0]);
            done += length;
            if (host.Position >= 0)
                host.Position += length * host.Tempo / (60.0 * Rate);
        }
        return values;
    }

    static std::vector<float> MakeTone(double frequency, double amplitude, double seconds)
    {
        std::vector<float> tone(int(seconds * Rate));
        for (size_t i = 0; i < tone.size(); i++)
            tone[i] = float(amplitude * std::sin(i * frequency * 6.283185307179586 / Rate));
        return tone;
    }

    Knobs* knobs = new Knobs;
    OxAudioEffectPluginToAudioPluginAdapter plugin;
    OxMIDIState host;
    // Refers into plugin, which therefore has to be declared first.
    OxLFO& modulator = plugin.Modulators[0];
};
