/*
 * Saves modulators and multi-parameters as XML text and loads them again. One Store method serves
 * both directions, and the first value of its context decides: true writes, false reads. Save
 * turns what Store has written into text, Parse and Load go the other way. Comparing the texts of
 * two saves finds a lost setting without naming it. Other tests load documents that are older,
 * incomplete or full of nonsense.
 */
#include "core/MemoryStream.h"
#include "modulation/Rack.h"

namespace {
template <class Store>
std::string Save(Store store)
{
    OxXMLItem item("Modulator");
    store(OxStoreContext(true, item));
    OxMemoryStream stream;
    item.WriteDocument(stream);
    // Takes the length from the stream, so the text needs no null at its end.
    return {stream.GetBuffer().GetChars(), (size_t)stream.GetSize()};
}

void Parse(const std::string& document, OxXMLItem& item)
{
    OxMemoryStream stream;
    stream.SetData(document.data(), (int)document.size());
    item.LoadFromStream(stream);
}

// A modulator fits the template above as well, but a plain function is preferred when both match
// equally. The lambda inside fits only the template.
std::string Save(OxLFO& modulator)
{
    return Save([&](const OxStoreContext& context) { modulator.Store(context, false, true); });
}

// Without full it loads as a preset does, which leaves the targets alone.
void Load(OxLFO& modulator, const std::string& document, bool full = true)
{
    OxXMLItem item;
    Parse(document, item);
    modulator.Store({false, item}, false, full);
}
} // namespace

// Random settings, so that no key is forgotten, and the bounds of all, so that none is too narrow.
TEST(ModulatorStore, KeepsEverything)
{
    for (int round = 0; round < 20; round++) {
        Rack rack;
        OxLFO& modulator = rack.modulator;
        rack.Aim(modulator, 3).ShapeEnabled = round % 2;
        OxLFOFollower& follower = modulator.Follower;
        OxLFOPitch& pitch = modulator.Pitch;
        OxParameterInfo* settings[] = {&modulator.Frequency,
                                       &modulator.SideChain,
                                       &follower.Attack,
                                       &follower.Release,
                                       &follower.Hold,
                                       &follower.RMSLength,
                                       &follower.LevelMin,
                                       &follower.LevelMax,
                                       &follower.Threshold,
                                       &follower.BandpassMin,
                                       &follower.BandpassMax,
                                       &follower.BandpassQ,
                                       &follower.Projection.LFOModulation,
                                       &follower.Projection.Phase,
                                       &follower.Projection.IntervalSize,
                                       &modulator.Envelope.ThresholdOn,
                                       &modulator.Envelope.ThresholdOff,
                                       &modulator.Envelope.RMSLength,
                                       &modulator.Randomizer.Speed,
                                       &modulator.Randomizer.Smoothness,
                                       &pitch.LFOModulation,
                                       &pitch.ShiftOctaves,
                                       &pitch.ShiftSemitones,
                                       &pitch.ShiftCents,
                                       &pitch.MinFrequency,
                                       &pitch.MaxFrequency,
                                       &pitch.MinRecognizedFrequency,
                                       &pitch.MaxRecognizedFrequency,
                                       &pitch.Stabilization,
                                       &pitch.Speed,
                                       &pitch.Threshold,
                                       &pitch.Accuracy,
                                       &pitch.AutoTuneSpeed,
                                       &pitch.AutoTuneDepth};
        for (OxParameterInfo* info : settings) {
            if (round == 0) // the defaults as well
                continue;
            // Round 1 takes ValueFrom01(0), the lower end, and round 2 ValueFrom01(1), the upper
            // one. The rounds from 3 to 19 are random.
            if (round > 2)
                info->Randomize(true, 1);
            else
                info->SetValue(info->ValueFrom01(round - 1));
            info->Clamp();
        }
        if (round == 4)
            follower.BandpassMax.Float.Value = 2.058446000000719; // rounded, it gives another float
        // The cycles below have lengths of 5, 3, 4 and 8, so their combination doesn't repeat
        // within the 20 rounds.
        modulator.Mode = round % 5;
        modulator.PhaseSyncGroup = round % 5;
        follower.Projection.Project = modulator.HiSpeed = pitch.AutoTuneEnable = round % 3;
        follower.FollowerMode = round % 4;
        follower.Advanced.AttackMode = round % 8;
        modulator.Generator.Shape = round / 4.0;
        // Shape was set directly, so the waveform has to be brought in line with it before the
        // modulator runs.
        modulator.Generator.RebuildWaveform();

        Rack copy;
        Load(copy.modulator, Save(modulator));
        // Equal texts alone would miss a setting that Store never writes, so both modulators also
        // run over the same tone and their knobs are compared.
        EXPECT_EQ(Save(copy.modulator), Save(modulator)) << round;
        std::vector<float> input = Rack::MakeTone(300, 0.5, 0.1);
        copy.modulator.InitProcessing(Rack::Rate);
        modulator.InitProcessing(Rack::Rate);
        // The sizes matter little; the calls are there to move knob 3, at which both modulators
        // aim.
        EXPECT_EQ(copy.Run(copy.modulator, input).size(), rack.Run(modulator, input).size());
        EXPECT_NEAR(copy.knobs->values[3], rack.knobs->values[3], 1e-6) << round;
    }
}

TEST(ModulatorStore, LeavesTargetsOutOfPresets)
{
    Rack rack, other;
    rack.modulator.Mode = OxLFOMode::Random;
    rack.Aim(rack.modulator, 5);
    // The document itself is complete, targets included. Loading has to pass over them, while the
    // mode still arrives.
    Load(other.modulator, Save(rack.modulator), false);
    EXPECT_EQ(other.modulator.Mode, OxLFOMode::Random);
    EXPECT_EQ(other.modulator.Targets.GetCount(), 1);
}

