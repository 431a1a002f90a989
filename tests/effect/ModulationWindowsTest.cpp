/*
 * Opens the windows for modulators, multi-parameters and MIDI controllers on a virtual display and
 * compares their controls with the plug-in's settings, in both directions. The fixture creates a
 * plug-in with its main editor. Open, Click, ClickCaption and Learn each let the event processor
 * run before they return, so that a test sees the finished result. Code that changes settings
 * directly has to call Actualise or run the events itself before it looks at a control.
 */
#include "effect/WholePlugin.h"
#include "gui/CaptionButton.h"
#include "gui/controls/Button.h"
#include "gui/controls/ControlValue.h"
#include "gui/lists/ListBox.h"
#include "modulation/editors/ControllerEditor.h"
#include "modulation/editors/LFOEditor.h"
#include "modulation/editors/MultiParameterEditor.h"
#include "platform/Fibre.h"
#include "plugin/AudioPluginAdapter.h"
#include "support/Find.h"
#include "support/Serving.h"

#include <atomic>
#include <thread>

namespace {
class Windows : public Plugin {
protected:
    Windows()
    {
        // The display comes first, since the editor is created on it. This is why the plug-in is
        // made here and not by an initializer at its declaration.
        VirtualDisplay::Get();
        plugin = Create();
        plugin->CreateEditor();
    }
    ~Windows() override { plugin.reset(); }

    // Creates and shows a window for the given modulator, multi-parameter or plug-in and handles
    // the pending events. The caller owns the window, and it closes when the pointer is dropped.
    // The owner is held by reference and has to outlive it.
    template <class Window, class Owner>
    std::unique_ptr<Window> Open(Owner& owner)
    {
        auto window = std::make_unique<Window>(plugin->GetEditor(), owner);
        window->Show();
        OxGetEventProcessor().Run();
        return window;
    }
    static void Click(OxControl& window, const char* id)
    {
        Find<OxButton>(window, id).Click({});
        OxGetEventProcessor().Run();
    }
    // Caption buttons are looked up by name in the window's own list, and their handler is called
    // directly. A name that matches none clicks nothing, so the caller has to check for an effect.
    static void ClickCaption(OxControl& window, const char* name)
    {
        for (OxCaptionButton* button : window.captionButtonList)
            if (Text(button->name) == name)
                button->OnItem.Call({{nullptr, &window}, button});
        OxGetEventProcessor().Run();
    }
    // Teaches the owner its targets as a user would by moving controls: every parameter is sent at
    // 0.2 and then at 0.6. Two positions make an interval, so the target gets a minimum and a
    // maximum, and each parameter becomes one target in the given order.
    template <class Owner>
    void Learn(Owner& owner, std::initializer_list<const char*> parameters)
    {
        owner.StartLearn(true);
        for (const char* parameter : parameters)
            for (double position : {0.2, 0.6})
                plugin->SendAutomation(plugin->FindParameterIndexByID(parameter), position);
        owner.FinishLearn();
        OxGetEventProcessor().Run();
    }

    std::unique_ptr<Adapter> plugin;
};
} // namespace

TEST_F(Windows, LookingChangesNothing)
{
    // Gives one modulator two targets with intervals, so that its window has more than default
    // values to show.
    Learn(plugin->Modulators[1], {"Dry/wet", "Gain"});
    std::string before = Save(*plugin);
    // The returned window is dropped at once, so each closes before the next one opens.
    for (OxLFO& modulator : plugin->Modulators)
        Open<OxLFOEditor>(modulator);
    for (OxMultiParameter& multiParameter : plugin->MultiParameters)
        Open<OxMultiParameterEditor>(multiParameter);
    Open<OxControllerEditor>(*plugin);
    EXPECT_EQ(Save(*plugin), before);
}

// Value buttons stand in pairs only where the window has room for them.
TEST_F(Windows, ModulatorsFitOnNarrowScreens)
{
    int room = 1600;
    for (bool hasPairs : {true, false}) {
        VirtualDisplay::Get().SetWorkArea(room, 1600);
        auto window = Open<OxLFOEditor>(plugin->Modulators[0]);
        EXPECT_LE(window->GetCurrentSize().x, room);
        // Controls of a pair share a row, so equal heights of Shape and EnvelopeDepth tell that
        // the window is laid out in pairs.
        int shape = Find<OxControl>(*window, "Shape").GetWindowPosition().y;
        EXPECT_EQ(shape == Find<OxControl>(*window, "EnvelopeDepth").GetWindowPosition().y, hasPairs);
        // The second pass gets one pixel less than the first window took. If that was 900 wide,
        // there is room for 899 now, and the pairs have to be given up.
        room = window->GetCurrentSize().x - 1; // just too little
    }
}

