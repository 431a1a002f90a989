/*
 * Builds the plug-in's editor inside a control passed to Create and keeps it in step with the
 * adapter that holds the state. Create lays out the captions, the parameter panel and two rows of
 * buttons; Destroy takes them down again, and a null editor marks the time between. Changes come
 * back through Show, which takes a bit mask of the parts to refresh, and through Update, which
 * polls values left by other code. Clicks on the rows open settings windows, kept in one array
 * with the modulators first and the multiparameters from Count on.
 */
#include "modulation/editors/ModulationEditor.h"

#include "core/Format.h"
#include "core/Library.h"
#include "gui/CaptionButton.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/controls/CheckBox.h"
#include "gui/layouts/LayoutSide.h"
#include "gui/layouts/LayoutSwitch.h"
#include "gui/lists/Menu.h"
#include "gui/presets/PresetBar.h"
#include "gui/presets/PresetWindow.h"
#include "modulation/AudioEffectPluginToAudioPluginAdapter.h"
#include "modulation/editors/ControllerEditor.h"
#include "modulation/editors/LFOEditor.h"
#include "modulation/editors/MultiParameterEditor.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterControl.h"

namespace {
// The help texts stay untranslated here and pass through OxTranslate where they are attached to a
// control.
constexpr char ModulatorHelp[] =
    "<name>Modulator button</name> shows the settings of the modulator. Its check box enables or disables "
    "it. The right mouse button or the pencil opens the learning menu: after \"Learn\" or \"Clear & learn\" "
    "every parameter that you touch is associated with the modulator, with the range that you move it "
    "through, until you click the button again, which also enables the modulator.";
constexpr char ModulatorMenuHelp[] =
    "<name><img icon=pencil> button</name> opens the smart-learn menu, as does the right mouse button. While "
    "it learns, a modulator does nothing but record the parameters that you change and the interval of their "
    "values. Move the frequency of a filter from 100 Hz to 1 kHz, for example, and the modulator will sweep "
    "it between these two.";
constexpr char MultiParameterHelp[] =
    "<name>Multiparameter button</name> shows the settings of the multiparameter. The right mouse button or "
    "the pencil opens the learning menu: after \"Learn\" or \"Clear & learn\" every parameter that you touch "
    "is associated with the multiparameter, with the range that you move it through.";
constexpr char MultiParameterMenuHelp[] =
    "<name><img icon=pencil> button</name> opens the smart-learn menu, as does the right mouse button. While "
    "it learns, a multiparameter does nothing but record the parameters that you change and the interval of "
    "their values. The menu can also reorder the multiparameters, which helps to build active presets; "
    "associations between multiparameters that control others are not preserved by that.";
constexpr char PanicHelp[] =
    "<name>! button</name> resets the state of the plug-in. The host takes the latency again, and filters "
    "recover that extreme input has driven into values which stopped the playback.";

OxContentDataRef MakeText(const OxString& text, OxStdFont font = OxStdFont::Own)
{
    OxContentDataRef content = OxContentDataRef::FromLabel(text);
    content.Change().font = font;
    return content;
}

// While the modulator or multiparameter learns, a bold "REC" takes the place of its name. The
// callers set the caption again on each refresh, so the name returns once Learning is off.
OxContentDataRef MakeCaption(const OxString& name, bool learns)
{
    OxContentDataRef content = learns ? MakeText("REC", OxStdFont::Bold) : MakeText(name);
    content.Change().alignment = OxAlignment::Left;
    return content;
}
} // namespace

OxModulationEditor::OxModulationEditor(Adapter& adapter) : adapter(adapter)
{
    windowClosed.AddHandler(this, &OxModulationEditor::OnWindowClosed);
}

OxModulationEditor::~OxModulationEditor() = default;

