/*
 * Runs modulators over generated sound and checks the knob values that come out. Run returns one
 * value per Rack::Cell samples, so the value for a time is found at seconds * Rate / Cell. A rack
 * keeps its state between runs, which several tests need, for instance to hold a note or a pitch.
 * After the mapping to a target's range come the modes one by one, then automation, the restoring
 * of knobs and the smoother.
 */
#include "modulation/OnePoleSmoother.h"
#include "modulation/Rack.h"

TEST(Modulation, MapsToTheRangeOfATarget)
{
    // UpAndDown takes half the range each way: 0.5 with 0.4 spans 0.3 to 0.7. At 0.9 just 0.1 is
    // left above, so it goes 0.1 down as well. FullRange keeps its width and shifts instead: 0.7
    // to 1.1 becomes 0.6 to 1. Interval runs from value to max, also backwards.
    struct {
        int mode;
        double value, max, range;
        double low, middle, high; // for -1, 0 and 1
    } cases[] = {
        {OxRangeMode::UpAndDown, 0.5, 0, 0.4, 0.3, 0.5, 0.7},
        {OxRangeMode::UpAndDown, 0.9, 0, 1, 0.8, 0.9, 1}, // the nearer end limits both ways
        {OxRangeMode::FullRange, 0.9, 0, 0.4, 0.6, 0.8, 1},
        {OxRangeMode::FullRange, 0.1, 0, 1, 0, 0.5, 1},
        {OxRangeMode::UpOnly, 0.5, 0, 1, 0.5, 0.75, 1},
        {OxRangeMode::DownOnly, 0.5, 0, 0.2, 0.5, 0.4, 0.3},
        {OxRangeMode::Interval, 0.2, 0.8, 1, 0.2, 0.5, 0.8},
        {OxRangeMode::Interval, 0.8, 0.2, 1, 0.8, 0.5, 0.2},
    };
    for (const auto& c : cases) {
        auto map = [&](double modulation, bool invert) {
            return OxMapModulationToTarget(modulation, c.value, c.max, c.range, c.mode, invert);
        };
        SCOPED_TRACE(&c - cases);
        EXPECT_NEAR(map(-1, false), c.low, 1e-12);
        EXPECT_NEAR(map(0, false), c.middle, 1e-12);
        EXPECT_NEAR(map(1, false), c.high, 1e-12);
        EXPECT_NEAR(map(-1, true), c.high, 1e-12);
    }
}

TEST(Modulator, StartsAsAnOscillatorThatMovesNothing)
{
    OxAudioEffectPluginToAudioPluginAdapter plugin;
    // A target exists from the start but is switched off, so GetFirstTarget has something to
    // return while the modulator stays inactive.
    const OxLFO& modulator = plugin.Modulators[2];
    EXPECT_FALSE(modulator.IsActive());
    EXPECT_EQ(modulator.Targets.GetCount(), 1);
    EXPECT_FALSE(modulator.GetFirstTarget().ParameterEnabled);
    EXPECT_EQ(modulator.Mode, OxLFOMode::Normal);
}

// The knob goes up and down once a period, by the modulator's rate or the host's tempo.
TEST(Modulator, KeepsItsRate)
{
    // A frequency of 1 gives a period of one second, and HiSpeed makes it ten times as fast. With
    // the host, a quarter note at 120 beats per minute lasts 0.5 seconds, whatever the other two
    // say.
    struct {
        bool highSpeed, synchronized;
        double seconds; // of a period
    } cases[] = {{false, false, 1}, {true, false, 0.1}, {true, true, 0.5}};
    for (const auto& c : cases) {
        Rack rack;
        rack.modulator.Frequency.Float.Value = 1;
        rack.modulator.HiSpeed = c.highSpeed;
        rack.modulator.HostSync.Enabled = c.synchronized; // to quarter notes
        rack.host.Tempo = 120;
        rack.host.Position = 0;
        std::vector<double> values = rack.Run(rack.modulator, std::vector<float>(2 * Rack::Rate));
        // In cells, as the values are. Half a period later a sine around 0.5 is mirrored, so both
        // values add up to 1.
        int period = int(c.seconds * Rack::Rate / Rack::Cell);
        SCOPED_TRACE(&c - cases);
        EXPECT_GT(*std::ranges::max_element(values), 0.999);
        EXPECT_LT(*std::ranges::min_element(values), 0.001);
        for (int i = 0; i < 100; i++) {
            EXPECT_NEAR(values[i], values[i + period], 1e-3);
            EXPECT_NEAR(values[i] + values[i + period / 2], 1, 1e-3); // a sine
        }
    }
}

