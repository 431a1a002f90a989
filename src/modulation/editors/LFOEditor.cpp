/*
 * Puts together the window of one modulator: a column with mode tabs and their pages, and next to
 * it the editor of the target parameters. The constructor builds everything once, and the page
 * methods that it calls fill lists of controls as they go. Actualise works on these lists,
 * bringing what is shown and what is enabled in line with the modulator, so it may run only after
 * all pages exist. Presets, random settings and paste change the modulator itself and then rely on
 * that refresh.
 */
#include "modulation/editors/LFOEditor.h"

#include "core/Format.h"
#include "core/Library.h"
#include "core/Module.h"
#include "gui/CaptionButton.h"
#include "gui/Panel.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/TabSet.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutSwitch.h"
#include "gui/presets/PresetBar.h"
#include "gui/windows/WindowSystem.h"
#include "modulation/editors/TargetEditor.h"

static constexpr int WidthWithPairs = 1138; // of the whole window

// The arrangement and the room on the screen are read once, and the pages are built for them, so a
// later change shows only in a new window. The width is scaled before it is compared: at a scale
// of 2 the pairs need 2276 pixels, and a work area of 1920 goes without. In the class, kind must
// stay declared before hasPairs, whose value is computed from it.
OxLFOEditor::OxLFOEditor(OxControl* owner, OxLFO& modulator)
    : OxWindow(owner, "ModulatorEditor" + OxString::FromInt64(modulator.Index + 1),
               OxTranslate("Modulator ") + OxString::FromInt64(modulator.Index + 1)),
      modulator(modulator), kind(modulator.Adapter.GetArrangement()),
      hasPairs(kind == OxEditorMode::Buttons && ScaleX(WidthWithPairs) <= OxGetWorkArea(owner).GetWidth())
{
    minimalClientSize.x = 300;
    SetHelp(OxGetModule()->LoadDocumentation("FModulator"));
    AddCaptionButtons();

    auto* halves = new OxLayoutHorizontal(this);
    auto* left = new OxContainer(this, "CRight");
    halves->Add(left);
    if (hasPairs)
        left->layoutRatio.x = 130;
    auto* rows = new OxLayoutVertical(left);
    modes = new OxTabSet(left, "Mode", true);
    modes->SetFont(OxStdFont::Large1);
    // With a ratio of 0 the tabs keep their own height, and the pages take what remains.
    modes->layoutRatio.y = 0;
    modes->SetHelp(
        OxTranslate("<name>Mode</name> controls how the modulator works. In <value>Normal</value> mode it is "
                    "an oscillator, in <value>Follower</value> mode it follows the level of the input, in "
                    "<value>Envelope</value> mode it creates an envelope, started by MIDI notes or by the "
                    "input, in <value>Random</value> mode it wanders at random, though in the same way with "
                    "each rendering, and in <value>Pitch</value> mode it follows the pitch of the input."));
    rows->Add(modes);
    auto* pages = new OxPanel(left, "ModePanel");
    rows->Add(pages);
    // The order matters. Tabs are added in it and the selected tab is bound to modulator.Mode, so
    // moving an entry would change which mode a tab stands for.
    constexpr struct {
        const char *name, *help;
        void (OxLFOEditor::*addContents)(OxControl& page);
    } ModePages[] = {
        {"Normal",
         "<name>Normal mode</name> makes the modulator work as a traditional low-frequency oscillator (LFO).",
         &OxLFOEditor::AddNormalPage},
        {"Follower", "<name>Follower mode</name> makes the modulator follow the input level.",
         &OxLFOEditor::AddFollowerPage},
        {"Envelope",
         "<name>Envelope mode</name> makes the modulator generate arbitrary envelopes from input MIDI or by "
         "analyzing audio input level.",
         &OxLFOEditor::AddEnvelopePage},
        {"Random", "<name>Random mode</name> makes the modulator generate pseudorandom sequence.",
         &OxLFOEditor::AddRandomPage},
        {"Pitch", "<name>Pitch mode</name> makes the modulator detect input pitch.",
         &OxLFOEditor::AddPitchPage},
    };
    auto* layout = new OxLayoutSwitch(pages);
    for (const auto& entry : ModePages) {
        auto* page = new OxContainer(pages, entry.name);
        page->SetHelp(OxTranslate(entry.help));
        layout->Add(page);
        (this->*entry.addContents)(*page);
        modes->AddTab(OxLabel(entry.name), page);
    }
    // Bound after the loop, when there is a tab for each mode that may be stored.
    modes->BindSelected(&modulator.Mode);

    targets = new OxTargetEditor<OxLFOParameter>(this, "LFOParameters", modulator,
                                                 OxTargetEditor<OxLFOParameter>::ListPlace::Above);
    targets->SetHelp(OxTranslate("<name>Parameters panel</name> configures how the modulator assigns values "
                                 "to the target parameters."));
    new OxCaptionButton(
        *targets, "RestoreWhenDisabled", OxLabel("Restore when disabled"),
        OxTranslate("<name>Restore when disabled</name> makes the modulator set its parameters back to what "
                    "they were before the modulation also when it is disabled by automation or modulation. "
                    "When you disable it yourself, it always does that."),
        &modulator.RestoreWhenDisabled);
    halves->Add(targets);
    targets->Rebuild();
    // Has to come last: it uses the tabs, the targets and the lists that the pages have filled.
    Actualise();
}