// The order matters: the rows must exist before ShowModulators and ShowMultiParameters fill them,
// because the buttons are made with empty text and are reached through the arrays that the two
// Create...Buttons methods fill. ConnectParameters comes last, after the controls have received
// their first values.
void OxModulationEditor::Create(OxControl& newEditor)
{
    editor = &newEditor;
    OxCreatePresetBar(*editor, adapter.Presets).helpText = OxGetModule()->LoadDocumentation("FPresets");
    // The view exists only if there are active presets, so the other methods test this pointer
    // before they use it.
    if (!adapter.ActivePresets.Entries.IsEmpty())
        activePresets.Set(new OxActivePresetsView(adapter, *editor));
    CreateCaption();
    // With active presets, the whole parameter area goes into the full editor of their view;
    // otherwise it fills the editor directly.
    OxControl* parent = activePresets ? &activePresets->GetFullEditor() : editor;
    auto* container = new OxContainer(parent, "PluginParametersContainer");
    parent->SetClientControl(container);
    parameters = &adapter.CreateParameterPanel(*container);
    container->SetClientControl(parameters);
    auto* multiParameterRow = new OxContainer(container, "MultiParameters");
    (new OxLayoutBottom(container))->Add(multiParameterRow);
    CreateMultiParameterButtons(*multiParameterRow);
    auto* modulatorRow = new OxContainer(container, "LFOs");
    (new OxLayoutBottom(container))->Add(modulatorRow);
    CreateModulatorButtons(*modulatorRow);
    ShowModulators();
    ShowMultiParameters();
    if (activePresets)
        activePresets->Show();
    ConnectParameters();
}

// From here on, only what the user changes is an edit. Learning begins with this as well.
void OxModulationEditor::ConnectParameters()
{
    // The loop variable hides the member of the same name, which is the parameter panel.
    for (OxAutomationAdapter* parameters : adapter.GetAutomationAdapters())
        parameters->ConnectEditor();
}

// Takes down what Create and the window methods built, from the inside out. The settings windows
// and the controller editor go first, since they were created with the editor as their parent.
void OxModulationEditor::Destroy()
{
    for (OxOwnedPointer<OxControl>& window : windows)
        window.Release();
    controllerEditor.Release();
    // The panel may lie inside the view of the active presets, so it is destroyed before that view
    // is released.
    adapter.DestroyParameterPanel();
    activePresets.Release();
    // From here on Show and OpenControllerEditor return at once, until Create is called again.
    editor = nullptr;
    // The entries point to controls of the old editor, so they are emptied to leave no stale
    // pointers for the next Create.
    for (int i = 0; i < Count; i++) {
        modulators[i] = {};
        multiParameters[i] = {};
    }
}

// Refreshes what the mask names. Most tests pass if any of their bits is set, but the layout is
// updated only if all bits of Settings are there. Several blocks can run in one call, and without
// an editor the call does nothing.
void OxModulationEditor::Show(uint32_t parts)
{
    using enum OxModulationView::Part;
    if (!editor)
        return;
    constexpr uint32_t ShownByModulators = ModulatorEditors | ModulatorLayouts;
    // MultiParameterControls is the first of four neighbouring flags, and multiplying by 0xF
    // selects all four: a flag of 0x10, for example, would give 0xF0.
    constexpr uint32_t ShownByMultiParameters = MultiParameterEditors | 0xF * MultiParameterControls;
    // The index i runs over the windows array and the close flags alike: i = 0 is the first
    // modulator, i = Count the first multiparameter. The shift binds tighter than the &, so the
    // flag is moved before it is tested.
    for (int i = 0; i < 2 * Count; i++) {
        if (parts & CloseModulator << i)
            windows[i].Release();
        // The pointer is tested after the release above, so a window closed by this call is not
        // refreshed as well.
        if (windows[i] && parts & (i < Count ? ShownByModulators : ShownByMultiParameters))
            windows[i]->Actualise();
    }
    if (controllerEditor && parts & Controllers)
        controllerEditor->Actualise();
    if ((parts & Settings) == Settings) {
        if (activePresets)
            activePresets->Show();
        editor->UpdateLayout();
    }
    if (parts & Processing) {
        adapter.GetEffect()->InitProcessingGUI();
        if (activePresets)
            activePresets->InitProcessing();
    }
    if (parts & ModulatorButtons) // or all settings
        ConnectParameters();
    if (parts & EffectParameters) {
        parameters->ShowAll();
        adapter.GetEffect()->ShowSettings();
    }
    if (parts & (ModulatorButtons | ModulatorEditors))
        ShowModulators();
    if (parts & (MultiParameterButtons | 0xF * MultiParameterControls))
        ShowMultiParameters();
}

