/*
 * Builds a fresh effect per case, sets parameters, runs sines, noise or constants through it and
 * judges the samples that come out. Expected values come from formulas, from a second effect with
 * fixed settings, or from the same settings run in other block sizes. Tests of changes run twice
 * or more on one effect, since its filters, fades and oscillator carry on from one run to the
 * next. Their inputs join without a seam, so what disturbs the output there comes from the change
 * itself.
 */
#include "effect/TestEffect.h"
#include "support/Allocations.h"

#include <gtest/gtest.h>

#include <cfenv>
#include <limits>
#include <new>
#include <thread>

namespace {
using Effect = ZarvexAudioEffectPlugin;
using Stage = FilterStage;

// Gives the index that Stage::Type takes. The names are compared in full, so a type that is
// renamed must be renamed in these tests too.
int FindType(const char* name)
{
    for (int i = 0; i < OxGeneralizedFilter::TypeCount; i++)
        if (!strcmp(OxGeneralizedFilter::GetTypeNames()[i], name))
            return i;
    // ADD_FAILURE marks the test as failed but goes on, which a function that returns a value
    // needs; FAIL would return nothing. The test then continues with type 0.
    ADD_FAILURE() << name;
    return 0;
}

// The levels that sines of some frequencies leave with, in dB of what went in.
double GetResponse(TestEffect& effect, double frequency)
{
    effect.Prepare();
    Samples input = MakeSine(frequency, 24000);
    // A ratio of levels, so that how loud the sine is doesn't matter: half the level gives -6 dB,
    // a thousandth -60 dB.
    return 20 * std::log10(GetRMS(effect.Run(input)[1], 12000) / GetRMS(input, 12000));
}

// Of the follower; the result are its bands.
OxAutomationAdapter* EnableEqualizer(TestEffect& effect)
{
    OxXMLItem settings("settings");
    settings.SetAttribute("FollowerEqEnabled", 1);
    effect.StoreCustom({false, settings});
    // The cast checks nothing, so slot 1 must hold the equalizer's adapter. The effect has to
    // outlive the use of this pointer.
    return static_cast<OxAutomationAdapter*>(effect.parameters.Specials[1].Object);
}

// The steps around a filter that does nothing, straight from their formulas.
struct Reference {
    // As they stand, these values leave out all steps but the two high-passes. A case names just
    // what it changes, in the order of declaration, as designated initializers demand. Gains are
    // in dB.
    double drive = 0, driveMode = 0, saturation = 0, gain = 0;
    bool clip = false;
    double finalSaturation = 0, finalGain = 0;
    bool finalClip = false;
    double mix = 1;

    // Two second-order sections in series. Their Q values, 1 / (2 cos 67.5°) and 1 / (2 cos
    // 22.5°), make them a Butterworth high-pass of fourth order, 3 dB down at 20 Hz if 48000
    // frames are a second.
    struct HighPass {
        double operator()(double x)
        {
            for (int i = 0; i < 2; i++) {
                constexpr double Q[] = {1.3065629649, 0.5411961001};
                double w = 2 * M_PI * 20 / 48000, alpha = std::sin(w) / (2 * Q[i]), c = std::cos(w);
                double* s = states[i];
                // s[0] and s[1] are the last two inputs of the section, s[2] and s[3] its last two
                // outputs. With a constant input the first bracket is x - 2x + x = 0, so an offset
                // dies away.
                double y =
                    ((1 + c) / 2 * (x - 2 * s[0] + s[1]) + 2 * c * s[2] - (1 - alpha) * s[3]) / (1 + alpha);
                // Each older value moves on before the newer one takes its place; in another order
                // the frame before would be lost.
                s[1] = s[0], s[0] = x, s[3] = s[2], s[2] = y;
                x = y;
            }
            return x;
        }
        double states[2][4] = {};
    };

