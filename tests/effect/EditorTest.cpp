/*
 * Runs the whole plugin with its editor on a virtual display, where a simulated user moves the
 * mouse, clicks and types. The fixture is also the adapter that the plugin reports to, and it
 * keeps those reports as text in story. A test acts, lets the pending work be served, and then
 * compares parameters, shown texts, saved states or the story. The story is cleared just before
 * the action of interest, as earlier steps may have written to it.
 */
#include "core/File.h"
#include "core/Format.h"
#include "effect/WholePlugin.h"
#include "gui/controls/Button.h"
#include "gui/controls/ControlValue.h"
#include "gui/controls/Rotator.h"
#include "gui/graphs/GraphEditor.h"
#include "gui/styles/Style.h"
#include "hosts/HostedEditor.h"
#include "modulation/editors/MultiParameterEditor.h"
#include "platform/Fibre.h"
#include "plugin/AudioPluginAdapter.h"
#include "support/Find.h"
#include "support/LocalServer.h"
#include "support/Serving.h"

namespace {

// A host that writes down what the user does, and its window with the editor.
class Editor : public Plugin, public OxAudioPluginAdapter {
protected:
    // Open is a function of its own because the ASSERT macros return from the function, which
    // GoogleTest doesn't allow in a constructor. A test can also call it again after Close to get
    // a fresh plugin.
    Editor() { Open(); }
    ~Editor() override { Close(); }

    void BeginEdit(int index) override { story += "begin " + GetName(index) + "\n"; }
    // Repeated values of one parameter in a row become one line, so a drag reads the same however
    // many values it sends. A change of another parameter in between starts a new line.
    void SendAutomation(int index, double) override
    {
        if (!story.ends_with("set " + GetName(index) + "\n"))
            story += "set " + GetName(index) + "\n";
    }
    void EndEdit(int index) override { story += "end " + GetName(index) + "\n"; }
    void GenerateMIDIEvent(int, const uint8_t*) override {}
    std::string GetName(int index) { return Text(plugin->GetParameterName(index)); }

    // The adapter is set before there is an editor that could report to it. The host asks for the
    // size first, since the window is made to fit before the editor opens in it.
    void Open()
    {
        plugin = Create();
        plugin->SetAdapter(this);
        editor = std::make_unique<OxHostedEditor>(*plugin);
        OxHostedEditor::Size size;
        ASSERT_TRUE(editor->GetSize(size));
        window = user.OpenWindow(0, 0, size.x, size.y);
        ASSERT_TRUE(editor->Open(window));
        ServeAll();
    }
    void Close()
    {
        // The reverse of Open: the editor was opened in the window and refers to the plugin, so it
        // has to go first.
        editor.reset();
        user.CloseWindow(window);
        plugin.reset();
    }

    OxParameterInfo& GetInfo(int index) { return plugin->GetEffect()->parameters.Descriptors[index]; }
    // Moves the mouse without pressing a button. The window was opened at 0, 0, so a position in
    // it also serves as one on the screen. Click uses the screen origin instead, as a dialog may
    // be anywhere.
    void PointAt(OxControl& control)
    {
        OxControl::Point corner = control.GetWindowPosition(), size = control.GetCurrentSize();
        user.MoveTo(corner.x + size.x / 4, corner.y + size.y / 2);
    }

    // Goes depth first, the control itself before its children, and returns the first match or
    // null. Within the fixture this hides the template of the same name, which is why the tests
    // write ::Find for that one.
    static OxControl* Find(OxControl& control, const char* id)
    {
        if (control.GetID() == id)
            return &control;
        for (OxControl* child : control.GetChildren())
            if (OxControl* found = Find(*child, id))
                return found;
        return nullptr;
    }
    OxKorvantaAudioEffectPlugin& GetMakersPlugin()
    {
        return dynamic_cast<OxKorvantaAudioEffectPlugin&>(*plugin);
    }
    OxControl& GetTopWindow() // the editor, or the dialog that it shows
    {
        OxControl* modal = plugin->GetEditor()->GetActiveModal();
        return modal ? *modal : *plugin->GetEditor();
    }
    // Waits for the control, as a dialog may take a while to appear. If it doesn't come, the
    // assertion leaves this function before the null pointer is used, but the test itself goes on.
    // While a dialog is shown, only its controls are found.
    void Click(const char* id)
    {
        ASSERT_TRUE(ServeUntil([&] { return Find(GetTopWindow(), id); })) << id;
        OxControl* control = Find(GetTopWindow(), id);
        OxControl::Point origin = control->GetScreenOrigin(), size = control->GetCurrentSize();
        ClickAt(origin.x + size.x / 2, origin.y + size.y / 2);
    }

