/*
 * Runs a preset manager against real files: stepping, adding, replacing, merging, moving and
 * mixing presets. The tests write a document with Write, act through the manager or a document of
 * their own, and then compare the raw text from Read or the result of List, which puts a preset's
 * name straight before its value. What the manager keeps between calls is currentPreset, an index
 * into one flat order in which a folder's own presets come before those of its subfolders. A
 * failure to store must leave the file as it was.
 */
#include "support/PresetTest.h"

#include <sys/wait.h>
#include <unistd.h>

// The preset e stands last in the text but has index 2, because the folder F and all it holds come
// after the presets beside it. The values are distinct, so one number tells which preset was
// loaded.
static const char Tree[] = "<Testpresets><preset name=\"a\" value=\"1\"/><preset name=\"b\" value=\"2\"/>"
                           "<Directory Name=\"F\"><preset name=\"c\" value=\"3\"/>"
                           "<Directory Name=\"G\"><preset name=\"d\" value=\"4\"/></Directory></Directory>"
                           "<preset name=\"e\" value=\"5\"/></Testpresets>";

TEST_F(PresetTest, StepsThroughTheTree)
{
    Write(Tree); // in order: a b e c d
    // Index plus offset wraps around the five presets: 0 - 1 gives 4 (d), 4 + 1 gives 0 (a), and 7
    // + 1 = 8 gives 8 - 5 = 3 (c). The index may lie outside the list beforehand. INT32_MAX + 1
    // needs care with overflow: 2147483648 leaves a remainder of 3, so c again.
    const struct {
        int current, offset, value;
    } steps[] = {{0, 1, 2},   {0, -1, 4}, {4, 1, 1},         {2, 1, 3},         {-1, 1, 1},
                 {-1, -1, 3}, {7, 1, 3},  {INT32_MAX, 1, 3}, {INT32_MIN, -1, 1}};
    for (auto& step : steps) {
        manager.currentPreset = step.current;
        EXPECT_TRUE(manager.LoadPresetByOffset(nullptr, step.offset));
        EXPECT_EQ(gain.value, step.value) << step.current << " " << step.offset;
    }
    EXPECT_EQ(manager.GetPresetCount(), 5);
    EXPECT_TRUE(manager.LoadPresetByIndex(nullptr, 2));
    EXPECT_EQ(gain.value, 5);
    // Unlike an offset, an index isn't wrapped: 5 is one past the end, so nothing is loaded and
    // currentPreset keeps its 2.
    EXPECT_FALSE(manager.LoadPresetByIndex(nullptr, 5));
    EXPECT_EQ(manager.currentPreset, 2);
}

TEST_F(PresetTest, StepsOverDamagedPresets)
{
    for (const char* damaged : {"", "7", "0G", "78DA00", "3C70",
                                "78DAB3B1AFC8CD51284B2D2ACECCCFB35532D433505248CD4BCE4FC9CC4BB7552A2D49D3B550"
                                "B2B7E3B229284A2D4E2D51C84BCC4DB5554A5452284BCC"}) {
        Write("<p><preset name=\"a\" value=\"1\"/><preset name=\"b\" compressed=\"1\">" +
              std::string(damaged) + "</preset><preset name=\"c\" value=\"3\"/></p> and more");
        // A step onto the damaged b goes on in its own direction and still reports the damage.
        // From 0 the offset is 1, and c is loaded (index 2, value 3); from 2 the offset is -1, and
        // a is loaded (index 0, value 1). The exception therefore comes after a successful load.
        for (int start : {0, 2}) {
            manager.currentPreset = start;
            EXPECT_THROW(manager.LoadPresetByOffset(nullptr, 1 - start), OxException) << damaged;
            EXPECT_EQ(manager.currentPreset, 2 - start);
            EXPECT_EQ(gain.value, 3 - start);
        }
        // Loading by index has no direction to go on in, so b only throws, and currentPreset keeps
        // the 0 from the last step.
        EXPECT_THROW(manager.LoadPresetByIndex(nullptr, 1), OxException);
        EXPECT_EQ(manager.currentPreset, 0);
    }
}

TEST_F(PresetTest, WithoutPresetsNothingIsLoaded)
{
    for (const char* contents : {"", "<Testpresets/>", "no markup", "<Testpresets><preset"}) {
        EXPECT_FALSE(manager.LoadPresetByOffset(nullptr, 1)); // at first there is no file
        EXPECT_FALSE(manager.LoadRandomPreset(nullptr));
        // Having no presets is no error. The calls answer false or 0 without throwing, even when
        // the text isn't XML.
        EXPECT_FALSE(manager.ReplacePreset(OxXMLItem("preset"), nullptr));
        EXPECT_EQ(manager.RandomizeUsingPresets(), 0);
        EXPECT_EQ(manager.GetPresetCount(), 0);
        Write(contents);
    }
    EXPECT_TRUE(gain.loaded.GetName().IsEmpty());
}