    // Bends x towards a curve and blends by wet. The square d * d has no sign, so it lifts both
    // halves of a wave and makes them unequal: with a saturation of 0.6, 0.5 becomes about 0.81
    // but -0.5 about -0.66. The offset this leaves is what the high-pass behind it removes.
    static double Shape(double x, double bent, double k, double wet, double end = 1)
    {
        // From 1 on the curve is flat. With end = 1, d is then 0 and the wet part stays at 1 or
        // -1; with an infinite end, d grows with x, so 3 gives d = -2 and adds 4 * k.
        double c = std::copysign(std::abs(x) < 1 ? bent : 1, x), d = c - std::clamp(x, -end, end);
        return (c + k * d * d) * wet + x * (1 - wet);
    }
    // Divided by its value at 1, so that it reaches exactly 1 where Shape goes over to the flat
    // part.
    static double Arctangent(double x) { return std::atan(2 * M_PI * std::abs(x)) / std::atan(2 * M_PI); }
    static double Rational(double x)
    {
        // Also 1 at x = 1, and with slope 0 there, so it enters the flat part without a corner.
        // 0.5 gives 0.5 * 3.25 / 1.75 = 0.93.
        x = std::abs(x);
        return x * (x * x + 3) / (3 * x * x + 1);
    }

    // Takes one frame and moves the states of both high-passes, so frames must come in order and a
    // signal needs its own Reference.
    double operator()(double input)
    {
        double x = input;
        // Without drive the clamp below must be left out too, or samples beyond 1 would be cut.
        if (drive > 0) {
            x *= std::pow(10, drive);
            // Arctangent gets the x that is already amplified. A drive of 0.2 with mode 0.7 gives
            // k = (2 - 2.1) * 0.2 + 1 = 0.98 and wet = 0.6; from a drive of 1/3 on, nothing of the
            // unbent signal is left.
            x = Shape(x, Arctangent(x), (2 - 3 * driveMode) * drive + 1, std::min(1.0, 3 * drive), INFINITY);
            x = std::clamp(x, -1.0, 1.0);
        }
        if (saturation > 0)
            x = Shape(x, Arctangent(x), saturation + 0.2, saturation);
        // The high-pass runs even if nothing was distorted, and before the gain, so that an offset
        // can't push the signal against the clip. A sample of 0.5 at 20 dB becomes 5, which the
        // clip cuts to 1.
        x = stageHighPass(x) * std::pow(10, gain / 20);
        if (clip)
            x = std::clamp(x, -1.0, 1.0);
        if (finalSaturation > 0)
            x = Shape(x, Rational(x), finalSaturation + 0.2, finalSaturation);
        x = finalHighPass(x) * std::pow(10, finalGain / 20);
        if (finalClip)
            x = std::clamp(x, -1.0, 1.0);
        // Dry is the untouched input, so a mix of 0 must return it whatever the steps before did.
        return x * mix + input * (1 - mix);
    }

    // One for each place, as either must remember its own past signal.
    HighPass stageHighPass = {}, finalHighPass = {};
};
} // namespace

TEST(Effect, FiltersInSeries)
{
    TestEffect effect;
    // 6400 Hz lies three octaves above 800 Hz, and 12 dB for each of them make the -36 dB of the
    // next line.
    EXPECT_NEAR(GetResponse(effect, 100), 0, 0.5); // "LP 12" at 800 Hz
    EXPECT_NEAR(GetResponse(effect, 6400), -36, 2);

    // In series the dB of both filters add up: the high-pass takes the lows and adds about 0 dB at
    // 6400 Hz.
    effect.SetFilter(2, Stage::Enable, true).SetFilter(2, Stage::Type, FindType("HP 24"));
    EXPECT_LT(GetResponse(effect, 100), -60);
    EXPECT_NEAR(GetResponse(effect, 6400), -36, 2);
    // The 36 dB must come back, which shows that they were the work of filter 1 and that filter 2
    // goes on without it.
    effect.SetFilter(1, Stage::Enable, false);
    EXPECT_NEAR(GetResponse(effect, 6400), 0, 0.5);
}

TEST(Effect, DistortsAndMixes)
{
    // First nothing at all, then steps alone and together. The last case amplifies by 48 dB but
    // mixes in none of it, so that any leak of the wet signal would show.
    const Reference cases[] = {
        {},
        {.drive = 0.2, .driveMode = 0.7},
        {.drive = 1},
        {.saturation = 0.6, .gain = -12},
        {.gain = 20, .clip = true, .finalGain = -6},
        {.finalSaturation = 0.8, .finalGain = 12, .finalClip = true},
        {.drive = 0.5, .saturation = 1, .finalSaturation = 1, .mix = 0.3},
        {.gain = 48, .mix = 0},
    };
    Samples input = MakeNoise(4800, 0.9f);
    // A copy, since computing changes the states of the high-passes: each case starts with them at
    // zero.
    for (Reference reference : cases) {
        TestEffect effect;
        effect.SetFilter(1, Stage::Type, FindType("Peak")); // of 0 dB
        effect.SetFilter(1, Stage::Drive, reference.drive)
            .SetFilter(1, Stage::DriveMode, reference.driveMode);
        effect.SetFilter(1, Stage::Saturation, reference.saturation);
        effect.SetFilter(1, Stage::OutputGain, reference.gain).SetFilter(1, Stage::Clip, reference.clip);
        effect.Set(Effect::Saturation, reference.finalSaturation).Set(Effect::Gain, reference.finalGain);
        effect.Set(Effect::Clipping, reference.finalClip).Set(Effect::DryWet, reference.mix);
        Samples expected(input.size());
        for (size_t i = 0; i < input.size(); i++)
            expected[i] = (float)reference(input[i]);
        EXPECT_LT(MaxDifference(effect.Run(input)[1], expected), 2e-5) << &reference - cases;
    }
}