    // Needs a parameter whose first control shows its value as text; the cast isn't checked.
    std::string GetShown(int index)
    {
        return Text(dynamic_cast<OxControlContent*>(GetInfo(index).GroupControls[0])->GetContent().GetText());
    }
    void ExpectShown(int index, const std::string& text) // soon, as values are looked at now and then
    {
        EXPECT_TRUE(ServeUntil([&] { return GetShown(index) == text; })) << GetShown(index);
    }

    VirtualDisplay& user = VirtualDisplay::Get();
    // Declared before the editor, so that it is destroyed after it.
    std::unique_ptr<Adapter> plugin;
    std::unique_ptr<OxHostedEditor> editor;
    uintptr_t window = 0;
    std::string story;
};

} // namespace

TEST_F(Editor, EveryParameterOfTheEffectIsWithinReach)
{
    for (const char* type : {"Filter 1 - Type", "Filter 2 - Type"})
        Set(*plugin, type, 47 / 97.0); // "Harmonics" uses everything
    // Makes names such as "Filter 2 - Filter 2", the switch of each group. Parameters of a group
    // that is off could be out of use, and the loop below would pass them over.
    for (const char* group : {"Filter 2", "Follower", "Synchronization"})
        Set(*plugin, (std::string(group) + " - " + group).c_str(), 1);
    ServeAll();
    int moved = 0;
    for (int i = 0; i < plugin->GetEffect()->parameters.DescriptorCount; i++) {
        OxParameterInfo& info = GetInfo(i);
        if (info.Has(OxParameterInfo::HiddenFromPanel) || !info.Has(OxParameterInfo::InUse))
            continue;
        // Only controls with a value answer to the wheel in the way that is tested here; others
        // are left out.
        auto* control = dynamic_cast<OxControlValue*>(info.GroupControls[0]);
        if (!control)
            continue;
        story.clear();
        double before = info.GetValue();
        PointAt(*control);
        // Button 4 turns a value up and 5 turns it down. Going towards the middle makes sure that
        // there is room to move even if the value is at one of its ends.
        user.Click(before < info.ValueFrom01(0.5) ? 4 : 5);
        ServeAll();
        std::string name = Text(info.Name);
        EXPECT_NE(info.GetValue(), before) << name;
        // One step of the wheel is a complete edit of this parameter and of no other.
        EXPECT_EQ(story, "begin " + name + "\nset " + name + "\nend " + name + "\n");
        moved++;
    }
    // Guards against a loop that passes nearly everything over and so checks nothing.
    EXPECT_GT(moved, 35);
}

TEST_F(Editor, ADragOfTheShapeIsOneEdit)
{
    PointAt(::Find<OxControl>(*plugin->GetEditor(), "Shape"));
    story.clear();
    user.Press(1);
    ServeAll();
    // Serving after each of the four moves lets each of them reach the control. The host may get
    // several values but just one begin and one end.
    for (int i = 1; i < 5; i++) {
        user.MoveTo(150 + 10 * i, 470);
        ServeAll();
    }
    user.Press(1, false);
    ServeAll();
    std::string name = Text(plugin->GetParameterName(plugin->FindParameterIndexByID("Shape - Shape")));
    EXPECT_EQ(story, "begin " + name + "\nset " + name + "\nend " + name + "\n");
}