TEST_F(Windows, TargetsAreRemovedAndPutBackWhereTheyWere)
{
    OxLFO& modulator = plugin->Modulators[0];
    Set(*plugin, "Dry/wet", 0.75);
    Learn(modulator, {"Dry/wet", "Gain"});
    ASSERT_EQ(modulator.Targets.GetCount(), 2);
    // Remembers 0.75 as the value to put back. Without this call there would be no running
    // modulator to simulate, and the 0.1 set below would count as the user's own.
    modulator.BackupTargetValues(); // it starts to run
    auto window = Open<OxLFOEditor>(modulator);
    auto& list = Find<OxStringListBox>(*window, "List");
    Set(*plugin, "Dry/wet", 0.1); // as the modulator does

    Click(*window, "delete"); // the first one
    EXPECT_EQ(Get(*plugin, "Dry/wet"), 0.75);
    ASSERT_EQ(modulator.Targets.GetCount(), 1);
    // Gain has moved up from the second place, in the modulator as well as in the list.
    EXPECT_EQ(Text(modulator.GetFirstTarget().ParameterName), "Gain");
    EXPECT_EQ(list.GetCount(), 1);
    EXPECT_EQ(Text(list.GetItem(0)->text), "Gain");
}

TEST_F(Windows, TargetsThatAreChosenAreOnAndTheHostHearsOfNewOnes)
{
    struct : OxAudioPluginAdapter {
        void SendAutomation(int, double) override {}
        void GenerateMIDIEvent(int, const uint8_t*) override {}
        void SendAllValues() override { told++; }
        int told = 0;
    } host;
    plugin->SetAdapter(&host);
    auto choose = [&](OxLFOEditor& window, const char* button) {
        // The click does not return until the dialog closes, so it runs in a fibre of its own.
        // Meanwhile the code below presses the dialog's button, and ServeAll lets the waiting
        // fibre come to its end.
        platform::Fibre::Run([&] { Click(window, button); }); // waits for a dialog
        Click(*window.GetActiveModal(), "okbutton");
        ServeAll();
    };
    auto first = Open<OxLFOEditor>(plugin->Modulators[0]), second = Open<OxLFOEditor>(plugin->Modulators[1]);
    choose(*first, "Parameter");
    EXPECT_TRUE(plugin->Modulators[0].GetFirstTarget().ParameterEnabled);
    choose(*second, "add");
    EXPECT_TRUE(plugin->Modulators[1].GetFirstTarget().ParameterEnabled);
    // Two parameters have been chosen, but only one message may have gone out. From here on each
    // added and each deleted target sends one more.
    EXPECT_EQ(host.told, 1);
    choose(*second, "add");
    EXPECT_EQ(host.told, 2);
    Click(*second, "delete");
    EXPECT_EQ(host.told, 3);
    // The plug-in outlives the local host and must not keep a pointer to it.
    plugin->SetAdapter(nullptr);
}

TEST_F(Windows, ATargetCanHaveTheRangeOfTheFirstOne)
{
    OxLFO& modulator = plugin->Modulators[0];
    Learn(modulator, {"Dry/wet", "Gain"});
    auto window = Open<OxLFOEditor>(modulator);
    auto isEnabled = [&](const char* id) { return Find<OxControlValue>(*window, id).IsEnabled(); };
    EXPECT_TRUE(isEnabled("MaxValue")); // learned intervals
    EXPECT_FALSE(isEnabled("Depth"));
    // The first target is selected, and it has no other range to take over.
    EXPECT_FALSE(Find<OxControl>(*window, "UseFirstRange").IsEnabled());

    // Set before the target is selected, so the window finds it when it fills its controls. The
    // second target's own range then has no effect, and all four of its controls have to be
    // disabled.
    modulator.Targets[1]->UseFirstRange = true;
    Find<OxStringListBox>(*window, "List").SetSelected(1, true);
    OxGetEventProcessor().Run();
    EXPECT_TRUE(Find<OxControl>(*window, "UseFirstRange").IsEnabled());
    for (const char* id : {"RangeMode", "Value", "MaxValue", "Depth"})
        EXPECT_FALSE(isEnabled(id)) << id;
}