TEST_F(PresetTest, StoredPositionsDontMoveTheManager)
{
    // The preset b carries a position of 7 from the time it was stored. Loading it must leave the
    // manager at 1, where the step led, or the next step would start from the wrong place.
    Write("<p><preset name=\"a\"/><preset name=\"b\" CurrentPresetIndex=\"7\"/></p>");
    gain.manager = &manager;
    EXPECT_TRUE(manager.LoadPresetByOffset(nullptr, 1));
    EXPECT_EQ(manager.currentPreset, 1);

    // A state stored apart from the presets does bring the index back: 1 is written, 5 replaces it
    // in memory, and the context made with false reads the 1 again.
    OxStoreContext state("state");
    manager.StoreCurrentPresetIndex(state);
    manager.currentPreset = 5;
    manager.StoreCurrentPresetIndex({false, state.GetRoot()});
    EXPECT_EQ(manager.currentPreset, 1);
}

TEST_F(PresetTest, AnnouncesWhatTheOwnerTookOver)
{
    struct Listener : OxEventTarget {
        void OnLoad(OxOnNotifyParams*) { calls++; }
        int calls = 0;
    } listener;
    manager.presetLoaded.AddHandler(&listener, &Listener::OnLoad);
    Write(Tree);
    manager.LoadPresetByOffset(nullptr, 1);
    gain.accepts = false;
    manager.LoadPresetByOffset(nullptr, 1);
    // The index moves on to 2 although gain turned that preset down. The announcement waits for
    // the event processor, so there are no calls before Run, and a single one after it for the two
    // loads.
    EXPECT_EQ(manager.currentPreset, 2);
    EXPECT_EQ(listener.calls, 0);
    OxGetEventProcessor().Run();
    EXPECT_EQ(listener.calls, 1);
}

TEST_F(PresetTest, AddsAndReplaces)
{
    gain.value = 7;
    manager.AddPreset(); // makes the folder and the file
    // A manager of the same name shares the file, so its preset joins the first one's. Both are
    // called Preset 1, with the values 7 and 8: equal names are allowed here.
    OxPresetManagerT<Gain> second(&gain, "Test");
    gain.value = 8;
    second.AddPreset();
    EXPECT_EQ(List(), "Preset 17 Preset 18 ");
    EXPECT_NE(Read(file).find("<Testpresets"), std::string::npos);
    EXPECT_EQ(Read(file).find("value"), std::string::npos); // both are compressed

    gain.value = 9;
    EXPECT_TRUE(ReplacePreset(1));
    EXPECT_EQ(List(), "Preset 17 Preset 19 ");

    Write("<p><preset name=\"plain\" value=\"3\"/></p>");
    gain.value = 0; // isn't written, so the old one must go
    ReplacePreset(0);
    EXPECT_EQ(List(), "plain ");

    std::filesystem::remove(file);
    gain.named = false;
    gain.value = 4;
    manager.AddPreset();
    EXPECT_EQ(List(), "4 ");
    EXPECT_EQ(Read(file).find("compressed"), std::string::npos);
}

TEST_F(PresetTest, AsksForNames)
{
    // Registers itself for its lifetime only; without the reset in the destructor, later tests
    // would ask a dead object.
    struct UI : OxPresetUI {
        UI() { OxSetPresetUI(this); }
        ~UI() override { OxSetPresetUI(nullptr); }
        bool AskText(const char*, OxString& text, OxControl*) override
        {
            // The proposal has to be read before the answer overwrites it, as both use the same
            // text.
            proposals += Text(text) + "|";
            text = answers[index++];
            return !cancelled;
        }
        std::string proposals;
        const char* answers[3] = {"", "mine", "other"};
        int index = 0;
        bool cancelled = false;
    } ui;
    manager.AddPreset();
    EXPECT_EQ(List(), "mine ");
    ui.cancelled = true;
    manager.AddPreset();
    EXPECT_EQ(List(), "mine ");
    // Three questions for two calls: the first AddPreset asks again after an answer it can't use
    // and then takes "mine", while the cancelled one asks once and ignores the answer.
    EXPECT_EQ(ui.proposals, "Preset 1||Preset 1|");
}