TEST_F(Editor, TheStepWindowLeavesTheHostItsSteps)
{
    // The user draws the first of these in the window, while only the host changes the second.
    // Cancelling may take back the former but not the latter.
    constexpr const char* Drawn = "Shape - Step sequencer - Value 2";
    constexpr const char* Moved = "Shape - Step sequencer - Value 4";
    std::string name = GetName(plugin->FindParameterIndexByID(Drawn));
    auto open = [&] {
        OxControl* edit = nullptr;
        for (OxControl* control : ::Find<OxControl>(*plugin->GetEditor(), "Trackers").GetChildren())
            if (control->GetID() == "edit")
                edit = control; // the last one opens the steps
        OxControl::Point origin = edit->GetScreenOrigin(), size = edit->GetCurrentSize();
        ClickAt(origin.x + size.x / 2, origin.y + size.y / 2);
        // Only what happens after the window has opened counts.
        story.clear();
    };
    auto cancel = [&] {
        user.Type(VirtualDisplay::Key::Escape);
        ServeAll();
        EXPECT_FALSE(plugin->GetEditor()->GetActiveModal());
    };
    open();
    Set(*plugin, Moved, 0.9);
    cancel();
    // Nothing was drawn, so cancelling sends nothing and the 0.9 from the host stays.
    EXPECT_EQ(story, "");
    EXPECT_NEAR(Get(*plugin, Moved), 0.9, 1e-6);

    open();
    // The host changes both steps while the window is open. This 0.3 is what cancelling has to
    // bring back in the end.
    Set(*plugin, Drawn, 0.3);
    Set(*plugin, Moved, 0.8);
    auto& graph = ::Find<OxGraphEditor>(GetTopWindow(), "graph");
    const OxRectangle& plot = graph.GetPlot();
    OxControl::Point corner = graph.GetScreenOrigin() + OxControl::Point{plot.x1, plot.y1};
    // 3 / 16 of the width is the middle of the second of eight steps, as (1 + 0.5) / 8 = 3 / 16.
    // The button is pressed at each height but released only once, so the whole is one edit.
    auto draw = [&](int button, std::initializer_list<int> heights) {
        story.clear();
        for (int y : heights) {
            user.MoveTo(corner.x + plot.GetWidth() * 3 / 16, corner.y + y);
            user.Press(button);
            ServeAll();
        }
        user.Press(button, false);
        ServeAll();
        EXPECT_EQ(story, "begin " + name + "\nset " + name + "\nend " + name + "\n");
    };
    draw(3, {10}); // back to where it was when the window opened
    // The step was at 0 when the window opened; the 0.3 came later from the host.
    EXPECT_EQ(Get(*plugin, Drawn), 0);
    draw(1, {10, 20, 30});
    EXPECT_GT(Get(*plugin, Drawn), 0.5);
    EXPECT_NEAR(Get(*plugin, Moved), 0.8, 1e-6);

    // The value comes back slightly changed by rounding and must still pass for the one that was
    // drawn, not for a new one from the host.
    Set(*plugin, Drawn, std::round(Get(*plugin, Drawn) * 100) / 100); // some hosts send back what they keep
    Set(*plugin, Moved, 0.7);
    story.clear();
    cancel();
    // Only the drawn step is sent. It returns to 0.3, the last value that the host chose itself,
    // and the other one keeps its 0.7.
    EXPECT_EQ(story, "set " + name + "\n");
    EXPECT_NEAR(Get(*plugin, Drawn), 0.3, 1e-6);
    EXPECT_NEAR(Get(*plugin, Moved), 0.7, 1e-6);
}

TEST_F(Editor, FollowsTheHostAndLoadedSettings)
{
    constexpr int Drive = int(ZarvexAudioEffectPlugin::FirstFilter) + FilterStage::Drive;
    // Taken before anything changes, so it holds a drive of 0 and a sine.
    std::string state = Save(*plugin);
    Set(*plugin, "Filter 1 - Drive", 0.5);
    Set(*plugin, "Shape - Shape", 0);
    // Waiting for the new texts first matters: otherwise the checks after loading could pass on a
    // display that never changed.
    ExpectShown(Drive, "50.0%");
    auto& shape = ::Find<OxControlValue>(*plugin->GetEditor(), "Shape");
    auto getShape = [&] { return Text(shape.GetContent().GetText()); };
    EXPECT_TRUE(ServeUntil([&] { return getShape() != "Sine"; }));
    OxLoadPluginState(*plugin, state.data(), (int)state.size());
    ExpectShown(Drive, "0.00%");
    EXPECT_TRUE(ServeUntil([&] { return getShape() == "Sine"; })) << getShape();
}

