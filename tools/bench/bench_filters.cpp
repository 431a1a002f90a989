/*
 * Times the generalized filter and the whole effect, each beside a reference loop of plain
 * second-order sections. AddType and AddEffect register a reference first and then the measured
 * variants under the same subject, so that results can be set against each other by name. The
 * registered functions run later, inside RunWithRatios, and therefore hold copies of their
 * settings and build their own signals and filter states. A pass covers 512 stereo samples,
 * however they are cut into blocks.
 */
#include "Ratios.h"

#include "dsp/Cascade.h"
#include "dsp/ProcessorFeatures.h"
#include "effect/ZarvexAudioEffectPlugin.h"

#include <cmath>

using namespace OxAudioFilters;

namespace {
constexpr int Length = 512; // samples of a block
// The largest count comes from AddEffect with 10 sections, to which it adds 4. A larger one would
// run past the arrays in AddReference.
constexpr int MaxSections = 14;

// The pointer arrays refer to the buffers of the same object, so a copied Signal would still point
// into the original.
struct Signal {
    Signal()
    {
        for (int i = 0; i < Length; i++) {
            samples[0][i] = std::sin(i * 0.1f);
            samples[1][i] = std::cos(i * 0.03f);
            // Stays between 0 and 1, as the sine is halved and then raised by a half.
            curve[i] = 0.5f + 0.5f * std::sin(i * 0.01f);
        }
    }
    float samples[2][Length], results[2][Length], curve[Length];
    const float* inputs[2] = {samples[0], samples[1]};
    float* outputs[2] = {results[0], results[1]};
};

// As many sections as anybody would write them, sample by sample.
void AddReference(const std::string& subject, int count)
{
    benchmark::RegisterBenchmark((subject + "/reference").c_str(), [=](benchmark::State& state) {
        Signal signal;
        Filter<double> filters[MaxSections];
        double memory[2][MaxSections][2] = {};
        // The list of Q values is used in a circle: with 14 sections, numbers 10 to 13 take the
        // values of 0 to 3 again.
        for (int i = 0; i < count; i++)
            filters[i].Design(LowPass, 0, 800, 48000, GetButterworthQ(10)[i % 10]);
        for (auto _ : state) {
            for (int i = 0; i < Length; i++)
                for (int c = 0; c < 2; c++) {
                    double value = signal.samples[c][i];
                    for (int k = 0; k < count; k++) {
                        const Filter<double>& f = filters[k];
                        double* s = memory[c][k];
                        // The output needs the old s[0], and the new s[0] needs the old s[1], so
                        // these three lines can't change places. The feedback coefficients are
                        // already negated and are added.
                        double y = f.b0 * value + s[0];
                        s[0] = f.b1 * value + s[1] + f.negA1 * y;
                        s[1] = f.b2 * value + f.negA2 * y;
                        value = y;
                    }
                    signal.results[c][i] = float(value);
                }
            // Makes the compiler treat the results as read, so that it can't drop the loop that
            // writes them.
            benchmark::ClobberMemory();
        }
    });
}

void AddFilter(const std::string& name, int type, int interval, int blockLength, double range)
{
    benchmark::RegisterBenchmark(name.c_str(), [=](benchmark::State& state) {
        Signal signal;
        OxGeneralizedFilter filter;
        OxGeneralizedFilter::ChannelState states[2];
        // The states are reset once, before timing, and carry over from block to block and from
        // pass to pass.
        for (auto& channel : states)
            channel.Reset(48000);
        OxGeneralizedFilter::BlockContext context;
        context.SampleCount = blockLength;
        context.ChannelCount = 2;
        context.SampleRate = 48000;
        context.ChannelStates = states;
        context.Filter = &filter;
        context.FilterType = type;
        context.UpdateInterval = interval;
        // A range of 1 puts 1.9 and 3.9 here; a range of 0 puts 2.9 in both places, which leaves
        // the curve nothing to sweep.
        context.FrequencySweep = {2.9 - range, 0, 2.9 + range, 0};
        context.ResonanceSweep = {0.4, 0, 0.4, 0};
        context.GainSweep = {6, 0, 6, 0};
        context.CharacterSweep = {0.3, 0, 0.3, 0};
        for (auto _ : state) {
            // The block length has to divide 512, or the last block would reach past the buffers.
            // Blocks of 32 make 16 calls in a pass.
            for (int done = 0; done < Length; done += blockLength) {
                const float* inputs[2] = {signal.samples[0] + done, signal.samples[1] + done};
                float* outputs[2] = {signal.results[0] + done, signal.results[1] + done};
                context.Inputs = inputs;
                context.Outputs = outputs;
                context.ControlCurve = signal.curve + done;
                OxGeneralizedFilter::BlockProcessor::Process(context);
            }
            benchmark::ClobberMemory();
        }
    });
}

// Each type against a plain loop of as many sections; of a comb against one of a section for each tap.
void AddType(int type, int sections)
{
    std::string subject = OxGeneralizedFilter::GetTypeNames()[type];
    AddReference(subject, sections);
    AddFilter(subject + "/constant", type, 4, Length, 0);
    AddFilter(subject + "/constant, blocks of 32", type, 4, 32, 0);
    AddFilter(subject + "/modulated, Lowest", type, 16, Length, 1);
    AddFilter(subject + "/modulated, Normal", type, 4, Length, 1);
    AddFilter(subject + "/modulated, Ultra", type, 1, Length, 1);
}

// The whole effect, where the filter is one of `type`. The reference counts its four sections against
// offsets.
void AddEffect(const std::string& subject, int type, int sections, double range)
{
    AddReference(subject, sections + 4);
    benchmark::RegisterBenchmark((subject + "/effect").c_str(), [=](benchmark::State& state) {
        Signal signal;
        ZarvexAudioEffectPlugin effect;
        OxParameterInfo* filter = effect.parameters.Descriptors + ZarvexAudioEffectPlugin::FirstFilter;
        filter[FilterStage::Type].SetValue(type);
        filter[FilterStage::FrequencyRange].SetValue(range);
        effect.SetupProcessing(2, 48000);
        effect.Update();
        effect.ResetEditValues();
        OxMIDIState host;
        // The first two pointers are set; the other 14 are null.
        float* inputs[16] = {signal.samples[0], signal.samples[1]};
        for (auto _ : state) {
            effect.Process(host, inputs, signal.outputs, Length);
            benchmark::ClobberMemory();
        }
    });
}
} // namespace

int main(int argc, char** argv)
{
    DetectProcessorFeatures();
    // The second number is how many sections the reference runs.
    AddType(1, 1);   // LP 12
    AddType(2, 2);   // LP 24
    AddType(10, 10); // LP 120
    AddType(45, 10); // Harmonics
    AddType(73, 2);  // Formant A
    AddType(78, 1);  // Comb 1
    AddType(93, 10); // Diffuser 8
    AddType(94, 10); // Polymorph 1
    AddEffect("As it starts", 1, 1, 0);
    AddEffect("LP 120", 10, 10, 0);
    AddEffect("LP 12 modulated", 1, 1, 0.5);
    return RunWithRatios(argc, argv);
}
