/*
 * Loads OxTexturedStyle from packages and checks what it then gives: icons, fonts, metrics,
 * colours and drawn pixels. The fixture points XDG_DATA_HOME at a temporary folder and writes
 * packages there, among them altered copies of the one linked into the program. A test names a
 * package and a zoom in the settings, hands them to LoadSettings and then calls Load, after which
 * the getters answer for the new look. Where a load fails, the tests tell apart whether the style
 * takes its default, throws, or keeps what it had.
 */
#include "gui/styles/TexturedStyle.h"
#include "core/Library.h"
#include "graphics/ColorPresets.h"
#include "gui/DialogUser.h"
#include "gui/TestWindow.h"
#include "gui/controls/Button.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/Rotator.h"
#include "gui/styles/BaseStyleConfiguration.h"
#include "support/TemporaryFolder.h"
#include "support/Variable.h"

#include <cmath>
#include <cstring>
#include <filesystem>
#include <fstream>

extern "C" const char OxStylePackage[], OxStylePackageEnd[];

namespace {
// Styles that are found in a folder of the test's own.
class Styles : public testing::Test {
protected:
    Styles() { std::filesystem::create_directories(folder); }

    // A package of any definition, without data.
    void WritePackage(const std::string& name, const std::string& index)
    {
        std::ofstream file(folder / (name + ".krf"), std::ios::binary);
        // Three 32-bit numbers come first, of which the second is the length of the index in
        // bytes; the index follows at byte 12. For "<style" the header is 0, 6, 0.
        uint32_t header[] = {0, (uint32_t)index.size(), 0};
        file.write((const char*)header, sizeof header);
        file << index;
    }

    void WritePackage(const std::string& name, OxResourceArchive& package)
    {
        OxMemoryStream saved;
        package.SavePackage(saved);
        std::ofstream(folder / (name + ".krf"), std::ios::binary)
            .write((const char*)saved.GetBuffer().GetData(), saved.GetSize());
    }

    static void ReadShipped(OxResourceArchive& package)
    {
        OxMemoryStream embedded;
        embedded.SetData(OxStylePackage, (int)(OxStylePackageEnd - OxStylePackage));
        package.LoadPackageFromMemory(embedded);
    }

    // Changes the item in place and returns it, so that a call can stand inside LoadSettings.
    // Attributes set earlier, such as a main colour, stay when the same item is used again.
    static OxXMLItem& Settings(OxXMLItem& item, double zoom, const char* style = "Default")
    {
        item.SetAttribute("ResizeX", zoom);
        item.SetAttribute("ResizeY", zoom);
        item.SetAttribute("Style", style);
        return item;
    }