// Level, envelope, random walk and pitch depend on what was heard, not on how the host has cut it.
TEST(Modulator, MovesTheSameInAnyBlocks)
{
    std::vector<float> input = Rack::MakeTone(440, 0.8, 0.5);
    // Silence in the middle makes the modulators fall and rise again, so that is compared too.
    std::fill(input.begin() + input.size() / 3, input.begin() + input.size() / 2, 0.0f);
    for (int mode = 0; mode <= OxLFOMode::Pitch; mode++) {
        std::vector<double> reference;
        for (int piece : {32, 7, 1}) {
            Rack rack;
            rack.modulator.Mode = mode;
            rack.modulator.Follower.BandpassMax.Float.Value = 3;
            std::vector<double> values = rack.Run(rack.modulator, input, piece);
            if (reference.empty())
                reference = values;
            // The first round is compared with itself. The pieces of 7 and 1 must then match it
            // exactly, not just nearly.
            EXPECT_EQ(values, reference) << mode << " " << piece;
        }
        auto [low, high] = std::ranges::minmax(reference);
        // Values that never move would be equal in any blocks, so this makes sure that there was
        // something to compare.
        EXPECT_GT(high - low, 0.05) << mode;
    }
}

TEST(Modulator, FollowsTheLevel)
{
    // The logarithmic scale gives 1 at 0 dB and 0.5 at -25 dB, so its zero lies at -50 dB. Squared
    // shows about the root of the amplitude, 0.5 for 0.25.
    struct {
        int mode;
        double amplitude, level;
    } cases[] = {
        {OxLFOFollowerMode::Logarithmic, 1, 1},    {OxLFOFollowerMode::Logarithmic, 0.0562, 0.5}, // -25 dB
        {OxLFOFollowerMode::Logarithmic, 0, 0},    {OxLFOFollowerMode::Linear, 0.5, 0.498},
        {OxLFOFollowerMode::Squared, 0.25, 0.498}, {OxLFOFollowerMode::Direct, 0.5, 0.502},
    };
    for (const auto& c : cases) {
        Rack rack;
        rack.modulator.Mode = OxLFOMode::Envelope;
        rack.modulator.Follower.FollowerMode = c.mode;
        std::vector<double> values =
            rack.Run(rack.modulator, std::vector<float>(Rack::Rate, (float)c.amplitude));
        EXPECT_NEAR(values.back(), c.level, 0.005) << c.mode << " " << c.amplitude;
    }
}

TEST(Modulator, HearsFromTheShownThresholdOn)
{
    for (int mode : {OxLFOMode::Envelope, OxLFOMode::MIDIEnvelope, OxLFOMode::Pitch})
        for (double decibels : {-20.5, -19.5}) {
            Rack rack, silent;
            OxLFO& modulator = rack.modulator;
            modulator.Mode = silent.modulator.Mode = mode;
            modulator.Follower.Maximize = true;
            // Sets the thresholds of all three modes as typed text and checks the text they show,
            // since the limit has to lie where the user reads it.
            for (OxParameterInfo* threshold :
                 {&modulator.Follower.Threshold, &modulator.Envelope.ThresholdOn,
                  &modulator.Envelope.ThresholdOff, &modulator.Pitch.Threshold}) {
                threshold->SetValue(threshold->ParseValue("-20 dB"));
                EXPECT_EQ(Text(threshold->FormatValue(threshold->GetValue())), "-20.0 dB");
            }
            double level = std::pow(10, decibels / 20);
            // A constant is enough for a level, but a pitch needs a tone.
            std::vector<float> input(Rack::Rate, (float)level);
            if (mode == OxLFOMode::Pitch)
                input = Rack::MakeTone(445, level, 1);
            double heard = rack.Run(modulator, input).back();
            double unheard = silent.Run(silent.modulator, std::vector<float>(Rack::Rate)).back();
            // Compares with a rack that hears silence, so no resting value has to be known for
            // each mode. At -19.5 dB they must differ, at -20.5 dB they must not.
            EXPECT_EQ(std::fabs(heard - unheard) > 0.01, decibels > -20) << mode << " " << decibels;
        }
}

