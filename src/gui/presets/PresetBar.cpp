/*
 * Puts buttons into the caption of a control and connects them with a preset manager. Each button
 * is a PresetButton, which holds the manager and a plain function, and runs that function inside
 * OxReportErrors when clicked. Loading goes through Load, which drops an error whose message has
 * been told before and passes a new one on to the click handler.
 */
#include "gui/presets/PresetBar.h"

#include "core/Format.h"
#include "gui/CaptionButton.h"
#include "gui/Control.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/presets/PresetMenu.h"
#include "gui/presets/PresetWindow.h"
#include "presets/PresetManagerBase.h"

namespace {

// A caption button that is its own click target. Action is a plain function pointer, so named
// functions and lambdas without captures can be given.
class PresetButton : public OxCaptionButton {
public:
    using Action = void (*)(OxPresetManagerBase& presets, OxControl& control);

    // The base class receives the address of this object before presets and action are set, so
    // OnClick must not run until construction has finished.
    PresetButton(OxControl& control, OxPresetManagerBase& presets, const char* name,
                 const OxContentDataRef& content, const char* help, Action action)
        : OxCaptionButton(control, name, content, OxTranslate(help), this, &PresetButton::OnClick),
          presets(presets), action(action)
    {
    }

private:
    void OnClick(OxOnItemParams<OxCaptionButton*>* params)
    {
        // The sender is the control with the caption, not the button. It serves as the place to
        // report errors and as the argument of the action.
        auto* control = static_cast<OxControl*>(params->sender);
        OxReportErrors(control, [&] { action(presets, *control); });
    }

    // Held by reference, so the manager must outlive the button.
    OxPresetManagerBase& presets;
    Action action;
};

// A negative offset goes back and a positive one goes forward: the bar uses -1 and 1.
void Load(OxPresetManagerBase& presets, OxControl& control, int offset) // 0 for a random one
{
    try {
        offset ? presets.LoadPresetByOffset(&control, offset) : presets.LoadRandomPreset(&control);
    } catch (const OxException& exception) {
        // The told messages are kept in the manager, so its buttons share them. If two clicks fail
        // with the same text, the first adds it and throws on, and the second ends here in
        // silence.
        if (presets.toldDamages.IndexOf(exception.message) >= 0)
            return;
        presets.toldDamages.Add(exception.message);
        throw;
    }
}

void ShowPresets(OxPresetManagerBase& presets, OxControl& control)
{
    // Ctrl is looked at when the click is handled, and an offset of 0 then chooses a random
    // preset.
    if (control.GetKeyState() & OxSystemEvent::Ctrl)
        Load(presets, control, 0);
    else
        OxPresetWindow::Open(presets, control);
}

// OxShowPresetMenu has two more parameters with defaults, so its address does not fit Action. This
// function supplies them.
void ShowMenu(OxPresetManagerBase& presets, OxControl& control)
{
    OxShowPresetMenu(presets, control);
}

} // namespace

OxCaptionButton& OxCreatePresetBar(OxControl& control, OxPresetManagerBase& presets, bool showsText,
                                   bool opensMenu)
{
    auto* button = new PresetButton(
        control, presets, "presetbutton",
        showsText ? OxContentDataRef::FromTextAndIcon(OxTranslate("Presets"), OxStdIcon::Process)
                  : OxContentDataRef::FromStdIcon(OxStdIcon::Process),
        "<name>Presets button</name> displays a window where you can load and manage "
        "available presets. Hold <control>Ctrl</control> to load a random preset instead.",
        opensMenu ? ShowMenu : ShowPresets);
    new PresetButton(control, presets, "presetprevious", OxContentDataRef::FromStdIcon(OxStdIcon::Left),
                     "<name><img icon=left> button</name> loads previous preset.",
                     [](OxPresetManagerBase& presets, OxControl& control) { Load(presets, control, -1); });
    auto* next =
        new PresetButton(control, presets, "presetnext", OxContentDataRef::FromStdIcon(OxStdIcon::Right),
                         "<name><img icon=right> button</name> loads next preset.",
                         [](OxPresetManagerBase& presets, OxControl& control) { Load(presets, control, 1); });
    next->separated = true;
    return *button;
}

void OxRandomizeFromPresets(OxPresetManagerBase& presets, OxControl& control)
{
    // False is not an error but the sign that there are too few presets to mix, so the user gets
    // information instead of an error message.
    if (!presets.RandomizeUsingPresets())
        OxShowInformation(OxTranslate("Random settings are mixed from presets. Store at least two first."),
                          &control);
}

void OxCreateRandomPresetButton(OxControl& control, OxPresetManagerBase& presets)
{
    // OxRandomizeFromPresets has the signature of Action and is passed as it is.
    auto* button =
        new PresetButton(control, presets, "Random", OxLabel("Random"),
                         "<name>Random button</name> generates random settings using existing presets.",
                         OxRandomizeFromPresets);
    button->separated = true;
}