    // The order of these members matters: the variable and the folder are both made from the path,
    // and being destroyed in reverse order they are gone before it is.
    const TemporaryFolder temporary;
    const Variable data{"XDG_DATA_HOME", temporary.path.c_str()};
    std::filesystem::path folder = std::filesystem::path(temporary.path) / "Korvanta" / "OxTexturedStyles";
};

TEST_F(Styles, HoldEveryPictureAtEveryZoom)
{
    for (double zoom : {0.8, 1.0, 1.1, 1.2, 1.5, 2.0}) {
        OxTexturedStyle style;
        OxXMLItem settings;
        style.LoadSettings(Settings(settings, zoom));
        style.Load(nullptr);
        // Sizes are rounded up: 14 * 0.8 is 11.2 and gives 12, 14 * 1.5 gives 21. The small amount
        // taken off keeps a product that lies a trace above a whole number from being rounded up
        // to the next.
        int iconSize = (int)std::ceil(14 * zoom - 1e-9);
        for (int i = 0; i < OxStdIcon::GetCount(); i++)
            EXPECT_EQ(style.GetIcon(OxStdIcon(i), nullptr, 1)->GetWidth(), iconSize)
                << OxStdIcon::Identifiers[i] << " at " << zoom;
        EXPECT_GE(style.GetMetric(OxStdMetric::MaxStdIconSizeX), iconSize); // or menus have no room for them
        EXPECT_GE(style.ScaleX(1), 1);
        for (int i = 0; i < OxStdBitmap::GetCount(); i++)
            EXPECT_GT(style.GetBitmap(OxStdBitmap(i), nullptr, 1)->GetWidth(), 20);
        for (int i = 0; i < OxStdCursor::GetCount(); i++)
            EXPECT_EQ(style.GetCursor(OxStdCursor(i), nullptr, 1)->GetImage()->GetWidth(),
                      std::ceil(32 * zoom - 1e-9));
        for (int i = 0; i < OxStdFont::GetCount(); i++)
            EXPECT_GT(style.GetFont(OxStdFont(i), nullptr, 1)->GetTextWidth("Frequency"), 30 * zoom);
    }
}

TEST_F(Styles, KeepTheirSettings)
{
    OxTexturedStyle style;
    OxXMLItem settings, saved;
    Settings(settings, 1.5).SetAttribute("maincolor1", "11223344");
    style.LoadSettings(settings);
    style.Load(nullptr);
    style.SaveSettings(saved);
    EXPECT_EQ(saved.GetAttribute("ResizeY"), "1.5");
    EXPECT_EQ(saved.GetAttribute("maincolor1"), "11223344");
    EXPECT_EQ(saved.GetAttribute("maincolor0"), "506B877C"); // the package's own
    EXPECT_EQ(saved.GetAttribute("Style"), "Default");
    EXPECT_EQ(style.ScaleX(-5), -7);
}

TEST_F(Styles, SurviveBadPackagesAndSettings)
{
    // The first can't even be read, since its index ends within a tag. The second is well formed
    // but lacks nearly all that a style needs.
    WritePackage("Broken", "<style");
    WritePackage("Incomplete", "<style><defaultcontrolsizes/><minimalcontrolsizes/></style>");
    OxXMLItem settings, saved;

    OxTexturedStyle first; // nothing else was loaded before
    settings.SetAttribute("maincolor1", "11223344");
    // With no earlier look to keep, the style takes the default package and, for the absurd zoom,
    // a zoom of 1. Hence 100 stays 100 and an icon has its plain 14 pixels.
    first.LoadSettings(Settings(settings, 1e300, "Incomplete"));
    first.Load(nullptr);
    EXPECT_EQ(first.ScaleX(100), 100);
    EXPECT_EQ(first.GetIcon(OxStdIcon::Help, nullptr, 1)->GetWidth(), 14);

    EXPECT_EQ(first.GetPackageName(), "Default");
    EXPECT_EQ(first.GetMainColor(1), OxColor::FromText("11223344")); // the user's stay
    // Load didn't throw, so the reason is found here. Taking the error also clears it, as the
    // second call shows.
    EXPECT_FALSE(first.TakeLoadError().IsEmpty());
    EXPECT_TRUE(first.TakeLoadError().IsEmpty());
    first.LoadSettings(Settings(settings, 1, "Broken"));
    first.Load(nullptr);
    first.SaveSettings(saved);
    EXPECT_EQ(saved.GetAttribute("Style"), "Default");

    // A user who tries a bad one keeps the look that was there, fonts included.
    first.LoadSettings(Settings(settings, 1, "Incomplete"));
    // Unlike at the first load, there is now a look to go back to, so Load throws and must leave
    // fonts and name as they were.
    EXPECT_THROW(first.Load(nullptr), OxException);
    EXPECT_GT(first.GetFont(OxStdFont::Large2, nullptr, 1)->GetTextWidth("Filter"), 20);
    EXPECT_EQ(first.GetPackageName(), "Default");
    EXPECT_EQ(first.GetStyleNames().Join(" "), "Broken Default Incomplete");
}

// Older ones have neither radio buttons nor the largest font.
TEST_F(Styles, CompleteOlderPackages)
{
    OxResourceArchive package;
    ReadShipped(package);
    package.RemoveSubItems("radiobutton");
    package.GetRequiredSubItem("fonts").RemoveSubItems("large4");
    WritePackage("Older", package);

    OxTexturedStyle style;
    OxXMLItem settings;
    style.LoadSettings(Settings(settings, 1, "Older"));
    style.Load(nullptr);
    EXPECT_EQ(style.GetPackageName(), "Older");
    EXPECT_TRUE(style.TakeLoadError().IsEmpty());
    EXPECT_EQ(style.GetStyleNames().Join(" "), "Default Older");
    style.stylesFolder = OxString::FromUTF8(temporary.path.c_str()); // where there are none
    EXPECT_EQ(style.GetStyleNames().Join(" "), "Default");
    style.stylesFolder = OxString();
    int width = style.GetFont(OxStdFont::Large3, nullptr, 1)->GetTextWidth("Frequency");
    // The missing font comes out three times as wide as Large3. The tolerance of 9 allows one
    // pixel for each letter of "Frequency".
    EXPECT_NEAR(style.GetFont(OxStdFont::Large4, nullptr, 1)->GetTextWidth("Frequency"), 3 * width, 9);

    const struct {
        OxXMLItem& item;
        const char *name, *value;
    } damages[] = {{package, "deflayoutspace", "100000"}, // windows would fill the memory
                   {package.GetRequiredSubItem("colors"), "disabledalpha", "1e30"},
                   {package.GetRequiredSubItem("button").GetRequiredSubItem("image"), "changecolortomain1",
                    "2147483647"}};
    for (const auto& [item, name, value] : damages) {
        OxString whole = item.GetAttribute(name);
        item.SetAttribute(name, value);
        WritePackage("Huge", package);
        // Just one value is wrong at a time: the right one is put back, or a later package could
        // be refused because of an earlier damage.
        item.SetAttribute(name, whole);
        style.LoadSettings(Settings(settings, 1, "Huge"));
        EXPECT_THROW(style.Load(nullptr), OxException) << name;
        EXPECT_LT(style.GetMetric(OxStdMetric::DefLayoutSpace), 100);
    }
}

// Nothing of the style before shows in their place.
TEST_F(Styles, MayLackDialsValueBoxesAndColors)
{
    OxResourceArchive package;
    ReadShipped(package);
    OxXMLItem& title = package.GetRequiredSubItem("panel").GetRequiredSubItem("smallcaption");
    title.SetAttribute("captiontextcolor", "FF0000");
    WritePackage("Red", package);
    title.RemoveAttribute("captiontextcolor");
    package.RemoveSubItems("rotator");
    package.RemoveSubItems("knob");
    OxXMLItem& slider = package.GetRequiredSubItem("tracker");
    slider.RemoveSubItems("valuebutton");
    slider.RemoveAttribute("enablevaluebutton");
    WritePackage("Plain", package);

    OxTexturedStyle style;
    OxXMLItem settings;
    OxControl control(nullptr);
    control.SetStyle(&style);
    control.size = {200, 20};
    control.Set(OxControlFlag::ValueBox);
    control.captionType = OxCaptionType::Small;
    // The order is what counts: the package with the red caption goes first into the same style,
    // so whatever Load failed to reset would show up under "Plain".
    for (const char* name : {"Red", "Plain"}) {
        bool isPlain = name == OxString("Plain");
        style.LoadSettings(Settings(settings, 1, name));
        style.Load(nullptr);
        EXPECT_EQ(style.GetPackageName(), name);
        control.controlType = OxControlType::Tracker;
        EXPECT_EQ(style.GetTrackerHandleRect(control).IsEmpty(), isPlain);
        control.controlType = OxControlType::Knob;
        EXPECT_EQ(style.GetContentRect(control) == control.GetArea(), isPlain);
        control.controlType = OxControlType::Panel;
        EXPECT_EQ(style.GetCaption(control)->textColor == OxColor::FromText("FFFFFF"), isPlain);
    }
}

// What the shipped one makes no use of.
TEST_F(Styles, SayHowControlsAreDrawn)
{
    OxResourceArchive package;
    ReadShipped(package);
    package.GetRequiredSubItem("button").SetAttribute("contentmovex", 2);
    package.GetRequiredSubItem("treecontrol").SetAttribute("parentcrossoffset", 1);
    OxXMLItem& mark = package.GetRequiredSubItem("checkbox").GetRequiredSubItem("on");
    mark.GetRequiredSubItem("normal").RemoveAllSubItems();
    mark.SetAttribute("color", "FF0000");
    OxXMLItem& dial = package.GetRequiredSubItem("rotator");
    OxXMLItem& dialLook = dial.GetRequiredSubItem("image").GetRequiredSubItem("normal");
    dialLook.GetRequiredSubItem("image").SetAttribute("id", "sbh"); // twice as wide as high
    dial.AddSubItem("valuebutton").SetAttribute("height", 40);
    // An unknown operation here and an absurd ratio below must not keep the package from loading.
    dial.GetRequiredSubItem("selector").SetAttribute("op", "no such one");
    package.GetRequiredSubItem("knob").SetAttribute("selectorratio", 1e30);
    package.GetRequiredSubItem("panel")
        .GetRequiredSubItem("smallcaption")
        .SetAttribute("captiontextop", "None");
    WritePackage("Own", package);

    OxTexturedStyle style;
    OxXMLItem settings;
    style.LoadSettings(Settings(settings, 1, "Own"));
    style.Load(nullptr);
    EXPECT_EQ(style.GetPackageName(), "Own"); // whatever is wrong with its dials
    TestWindow window;
    window.SetStyle(&style);

    OxButton button(&window, "button", OxContentDataRef::FromLabel("On"));
    int left = button.GetClientRect().x1;
    button.SetSwitched(true);
    EXPECT_EQ(button.GetClientRect().x1, left + 2);

    OxControl panel(&window, "panel");
    panel.controlType = OxControlType::Panel;
    panel.size = {200, 50};
    window.Set(OxControlFlag::Realized);
    for (OxCaptionType type : {OxCaptionType::Small, OxCaptionType::Normal}) {
        OxBitmap pictures[2];
        // The two pictures differ only in the text of the caption, so equal pixels mean that no
        // title was drawn. That is expected of the small one, whose captiontextop is None.
        for (int i = 0; i < 2; i++) {
            panel.SetCaption(i ? "Title" : "", type);
            panel.ArrangeAll();
            pictures[i] = TestWindow::Draw(panel, &OxControl::PaintFrame);
        }
        bool isTitled =
            std::memcmp(pictures[0].GetPixels(), pictures[1].GetPixels(), 200 * 50 * sizeof(OxColor));
        EXPECT_EQ(isTitled, type == OxCaptionType::Normal);
    }
    window.Set(OxControlFlag::Realized, false);

    OxCheckBox box(&window, "box", OxContentDataRef::FromLabel("On"), true);
    EXPECT_EQ(TestWindow::Draw(box, &OxControl::PaintFrame).GetRow(5)[5], OxColor::FromText("FF0000"));

    OxRotator rotator(&window, "rotator");
    rotator.size = {80, 100};
    OxBitmap picture = TestWindow::Draw(rotator, &OxControl::PaintFrame);
    // The value button takes the lower 40 of 100 rows, which leaves 80 by 60 for the dial. A
    // picture twice as wide as high becomes 80 by 40 there, centred on rows 10 to 49. So rows 15
    // and 45 are painted, 5 and 55 lie above and below the picture, and 95 is in the value button,
    // which has no picture.
    for (int y : {5, 15, 45, 55, 95})
        EXPECT_EQ(picture.GetRow(y)[40].alpha > 0, y == 15 || y == 45) << y;

    OxBitmap cross(9, 9, true);
    OxOwnedPointer<OxDrawerToOxBitmap> drawer(window.CreateDrawer());
    drawer->SetTarget(&cross);
    // The centre is 4, 4, so row 4 holds the horizontal stroke. It must have begun by column 1,
    // where it has to differ from the row above.
    style.DrawExpandBox(window, *drawer, cross.GetBounds(), {4, 4}, true);
    EXPECT_NE(cross.GetRow(4)[1], cross.GetRow(3)[1]); // from edge to edge
}

TEST_F(Styles, TakeFontsOfOneSize)
{
    OxResourceArchive package;
    ReadShipped(package);
    OxXMLItem& entry =
        *package.GetRequiredSubItem("resources").FindSubItemWithAttribute("resource", "id", "fontregular");
    for (int size : {8, 40}) {
        std::string font = "STARTFONT 2.1\nFONT Bits\nSIZE " + std::to_string(size) +
                           " 72 72\nFONTBOUNDINGBOX 5 8 0 0\nCHARS 1\nSTARTCHAR A\nENCODING 65\n"
                           "SWIDTH 500 0\nDWIDTH 5 0\nBBX 1 1 0 0\nBITMAP\n80\nENDCHAR\nENDFONT\n";
        // Must be set before the package is written, since the length in the index has to fit the
        // font that is put into the file afterwards.
        entry.SetAttribute("size", font.size());
        WritePackage("Bits", package);
        std::fstream file(folder / "Bits.krf", std::ios::in | std::ios::out | std::ios::binary);
        uint32_t header[3]; // then the index, then the data
        file.read((char*)header, sizeof header);
        // Offsets count from the start of the data, so the 12 bytes of the header and the length
        // of the index are added. The seek is also what allows the stream to go from reading to
        // writing.
        file.seekp(sizeof header + header[1] + entry.GetInt32("offset"));
        // The file is still open when the style loads it, so the text has to leave the buffer now.
        file << font << std::flush;

        OxTexturedStyle style;
        OxXMLItem settings;
        style.LoadSettings(Settings(settings, 1, "Bits"));
        style.Load(nullptr);
        EXPECT_EQ(style.GetPackageName(), size == 8 ? "Bits" : "Default"); // all text is smaller than 40
    }
}

TEST_F(Styles, StretchIconsOfOneSize)
{
    OxResourceArchive package;
    ReadShipped(package);
    auto& resources = package.GetRequiredSubItem("resources").GetChildren();
    // Backwards, so that deleting an item doesn't shift those still to be looked at.
    for (int i = resources.GetCount() - 1; i >= 0; i--)
        if (resources[i]->GetAttribute("id").Find('@') >= 0)
            resources[i]->Delete();
    WritePackage("Plain", package);

    OxTexturedStyle style;
    // A single picture of 14 pixels has to serve for each zoom. At 0.8 it shrinks to 11, where the
    // shipped package has 12; at 1.4 it stays as it is instead of becoming 20; at 1.5 it is
    // stretched to 21. Width and height are judged separately, as the last case shows.
    const struct {
        double zoomX, zoomY;
        int width, height;
    } cases[] = {{0.8, 0.8, 11, 11}, {1.4, 1.4, 14, 14}, {1.5, 1.5, 21, 21}, {1, 2, 14, 28}};
    for (const auto& [zoomX, zoomY, width, height] : cases) {
        OxXMLItem settings;
        Settings(settings, zoomX, "Plain").SetAttribute("ResizeY", zoomY);
        style.LoadSettings(settings);
        style.Load(nullptr);
        EXPECT_EQ(style.GetIcon(OxStdIcon::Help, nullptr, 1)->GetWidth(), width);
        EXPECT_EQ(style.GetIcon(OxStdIcon::Help, nullptr, 1)->GetHeight(), height);
    }
}

TEST_F(Styles, GetTheirColorsBackUnlessTheUserAccepts)
{
    OxLibraryInitializeOnce();
    OxTexturedStyle style;
    style.Load(nullptr);
    OxXMLItem preset;
    OxColor old = style.GetMainColor(1),
            colors[OxBaseStyle::MainColorCount] = {old, OxColor::FromText("800000")};
    OxStylePreset::Store(preset, colors);
    // Escape comes first because it must bring the old colour back, from which the second turn
    // then starts.
    for (int key : {OxKey::Escape, OxKey::Return}) {
        OxBaseStyleConfiguration window(nullptr, style);
        window.LoadPresetElement(preset, nullptr);
        EXPECT_EQ(style.GetMainColor(1), colors[1]);
        DialogUser user{key};
        // Run returns true for both keys, so only the colour tells whether the choice was
        // accepted.
        EXPECT_TRUE(window.Run());
        EXPECT_EQ(style.GetMainColor(1), key == OxKey::Return ? colors[1] : old);
    }
}

TEST_F(Styles, AreSavedWithTheirColorsAndSize)
{
    OxTexturedStyle first, second;
    OxXMLItem settings;
    first.LoadSettings(Settings(settings, 1.5));
    first.Load(nullptr);
    OxColor colors[OxBaseStyle::MainColorCount] = {OxColor::FromText("11223344")};
    first.SetMainColors(colors);
    first.Load(nullptr);
    OxMemoryStream saved, damaged, foreign;
    first.SaveResourcePackage(saved);
    saved.Seek(0, OxStream::FromStart);
    // A different zoom, so that the 1.5 found at the end can only come from the package.
    second.LoadSettings(Settings(settings, 1));
    second.Load(nullptr);
    second.LoadResourcePackage(saved);
    second.Load(nullptr);

    OxResourceArchive package; // can be read, but has nothing that a style needs
    package.SetName("style");
    package.SavePackage(damaged);
    damaged.Seek(0, OxStream::FromStart);
    // Such a package is taken in without complaint and fails only in Load, whereas something that
    // is no package at all is refused at once.
    second.LoadResourcePackage(damaged);
    EXPECT_THROW(second.Load(nullptr), OxException);
    foreign.Write("A letter to a friend", 20);
    foreign.Seek(0, OxStream::FromStart);
    EXPECT_THROW(second.LoadResourcePackage(foreign), OxException);
    // After both failures the style must return to the last package that worked: its colour, its
    // zoom, and icons of 14 * 1.5 = 21 pixels.
    second.Load(nullptr);
    EXPECT_EQ(second.GetMainColor(0), colors[0]);
    EXPECT_EQ(second.GetZoomX(), 1.5);
    EXPECT_EQ(second.GetIcon(OxStdIcon::Help, nullptr, 1)->GetWidth(), 21);
}
} // namespace