TEST_F(Windows, SettingsThatOthersChangeAreShown)
{
    OxLFO& modulator = plugin->Modulators[0];
    auto window = Open<OxLFOEditor>(modulator);
    auto& reset = Find<OxControl>(*window, "MIDIResetEditor");
    EXPECT_FALSE(reset.Is(OxControlFlag::ChildrenEnabled));
    // The qualified name picks the member of this base class. The fields are changed behind the
    // window's back, so only Actualise can bring them to the controls.
    modulator.OxMIDIResetProcessor::ResetEnabled = true;
    modulator.MinNote = 33;
    window->Actualise();
    EXPECT_TRUE(reset.Is(OxControlFlag::ChildrenEnabled));
    EXPECT_EQ(Text(Find<OxControlValue>(reset, "MinNote").GetContent().GetText()), "33");

    // The main editor gets no Actualise here: it has to hear of this change by itself through the
    // events.
    plugin->Modulators.SetEnabled(false);
    OxGetEventProcessor().Run();
    EXPECT_FALSE(Find<OxControl>(*plugin->GetEditor(), "enable0").IsEnabled());

    auto settings = Open<OxControllerEditor>(*plugin);
    auto& controllers = Find<OxControl>(*settings, "Controllers");
    plugin->Controllers.ControllersEnabled = true;
    plugin->Controllers.Controllers[0].ParameterIndex = plugin->FindParameterIndexByID("Gain");
    settings->Actualise();
    EXPECT_TRUE(controllers.Is(OxControlFlag::ChildrenEnabled));
    EXPECT_EQ(Text(Find<OxButton>(controllers, "Parameter").GetContent().GetText()), "Gain");
}

TEST_F(Windows, ParametersMayChangeWhileAModulatorIsShown)
{
    OxLFO& modulator = plugin->Modulators[0];
    Learn(modulator, {"Dry/wet", "Gain"});
    // Two windows show the same modulator and the older one closes first. Its end must not take
    // away what the newer one relies on.
    auto replaced = Open<OxLFOEditor>(modulator), window = Open<OxLFOEditor>(modulator);
    replaced.reset();
    auto& list = Find<OxStringListBox>(*window, "List");
    list.SetSelected(1, true);
    OxGetEventProcessor().Run();
    OxLFOParameter* shown = modulator.Targets[1];
    // The target leaves the list while the window still shows it. Reading it through the old
    // pointer afterwards works only if it is kept alive for the window.
    modulator.RemoveTarget(1);
    window->Actualise(); // still shows it
    EXPECT_EQ(Text(shown->ParameterName), "Gain");
}

TEST_F(Windows, ParametersThatAreGoneKeepTheirNames)
{
    OxLFOParameter& target = plugin->Modulators[0].GetFirstTarget();
    target.ParameterName = "Xyzzy";
    target.ParameterIndex = plugin->FindParameterIndexCompatible("Xyzzy");
    plugin->Controllers.Controllers[0].AssignParameter("Xyzzy", *plugin);
    auto modulator = Open<OxLFOEditor>(plugin->Modulators[0]);
    auto controllers = Open<OxControllerEditor>(*plugin);
    // The casts give both pointers one type, which the braced list needs.
    for (OxControl* window : {(OxControl*)modulator.get(), (OxControl*)controllers.get()})
        EXPECT_EQ(Text(Find<OxButton>(*window, "Parameter").GetContent().GetText()), "Xyzzy");
}

TEST_F(Windows, BanksAreSortedAndLoaded)
{
    OxMultiParameter& multiParameter = plugin->MultiParameters[0];
    Learn(multiParameter, {"Dry/wet", "Gain"});
    multiParameter.Mode = OxMultiParameterMode::Banks;
    // The second target's values number the banks 1 to 4. The first target's values are 0.5, 0.1,
    // 0.9 and 0.3, so sorting upwards by them takes banks 2, 4, 1, 3, and "2413" shows that the
    // second target moved along.
    constexpr float First[] = {0.5f, 0.1f, 0.9f, 0.3f}, Second[] = {0.1f, 0.2f, 0.3f, 0.4f};
    std::copy_n(First, 4, multiParameter.Targets[0]->Banks);
    std::copy_n(Second, 4, multiParameter.Targets[1]->Banks);
    auto window = Open<OxMultiParameterEditor>(multiParameter);
    // Rounds, since ten times a float such as 0.3f need not be a whole number, and cutting it off
    // could give the digit below.
    auto order = [&] {
        std::string text;
        for (int bank = 0; bank < 4; bank++)
            text += char('0' + (int)std::lround(10 * multiParameter.Targets[1]->Banks[bank]));
        return text;
    };
    Click(*window, "SortUp");
    EXPECT_EQ(order(), "2413");
    Click(*window, "SortDown");
    EXPECT_EQ(order(), "3142");
    Click(*window, "Reverse");
    EXPECT_EQ(order(), "2413");
    Click(Find<OxControl>(*window, "3"), "Load");
    auto& button = Find<OxControl>(*plugin->GetEditor(), "multiparam0");
    OxControl* slider = Find<OxControl>(button, "Editors").GetChildren()[0];
    EXPECT_EQ(Text(static_cast<OxControlValue*>(slider)->GetContent().GetText()), "3.00");
}