TEST_F(PresetTest, FailuresLoseNothing)
{
    Write(Tree);
    std::string before = Read(file);
    gain.fails = true;
    EXPECT_THROW(manager.AddPreset(), OxException);
    EXPECT_THROW(ReplacePreset(0), OxException);
    EXPECT_EQ(Read(file), before);
    gain.fails = false;

    // From here on the document's tree is in memory while the folder of the file is out of the
    // way. Each edit fails on storing and has to be undone in the tree too; otherwise the Save at
    // the end would write it, and "new" would turn up in the file.
    OxPresetDocument document(manager.GetPresetFilePath(), "p");
    document.Load();
    OxXMLItem& root = document.GetRoot();
    OxXMLItem imported;
    imported.AppendSubItem("preset").SetAttribute("name", "new");
    std::filesystem::rename(base + "/Korvanta", base + "/away");
    Write(base + "/Korvanta", "in the way"); // fails for every user, root included
    EXPECT_THROW(manager.AddPreset(document, root, 0, nullptr), OxException);
    EXPECT_THROW(manager.ReplacePreset(document, *root.GetChildren()[0], 0, nullptr), OxException);
    EXPECT_THROW(document.ImportFolder(root, imported), OxException);
    EXPECT_THROW(document.RemoveElement(*root.GetChildren()[0]), OxException);
    EXPECT_THROW(document.AddFolder(root, "new"), OxException);
    EXPECT_THROW(document.RenameFolder(*root.FindSubItem("Directory"), "new"), OxException);
    std::filesystem::remove(base + "/Korvanta");
    std::filesystem::rename(base + "/away", base + "/Korvanta");
    document.Save();
    EXPECT_EQ(List(), "a1 b2 e5 c3 d4 ");
    EXPECT_EQ(Read(file).find("new"), std::string::npos);
}

TEST_F(PresetTest, KeepsDamagedFilesAside)
{
    // Ends the text just inside the tag of d, after its name. Only a, b and c can be read from it,
    // so one added preset makes 4 below; the other texts yield a alone, which makes 2.
    std::string whole = Tree, cut = whole.substr(0, whole.find("name=\"d\"") + 10);
    std::string one = "<p><preset name=\"a\" value=\"1\"/></";
    for (const std::string& damaged :
         {cut, one + "q>", one + "p>" + whole, one + "p>\n</p>", one + "p>\" x=\"1\"/>"}) {
        // An existing copy is never overwritten, so without this the next damaged text would go to
        // another name.
        std::filesystem::remove(file + ".bak");
        Write(damaged);
        EXPECT_THROW(manager.AddPreset(), OxException);
        EXPECT_EQ(Read(file), damaged);

        OxPresetDocument document(manager.GetPresetFilePath(), "p"); // as a window goes on
        EXPECT_THROW(document.Load(), OxException);
        // Load threw but kept what it could read. Storing from there is allowed, since the damaged
        // file is first copied to .bak, whereas the manager's own AddPreset above refuses and
        // leaves the file alone.
        manager.AddPreset(document, document.GetRoot(), 0, nullptr);
        EXPECT_EQ(Read(file + ".bak"), damaged);
        EXPECT_EQ(List().substr(0, 3), "a1 ");
        EXPECT_EQ(manager.GetPresetCount(), damaged == cut ? 4 : 2);
    }
    Write("<x");
    OxPresetDocument(manager.GetPresetFilePath(), "p").Save();
    EXPECT_EQ(Read(file + ".bak2"), "<x"); // the first copy stays
}

TEST_F(PresetTest, TakesOverWhatOthersStoredMeanwhile)
{
    Write(Tree);
    OxPresetDocument window(manager.GetPresetFilePath(), "p");
    window.Load();
    gain.value = 9;
    manager.AddPreset();
    ReplacePreset(0);                            // a
    // The window still holds the old a and knows nothing of Preset 1. Save merges: it removes only
    // b and takes over a9 and the new preset. Afterwards the window's tree is up to date, so
    // deleting a then counts as well.
    window.GetRoot().GetChildren()[1]->Delete(); // b
    window.Save();
    EXPECT_EQ(List(), "a9 e5 Preset 19 c3 d4 ");
    window.GetRoot().GetChildren()[0]->Delete();
    window.Save();
    EXPECT_EQ(List(), "e5 Preset 19 c3 d4 ");

    auto write = [&](const char* last) { // two folders of one name
        std::string folder = "<Directory Name=\"F\"><preset name=\"x\" value=\"";
        Write("<p>" + folder + "1\"/></Directory>" + folder + last + "\"/></Directory></p>");
    };
    write("2");
    window.Load();
    write("3");
    // Folders of one name are told apart by their order: the second F gets the 3 stored meanwhile,
    // and the first keeps 1. Names are compared without regard to case, so the new f becomes "f
    // 2".
    window.AddFolder(window.GetRoot(), "f");
    EXPECT_EQ(List(), "x1 x3 ");
    EXPECT_EQ(Text(window.GetRoot().GetChildren()[2]->GetAttribute("Name")), "f 2");
}