// One bad sample doesn't silence a follower for good.
TEST(Modulator, RecoversFromBrokenInput)
{
    for (int mode : {OxLFOMode::Envelope, OxLFOMode::MIDIEnvelope, OxLFOMode::Pitch}) {
        std::vector<float> input = Rack::MakeTone(440, 0.9, 1);
        Rack healthy, rack;
        for (Rack* each : {&healthy, &rack}) {
            each->modulator.Mode = mode;
            each->modulator.Follower.BandpassMin.Float.Value = 2;
        }
        // Has to run before the input is spoilt below, as both racks use the same vector.
        double expected = healthy.Run(healthy.modulator, input).back();
        // A NAN that enters a recursive filter feeds itself back and never leaves. Both bad
        // samples come early, so most of the second remains for the recovery.
        input[1000] = NAN;
        input[5000] = INFINITY;
        EXPECT_NEAR(rack.Run(rack.modulator, input).back(), expected, 0.01) << mode;
    }
}

// The level opens the gate; the envelope rises at once and falls from when the tone has ended.
TEST(Modulator, TriggersItsEnvelopeByLevel)
{
    Rack rack;
    rack.modulator.Mode = OxLFOMode::MIDIEnvelope;
    OxLFOEnvelope& envelope = rack.modulator.Envelope;
    // No averaging, so the gate opens and closes with the tone and the times below hold.
    envelope.RMSLength.Float.Value = 0;
    envelope.Envelope.Attack = envelope.Envelope.Decay = envelope.Envelope.Release = 0.1;
    envelope.Envelope.Sustain = 0.5;
    envelope.Envelope.Update();
    std::vector<float> input(Rack::Rate);
    // The tone lasts from 0.2 to 0.6 seconds. An attack of 0.1 is half done at 0.25 and complete
    // at 0.3, the decay then leads to 0.5, and the release from 0.6 passes 0.25 at 0.65 and ends
    // at 0.7.
    std::fill(input.begin() + 9600, input.begin() + 28800, 0.8f);
    std::vector<double> values = rack.Run(rack.modulator, input);
    auto at = [&](double seconds) { return values[int(seconds * Rack::Rate / Rack::Cell)]; };
    EXPECT_NEAR(at(0.19), 0, 1e-9);
    EXPECT_NEAR(at(0.25), 0.5, 0.01);
    EXPECT_NEAR(at(0.3), 1, 0.01);
    EXPECT_NEAR(at(0.55), 0.5, 0.01);
    EXPECT_NEAR(at(0.65), 0.25, 0.01);
    EXPECT_NEAR(at(0.75), 0, 1e-9);
}

TEST(Modulator, TriggersItsEnvelopeByNotes)
{
    Rack rack;
    rack.modulator.Mode = OxLFOMode::MIDIEnvelope;
    rack.modulator.Envelope.EnvelopeMode = OxLFOEnvelopeMode::MIDI;
    std::vector<float> silence(Rack::Rate / 2);
    // Runs for half a second after each message, long enough for the envelope to settle, and
    // returns where it has ended.
    auto play = [&](int note, bool on) {
        const uint8_t message[] = {0x90, (uint8_t)note, uint8_t(on ? 100 : 0), 0};
        rack.plugin.ProcessMIDIEvent(0, message);
        return rack.Run(rack.modulator, silence).back();
    };
    EXPECT_EQ(play(60, true), 0.5); // held at the sustain level
    EXPECT_EQ(play(64, true), 0.5);
    // Note 64 is still down, so the envelope may not fall before that is released too.
    EXPECT_EQ(play(60, false), 0.5);
    EXPECT_EQ(play(64, false), 0);
}

TEST(Modulator, FollowsThePitch)
{
    for (bool tuned : {false, true}) {
        Rack rack;
        rack.modulator.Mode = OxLFOMode::Pitch;
        OxLFOPitch& pitch = rack.modulator.Pitch;
        pitch.Speed.Float.Value = 1;
        pitch.ShiftOctaves.Integer.Value = 1;
        pitch.AutoTuneEnable = tuned;
        pitch.AutoTuneSpeed.Float.Value = pitch.AutoTuneDepth.Float.Value = 1;
        // An octave above 445 Hz is 890 Hz. Tuning first pulls 445 to the A at 440, which gives
        // 880. The knob spans the three decades from 20 Hz.
        double expected = (std::log10(tuned ? 880 : 890) - std::log10(20)) / 3;
        std::vector<float> input = Rack::MakeTone(445, 0.8, 1);
        EXPECT_NEAR(rack.Run(rack.modulator, input).back(), expected, 2e-4) << tuned;
        EXPECT_NEAR(rack.Run(rack.modulator, std::vector<float>(9600)).back(), expected, 2e-4); // held
    }
}

