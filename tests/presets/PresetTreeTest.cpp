/*
 * Checks the work on preset trees beside the manager: compressing and expanding, importing
 * folders, moving items through files, and trading presets with a server. The helpers turn text
 * into items and back, so that trees can be compared as strings. LocalServer takes its replies in
 * the order of the requests and keeps the requests, from which the tests unpack what was sent.
 * Imports and exchanges run on files, and what they replace or receive must outlast a failure.
 */
#include "presets/ItemClipboard.h"
#include "presets/PresetSubmission.h"
#include "support/LocalServer.h"
#include "support/PresetTest.h"

static void Parse(OxXMLItem& item, const std::string& text)
{
    OxMemoryStream stream;
    stream.SetData(text.data(), (int)text.size());
    item.LoadFromStream(stream);
}

// Drops line feeds and everything up to the end of the XML declaration, so that only the elements
// are compared.
static std::string Write(const OxXMLItem& item)
{
    OxMemoryStream stream;
    item.WriteDocument(stream, true);
    std::string text((const char*)stream.GetBuffer().GetData(), stream.GetSize());
    std::erase(text, '\n');
    return text.substr(text.find("?>") + 2);
}

static std::string ToHex(const std::string& text)
{
    std::string digits;
    char pair[3];
    for (unsigned char byte : text) {
        snprintf(pair, sizeof pair, "%02x", byte);
        digits += pair;
    }
    return digits;
}

TEST(PresetTree, CompressesWhatHasAName)
{
    std::string settings = "<preset ExchangeIndex=\"3\" name=\"a\" x=\"1\">t<y z=\"2\"/></preset>";
    OxXMLItem root, expanded;
    Parse(root,
          "<p><Directory Name=\"f\">" + settings + "</Directory><preset x=\"2\"/><preset name=\"c\"/></p>");
    EXPECT_EQ(CompressPresetElements(root), 0); // stops at the one without a name
    // Compression follows the text, while this list puts a folder's presets last: index 0 is the
    // nameless one, 1 is c and 2 is a. So a was compressed before the stop, and c, which comes
    // after it, was not. The result is 0 although a has changed.
    OxPresetList presets;
    CollectPresetElements(root, presets);
    EXPECT_FALSE(presets[0]->HasAttribute("compressed"));
    EXPECT_FALSE(presets[1]->HasAttribute("compressed"));
    EXPECT_EQ(presets[2]->GetAttributes().GetCount(), 3); // name, compressed and:
    EXPECT_EQ(Text(presets[2]->GetAttribute("ExchangeIndex")), "3");
    ExpandPresetElement(*presets[2], expanded);
    OxXMLItem original;
    Parse(original, settings);
    EXPECT_EQ(Write(expanded), Write(original));

    // The payload may be plain XML in hexadecimal digits or compressed; both expand to the same
    // settings. The item expanded is used again each time, so its former contents must be
    // replaced, not added to.
    for (const std::string& payload : {ToHex(settings), Text(presets[2]->GetText())}) {
        OxXMLItem preset("preset");
        preset.SetAttribute("compressed", "0"); // counts all the same
        preset.SetText(OxString::FromUTF8(payload.c_str()));
        ExpandPresetElement(preset, expanded);
        EXPECT_EQ(Write(expanded), Write(original));
    }
}

TEST(PresetTree, NamesPresets)
{
    OxXMLItem preset("preset");
    EXPECT_EQ(Text(GetPresetName(preset)), "");
    preset.SetAttribute("name", "");
    EXPECT_EQ(Text(GetPresetName(preset)), "Unnamed preset");
}