TEST(Effect, ChangesDontClick)
{
    // 12288 is a multiple of all the block sizes below, so the change falls between two blocks. It
    // is also 128 whole periods of 96 frames.
    constexpr int First = Effect::FirstFilter, Change = 12288, Length = Change + 9600;
    constexpr struct {
        int parameter;
        double from, to;
        // Whether the follower is on from the start, for the parameters that are heard only
        // through it.
        bool follows = false;
    } Cases[] = {
        {Effect::DryWet, 1, 0},
        {Effect::Gain, 0, -12},
        {Effect::Invert, 0, 1},
        {Effect::PhaseDifference, 0, 0.25},
        {Effect::Follower, 0, 1},
        {Effect::Follower, 1, 0, true},
        {Effect::FollowerDepth, 1, 0.5, true},
        {Effect::FollowerMaxLevel, 1, 0.5, true},
        {First + Stage::Frequency, 2.9, 2.7},
        {First + Stage::Trim, 0, 0.5},
    };
    Samples input = MakeSine(500, Length, 0.25f);
    for (int block : {32, 128, 4096}) {
        for (auto& c : Cases) {
            TestEffect effect;
            effect.Set(Effect::Rate, -2).Set(Effect::FollowerDepth, 1).Set(Effect::Follower, c.follows);
            // The range lets oscillator and follower reach the sound; without it their changes
            // would have nothing to move. The value to start from comes last, so that it wins over
            // the common settings.
            effect.SetFilter(1, Stage::FrequencyRange, 0.2).Set(c.parameter, c.from);
            // The second channel, because a phase difference leaves the first one where it is.
            Samples output = effect.Run(Samples(input.begin(), input.begin() + Change), block)[1];
            // The value is changed on the running effect, between two halves of one sine, so the
            // rest of the setup stays as it was.
            effect.parameters.Descriptors[c.parameter].SetValue(c.to);
            effect.Update();
            Samples changed = effect.Run(Samples(input.begin() + Change, input.end()), block)[1];
            output.insert(output.end(), changed.begin(), changed.end());
            EXPECT_LT(GetClick(output, 500, Change), -45) << c.parameter << " in blocks of " << block;
        }
    }
}

TEST(Effect, JumpsOfTheHostDontClick)
{
    constexpr int Length = 4800; // whole periods of the sine
    Samples sine = MakeSine(500, Length, 0.25f), output;
    TestEffect effect;
    effect.SetFilter(1, Stage::FrequencyRange, 0.2).Set(Effect::Synchronization, true);
    effect.host.Tempo = 120;
    // At 120 beats per minute 4800 frames last 0.1 s or 0.2 beats. So 0.2 is where the first run
    // ended, while 0.7 comes in place of 0.4.
    for (double position : {0.0, 0.2, 0.7}) { // in beats: on, then half a period further
        effect.host.Position = position;
        std::ranges::copy(effect.Run(sine, Length)[0], std::back_inserter(output));
    }
    EXPECT_LT(GetClick(output, 500, Length), -45);
}

TEST(Effect, DistortionGlides)
{
    constexpr int First = Effect::FirstFilter;
    const int parameters[] = {First + Stage::Drive, First + Stage::Saturation, Effect::Saturation};
    // Ten whole periods of 960 frames, so the same input can be run again without a step.
    Samples input = MakeSine(50, 9600, 0.25f);
    for (int parameter : parameters) {
        TestEffect effect;
        // The last frame before the change is kept, so that the first difference is the one across
        // it.
        double last = effect.Run(input)[0].back(), jump = 0;
        effect.parameters.Descriptors[parameter].Float.Value = 1;
        effect.Update();
        Samples outputs = effect.Run(input, 480)[0];
        for (float output : outputs) {
            jump = std::max(jump, std::abs(output - last));
            last = output;
        }
        EXPECT_LT(jump, 0.1) << parameter;
    }
}