TEST(Modulator, FollowsLowNotesAtHighRates)
{
    for (int factor : {4, 8, 16}) {
        Rack rack;
        rack.modulator.Mode = OxLFOMode::Pitch;
        rack.modulator.InitProcessing(factor * Rack::Rate);
        // MakeTone counts in Rack::Rate, so a lower and longer tone makes up for the higher rate:
        // with a factor of 4, 20.6 Hz for 2 seconds are the samples of 82.4 Hz for half a second.
        double value = rack.Run(rack.modulator, Rack::MakeTone(82.4 / factor, 0.8, 0.5 * factor)).back();
        // Turns the knob back into hertz: 0 is 20 Hz and 1 is 20 kHz.
        EXPECT_NEAR(20 * std::pow(1000, value), 82.4, 2) << factor;
    }
}

// The walk is the same whenever the host plays the same place.
TEST(Modulator, WandersWithTheHost)
{
    Rack rack;
    rack.modulator.Mode = OxLFOMode::Random;
    rack.host.Tempo = 120;
    auto play = [&](double position) {
        rack.host.Position = position;
        return rack.Run(rack.modulator, std::vector<float>(Rack::Rate));
    };
    std::vector<double> first = play(16);
    for (size_t i = 1; i < first.size(); i++)
        ASSERT_NEAR(first[i], first[i - 1], 0.01);
    EXPECT_NE(play(20), first);
    // Another place was played in between, so the walk must depend on the position and not on what
    // ran before.
    EXPECT_EQ(play(16), first);
    // The walk also needs values below zero, and these have to repeat as well.
    EXPECT_NEAR(OxLFORandomValue(-3), OxLFORandomValue(-3), 0);
}

TEST(Modulator, ReadsAndWritesAutomation)
{
    Rack rack;
    std::vector<float> silence(Rack::Cell);
    rack.modulator.AutomationR = true;
    rack.modulator.AutomatedValue.Float.Value = 0.25;
    EXPECT_NEAR(rack.Run(rack.modulator, silence)[0], 0.25, 1e-12);
    // Writing turns the direction round: the modulator moves the knob again, and AutomatedValue
    // follows instead of leading.
    rack.modulator.AutomationW = true;
    rack.modulator.HiSpeed = true;
    double value = rack.Run(rack.modulator, std::vector<float>(4800)).back();
    EXPECT_NE(value, 0.25);
    EXPECT_NEAR(rack.modulator.AutomatedValue.Float.Value, value, 1e-12);
}

TEST(Modulator, RestoresWhatItMoved)
{
    Rack rack;
    rack.knobs->values[0] = 0.3;
    // Has to come before the run, which moves the knob away from the 0.3 that Disable is to bring
    // back.
    rack.modulator.BackupTargetValues();
    rack.Run(rack.modulator, std::vector<float>(96000));
    EXPECT_NE(rack.knobs->values[0], 0.3);
    rack.modulator.Disable();
    EXPECT_EQ(rack.knobs->values[0], 0.3);
    rack.knobs->values[0] = 0.6; // by the user, who doesn't want it back
    // The backup has been used up by the first Disable, so a second one must leave the 0.6 alone.
    rack.modulator.Disable();
    EXPECT_EQ(rack.knobs->values[0], 0.6);
}

TEST(OnePoleSmoother, WeighsByItsTimeConstant)
{
    OxOnePoleSmoother smoother;
    smoother.value = 3;
    // The feedback is exp(-1 / samples). With 0 samples it is 0 and the input passes at once, with
    // infinitely many it is 1 and the value would never change.
    for (auto [samples, feedback] : {std::pair(0.0, 0.0), {1.0, std::exp(-1.0)}, {INFINITY, 1.0}}) {
        smoother.SetTimeConstant(samples);
        EXPECT_EQ(smoother.feedbackWeight, feedback);
        EXPECT_EQ(smoother.inputWeight, 1 - feedback);
    }
    // A new time constant changes the weights only, so the smoothed value doesn't jump.
    EXPECT_EQ(smoother.value, 3);
}