void OxModulationEditor::Update()
{
    // The exchange takes the value and leaves Nothing in one atomic step, so a touch is handled
    // once. There is one slot for each kind: if two touches arrive between two calls, the later
    // one counts. Without an open controller editor the value is dropped, so an old touch cannot
    // be learned when the editor opens later.
    int controller = touchedController.exchange(Nothing), note = touchedNote.exchange(Nothing);
    // Two numbers are packed into one, the second in the low byte: 263 is 0x107 and is passed on
    // as 1 and 7. Notes are packed in the same way.
    if (controllerEditor && controller != Nothing)
        controllerEditor->LearnController(controller >> 8, controller & 0xFF);
    if (controllerEditor && note != Nothing)
        controllerEditor->LearnNote(note >> 8, note & 0xFF);
    // Compares the state shown with that of the adapter, so the editor is repainted only after a
    // change. The caption button was given the address of bypass, so the assignment below also
    // changes what it displays.
    if (bypass == adapter.GetBypass())
        return;
    bypass = adapter.GetBypass();
    editor->Invalidate();
}

// Caption

void OxModulationEditor::CreateCaption()
{
    editor->SetCaption(adapter.GetName(), OxCaptionType::Normal);
    // Set before the button is created, which receives the address of this member as its state.
    bypass = adapter.GetBypass();
    new OxCaptionButton(*editor, "Bypass", MakeText(OxTranslate("Bypass")),
                        OxTranslate("<name>Bypass button</name> lets the input pass unchanged, to compare."),
                        this, &OxModulationEditor::OnBypass, &bypass);
    new OxCaptionButton(*editor, "Panic", MakeText("!", OxStdFont::Bold), OxTranslate(PanicHelp), this,
                        &OxModulationEditor::OnPanic);
}

// Relies on the button having already stored its new state in bypass, and passes it on to the
// adapter.
void OxModulationEditor::OnBypass(OxOnItemParams<OxCaptionButton*>*)
{
    adapter.EditBypass(bypass);
}

void OxModulationEditor::OnPanic(OxOnItemParams<OxCaptionButton*>*)
{
    adapter.InitProcessing();
    adapter.RestartInterpolation();
}

// Windows

template <class Window, class Container>
void OxModulationEditor::OpenWindow(Container& container)
{
    // A click during learning ends the learning and opens no window.
    if (container.Learning)
        return container.FinishLearn();
    // Modulators use the slots from 0, multiparameters those from Count, so the multiparameter
    // with index 2 has slot Count + 2. Show depends on the same order.
    constexpr int First = std::is_same_v<Container, OxLFO> ? 0 : Count;
    OxOwnedPointer<OxControl>& open = windows[First + container.Index];
    if (open)
        open->CloseWindow(); // which stores its place for the next one
    auto* window = new Window(editor, container);
    open.Set(window);
    window->OnClose.AddHandler(this, &OxModulationEditor::OnWindowClose);
    window->Show();
}

// Replaces a controller editor that is already open, and selects the row before the window
// appears.
void OxModulationEditor::OpenControllerEditor(int row, bool learn)
{
    if (!editor)
        return;
    controllerEditor.Set(new OxControllerEditor(editor, adapter));
    controllerEditor->SelectController(row, learn);
    controllerEditor->OnClose.AddHandler(this, &OxModulationEditor::OnWindowClose);
    controllerEditor->Show();
}

// Releases whatever is no longer visible instead of asking which window was closed. A window that
// has meanwhile been opened in the same slot is visible and therefore stays.
void OxModulationEditor::OnWindowClosed(OxOnNotifyParams*)
{
    if (controllerEditor && !controllerEditor->IsWindowVisible())
        controllerEditor.Release();
    for (OxOwnedPointer<OxControl>& window : windows)
        if (window && !window->IsWindowVisible())
            window.Release();
}

void OxModulationEditor::OnModulatorClick(OxOnClickParams* params)
{
    // The sender is matched with the buttons stored by CreateModulatorButtons, which gives the
    // modulator it belongs to.
    for (OxLFO& modulator : adapter.Modulators)
        if (modulators[modulator.Index].button == params->sender)
            OpenWindow<OxLFOEditor>(modulator);
}

void OxModulationEditor::OnMultiParameterClick(OxOnClickParams* params)
{
    for (OxMultiParameter& multiParameter : adapter.MultiParameters)
        if (multiParameters[multiParameter.Index].button == params->sender)
            OpenWindow<OxMultiParameterEditor>(multiParameter);
}