// What was heard long ago must not come back when a filter is switched on or gets back its type.
TEST(Effect, SwitchedFiltersStartSilent)
{
    Samples sine = MakeSine(300, 9600), silence(9600);
    for (const char* type : {"LP 24", "Comb 4", "Polymorph 4"}) {
        struct {
            int parameter;
            // Adding 0.0 makes the index a double, as braces don't accept an int variable for one.
            double on, off;
        } const switches[] = {{Stage::Enable, 1, 0}, {Stage::Type, FindType(type) + 0.0, 0}};
        for (auto& change : switches) {
            TestEffect effect;
            effect.SetFilter(1, Stage::Type, FindType(type));
            // Fills the memory of the filter with sound. The silence that follows passes while it
            // is off or of another type, so echoes kept inside it would come out in the last run,
            // whose input is zero.
            effect.Run(sine);
            effect.SetFilter(1, change.parameter, change.off).Run(silence);
            effect.SetFilter(1, change.parameter, change.on);
            EXPECT_LT(GetRMS(effect.Run(silence)[0]), 1e-5) << type << " " << change.parameter;
        }
    }
}

TEST(Effect, SwitchesWithoutAClick)
{
    // 4860 frames are 20.25 periods of 240, the top of a wave, where a gap is at its largest. 360
    // frames later it is 21.75 periods, the opposite peak.
    constexpr int Length = 4860; // switches at the peaks of the sine
    Samples sine = MakeSine(200, 3 * Length);
    int comb = FindType("Comb 4");
    // The first pair settles the type of the list, and the unary plus makes its enumerator an int,
    // so that all entries are pairs of ints.
    for (auto [parameter, value] :
         {std::pair(+Stage::Enable, 0), {+Stage::Type, 0}, {+Stage::Type, 25}, {+Stage::Type, comb}}) {
        for (int pause : {Length, 360}) { // back after or amid the fade
            TestEffect effect;
            effect.SetFilter(1, Stage::Frequency, std::log10(60)); // echoes behind the fades
            Samples output;
            for (bool there : {false, true, false}) {
                // 1 is both "on" for Enable and the type to come back to, so one value undoes
                // either change.
                effect.SetFilter(1, parameter, there ? value : 1);
                // As much input is used up as there is output, which keeps the sine running
                // through all three parts whatever the pause.
                auto start = sine.begin() + output.size();
                Samples input(start, start + (there ? pause : Length));
                std::ranges::copy(effect.Run(input)[0], std::back_inserter(output));
            }
            EXPECT_LT(GetClick(output, 200, Length, 0.5), -45) << parameter << " " << value << " " << pause;
        }
    }
}

// A preset changes the oscillator while the last filter still sounds.
TEST(Effect, ReplacedFiltersDontMove)
{
    constexpr int Length = 4800; // whole periods
    Samples sine = MakeSine(200, Length);
    TestEffect effect;
    effect.SetFilter(1, Stage::Type, FindType("Diffuser 8")).SetFilter(1, Stage::FrequencyRange, 0.2);
    effect.Set(Effect::PhaseDifference, 0.5).Set(Effect::Rate, -2);
    Samples output = effect.Run(sine)[1];
    effect.SetFilter(1, Stage::Type, 1);
    // No frame is run between the new type and these, so the oscillator moves when the old filter
    // has its whole fade ahead.
    effect.parameters.Descriptors[Effect::PhaseDifference].SetValue(0);
    effect.parameters.Descriptors[Effect::Invert].SetValue(1);
    std::ranges::copy(effect.Run(sine)[1], std::back_inserter(output));
    EXPECT_LT(GetClick(output, 200, Length, 0.5), -45);
}