// Whatever depends on another setting is worked out here, so a control that others depend on has
// to lead to this method when it changes. The synchronization panel and the envelope mode do so
// through OnChange.
void OxLFOEditor::Actualise()
{
    for (OxEnableButton* button : switches)
        button->Actualise();
    // Frequency, speed and sync group have no effect while the modulator follows the host.
    SetControlsEnabled(freeRunning, !modulator.HostSync.Enabled);
    SetControlsEnabled(levelControlled, modulator.Envelope.EnvelopeMode == OxLFOEnvelopeMode::Audio);
    ActualiseControls(values);
    modes->Actualise();
    targets->Actualise();
}

// Caption

void OxLFOEditor::AddCaptionButtons()
{
    auto add = [this](const char* name, const OxContentDataRef& content, const char* buttonHelp,
                      void (OxLFOEditor::*onClick)(OxOnItemParams<OxCaptionButton*>*)) {
        new OxCaptionButton(*this, name, content, OxTranslate(buttonHelp), this, onClick);
    };
    add("random", OxLabel("Random"),
        "<name>Random button</name> generates random settings from existing presets. Presets and random "
        "settings leave the set of parameters that the modulator controls as it is, while copy and paste "
        "include it. Hold <control>Shift</control> to get back to the settings before.",
        &OxLFOEditor::OnRandom);
    add("ModulatorCopy", OxContentDataRef::FromStdIcon(OxStdIcon::ClipboardCopy),
        "<name><img icon=clipboardcopy> button</name> copies the modulator with its parameters to the "
        "clipboard.",
        &OxLFOEditor::OnCopy);
    add("ModulatorPaste", OxContentDataRef::FromStdIcon(OxStdIcon::ClipboardPaste),
        "<name><img icon=clipboardpaste> button</name> replaces the modulator by the one in the clipboard.",
        &OxLFOEditor::OnPaste);
    OxCreatePresetBar(*this, modulator.Presets);
    // Loading a preset changes the modulator without going through the controls, so they have to
    // be read again.
    modulator.Presets.presetLoaded.AddHandler(this, &OxLFOEditor::OnChange);

    // Unlike the buttons above, these are bound to a state and need no handler.
    auto addAutomation = [this](const char* name, const char* text, const char* buttonHelp,
                                OxRelaxed<bool>& state) {
        new OxCaptionButton(*this, name, OxContentDataRef::FromLabel(text), OxTranslate(buttonHelp), &state);
    };
    addAutomation("AutomationR", " R ",
                  "<name>R button</name> enables automation reading: what the W button has recorded moves "
                  "the parameters in place of the modulator. The results may differ slightly from those of "
                  "the modulator itself.",
                  modulator.AutomationR);
    addAutomation("AutomationW", " W ",
                  "<name>W button</name> enables automation writing: the value of the modulator is recorded "
                  "as automation.",
                  modulator.AutomationW);
}

// A plain click keeps the current settings and then randomizes, and a Shift-click brings the kept
// ones back.
void OxLFOEditor::OnRandom(OxOnItemParams<OxCaptionButton*>*)
{
    if (GetKeyState() & OxSystemEvent::Shift) {
        // The kept settings belong to one slot. If they were taken in slot 2 and slot 3 is
        // current, nothing happens, and they remain for a return to slot 2. After use the slot
        // becomes -1, so a second Shift-click finds nothing to restore.
        if (randomUndoSlot != modulator.Adapter.GetSlotNumber())
            return;
        randomUndoSlot = -1;
        modulator.Load({false, beforeRandom}, false, false);
        return Actualise();
    }
    // Each click starts from an empty item, so only the settings from just before the last random
    // click can be restored.
    beforeRandom.Clear();
    {
        // The block limits the lock to the storing. It is released before the settings are
        // randomized.
        OxLocker locker(modulator.Adapter.GetStateLock());
        modulator.Store({true, beforeRandom}, false, false);
    }
    randomUndoSlot = modulator.Adapter.GetSlotNumber();
    OxRandomizeFromPresets(modulator.Presets, *this);
}

void OxLFOEditor::OnPaste(OxOnItemParams<OxCaptionButton*>*)
{
    // Pasting also exchanges the set of controlled parameters, which the target editor shows. The
    // paste therefore runs inside ReplaceTargets, while presets, which leave that set alone, need
    // only Actualise.
    targets->ReplaceTargets([this] { modulator.PasteFromClipboard(); });
    Actualise();
}