// Each finds the file through a link of its own.
TEST_F(PresetTest, ProgramsThatStoreAtTheSameTimeLoseNothing)
{
    constexpr int Programs = 4, Count = 25;
    // A comment behind the root isn't damage, so the programs may store into this file.
    Write("<p/><!-- mine -->\n");
    for (int i = 0; i < Programs; i++)
        if (fork() == 0) {
            std::string home = base + "/" + std::to_string(i);
            std::filesystem::create_directories(home + "/Korvanta");
            // Storing has to follow the link to the shared file. Replacing the link itself, or
            // locking by the path of the link, would let the programs lose each other's presets.
            std::filesystem::create_symlink(file, home + "/Korvanta/Testpresets.xml");
            setenv("XDG_DATA_HOME", home.c_str(), 1);
            for (int k = 0; k < Count; k++) {
                gain.value = i * Count + k + 1;
                manager.AddPreset(); // all of one name
            }
            // Leaves without running destructors or the rest of the test program, which belong to
            // the parent.
            _exit(0);
        }
    while (wait(nullptr) > 0) {
    }
    EXPECT_EQ(manager.GetPresetCount(), Programs * Count);
}

TEST_F(PresetTest, MovesPresetsFromTheOlderPlace)
{
    std::string older = base + "/Testpresets.xml";
    Write(older, "<p><preset name=\"A\" value=\"9\"/><preset name=\"b\" value=\"2\"/>"
                 "<preset name=\"x\" value=\"8\"/>"
                 "<Directory Name=\"f\"><preset name=\"y\" value=\"7\"/></Directory></p>");
    EXPECT_EQ(manager.GetPresetCount(), 0); // nowhere to go yet
    EXPECT_TRUE(std::filesystem::exists(older));
    Write(Tree);
    // Five presets and four older ones make 8, as the same b is there already. A differs from a in
    // value and becomes "A 2", x is added, and y goes into F, which matches f.
    EXPECT_EQ(manager.GetPresetCount(), 8);
    EXPECT_FALSE(std::filesystem::exists(older));
    EXPECT_EQ(List(), "a1 b2 e5 A 29 x8 c3 y7 d4 ");

    Write(older, "<p><preset value=\"9\"/></p>"); // can't be merged
    EXPECT_EQ(manager.GetPresetCount(), 8);
    EXPECT_TRUE(std::filesystem::exists(older));
}

TEST_F(PresetTest, MixesPresets)
{
    auto presets = [](int count) {
        std::string text;
        for (int i = 0; i < count; i++)
            text += "<preset name=\"" + std::to_string(i) + "\" only" + std::to_string(i) + "=\"1\"/>";
        return text;
    };
    auto folder = [&](const char* name, int count) {
        return "<Directory Name=\"" + std::string(name) + "\">" + presets(count) + "</Directory>";
    };
    // A folder at the top named Randomizer, in any case of letters, replaces the other presets as
    // the source: with a single preset in it the result is 0 despite nine beside it. Nested in y
    // it has no such effect, so 1 + 8 = 9 presets count.
    const struct {
        std::string contents;
        int result, mixed;
    } cases[] = {
        {presets(1), 0, 0},
        {presets(2), 2, 2},
        {presets(8), 8, 2},
        {presets(9), 9, 3},
        {presets(130), 130, 6},
        {presets(9) + folder("randomizer", 1), 0, 0},
        {folder("Randomizer Multi", 20), 400, 9},
        {folder("x", 1) + "<Directory Name=\"y\">" + folder("Randomizer", 8) + "</Directory>", 9, 3},
    };
    for (auto& example : cases) {
        Write("<p>" + example.contents + "</p>");
        int seen = 0; // the first preset's attribute always arrives, those of the others by chance
        for (int i = 0; i < 200; i++) {
            EXPECT_EQ(manager.RandomizeUsingPresets(), example.result);
            if (example.result == 0)
                break;
            int count = 0;
            // The presets have an attribute of their own each, so this counts how many of them
            // went into the mix.
            for (const OxAttribute* attribute : gain.loaded.GetAttributes())
                count += attribute->name.StartsWith("only");
            EXPECT_GE(count, 1);
            seen = std::max(seen, count);
            EXPECT_EQ(Text(gain.loaded.FindSubItem("ActivePreset")->GetAttribute("Edit")), "1");
        }
        EXPECT_LE(seen, example.mixed);
        // The upper bound must hold in all 200 mixes. The lower one depends on chance, so no more
        // than 5 is demanded of the large mixes, which rarely reach their full number.
        EXPECT_GE(seen, std::min(example.mixed, 5));
    }
    Write("<p><preset name=\"a\" compressed=\"\">0G</preset><preset name=\"b\" "
          "compressed=\"\">0G</preset></p>");
    gain.value = 77;
    // Both presets are damaged, so the mix fails before the owner has been touched.
    EXPECT_THROW(manager.RandomizeUsingPresets(), OxException);
    EXPECT_EQ(gain.value, 77);
}
