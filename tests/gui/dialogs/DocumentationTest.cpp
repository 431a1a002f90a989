/*
 * Generates a manual for a window with three controls of one kind and searches the page and its
 * picture folder. Everything happens in a temporary folder that also serves as the data folder,
 * with text fragments written there first. The page is generated twice, and the checks read the
 * result of the second run.
 */
#include "gui/dialogs/Documentation.h"

#include "core/Library.h"
#include "gui/TestWindow.h"
#include "gui/controls/Tracker.h"
#include "support/TemporaryFolder.h"
#include "support/Variable.h"
#include "values/ValueNumber.h"

#include <filesystem>
#include <fstream>

TEST(Documentation, DescribesEachControlAndEachKindOnce)
{
    namespace fs = std::filesystem;
    TemporaryFolder temporary;
    fs::path folder = temporary.path;
    // Set before the library starts, so that the fragments written below are found.
    Variable data("XDG_DATA_HOME", temporary.path.c_str());
    fs::create_directories(folder / "images");
    // A file that isn't a picture must survive the runs, while a leftover picture must go.
    std::ofstream(folder / "images" / "notes.txt") << "mine";
    std::ofstream(folder / "images" / "old.png");
    OxLibraryInitializeOnce();
    fs::path texts = folder / "Korvanta" / "Data" / "Doc"; // fragments of the authors
    fs::create_directories(texts);
    for (const char* name : {"INTRO", "OWN", "3", "OUTRO"})
        std::ofstream(texts / (std::string("GENDOC_") + name + ".txt")) << name << " fragment";
    OxGetModule()->documentationFragments.Add("GENDOC_OWN");

    TestWindow window;
    double value = 0;
    // All three have the same ID, so their pictures are told apart by a number. It has to start at
    // 0 again in the second run.
    for (const char* name : {"A/B", "<name><img icon=ok> mix</name> <b>blends</b>.", "<name>Gain</name>"}) {
        auto* tracker = new OxTracker(&window, "same", new OxValueNumber<double>(&value, 0, 1), true);
        tracker->SetHelp(name);
    }
    std::string page;
    for (int i = 0; i < 2; i++) { // the second run replaces the pictures of the first
        OxGenerateDocumentation(window, OxString::FromUTF8((folder / "manual.htm").c_str()));
        std::ifstream file(folder / "manual.htm");
        page.assign(std::istreambuf_iterator<char>(file), {});
    }
    // Each search starts where the last part was found, so the parts must also come in this order.
    // After a miss the later ones fail too.
    size_t at = 0;
    for (const char* part : {"<body>\nINTRO fragment", "the mix", "OWN fragment3 fragment",
                             "<h2>Tracker</h2>", "OUTRO fragment</body>"})
        EXPECT_NE(at = page.find(part, at), std::string::npos) << part;
    auto count = [&](const std::string& text) {
        int found = 0;
        for (size_t at = 0; (at = page.find(text, at)) != std::string::npos; at++)
            found++;
        return found;
    };
    EXPECT_EQ(count("<h3>"), 3);
    EXPECT_EQ(count("<img src=\"images/window_same0.png\" /> mix</h3>"), 1);
    EXPECT_EQ(count("<span class=\"name\">the mix</span> <b>blends</b>."), 1);
    EXPECT_EQ(count("<h2>Tracker</h2>"), 1);
    // The usage text belongs to the kind, so it stands there once and not once per control.
    EXPECT_EQ(count("Slider. Drag"), 1);
    EXPECT_TRUE(fs::exists(folder / "images" / "window_same1.png"));
    EXPECT_FALSE(fs::exists(folder / "images" / "window_same2.png"));
    EXPECT_TRUE(fs::exists(folder / "images" / "notes.txt"));
    EXPECT_FALSE(fs::exists(folder / "images" / "old.png"));
}