// Rows of buttons

// Only the first one of a row is explained.
template <class Container>
OxButton* OxModulationEditor::CreateButton(OxControl& row, const char* name, Container& container,
                                           const char* help, const char* menuHelp)
{
    // The text stays empty until ShowModulators or ShowMultiParameters sets the caption. The
    // control's name counts from 0, as in "lfo0", while the captions count from 1.
    auto* button = new OxButton(&row, name + OxString::FromInt64(container.Index), MakeText(OxString()));
    // The row must already have its layout, so the callers create one before their loop.
    row.layouts[0]->Add(button);
    auto* menu = new OxButton(button, "Menu", OxContentDataRef::FromStdIcon(OxStdIcon::Pencil));
    menu->SetButtonLook(false);
    (new OxLayoutRight(button))->Add(menu);
    button->SetHelp(OxTranslate(help));
    menu->SetHelp(OxTranslate(menuHelp));
    menu->OnClick.AddHandler<Container>(&container, &Container::OnLearnClick);
    // The right button opens the learning menu on the pencil as well as on the button around it.
    // The left button differs: on the pencil it opens that menu too, on the large button it calls
    // the handler that the caller adds.
    for (OxControl* control : {button, menu}) {
        control->OnRightClick.AddHandler<Container>(&container, &Container::OnLearnClick);
        control->Set(OxControlFlag::InHelp, container.Index == 0);
    }
    return button;
}

void OxModulationEditor::CreateModulatorButtons(OxControl& container)
{
    new OxLayoutTop(&container);
    for (OxLFO& modulator : adapter.Modulators) {
        OxButton* button = CreateButton(container, "lfo", modulator, ModulatorHelp, ModulatorMenuHelp);
        button->OnClick.AddHandler(this, &OxModulationEditor::OnModulatorClick);
        // The check box works on EnabledShadow, a copy of the switch's value that ShowModulators
        // brings up to date. OnEnabled is called when the user changes it.
        auto* enable = new OxCheckBox(button, "enable" + OxString::FromInt64(modulator.Index),
                                      MakeText(OxString()), &modulator.EnabledShadow);
        enable->layoutRatio = {0, 100};
        enable->Set(OxControlFlag::UseParentHelp);
        enable->OnNotify.AddHandler<OxLFO>(&modulator, &OxLFO::OnEnabled);
        OxBindControlToParameter(*enable, modulator.Enabled.CustomParameter);
        (new OxLayoutLeft(button))->Add(enable);
        modulators[modulator.Index] = {button, enable};
    }
    auto* more = new OxButton(&container, "LFOMenu", OxContentDataRef::FromStdIcon(OxStdIcon::Process), this,
                              &OxModulationEditor::OnModulatorsClick);
    more->layoutRatio.x = 0;
    more->SetHelp(OxTranslate("<name><img icon=process> button</name> displays additional menu containing "
                              "features for modulator presets and randomization."));
    container.layouts[0]->Add(more);
}

void OxModulationEditor::OnModulatorsClick(OxOnClickParams*)
{
    // The table is built anew at each click, so the icon of the first item shows the current
    // state. The command of an item is the id that OnModulatorsMenu compares with chosenId.
    struct {
        const char *text, *help;
        OxStdIcon icon;
        Command command;
    } const items[] = {
        {"Enable modulators", "Enables or disables the modulators.",
         adapter.Modulators.Enabled ? OxStdIcon::CheckBoxOn : OxStdIcon::CheckBoxOff, EnableModulators},
        {"Randomize", "Generates random settings for the modulators using full randomization.",
         OxStdIcon::Process, Randomize},
        {"Randomize (only enabled)", "Generates random settings, but only for enabled modulators.",
         OxStdIcon::Process, RandomizeEnabled},
        {"Presets", "Shows modulator presets.", OxStdIcon::Load, ShowPresets},
    };
    // Held in a member because the choice is read later, in OnModulatorsMenu, after this method
    // has returned.
    menu.Set(new OxMenu);
    for (const auto& item : items)
        menu->AddItem(
            new OxMenuItem(OxTranslate(item.text), OxTranslate(item.help), item.icon, item.command));
    menu->OnClose.AddHandler(this, &OxModulationEditor::OnModulatorsMenu);
    menu->ShowModalAsync(editor);
}