TEST_F(Editor, IsRebuiltForAnotherKindOfControls)
{
    // The description belongs to the effect and outlives the rebuilding, but its controls don't.
    // They are fetched again in each round.
    OxParameterInfo& gain = GetInfo(ZarvexAudioEffectPlugin::Gain);
    for (int mode : {OxEditorMode::Sliders, OxEditorMode::Knobs, OxEditorMode::Buttons}) {
        GetMakersPlugin().ChangeEditorMode(mode);
        ServeAll();
        auto* control = dynamic_cast<OxControlValue*>(gain.GroupControls[0]);
        // In the mode with buttons both comparisons expect false.
        EXPECT_EQ(control->controlType == OxControlType::Tracker, mode == OxEditorMode::Sliders);
        EXPECT_EQ(control->controlType == OxControlType::Knob, mode == OxEditorMode::Knobs);
        double before = gain.GetValue();
        PointAt(*control);
        user.Click(4);
        ServeAll();
        EXPECT_GT(gain.GetValue(), before) << mode;
    }
}

TEST_F(Editor, FitsOnSmallScreens)
{
    // Hides the window handle of the fixture; here it is the editor itself.
    OxControl& window = *plugin->GetEditor();
    OxControl::Point before = window.size;
    auto expectRoom = [&](double zoom) {
        EXPECT_LE(window.size.x, 1366) << zoom;
        EXPECT_LT(window.size.y, 768) << zoom;
        OxControl& last = *Find(window, "Morph"); // nearly in the corner
        // The maximum of the control's far corner and the window size equals the window size only
        // if the control ends inside the window, in both directions.
        EXPECT_EQ((last.GetWindowPosition() + last.size).GetMax(window.size), window.size) << zoom;
    };
    user.SetWorkArea(1366, 768);
    OxStyle& style = window.GetStyle();
    // The zoom of 1 comes last, so that the size can be compared with the one at the start.
    for (double zoom : {1.5, 2.0, 1.0}) {
        OxXMLItem settings;
        for (const char* key : {"ResizeX", "ResizeY"})
            settings.SetAttribute(key, zoom);
        style.LoadSettings(settings);
        style.Load(OxWindows::Get());
        OxWindows::Get()->ApplyStyle(&style);
        expectRoom(zoom);
    }
    EXPECT_EQ(window.size, before);
    GetMakersPlugin().ChangeEditorMode(OxEditorMode::Sliders);
    ServeAll();
    expectRoom(1);
    // The display comes from VirtualDisplay::Get and isn't owned by the fixture, so the small work
    // area could stay for the tests after this one.
    user.SetWorkArea(1600, 1600);
}

