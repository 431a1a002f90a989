/*
 * Checks what plug-ins keep in the user's home: editor size and mode, default settings, switches,
 * presets and the preset exchange address. The fixture points HOME at a temporary folder and
 * restarts the library around each test, so tests don't see each other's settings. They write
 * through one plug-in or the static functions and read back through another instance, another
 * process or the XML file itself. Some tests also damage or edit that file directly, to see how
 * the next access copes.
 */
#include "core/File.h"
#include "core/Library.h"
#include "plugin/FakePlugin.h"
#include "support/TemporaryFolder.h"
#include "support/Text.h"
#include "support/Variable.h"

#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {
struct TestModule : OxModule {
    TestModule() { fullName = "Test Plug-in"; }
};

// A user's home that is empty at first.
class Configuration : public testing::Test {
protected:
    void SetUp() override
    {
        // The module factory is replaced while the library is down, so the initialization that
        // follows already finds the new one.
        OxLibraryDLLDeinitialize();
        OxCreateProductModule = []() -> OxModule* { return new TestModule; };
        OxLibraryInitializeOnce();
    }
    void TearDown() override { OxLibraryDLLDeinitialize(); }

    const TemporaryFolder temporary;
    const std::string& home = temporary.path;
    // The order of these members matters: home refers into temporary, and the variables take their
    // text from home. By the XDG convention the other two variables name folders that replace
    // those under HOME, so all three are set together.
    const Variable variables[3] = {
        {"HOME", home.c_str()}, {"XDG_DATA_HOME", nullptr}, {"XDG_CONFIG_HOME", nullptr}};
    FakePlugin plugin;
};
} // namespace

TEST_F(Configuration, StartsWithDefaults)
{
    // Starting at 1 shows that the call really writes the 0.
    int width = 1, height = 1;
    plugin.GetDefaultEditorSize(width, height);
    EXPECT_EQ(width, 0);
    EXPECT_EQ(plugin.GetEditorMode(), 0);
    EXPECT_FALSE(OxAudioPlugin::IsSurroundActivated());
    EXPECT_TRUE(OxAudioPlugin::GetConfirmationEnabled());
    EXPECT_FALSE(plugin.LoadDefaultSettings());
}

TEST_F(Configuration, KeepsWhatWasChosen)
{
    plugin.SetEditorMode(OxEditorMode::Knobs);
    plugin.WriteDefaultEditorSize(750, 500);
    plugin.gain->values[0] = 0.25;
    plugin.SetDefaultSettingsToCurrent();
    OxAudioPlugin::SetSurroundActivated(true);
    OxAudioPlugin::SetConfirmationEnabled(false);

    // A new instance begins with a gain of 1, so the 0.25 below can only come from the stored
    // settings.
    FakePlugin other;
    int width, height;
    other.GetDefaultEditorSize(width, height);
    EXPECT_EQ(width, 750);
    EXPECT_EQ(height, 500);
    EXPECT_EQ(other.GetEditorMode(), OxEditorMode::Knobs);
    EXPECT_TRUE(other.LoadDefaultSettings());
    EXPECT_EQ(other.gain->values[0], 0.25);
    EXPECT_TRUE(OxAudioPlugin::IsSurroundActivated());
    EXPECT_FALSE(OxAudioPlugin::GetConfirmationEnabled());

    other.ResetDefaultEditorSize();
    other.GetDefaultEditorSize(width, height);
    EXPECT_EQ(width, 0);
}

TEST_F(Configuration, TellsWhenNothingCanBeKept)
{
    // An ordinary file with this name keeps folders such as .local/share from being created.
    std::ofstream(home + "/.local"); // where the folders should be
    EXPECT_THROW(plugin.SetDefaultSettingsToCurrent(), OxException);
    EXPECT_THROW(OxAudioPlugin::SetSurroundActivated(true), OxException);
}