TEST(ModulatorStore, ReadsOlderDocuments)
{
    Rack rack;
    // A target that the document doesn't know and that loading has to replace.
    rack.Aim(rack.modulator, 2);
    // Here the only target is described by attributes of the modulator itself. The enabled
    // Envelope outranks Mode, so the result isn't Pitch, and the missing maximum reads as 1.
    Load(rack.modulator, R"(<Modulator Enabled="1" ParameterName="D" Value="0.25" Mode="Pitch">
                              <Envelope Enabled="1"/></Modulator>)");
    ASSERT_EQ(rack.modulator.Targets.GetCount(), 1);
    const OxLFOParameter& target = rack.modulator.GetFirstTarget();
    EXPECT_EQ(target.ParameterIndex, 3);
    EXPECT_TRUE(target.ParameterEnabled);
    EXPECT_EQ(target.Value.Float.Value, 0.25);
    EXPECT_EQ(target.MaxValue.Float.Value, 1);
    EXPECT_EQ(rack.modulator.Mode, OxLFOMode::Envelope);
    EXPECT_TRUE(rack.modulator.Follower.Projection.Project); // as a missing key has always meant
}

// Nothing that a document says makes modulation crash or stick.
TEST(ModulatorStore, SurvivesNonsense)
{
    const char* values[] = {"1e999", "-1e300", "nan", "99999999999999999999", "-7", "x", ""};
    Rack reference;
    for (OxLFO& modulator : reference.plugin.Modulators)
        modulator.Generator.Mode = OxSignalGeneratorMode::Normal;
    std::string document = Save(reference.modulator);
    for (const char* value : values) {
        OxXMLItem item;
        // Parsed anew for each value, since the loop below overwrites the attributes.
        Parse(document, item);
        OxXMLTreeIterator elements(item);
        // Spares ParameterName, so that the target can still be found by its name and the
        // modulation has a knob to move.
        while (OxXMLItem* element = elements.Next())
            for (OxAttribute* attribute : element->GetAttributes())
                if (!attribute->name.EqualsNoCase("ParameterName"))
                    attribute->value = value;
        Rack rack;
        rack.modulator.Store({false, item}, false, true);
        // The mode is set by hand, as the loaded one is nonsense too, and each mode has to cope
        // with the other settings.
        for (int mode = 0; mode <= OxLFOMode::Pitch; mode++) {
            rack.modulator.Mode = mode;
            rack.modulator.InitProcessing(Rack::Rate);
            for (double knob : rack.Run(rack.modulator, Rack::MakeTone(300, 0.5, 0.2)))
                ASSERT_TRUE(std::isfinite(knob)) << value << " " << mode;
        }
        // A good document must then restore everything, so no nonsense may stay behind in a field
        // that loading leaves out.
        Load(rack.modulator, document);
        EXPECT_EQ(Save(rack.modulator), document) << value;
    }
}

TEST(ModulatorsPreset, ResetsTheModulatorsThatItLacks)
{
    Rack rack;
    OxXMLItem preset("preset");
    rack.plugin.Modulators[1].Mode = OxLFOMode::Pitch;
    EXPECT_TRUE(rack.plugin.Modulators.StorePresetElement(preset, 0, nullptr, true));
    // The preset now lacks the first modulator but still has the second. Both are changed before
    // it is loaded, so the Sine can only come from a reset and the Pitch only from the preset.
    preset.RemoveSubItems("LFO0");
    rack.modulator.Generator.Shape = 2;
    rack.plugin.Modulators[1].Mode = OxLFOMode::Random;
    EXPECT_TRUE(rack.plugin.Modulators.LoadPresetElement(preset, nullptr));
    EXPECT_FALSE(rack.modulator.IsActive());
    EXPECT_FALSE(rack.modulator.HasAssignedTarget());
    EXPECT_EQ(rack.modulator.Generator.Shape, OxSignalShape::Sine);
    EXPECT_EQ(rack.plugin.Modulators[1].Mode, OxLFOMode::Pitch);
}

TEST(MultiParameterStore, KeepsEverything)
{
    Rack rack;
    OxMultiParameter& multiParameter = rack.plugin.MultiParameters[0];
    multiParameter.Name = "Colour";
    multiParameter.Mode = OxMultiParameterMode::Banks;
    multiParameter.BankCount = 32;
    multiParameter.Value.Float.Value = 0.8;
    rack.Aim(multiParameter, 2).Interpolate = false;
    rack.Aim(multiParameter, 4);
    rack.knobs->values[4] = 0.25;
    // The last of the 32 banks, so an end that is off by one would lose it. It takes the 0.25 of
    // knob 4 for the second target.
    multiParameter.CaptureBank(31);

    auto save = [](OxMultiParameter& from) {
        return Save([&](const OxStoreContext& context) { from.Store(context); });
    };
    std::string document = save(multiParameter);
    // Banks are stored as the bytes of floats in hex, lowest first: 0.5 is 0x3F000000 and becomes
    // 0000003F.
    EXPECT_NE(document.find("0000003F"), std::string::npos); // 0.5
    OxXMLItem item;
    Parse(document, item);
    OxMultiParameter& copy = rack.plugin.MultiParameters[3];
    copy.Store({false, item});
    EXPECT_EQ(save(copy), document);
    EXPECT_EQ(copy.Targets[1]->Banks[31], 0.25);
    // Far more banks than there can be. The count has to end at 32 and not at what the document
    // claims.
    item.SetAttribute("BankCount", "1000000");
    copy.Store({false, item});
    EXPECT_EQ(copy.BankCount, 32);
}