TEST_F(Editor, FirstOffersTheActivePresets)
{
    constexpr int Drive = int(ZarvexAudioEffectPlugin::FirstFilter) + FilterStage::Drive;
    // These assignments are made in the first plugin. Open creates another one later, so they have
    // to reach it through the presets stored below.
    OxMultiParameter& multiParameter = plugin->MultiParameters[0];
    multiParameter.Name = "Tone";
    OxMultiParameterParameter& target = multiParameter.GetFirstTarget();
    target.AssignParameter(plugin->FindParameterIndexByID("Filter 1 - Drive"), *plugin);
    target.ParameterEnabled = true;
    OxXMLItem presets("presets");
    presets.SetAttribute("NamePrefix", "Wider than the list would be without names");
    // Two presets that can be told apart by their resonance.
    for (double resonance : {0.25, 0.75}) {
        Set(*plugin, "Filter 1 - Resonance", resonance);
        OxXMLItem settings("settings");
        plugin->StoreSettings({true, settings});
        presets.AppendSubItem("preset").SetXMLAsPayload(settings, true);
    }
    presets.SaveToFile(OxString::FromChars((folder + "/Korvanta/Zarvexpresets.active").c_str()));
    // The new plugin must find the presets when it starts, so the file is written before this.
    Close();
    Open();

    OxControl& list = *Find(*plugin->GetEditor(), "Selector");
    OxControl::Point origin = list.GetScreenOrigin(), size = list.GetCurrentSize();
    EXPECT_GT(size.x, 150);
    OxControl& image = *Find(*plugin->GetEditor(), "Image");
    EXPECT_FALSE(image.IsShown());
    plugin->ActivePresets.Image = OxBitmap(70, 50);
    // Three quarters down the list is the second of the two presets, hence the resonance of 0.75
    // below. The click also brings up the image, which was hidden until now.
    ClickAt(origin.x + size.x / 2, origin.y + size.y * 3 / 4);
    EXPECT_TRUE(image.IsShown());
    EXPECT_GE(image.GetCurrentSize().x, 70);
    EXPECT_NEAR(Get(*plugin, "Filter 1 - Resonance"), 0.75, 1e-9);

    OxControl& meter = *Find(*plugin->GetEditor(), "Out");
    origin = meter.GetScreenOrigin(), size = meter.GetCurrentSize();
    // The position is copied into the lambda, so origin and size can be reused without moving the
    // point that is looked at.
    auto getLight = [&, x = origin.x + size.x / 4, y = origin.y + size.y / 2] {
        return user.GetPixel(x, y) | user.GetPixel(x, y + 1); // it has stripes
    };
    unsigned silent = getLight();
    Samples sound = MakeNoise(512);
    // The meter needs sound to light up, so each look is preceded by another block of noise.
    EXPECT_TRUE(ServeUntil([&] {
        Run(*plugin, sound);
        return getLight() != silent;
    }));

    story.clear();
    PointAt(::Find<OxRotator>(*plugin->GetEditor(), "Tone"));
    user.Click(4);
    ServeAll();
    double turned = Get(*plugin, "Filter 1 - Drive");
    EXPECT_GT(turned, 0);
    // The host hears of the multiparameter that the user turned, not of the drive that follows it.
    EXPECT_EQ(story, "begin MultiParameter 1\nset MultiParameter 1\nend MultiParameter 1\n");

    Click("Edit"); // all parameters
    PointAt(*GetInfo(Drive).GroupControls[0]);
    // The same drive is reached directly in the list of all parameters, where a step of the wheel
    // downwards takes back some of what the multiparameter did.
    user.Click(5);
    ServeAll();
    EXPECT_LT(Get(*plugin, "Filter 1 - Drive"), turned);
}

TEST_F(Editor, ClosesWithItsMenus)
{
    PointAt(*GetInfo(int(ZarvexAudioEffectPlugin::FirstFilter) + FilterStage::Type).GroupControls[0]);
    int before = user.CountWindows();
    user.Click();
    // The open menu is a window of its own, which the count confirms before the editor is closed
    // under it.
    ServeAll();
    EXPECT_GT(user.CountWindows(), before);
    editor->Close();
    plugin->DestroyEditor();
    ServeAll();
    EXPECT_LE(user.CountWindows(), before);
}

TEST_F(Editor, BlendsTheFirstFourSlots)
{
    constexpr int Drive = int(ZarvexAudioEffectPlugin::FirstFilter) + FilterStage::Drive;
    auto& maker = GetMakersPlugin();
    maker.SwitchBack(); // to B
    // Slot B gets full drive while the current one keeps 0, so a blend must show something in
    // between.
    Set(*plugin, "Filter 1 - Drive", 1);
    maker.SwitchBack();
    std::string before = Save(*plugin), blend;
    // Cancelling has to restore the state completely, while accepting must leave it changed.
    // Cancelling comes first, so the second round starts from the same state.
    for (const char* answer : {"cancelbutton", "okbutton"}) {
        Click("Morph");
        Click("ABCDEditor");
        EXPECT_TRUE(ServeUntil([&] { return GetShown(Drive) != "0.00%"; }));
        blend = GetShown(Drive);
        Click(answer);
        EXPECT_EQ(Save(*plugin) == before, answer == std::string("cancelbutton"));
    }
    Click("Button0"); // "Yes": it goes into the fifth slot
    // Accepting must keep the blend that was shown while the dialog was open.
    ExpectShown(Drive, blend);
    Click("Morph");
    Click("ABCDEditor");
    ExpectShown(Drive, blend); // of the same four
    Click("okbutton");
    EXPECT_FALSE(plugin->GetEditor()->GetActiveModal()); // nothing to ask
}

