/*
 * Covers two users of presets: equal groups of one plugin that share a preset list, and a batch
 * that adjusts the gain stored in each preset. For the batch, a preset is loaded, noise is played
 * through the plugin while the levels are measured, and the corrected gain is then stored. That
 * order has to be kept for every preset.
 */
#include "plugin/FakePlugin.h"
#include "plugin/PresetGainBatch.h"
#include "plugin/inner/Plugin.h"
#include "plugin/inner/PresetManagerPluginGroup.h"
#include "support/PresetTest.h"

// Two equal groups of one number.
struct TwinPlugin : OxPlugin {
    TwinPlugin()
    {
        // i steps over pairs, a group and the number that follows it, so the groups sit at
        // descriptors 0 and 2.
        for (int i = 0; i < 4; i += 2) {
            infos[i].InitGroup(i ? "Filter 2" : "Filter 1", OxString(), false, i ? "Filter2" : "Filter1");
            infos[i + 1].InitFloat("Level", i ? "Level2" : "Level1", OxString(), -24, 24, 0);
        }
        parameters.Descriptors = infos;
        parameters.DescriptorCount = 4;
    }
    void Update() override { updates++; }

    OxParameterInfo infos[4];
    int updates = 0;
};

TEST_F(PresetTest, EqualGroupsShareTheirPresets)
{
    TwinPlugin plugin;
    // The managers differ in the descriptor they start at but use the same preset name. A preset
    // saved from descriptor 1 can therefore be loaded into descriptor 3.
    OxPresetManagerPluginGroup first(&plugin, 0, "Filter"), second(&plugin, 2, "Filter");
    plugin.infos[1].Float.Value = 6;
    first.AddPreset();
    EXPECT_TRUE(second.LoadPresetByIndex(nullptr, 0));
    EXPECT_EQ(plugin.infos[3].Float.Value, 6);
    EXPECT_GT(plugin.updates, 0);
}

// A plugin whose presets consist of its gain alone, so the effect of the batch can be read
// directly from gain->values[0].
struct QuietPlugin : FakePlugin {
    bool AdjustOutputGain(double factor) override
    {
        gain->values[0] *= factor;
        return true;
    }
    bool StorePresetElement(OxXMLItem& preset, int, OxControl*, bool)
    {
        preset.SetAttribute("value", gain->values[0]);
        return true;
    }
    bool LoadPresetElement(OxXMLItem& preset, OxControl*)
    {
        gain->values[0] = preset.GetAttribute("value").ToDouble();
        return true;
    }
    // Plays noise between -0.5 and 0.5 at 44100 frames per second, rounded up to whole blocks: one
    // second takes 87 blocks of 512.
    void Play(double seconds)
    {
        float blocks[3][512], *inputs[MaxPointers], *outputs[MaxPointers];
        // Fills all pointers, whatever number of channels is in use. The inputs share one block,
        // and the outputs take turns with two others, so the input is never overwritten.
        for (int i = 0; i < MaxPointers; i++) {
            inputs[i] = blocks[0];
            outputs[i] = blocks[1 + i % 2];
        }
        for (int i = 0; i < seconds * 44100 / 512; i++) {
            for (float& sample : blocks[0])
                sample = float(OxRandom01() - 0.5);
            ProcessBlock(inputs, outputs, 512, true);
        }
    }
};

TEST_F(PresetTest, AllPresetsBecomeAsLoudAsTheirInput)
{
    // Writes a file with preset "a" on top and "b" in a directory. The additional text goes
    // between them and so moves "b" by one place.
    auto write = [this](const char* more) {
        Write("<p><preset name=\"a\" value=\"0.5\"/>" + std::string(more) +
              "<Directory Name=\"F\"><preset name=\"b\" value=\"4\"/></Directory></p>");
    };
    write("");
    QuietPlugin plugin;
    plugin.InitProcessing();
    OxPresetManagerT<QuietPlugin> presets(&plugin, "Test");
    OxPresetGainBatch batch(plugin, presets);
    ASSERT_EQ(batch.GetCount(), 2);
    for (int i = 0; i < 2; i++) {
        batch.LoadPreset(i, nullptr);
        plugin.Play(OxPresetGainBatch::MeasuringTime / 1000.0);
        // The file changes while the first preset is being measured, as if another instance had
        // saved one. The batch must then find its presets again, although "b" has moved from index
        // 1 to 2.
        if (i == 0)
            write("<preset name=\"other's\" value=\"3\"/>");
        batch.StoreGain(nullptr);
    }
    for (int i = 0; i < 3; i++) {
        presets.LoadPresetByIndex(nullptr, i);
        // The gains of 0.5 and 4 both end near 1, where output and input are equally loud. The
        // inserted preset wasn't part of the batch and keeps its 3.
        EXPECT_NEAR(plugin.gain->values[0], i == 1 ? 3 : 1, 0.05);
    }
}