// A user has forgotten a quote.
TEST_F(Configuration, KeepsDamagedFilesAside)
{
    // This first write creates the folder and the file; the stream below could create a file but
    // no folder.
    OxAudioPlugin::SetSurroundActivated(false);
    std::string path =
        Text(OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), "OxPluginConfiguration.xml"));
    // The value of Server runs on to the quote after SupportMail=, so what follows is no valid
    // attribute.
    std::string damaged = "<Configuration Server=\"host SupportMail=\"a@b\"/>";
    std::ofstream(path) << damaged;
    EXPECT_FALSE(OxAudioPlugin::IsSurroundActivated());
    // The exception only reports the damage: the new value is stored nevertheless, and the old
    // text goes to the .bak file.
    EXPECT_THROW(OxAudioPlugin::SetSurroundActivated(true), OxException); // which tells it
    EXPECT_TRUE(OxAudioPlugin::IsSurroundActivated());
    std::string copy;
    std::getline(std::ifstream(path + ".bak"), copy);
    EXPECT_EQ(copy, damaged);
    OxAudioPlugin::SetSurroundActivated(false);
}

TEST_F(Configuration, ProgramsThatChangeItAtTheSameTimeLoseNothing)
{
    const struct {
        bool (*get)();
        void (*set)(bool on);
    } switches[] = {{OxAudioPlugin::IsSurroundActivated, OxAudioPlugin::SetSurroundActivated},
                    {OxAudioPlugin::GetConfirmationEnabled, OxAudioPlugin::SetConfirmationEnabled}};
    // Each child flips its own switch, but both switches share the configuration. If one wrote
    // back what it had read before the other's change, the other would find its switch reverted
    // after the pause.
    for (auto& each : switches)
        if (fork() == 0) {
            int lost = 0;
            for (int i = 0; i < 100; i++) {
                bool on = !each.get();
                each.set(on);
                usleep(500);
                lost += each.get() != on;
            }
            // The child must not return, or it would go on with the remaining tests as a second
            // test program. At most 100 losses fit into the eight bits of an exit status.
            _exit(lost);
        }
    for (int status; wait(&status) > 0;)
        EXPECT_EQ(WEXITSTATUS(status), 0);
}

TEST_F(Configuration, ReloadsPresets)
{
    OxString path = OxString::FromUTF8((home + "/presets.xml").c_str());
    auto load = [&](const char* text) {
        // The stream is a temporary, so the text is flushed and closed before the plug-in reads
        // it.
        std::ofstream(home + "/presets.xml") << text;
        plugin.LoadPresetsFile(path);
        return plugin.GetPresetElements().GetCount();
    };
    EXPECT_EQ(load("<presets><preset/><folder><preset/></folder></presets>"), 2);
    // A count of 1 and not 3 shows that loading replaces the former presets. A file that can't be
    // found, as below, leaves them as they are.
    EXPECT_EQ(load("<presets><preset/>"), 1); // cut short: what it still says
    for (OxXMLItem* item : plugin.GetPresetElements())
        EXPECT_TRUE(item->GetName() == "preset");
    plugin.LoadPresetsFile("/nowhere/at/all.xml");
    EXPECT_EQ(plugin.GetPresetElements().GetCount(), 1);
}

TEST_F(Configuration, ContactsNobodyUnasked)
{
    OxAudioPlugin::SetPresetExchangeEnabled(true);
    EXPECT_TRUE(OxAudioPlugin::GetPresetExchangeAddress().IsEmpty()); // there is no server
    OxString path = OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), "OxPluginConfiguration.xml");
    // Loading first keeps the other settings in the file. The next call has to notice the new
    // server without a restart of the library.
    OxXMLItem root;
    root.LoadFromFile(path);
    root.SetAttribute("Server", "host:8080");
    root.SaveToFile(path);
    EXPECT_TRUE(OxAudioPlugin::GetPresetExchangeAddress() == "host:8080/oxonlinepresetexchange.php");
    OxAudioPlugin::SetPresetExchangeEnabled(false);
    EXPECT_TRUE(OxAudioPlugin::GetPresetExchangeAddress().IsEmpty());
}