// Also when a multiparameter would lead its target elsewhere
TEST_F(Editor, BlendsToTheSoundOfASlot)
{
    auto& maker = GetMakersPlugin();
    OxMultiParameterParameter& target = plugin->MultiParameters[0].GetFirstTarget();
    target.AssignParameter(plugin->FindParameterIndexByID("Filter 1 - Drive"), *plugin);
    target.ParameterEnabled = true;
    maker.CopySettings();
    maker.SwitchBack(); // to B
    // Pasting gives B the same assignment, so that its multiparameter controls the drive too.
    maker.PasteSettings();
    // The order matters: turning the multiparameter moves the drive, which is then set to 0.25 on
    // its own. B now holds a pair of values that the multiparameter alone wouldn't give.
    Set(*plugin, "MultiParameter 1", 1);
    Set(*plugin, "Filter 1 - Drive", 0.25);
    maker.SwitchBack();
    Click("Morph");
    OxControl& pad = GetTopWindow();
    OxControl::Point origin = pad.GetScreenOrigin();
    // One pixel inside the upper right corner, the place of slot B, where the result must be B
    // itself and not a mixture.
    ClickAt(origin.x + pad.clientRect.x2 - 1, origin.y + pad.clientRect.y1 + 1);
    ServeAll();
    EXPECT_NEAR(Get(*plugin, "MultiParameter 1"), 1, 1e-9);
    EXPECT_NEAR(Get(*plugin, "Filter 1 - Drive"), 0.25, 1e-9);
    Click("cancelbutton");
}

// Nothing that was open brings back what was there before.
TEST_F(Editor, KeepsWhatTheHostLoads)
{
    auto& generator = dynamic_cast<OxModulationPluginBaseSyncSimple&>(*plugin->GetEffect()).Generator;
    // With some depth the envelope and the steps have a part in the sound. Both are set before the
    // first state is saved, so that they are the same in the two states.
    generator.EnvelopeDepth = generator.StepDepth = 0.5;
    std::string before = Save(*plugin);
    generator.Envelope.Points[0].y = 0.3f;
    generator.StepValues[0] = 0.3f;
    Set(*plugin, "Filter 1 - Drive", 0.5);
    std::string loaded = Save(*plugin);
    // With equal states the comparisons below would prove nothing.
    ASSERT_NE(loaded, before);
    auto load = [&](const std::string& state) {
        OxLoadPluginState(*plugin, state.data(), (int)state.size());
    };
    Samples sound = MakeNoise(512);
    // Each of these opens something that may hold on to older settings. Loading must close it, and
    // on its way out it mustn't write them back.
    for (const char* button : {"edit", "Morph", "SetAGC"}) {
        load(before);
        ServeAll();
        Click(button);
        ASSERT_TRUE(ServeUntil([&] { return plugin->GetEditor()->GetActiveModal(); })) << button;
        load(loaded);
        EXPECT_TRUE(ServeUntil([&] {
            Run(*plugin, sound); // so that there is a gain to measure
            return !plugin->GetEditor()->GetActiveModal();
        })) << button;
        EXPECT_EQ(Save(*plugin), loaded) << button;
    }
    load(before);
    // The undo step belongs to the settings from before the loading and must no longer have an
    // effect after it.
    GetMakersPlugin().RandomizeSettings(1, false);
    load(loaded);
    GetMakersPlugin().UndoRandomSettings();
    EXPECT_EQ(Save(*plugin), loaded);
}