TEST_F(PresetTest, ImportsFolders)
{
    Write("<p><preset name=\"a\"/><Directory Name=\"F\" x=\"1\"><preset name=\"old\"/></Directory></p>");
    OxPresetDocument document(manager.GetPresetFilePath(), "p");
    document.Load();
    OxString exported = OxString::FromUTF8((base + "/all.oxpresets").c_str());
    OxExportPresetFolder(document.GetRoot(), exported);

    OxXMLItem loaded;
    OxLoadPresetFolder(loaded, exported, true);
    // The folder's contents are replaced, but its own attributes stay, hence "F1". It now holds a
    // copy of the whole root, a and a folder F with old, which makes 3 presets together with the
    // outer a.
    document.ImportFolder(*document.GetRoot().FindSubItem("Directory"), loaded);
    document.Load();
    OxXMLItem& folder = *document.GetRoot().FindSubItem("Directory");
    EXPECT_EQ(Text(folder.GetAttribute("Name") + folder.GetAttribute("x")), "F1");
    EXPECT_EQ(folder.GetChildren().GetCount(), 2);
    EXPECT_EQ(manager.GetPresetCount(), 3);

    OxXMLItem before;
    before.CopyFrom(document.GetRoot());
    document.ImportFolder(document.GetRoot(), OxXMLItem("p"));
    EXPECT_EQ(manager.GetPresetCount(), 0);
    // Each import that discards presets keeps them in a new numbered file: first the single "old"
    // from the folder, then the 3 of the whole tree. The order matters, as the check after the
    // loop uses the last file loaded.
    const struct {
        const char* file;
        int count;
    } kept[] = {{"/Korvanta/Testpresets-replaced.oxpresets", 1},
                {"/Korvanta/Testpresets-replaced2.oxpresets", 3}};
    for (auto& [file, count] : kept) {
        OxLoadPresetFolder(loaded, OxString::FromUTF8((base + file).c_str()), true);
        OxPresetList presets;
        CollectPresetElements(loaded, presets);
        EXPECT_EQ(presets.GetCount(), count);
    }
    EXPECT_TRUE(loaded.HasSameContents(before));
    std::filesystem::create_directory(base + "/Korvanta/Testpresets-replaced3.oxpresets"); // in the way
    document.ImportFolder(document.GetRoot(), loaded);
    // Contents that are in a kept file already need no second copy. The added folder makes the
    // tree differ, so a copy is due; it can't be written, and the import has to give up before it
    // discards the 3 presets.
    document.AddFolder(document.GetRoot(), "new"); // else these have been kept already
    EXPECT_THROW(document.ImportFolder(document.GetRoot(), OxXMLItem("p")), OxException);
    EXPECT_EQ(manager.GetPresetCount(), 3);

    for (const char* unfit : {"<p><Directory/></p>", "<p><preset/></p>", "<p><preset name=\"a\"/>", ""}) {
        Write(base + "/all.oxpresets", unfit);
        EXPECT_THROW(OxLoadPresetFolder(loaded, exported, true), OxException) << unfit;
    }
    Write(base + "/all.oxpresets", "<p><preset value=\"FF\"/></p>"); // colours have no names
    // With false as the last argument, elements without a name are accepted, which the loop above
    // shows to fail with true.
    OxLoadPresetFolder(loaded, exported, false);
}

TEST_F(PresetTest, MovesItemsThroughFiles)
{
    struct Item {
        // The 0 is the default value, while the 5 that is saved differs from it. The test sets x
        // to 0 before loading, so only the file can bring the 5 back.
        void Store(OxStoreContext& context) { context.Store("x", x, 0); }
        int x = 5;
    } item;
    OxItemClipboard clipboard("Item");
    OxString path = OxString::FromUTF8((base + "/item").c_str());
    clipboard.SaveToFile(item, path);
    item.x = 0;
    clipboard.LoadFromFile(item, path);
    EXPECT_EQ(item.x, 5);
    try {
        clipboard.LoadFromFile(item, "/none");
        ADD_FAILURE();
    } catch (const OxException& exception) {
        EXPECT_EQ(Text(exception.message), "Error loading file \"/none\".");
    }
}

// What a server of presets answers.
static std::string Reply(const std::string& body)
{
    return "HTTP/1.0 200 OK\r\n\r\n" + body;
}

static OxString GetAddress(const LocalServer& server)
{
    return "http://127.0.0.1:" + OxString::FromInt64(server.port) + "/oxonlinepresetexchange.php";
}

// The body starts after the first empty line.
static std::string GetForm(const std::string& request)
{
    return request.substr(request.find("\n\n") + 2);
}

// The last one comes from the factory, which its compression hides.
static const std::string Local =
    "<p ExchangeIndex=\"5\"><preset name=\"Mine\" value=\"1\"/><preset name=\"My preset\" value=\"2\"/>"
    "<preset name=\"got\" value=\"3\" ExchangeIndex=\"4\"/><preset name=\"Kick\" compressed=\"1\">" +
    ToHex("<preset name=\"Kick\" value=\"7\" ExchangeIndex=\"0\"/>") + "</preset></p>";
// Measured against the 5 at the root of Local, old with its 4 is behind and is left out. GOT is a
// name the file has already, in other letters, so only new is added. GOT's 9 still counts for the
// root's mark: 9 + 1 = 10.
static const std::string Offer = ToHex("<x><preset name=\"old\" ExchangeIndex=\"4\"/>"
                                       "<preset name=\"new\" value=\"6\" ExchangeIndex=\"8\"/>"
                                       "<preset name=\"GOT\" ExchangeIndex=\"9\"/></x>");