// A host switches the moved one of two filters on while a block is computed, in memory that was used before.
TEST(Effect, IsSwitchedAmidABlock)
{
    alignas(TestEffect) static std::byte memory[sizeof(TestEffect)];
    std::byte* volatile place = memory; // else the compiler drops what was there before
    Samples input(51200, 0.5f);
    for (int i = 0; i < 60; i++) {
        // These bytes are NaN as float and as double. Whatever the constructor doesn't set would
        // spread from here into the sum, and a comparison with NaN is false, so the test would
        // fail.
        std::fill_n(place, sizeof memory, std::byte(0xFF)); // no numbers
        TestEffect& effect = *new (place) TestEffect(8);
        // All three ranges are set before the filter is on, so that it starts with moving values.
        for (int range : {Stage::FrequencyRange, Stage::ResonanceRange, Stage::CharacterRange})
            effect.SetFilter(2, range, 1);
        effect.SetFilter(2, Stage::Type, FindType("Comb 4"));
        effect.Run(input, 64); // longer blocks come later
        // The parameters of a filter lie together, ParameterCount of them, so this is the first
        // one of filter 2.
        OxParameterInfo& enable =
            effect.parameters.Descriptors[+Effect::FirstFilter + +Stage::ParameterCount];
        // Writes from a second thread while Run computes below. Where in a block it lands is up to
        // the scheduler, hence the many rounds.
        std::jthread host([&enable] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            enable.SetValue(1);
        });
        EXPECT_LT(GetRMS(effect.Run(input, 1024)[7]), 10);
        // The thread holds a reference into the effect, so it must end before the destructor runs.
        // Placement new leaves that call to this loop.
        host.join();
        effect.~TestEffect();
    }
}

// Each character of such a filter is another one.
TEST(Effect, StaysInReachWhileRandomFiltersChange)
{
    Samples input = MakeSine(220, 64, 0.25f);
    for (const char* type : {"Polymorph 1", "Polymorph 4"}) {
        TestEffect effect;
        effect.SetFilter(1, Stage::Type, FindType(type));
        for (int i = 0; i < 1500; i++) {
            effect.SetFilter(1, Stage::Character, i / 1500.0);
            Samples outputs = effect.Run(input)[0];
            // ASSERT ends the test at the first frame out of reach; a filter that has run away
            // would otherwise report thousands. The limit is eight times the peak of the input.
            for (float output : outputs)
                ASSERT_LT(std::abs(output), 2) << type << " " << i;
        }
    }
}

// What is modulated must sound like a fixed filter where the control signal stands.
TEST(Effect, FollowsLevelAndOscillator)
{
    Samples input = MakeNoise(9600, 0.3f);
    // Frequency is a base-10 logarithm of Hz, so an octave is log10(2), about 0.3.
    auto getFixed = [&](double octaves) {
        TestEffect fixed;
        fixed.SetFilter(1, Stage::Frequency, std::log10(800) + octaves * std::log10(2));
        return fixed.Run(input)[0];
    };
    // The whole control signal moves the frequency by 1.5 * 0.2 = 0.3 decades, about one octave:
    // 800 Hz becomes almost 1600 Hz at 1 and about 400 Hz at -1.
    double range = 0.2, reach = 1.5 * range / std::log10(2); // octaves

    struct {
        // A level of 0.25 with a maximum of 1 gives 2 * 0.25 - 1 = -0.5. The maximum counts
        // squared: 0.25 / 0.5 is the middle, 0. With a trim of 0.5 the way starts there, so 0.75
        // is its middle and 0.25 stays at -1. A maximum of 0 ends at 1, a trim of 1 at -1.
        double level, maxLevel, trim, expected; // the last from -1 to 1
    } levels[] = {{0.25, 1, 0, -0.5}, {0.25, std::sqrt(0.5), 0, 0}, {1, 0, 0, 1},
                  {0.75, 1, 0.5, 0},  {0.25, 1, 0.5, -1},           {1, 1, 1, -1}};
    for (auto& level : levels) {
        TestEffect effect;
        effect.Set(Effect::Follower, true).Set(Effect::FollowerDepth, 1).Set(Effect::FollowerSideChain, true);
        effect.Set(Effect::FollowerMaxLevel, level.maxLevel);
        effect.SetFilter(1, Stage::FrequencyRange, range).SetFilter(1, Stage::Trim, level.trim);
        // The constant steers through the side chain while the noise is what is heard, so the
        // level doesn't depend on the noise.
        Samples sideChain(input.size(), (float)level.level);
        Samples output = effect.Run(input, 256, &sideChain)[0];
        // The first 4800 frames are left out, as the follower needs time to arrive at the level.
        EXPECT_LT(MaxDifference(output, getFixed(level.expected * reach), 4800), 2e-3)
            << level.level << " " << level.trim;
    }

    // Behind a high-pass of its equalizer it hears nothing of a constant.
    TestEffect equalized;
    OxAutomationAdapter* bands = EnableEqualizer(equalized);
    bands->SetParameter(OxEqualizerBase::EnableParameter, 1, false);
    bands->SetParameter(OxEqualizerBase::TypeParameter, 0.5, false);
    equalized.Set(Effect::Follower, true).Set(Effect::FollowerDepth, 1).Set(Effect::FollowerSideChain, true);
    equalized.SetFilter(1, Stage::FrequencyRange, range);
    Samples constant(input.size(), 0.5f);
    // The follower reads a level of 0, which is -1 and so the lower end of the range.
    EXPECT_LT(MaxDifference(equalized.Run(input, 256, &constant)[0], getFixed(-reach), 4800), 2e-3);

    // Four channels, each a quarter of a period further
    TestEffect effect(4);
    effect.Set(Effect::Rate, -2).Set(Effect::PhaseDifference, 0.25);
    effect.SetFilter(1, Stage::FrequencyRange, -range);
    // The sine at 0, 1/4, 1/2 and 3/4 of a period is 0, 1, 0, -1; the negative range turns it
    // round.
    const double expected[] = {0, -1, 0, 1};
    std::vector<Samples> outputs = effect.Run(input);
    for (int i = 0; i < 4; i++)
        EXPECT_LT(MaxDifference(outputs[i], getFixed(expected[i] * reach)), 1e-2) << i;
    effect.Prepare();
    effect.Set(Effect::Invert, true);
    // Channel 1 stood at -1 before, and Invert brings it to the other end.
    EXPECT_LT(MaxDifference(effect.Run(input)[1], getFixed(reach)), 1e-2);
}