TEST_F(Windows, ControllersLearnWhatIsTouched)
{
    auto window = Open<OxControllerEditor>(*plugin);
    OxController* records = plugin->Controllers.Controllers;
    // No record is selected yet, so the message must not end up in the first one.
    window->LearnController(2, 7); // nobody listens
    EXPECT_EQ(records[0].Channel, 0);
    window->SelectController(3, true);
    window->LearnController(2, 7);
    EXPECT_EQ(records[3].Channel, 2);
    EXPECT_EQ(records[3].Controller, 7);
    EXPECT_EQ(records[0].Channel, 0);
}

TEST_F(Windows, LoadedSettingsTakeOpenWindowsAlong)
{
    for (const char* button : {"lfo0", "lfo1", "multiparam0"})
        Click(*plugin->GetEditor(), button);
    Learn(plugin->MultiParameters[1], {"Dry/wet", "Gain"});
    plugin->ShowMIDISettings();
    std::string state = Save(*plugin);
    // The second load meets whatever the first one has made of the open windows.
    for (int i = 0; i < 2; i++) {
        OxLoadPluginState(*plugin, state.data(), (int)state.size());
        OxGetEventProcessor().Run();
    }
    Click(*plugin->GetEditor(), "lfo0"); // opens again
    EXPECT_EQ(Save(*plugin), state);
}

TEST_F(Windows, PastingReplacesTheTargets)
{
    Learn(plugin->Modulators[0], {"Dry/wet", "Gain"});
    plugin->Modulators[0].CopyToClipboard();
    Learn(plugin->Modulators[1], {"Saturation"});
    auto window = Open<OxLFOEditor>(plugin->Modulators[1]);
    ClickCaption(*window, "ModulatorPaste");
    // Two and not three: Saturation, learned before, has to go. The open window's list has to
    // follow as well.
    EXPECT_EQ(plugin->Modulators[1].Targets.GetCount(), 2);
    EXPECT_EQ(Find<OxStringListBox>(*window, "List").GetCount(), 2);
}

TEST_F(Windows, RandomModulatorsAreUndoneAfterAPreset)
{
    constexpr double Rate = 0.37; // no preset's
    OxLFO& modulator = plugin->Modulators[0];
    modulator.Frequency.Float.Value = Rate;
    auto window = Open<OxLFOEditor>(modulator);
    ClickCaption(*window, "random");
    modulator.Presets.LoadPresetByOffset(window.get(), 1);
    // Makes sure that the preset really replaced the rate. Otherwise the last check would prove
    // nothing about undoing.
    EXPECT_NE(modulator.Frequency.Float.Value, Rate);
    // With Shift the same button undoes. It has to reach back beyond the preset, to the settings
    // before the first click.
    VirtualDisplay::Get().Hold(VirtualDisplay::Key::Shift);
    ClickCaption(*window, "random");
    // The display is shared between tests, so a key left down would change later clicks.
    VirtualDisplay::Get().Hold(VirtualDisplay::Key::Shift, false);
    EXPECT_EQ(modulator.Frequency.Float.Value, Rate);
}

// A host that has waited in vain for the windows loads a state all the same.
TEST_F(Windows, TargetsMayBeReplacedWhileTheyAreShown)
{
    OxMultiParameter& multiParameter = plugin->MultiParameters[0];
    multiParameter.Mode = OxMultiParameterMode::Banks;
    OxXMLItem few, many;
    Learn(multiParameter, {"Gain"});
    plugin->StoreSettings({true, few});
    Learn(multiParameter,
          {"Gain", "Dry/wet", "Filter 1 - Drive", "Filter 2 - Drive", "Filter 1 - Frequency"});
    plugin->StoreSettings({true, many});
    // Built directly and never shown; Rebuild is called by hand below, at the same time as the
    // loads.
    OxMultiParameterEditor window(plugin->GetEditor(), multiParameter);
    auto& targets = Find<OxTargetEditor<OxMultiParameterParameter>>(window, "MultiParamParameters");
    std::atomic<bool> done = false;
    // The loads run in a thread of their own, against the rebuilding below. They alternate between
    // five targets and one, so the list keeps growing and shrinking. The last pass has i = 999,
    // which is odd, and so ends with the single target that the final check expects.
    std::thread loader([&] {
        for (int i = 0; i < 1000; i++)
            plugin->StoreSettings({false, i % 2 ? few : many});
        done = true;
    });
    int value = plugin->FindParameterIndexByID("MultiParameter 1 - Value");
    while (!done) {
        targets.Rebuild();
        plugin->ParseParameterValueName(value, "1"); // as the first target reads it
    }
    loader.join();
    targets.Rebuild();
    EXPECT_EQ(Find<OxStringListBox>(targets, "List").GetCount(), 1);
}