void OxModulationEditor::OnModulatorsMenu(OxOnNotifyParams*)
{
    // This local name hides the member array of buttons. An id that matches none of the four
    // commands changes nothing.
    OxLFOsPresetBase& modulators = adapter.Modulators;
    if (menu->chosenId == ShowPresets)
        OxPresetWindow::Open(modulators.Presets, *editor);
    else if (menu->chosenId == EnableModulators)
        modulators.SetEnabled(!modulators.Enabled);
    else if (menu->chosenId == Randomize)
        adapter.DrawSettings([](auto& plugin) { plugin.Modulators.RandomizeModulators(); }, false);
    else if (menu->chosenId == RandomizeEnabled)
        adapter.DrawSettings([](auto& plugin) { plugin.Modulators.RandomizeEnabledModulators(); }, false);
}

// Brings the row up to date with the modulators, both on creation and whenever Show asks for it.
void OxModulationEditor::ShowModulators()
{
    for (OxLFO& modulator : adapter.Modulators) {
        const ModulatorButton& shown = modulators[modulator.Index];
        // The copy has to be written before the check box is repainted, as the box displays the
        // copy.
        modulator.EnabledShadow = modulator.Enabled.Switch.Value;
        // If the modulators are disabled as a whole, their check boxes are too, but each keeps its
        // own value for when they are enabled again.
        shown.enable->SetEnabled(adapter.Modulators.Enabled);
        shown.enable->Invalidate();
        shown.button->SetContent(
            MakeCaption("Modulator " + OxString::FromInt64(modulator.Index + 1), modulator.Learning));
    }
}

// Each button gets both a slider and a toggle for the same multiparameter. They share one switch
// layout, and ShowMultiParameters decides which of them is visible, so a change of kind needs no
// new controls.
void OxModulationEditor::CreateMultiParameterButtons(OxControl& container)
{
    new OxLayoutTop(&container);
    for (OxMultiParameter& multiParameter : adapter.MultiParameters) {
        int index = multiParameter.Index;
        OxButton* button =
            CreateButton(container, "multiparam", multiParameter, MultiParameterHelp, MultiParameterMenuHelp);
        button->OnClick.AddHandler(this, &OxModulationEditor::OnMultiParameterClick);
        auto* editors = new OxContainer(button, "Editors");
        (new OxLayoutBottom(button))->Add(editors);

        bool hasLabel;
        OxControl* slider =
            OxCreateParameterControl(*editors, multiParameter.Value, OxEditorMode::Sliders, hasLabel);
        slider->layoutRatio.y = 100;
        slider->Set(OxControlFlag::UseParentHelp);
        slider->OnNotify.AddHandler(&multiParameter, &OxMultiParameter::OnKnob);
        OxBindControlToParameter(*slider, multiParameter.Value.CustomParameter);
        auto* toggle = new OxButton(editors, "switch", OxContentDataRef::FromStdIcon(OxStdIcon::Enable),
                                    &multiParameter, &OxMultiParameter::OnButton);
        toggle->switchable = true;
        toggle->Set(OxControlFlag::UseParentHelp);
        auto* layout = new OxLayoutSwitch(editors);
        layout->Add(slider);
        layout->Add(toggle);
        multiParameters[index] = {button, slider, toggle};
    }
}

void OxModulationEditor::ShowMultiParameters()
{
    for (OxMultiParameter& multiParameter : adapter.MultiParameters) {
        const MultiParameterButton& shown = multiParameters[multiParameter.Index];
        OxString name = multiParameter.Name;
        // A multiparameter without a name is called by its number, counted from 1: index 2 gives
        // "Multiparameter 3".
        if (name.IsEmpty())
            name = "Multiparameter " + OxString::FromInt64(multiParameter.Index + 1);
        shown.button->SetContent(MakeCaption(name, multiParameter.Learning));
        // The two conditions are opposites, so exactly one of the controls is shown. Both are
        // still given the current value below, so the hidden one is right if the kind changes.
        shown.slider->SetVisible(!multiParameter.IsSwitch());
        shown.toggle->SetVisible(multiParameter.IsSwitch());
        shown.slider->Actualise();
        shown.toggle->SetSwitched(multiParameter.IsOn());
    }
    // The view of the active presets displays multiparameters as well and is refreshed along with
    // the row.
    if (activePresets)
        activePresets->ShowMultiParameters();
}