// Everything on, for the tests below.
static void MakeBusy(TestEffect& effect)
{
    EnableEqualizer(effect)->SetParameter(OxEqualizerBase::EnableParameter, 1, false);
    effect.Set(Effect::Follower, true).Set(Effect::FollowerDepth, 0.4).Set(Effect::PhaseDifference, 0.3);
    effect.Set(Effect::Rate, 1.1).Set(Effect::Saturation, 0.5).Set(Effect::DryWet, 0.8);
    for (int filter : {1, 2}) {
        effect.SetFilter(filter, Stage::Enable, true).SetFilter(filter, Stage::Drive, 0.3);
        // The filter's number serves as its quality, so that the two run at different ones.
        effect.SetFilter(filter, Stage::Saturation, 0.2).SetFilter(filter, Stage::Quality, filter);
        effect.SetFilter(filter, Stage::Type, FindType(filter == 1 ? "Sub-X 24" : "Comb 3"));
        for (int range : {Stage::FrequencyRange, Stage::ResonanceRange, Stage::GainRange})
            effect.SetFilter(filter, range, 0.3);
    }
}

TEST(Effect, SoundsTheSameInBlocksOfAnySize)
{
    Samples input = MakeNoise(20000, 0.5f);
    std::vector<Samples> expected;
    for (int block : {20000, 1024, 777, 64, 1}) {
        TestEffect effect;
        MakeBusy(effect);
        effect.Prepare();
        std::vector<Samples> outputs = effect.Run(input, block);
        // The first pass, all in one block, is the measure for the others and equals itself.
        if (expected.empty())
            expected = outputs;
        // Equal to the last bit, so even the order in which numbers are added and rounded must not
        // depend on the block. 777 and 1 don't fit a grid of 32 frames.
        EXPECT_EQ(outputs, expected) << block;
    }
}