TEST_F(Editor, MeasuresTheGainWhileItIsOpen)
{
    std::string before = Save(*plugin);
    Click("SetAGC");
    ASSERT_TRUE(ServeUntil([&] { return plugin->GetEditor()->GetActiveModal(); }));
    EXPECT_EQ(Save(*plugin), before); // nobody has switched on a compensation
    // The waiting cursor shows that the measurement is under way. Closing the editor in the middle
    // of it must give the cursor back, remove the dialog and leave the settings as they were.
    EXPECT_EQ(OxWindows::Get()->GetCursorOverride(), OxStdCursor::Wait);
    editor->Close();
    EXPECT_EQ(OxWindows::Get()->GetCursorOverride(), -1);
    EXPECT_FALSE(plugin->GetEditor()->GetActiveModal());
    EXPECT_EQ(Save(*plugin), before);

    OxMultiParameter& multiParameter = plugin->MultiParameters[0];
    multiParameter.Mode = OxMultiParameterMode::Banks;
    // The measurement can also be started from the banks of a multiparameter, here with the output
    // gain as its target.
    multiParameter.GetFirstTarget().AssignParameter(plugin->GetOutputGainParameter(), *plugin);
    multiParameter.GetFirstTarget().ParameterEnabled = true;
    editor->Open(window);
    // Lives until the end of the test body, so it is gone before the fixture closes the editor
    // that it was given.
    OxMultiParameterEditor banks(plugin->GetEditor(), multiParameter);
    banks.Show();
    ::Find<OxButton>(banks, "Auto-gain").Click({});
    EXPECT_TRUE(ServeUntil([&] { return plugin->IsMeasuringGain(); }));
    editor->Close();
    EXPECT_FALSE(plugin->IsMeasuringGain());
    editor->Open(window);
    // Once opened again, the editor mustn't be stuck behind a dialog of the measurement that was
    // broken off.
    EXPECT_TRUE(ServeUntil([&] { return !plugin->GetEditor()->GetActiveModal(); }));
}

TEST_F(Editor, LetsTheUserWriteToTheMaker)
{
    OxControl& window = *plugin->GetEditor();
    // The form waits for answers, so it runs in a fibre while the test goes on and gives them.
    auto contact = [&] { platform::Fibre::Run([&] { GetMakersPlugin().ShowContactForm(window); }); };
    auto confirm = [&] { // when it has been sent; until then the button cancels it
        EXPECT_TRUE(ServeUntil([&] { return Text(GetTopWindow().GetCaption()) == "Information"; }));
        Click("Button0");
    };

    contact(); // there is no server
    Click("Button0");
    EXPECT_FALSE(window.GetActiveModal());

    // One reply for the note and one for the preset, in the order in which they are sent.
    LocalServer server({"HTTP/1.0 200 OK\r\n\r\n", "HTTP/1.0 200 OK\r\n\r\n"});
    OxXMLItem configuration("Configuration");
    // Leads the plugin to the local server. It has to be saved before the form is opened again.
    configuration.SetAttribute("Server", OxFormat("127.0.0.1:{0}").Arg((int)server.port).GetString());
    configuration.SaveToFile(
        OxFile::CombinePath(OxFile::GetSystemPath(OxFile::UserData), "OxPluginConfiguration.xml"), "utf-8");
    contact();
    Click("okbutton");
    Click("Button0"); // an empty note isn't sent
    // The form is still open after the message. Clicking the field first makes the letters go
    // there.
    Click("text");
    for (char letter : {'h', 'i'})
        user.Type(letter);
    ServeAll();
    Click("okbutton");
    confirm();
    platform::Fibre::Run([&] { GetMakersPlugin().SubmitPreset(window); });
    Click("okbutton");
    confirm();
    EXPECT_FALSE(window.GetActiveModal());
    // Stops here after any earlier failure, since the lines below expect both requests to be
    // there.
    ASSERT_FALSE(HasFailure()); // else not everything was sent
    EXPECT_NE(server.GetRequests()[0].find("hi"), std::string::npos);
    EXPECT_NE(server.GetRequests()[1].find("Zarvexpresets"), std::string::npos);
}