TEST_F(PresetTest, ExchangesPresets)
{
    Write(Local);
    // The second reply shows how loosely consent is read: blanks, small letters and further lines
    // don't matter, whereas "OK." is rejected in the next test.
    LocalServer server({Reply(Offer + "\n"), Reply(" ok \nmore")});
    EXPECT_EQ(manager.OnlinePresetExchange(GetAddress(server)), 1);
    EXPECT_EQ(List(), "Mine1 My preset2 got3 Kick7 new6 ");

    OxXMLItem root, sent;
    OxPresetDocument::LoadFile(root, manager.GetPresetFilePath());
    EXPECT_EQ(Text(root.GetAttribute("ExchangeIndex")), "10");
    // Mine was sent and gets 0, got keeps its 4, and new carries the 10 of the root, not the 8 of
    // the server. My preset stays unmarked because it wasn't sent, and the mark of Kick is inside
    // its payload.
    const char* const marks[] = {"0", "", "4", "", "10"};
    for (int i = 0; i < 5; i++)
        EXPECT_EQ(Text(root.GetChildren()[i]->GetAttribute("ExchangeIndex")), marks[i]);

    auto& requests = server.GetRequests();
    EXPECT_EQ(GetForm(requests[0]), "id=Test&cmd=receive");
    std::string form = GetForm(requests[1]), start = "id=Test&cmd=send&data=";
    ASSERT_EQ(form.substr(0, start.size()), start);
    sent.SetText(OxString::FromUTF8(form.substr(start.size()).c_str()));
    OxXMLItem document;
    ASSERT_TRUE(sent.LoadXMLFromPayload(document, true));
    ASSERT_EQ(document.GetChildren().GetCount(), 1); // not even what was received or shared long ago
    EXPECT_EQ(Text(document.GetChildren()[0]->GetAttribute("name")), "Mine");

    manager.exchangeAddress = "x";
    EXPECT_FALSE(manager.IsExchangeDue(root)); // it has just been
    OxString now = root.GetAttribute("LastOnlineExchange");
    // A time that can't be read or lies in the future counts as due; otherwise one wrong entry
    // could stop the exchange for good.
    for (const char* last : {"2020-01-01 00:00:00", "damaged", "9999-01-01 00:00:00"}) {
        root.SetAttribute("LastOnlineExchange", last);
        EXPECT_TRUE(manager.IsExchangeDue(root)) << last;
    }
    manager.exchangeAddress = "";
    EXPECT_FALSE(manager.IsExchangeDue(root));
}

TEST_F(PresetTest, FailedExchangesKeepWhatWasReceived)
{
    // A failed receipt leaves the presets alone, and a preset without a name is passed over
    // without an error. When only the sending is rejected, new stays in the file although the call
    // throws.
    const struct {
        const char* reason;
        std::vector<std::string> replies;
        const char* presets;
        bool throws;
    } cases[] = {
        {"no answer", {""}, "Mine1 My preset2 got3 Kick7 ", true},
        {"no presets", {Reply("no digits")}, "Mine1 My preset2 got3 Kick7 ", true},
        {"nameless", {Reply(ToHex("<x><preset/></x>"))}, "Mine1 My preset2 got3 Kick7 ", false},
        {"rejected", {Reply(Offer), Reply("OK.")}, "Mine1 My preset2 got3 Kick7 new6 ", true},
    };
    for (auto& example : cases) {
        Write(Local);
        LocalServer server(example.replies);
        if (example.throws)
            EXPECT_THROW(manager.OnlinePresetExchange(GetAddress(server)), OxException) << example.reason;
        else
            EXPECT_EQ(manager.OnlinePresetExchange(GetAddress(server)), 0);
        EXPECT_EQ(List(), example.presets);
        // The time is stored even after a failure, so a server in trouble isn't asked again at
        // once. No 0 may appear, as it would mark Mine as sent; Kick's own 0 is hidden in its
        // digits and can't match.
        EXPECT_NE(Read(file).find("LastOnlineExchange"), std::string::npos); // the next one is due later
        EXPECT_EQ(Read(file).find("ExchangeIndex=\"0\""), std::string::npos);
    }
}

TEST(PresetSubmission, SendsTheSettingsWithTheirAuthor)
{
    LocalServer server({Reply("")});
    OxXMLItem settings("Settings");
    settings.SetAttribute("x", 1);
    OxPresetNote note;
    note.email = "a@b";
    OxSubmitPreset(settings, note, GetAddress(server));
    std::string form = GetForm(server.GetRequests()[0]);
    EXPECT_NE(form.find("&subject=ZARVEX (PRESET)&"), std::string::npos);
    EXPECT_NE(form.find("&attachementname=Zarvexpresets20"), std::string::npos);
    OxXMLItem sent, document;
    // The data comes last in the form, and hexadecimal digits contain no equals sign, so the last
    // one marks its start.
    sent.SetText(OxString::FromUTF8(form.substr(form.rfind('=') + 1).c_str()));
    ASSERT_TRUE(sent.LoadXMLFromPayload(document, false));
    EXPECT_EQ(::Write(document),
              "<TESTINGPRESET><preset name=\"TEST \" x=\"1\"/><AUTHOR Email=\"a@b\"/></TESTINGPRESET>");
}
