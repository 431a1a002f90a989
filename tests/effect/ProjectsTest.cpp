/*
 * Checks that sending all parameter values again after a state is loaded leaves the sound as it
 * was. Scramble brings one instance into a random condition, and two new ones load the state saved
 * from it. One of these also gets the values as rounded text in shuffled order, then both must
 * turn the same input into equal samples. The round number seeds each round's random choices.
 */
#include "effect/WholePlugin.h"

#include <cstdio>
#include <numeric>
#include <random>

namespace {
class Projects : public Plugin {
protected:
    // What users leave behind: parameters moved by hand, by modulators and by multiparameters.
    static void Scramble(Adapter& plugin, std::mt19937& random)
    {
        std::vector<int> parameters; // without those that load a preset some time later
        for (int i = 0; i < plugin.GetParameterCount(); i++)
            if (plugin.GetParameterID(i).Find("Preset trigger") < 0)
                parameters.push_back(i);
        // Steps of 0.0001 with both ends included: 2500 gives 0.25 and 10000 gives 1.
        auto draw = [&] { return random() % 10001 / 10000.0; };
        auto move = [&](int every) {
            for (int parameter : parameters)
                if (random() % every == 0)
                    plugin.SetParameter(parameter, draw(), false);
        };
        auto aim = [&](auto& owner) {
            auto& target = owner.GetFirstTarget();
            target.AssignParameter(parameters[random() % parameters.size()], plugin);
            target.ParameterEnabled = true;
            target.Value.Float.Value = draw();
        };
        move(3);
        for (OxLFO& modulator : plugin.Modulators) {
            modulator.Mode = random() % 5;
            aim(modulator);
        }
        for (OxMultiParameter& multiParameter : plugin.MultiParameters) {
            multiParameter.Mode = random() % 4;
            aim(multiParameter);
            multiParameter.SetValue(draw());
        }
        // The second pass comes after the targets are assigned, so parameters under modulation can
        // be moved by hand as well.
        move(10);
    }
};
} // namespace

// Some hosts load the state and then send all values, in any order and with six digits.
TEST_F(Projects, SoundTheSameWhenAllValuesComeAgain)
{
    Samples input(24000);
    for (size_t i = 0; i < input.size(); i++)
        input[i] = float(0.3 * std::sin(i * 0.05) + 0.2 * std::sin(i * 0.31));
    for (int round = 0; round < 5; round++) {
        std::mt19937 random(round);
        auto plugin = Create(), loaded = Create(), sent = Create();
        Scramble(*plugin, random);
        Run(*plugin, input);
        std::string state = Save(*plugin);
        // The first instance is no reference for the sound, as it has already processed the input
        // once.
        for (Adapter* each : {loaded.get(), sent.get()})
            OxLoadPluginState(*each, state.data(), (int)state.size());
        std::vector<int> order(plugin->GetParameterCount());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::shuffle(order, random);
        for (int i : order) {
            char text[32];
            // 1/3 arrives as 0.333333, so a value sent can differ slightly from the one loaded.
            std::snprintf(text, sizeof text, "%.6g", plugin->GetParameter(i));
            sent->SetParameterIfChanged(i, std::atof(text), false);
        }
        EXPECT_TRUE(Run(*sent, input) == Run(*loaded, input)) << round;
    }
}