// Parameters that move every 32 frames, as modulation does it, glide through host blocks that cut these.
TEST(Effect, GlidesDontDependOnBlocks)
{
    constexpr int Cell = 32;
    Samples input = MakeNoise(8000, 0.5f), expected;
    for (int block : {4000, 100, 7}) {
        TestEffect effect;
        MakeBusy(effect);
        effect.Prepare();
        Samples output(input.size()), other(input.size());
        for (int start = 0, length; start < 8000; start += length) {
            int position = start % Cell;
            // A piece ends with the cell or with the host's block, whichever comes first. In
            // blocks of 100, the cell at 96 is cut into 4 and 28 frames. As 8000 is a multiple of
            // 32, no piece runs past the buffers.
            length = std::min(Cell - position, block - start % block);
            // Just at the start of a cell, and from start alone, so that all block sizes see the
            // same values at the same frames.
            if (position == 0)
                for (int parameter : {int(Effect::DryWet), int(Effect::Gain), int(Effect::FollowerDepth),
                                      Effect::FirstFilter + int(Stage::Frequency)}) {
                    OxParameterInfo& info = effect.parameters.Descriptors[parameter];
                    info.Float.Value = info.ValueFrom01(0.5 + 0.5 * std::sin(start * 0.01 + parameter));
                }
            // Must be set before each piece: the glide has this many frames left to its goal. For
            // the cut cell at 96 it is 32, then 28.
            effect.parameters.ProcessingState.framesToNextMove = Cell - position;
            float *in[16] = {&input[start], &input[start]}, *out[] = {&output[start], &other[start]};
            effect.Process(effect.host, in, out, length);
        }
        if (expected.empty())
            expected = output;
        EXPECT_EQ(output, expected) << block;
    }
}

TEST(Effect, RecoversFromBadInput)
{
    constexpr float Infinity = std::numeric_limits<float>::infinity();
    // NaN and infinities stay in a feedback loop for good, 3e38 overflows a float when doubled,
    // and 1e-40 is a denormal.
    for (float bad : {std::nanf(""), Infinity, -Infinity, 3e38f, 1e-40f}) {
        TestEffect effect, clean;
        Samples input = MakeNoise(60000, 0.5f);
        Samples expected = clean.Run(input)[0];
        std::fill_n(input.begin() + 1000, 2000, bad);
        Samples output = effect.Run(input)[0];
        // Written so that NaN fails too, since a comparison with it is false.
        EXPECT_TRUE(std::ranges::all_of(output, [](float x) { return std::abs(x) < 10; })) << bad;
        // Compared from 48000 frames after the last bad one, against an effect that never heard
        // any.
        EXPECT_LT(MaxDifference(output, expected, 51000), 1e-6) << bad;
    }
}

TEST(Effect, FeedsItsMeters)
{
    // Keeps the latest peak of each meter and channel. It is declared before the effect that
    // points to it, so it is destroyed after it.
    struct : OxLevelMeters {
        void FeedPeak(int meter, int channel, double peak, int) override { peaks[meter][channel] = peak; }
        void FinishBlock() override { blocks++; }
        double peaks[4][8] = {};
        int blocks = 0;
    } meters;
    TestEffect effect;
    effect.MakeNeutral().SetMeters(&meters);
    Samples input = MakeSine(1000, 4800, 0.5f), sideChain = MakeSine(1000, 4800, 0.25f);
    effect.Run(input, 480, &sideChain);
    // 4800 frames in blocks of 480. Each block holds ten periods, so the last one alone shows the
    // full peak.
    EXPECT_EQ(meters.blocks, 10);
    EXPECT_NEAR(meters.peaks[OxLevelMeters::Input][1], 0.5, 0.01);
    EXPECT_NEAR(meters.peaks[OxLevelMeters::Output][0], 0.5, 0.02);
    // Exactly the initial 0, although a side chain is connected: its meter moves when the follower
    // listens to it.
    EXPECT_EQ(meters.peaks[OxLevelMeters::SideChain][0], 0);
    effect.Set(Effect::FollowerSideChain, true).Run(input, 480, &sideChain);
    EXPECT_NEAR(meters.peaks[OxLevelMeters::SideChain][0], 0.25, 0.01);
}

TEST(Effect, AllocatesNothingWhileProcessing)
{
    Samples input = MakeNoise(2000, 0.5f);
    TestEffect effect;
    MakeBusy(effect);
    effect.Prepare();
    float *in[16] = {input.data(), input.data()}, *out[2];
    // Buffers are made before the count is taken, so that just the loop is measured.
    Samples outputs[2] = {input, input};
    out[0] = outputs[0].data(), out[1] = outputs[1].data();
    in[8] = in[9] = input.data();

    int before = GetAllocationCount();
    for (int type = 0; type < OxGeneralizedFilter::TypeCount; type++) {
        // The type changes on the running effect, so replacing a filter must get by without new
        // memory as well.
        effect.SetFilter(2, Stage::Type, type).Set(Effect::FollowerSideChain, type % 2);
        effect.Set(Effect::FollowerRMSLength, 0.001 * type);
        // Called directly, because Run returns new vectors, which would count.
        effect.Process(effect.host, in, out, 2000);
    }
    EXPECT_EQ(GetAllocationCount(), before);
}
