/*
 * Builds the window in which one multiparameter is named, given a mode and connected to its
 * targets. The controls at the top work on the multiparameter itself; the panel below is a Targets
 * object, a target editor that swaps the range settings for a bank editor in Banks mode. A change
 * of mode or value mode, and a paste, end in ShowMode, which rebuilds that panel, and ShowButtons,
 * which refreshes the main window. Edits of the name, the group and the information are written
 * with the adapter's state lock held.
 */
#include "modulation/editors/MultiParameterEditor.h"

#include "core/Format.h"
#include "core/Library.h"
#include "core/Module.h"
#include "gui/CaptionButton.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/Tracker.h"
#include "gui/dialogs/EditTextDialog.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterControl.h"
#include "values/ValueEnum.h"

// With banks, the range of a target plays no part.
class OxMultiParameterEditor::Targets : public OxTargetEditor<OxMultiParameterParameter> {
public:
    Targets(OxMultiParameterEditor& owner)
        : OxTargetEditor(&owner, "MultiParamParameters", owner.multiParameter, ListPlace::Beside),
          owner(owner)
    {
        SetHelp(OxTranslate("<name>Parameters panel</name> configures how the multiparameter assigns values "
                            "to the target parameters."));
    }

    void Actualise() override
    {
        OxTargetEditor::Actualise();
        // In Banks mode the base class has no value controls to refresh, because its AddSettings
        // didn't run; in the other modes banks is null.
        if (banks)
            banks->Actualise();
    }

protected:
    void AddSettings(OxControl& panel) override
    {
        // The previous bank editor was a child of the panel and went when CreateSettings deleted
        // the children, so the pointer must be dropped before anything else; the other modes leave
        // it null.
        banks = nullptr;
        if (owner.multiParameter.Mode != OxMultiParameterMode::Banks)
            return OxTargetEditor::AddSettings(panel);
        // The box points straight at the field of the selected target, which is why it has to be
        // made anew for each selection.
        auto* box =
            new OxCheckBox(&panel, "Interpolate", OxLabel("Interpolate values"), &GetTarget().Interpolate);
        box->SetHelp(OxTranslate(
            "<name>Interpolate values</name> makes the parameter glide between the banks. Without it, it "
            "takes the value of the nearest one: with 0% in the first and 100% in the second bank, a "
            "multiparameter at 30% gives 30% with interpolation and 0% without it."));
        // The base class's OnOption would not do here: it ends in EnableSettings, which reaches
        // for range controls that this mode doesn't create.
        box->OnNotify.AddHandler(&owner.multiParameter, &OxMultiParameter::OnKnob);
        (new OxLayoutTop(&panel))->Add(box);
        panel.SetClientControl(banks = new OxBankEditor(&panel, owner.multiParameter, *this));
    }

private:
    OxMultiParameterEditor& owner;
    // Owned by the settings panel; null unless the mode is Banks.
    OxBankEditor* banks = nullptr;
};

// Index counts from 0 and the names from 1, so index 0 gives the id "MultiParameterEditor1" and
// the title "Multiparameter 1".
OxMultiParameterEditor::OxMultiParameterEditor(OxControl* owner, OxMultiParameter& multiParameter)
    : OxWindow(owner, "MultiParameterEditor" + OxString::FromInt64(multiParameter.Index + 1),
               OxTranslate("Multiparameter ") + OxString::FromInt64(multiParameter.Index + 1)),
      multiParameter(multiParameter)
{
    minimalClientSize.x = 700;
    SetHelp(OxGetModule()->LoadDocumentation("FMultiParameter"));
    AddCaptionButtons();
    auto* settings = new OxContainer(this, "global");
    (new OxLayoutTop(this))->Add(settings);
    // Has to come before ShowMode, which uses the switchTime control made here.
    AddSettings(*settings);

    // A new Targets has an empty list and no settings. The Rebuild in ShowMode fills it, and needs
    // the finished object, since a base constructor can't reach the AddSettings overridden here.
    SetClientControl(targets = new Targets(*this));
    ShowMode();
}

void OxMultiParameterEditor::AddCaptionButtons()
{
    auto add = [this](const char* buttonName, OxStdIcon icon, const char* buttonHelp,
                      void (OxMultiParameterEditor::*onClick)(OxOnItemParams<OxCaptionButton*>*)) {
        new OxCaptionButton(*this, buttonName, OxContentDataRef::FromStdIcon(icon), OxTranslate(buttonHelp),
                            this, onClick);
    };
    add("Copy", OxStdIcon::ClipboardCopy,
        "<name><img icon=clipboardcopy> button</name> copies the multiparameter to the clipboard.",
        &OxMultiParameterEditor::OnCopy);
    add("Paste", OxStdIcon::ClipboardPaste,
        "<name><img icon=clipboardpaste> button</name> replaces the multiparameter by the one in the "
        "clipboard.",
        &OxMultiParameterEditor::OnPaste);
}

// The id serves as the label too. Both edits made here share OnName as their handler.
OxEdit* OxMultiParameterEditor::AddEdit(OxControl& panel, const char* editId, const char* editHelp,
                                        const OxString& text)
{
    auto* edit = new OxEdit(&panel, editId, text);
    edit->SetHelp(OxTranslate(editHelp));
    edit->OnNotify.AddHandler(this, &OxMultiParameterEditor::OnName);
    panel.AddLabeledControl(OxLabel(editId), edit);
    return edit;
}

void OxMultiParameterEditor::AddSettings(OxControl& panel)
{
    // The spans add up to rows of 4: two labels with their controls, then a label with the switch
    // time across 3, then two buttons of 2 each.
    auto* grid = new OxLayoutGrid(&panel, 4);
    name = AddEdit(panel, "Name",
                   "<name>Name</name> is shown on the multiparameter button. A multiparameter with a name "
                   "also appears among the parameters of active presets, unless the name begins with *, "
                   "which is meant for internal ones.",
                   multiParameter.Name);
    group = AddEdit(panel, "Group",
                    "<name>Group</name> can be used to put some multiparameters into the same group, which "
                    "results in placing them in the same panel on the active preset editor.",
                    multiParameter.Group);
    auto addSwitcher = [&](const char* controlId, const char* label, const char* controlHelp, OxValue* value,
                           void (OxMultiParameterEditor::*onChange)(OxOnNotifyParams*)) {
        auto* control = new OxSwitcher(&panel, controlId, value, true);
        control->SetHelp(OxTranslate(controlHelp));
        control->OnNotify.AddHandler(this, onChange);
        panel.AddLabeledControl(OxLabel(label), control);
        // Being in this list is what makes Actualise refresh the control.
        values.Add(control);
    };
    addSwitcher("Mode", "Mode",
                "<name>Mode</name> controls how the multiparameter works. <value>Normal</value> is a slider. "
                "<value>Switch</value> is a button with two states: a click moves the value from 0% to 100% "
                "over the switch time, and the next click moves it back. <value>Trigger</value> goes to 100% "
                "and returns by itself. <value>Banks</value> moves between stored settings.",
                new OxValueEnum<OxMultiParameterMode>(&multiParameter.Mode), &OxMultiParameterEditor::OnMode);
    addSwitcher("ValueMode", "Value mode",
                "<name>Value mode</name> controls how the value reads: in <value>percents</value>, or "
                "<value>by first parameter</value>, in the unit of the first parameter in the list, such as "
                "decibels when that is a gain.",
                new OxValueEnum<OxMultiParameterValueMode>(&multiParameter.ValueMode),
                &OxMultiParameterEditor::OnValueMode);
    switchTime = new OxTracker(&panel, "SwitchTime", OxCreateParameterValue(multiParameter.SwitchTime), true);
    switchTime->SetHelp(OxTranslate(
        "<name>Switch time</name> defines time needed to switch from the minimum value to the maximum one, "
        "or conversely. It is used only in <value>switch</value> and <value>trigger</value> modes."));
    OxBindControlToParameter(*switchTime, multiParameter.SwitchTime.CustomParameter);
    panel.AddLabeledControl(OxLabel("Switch time"), switchTime);
    grid->SetSpan(switchTime, 3);
    values.Add(switchTime);

    auto addButton = [&](const char* buttonId, const char* text, const char* buttonHelp,
                         void (OxMultiParameterEditor::*onClick)(OxOnClickParams*)) {
        auto* button = new OxButton(&panel, buttonId, OxLabel(text), this, onClick);
        button->SetHelp(OxTranslate(buttonHelp));
        grid->AddFromXml(button);
        grid->SetSpan(button, 2);
    };
    addButton("SetDefault", "Set current value as default",
              "<name>Set current value as default</name> stores current value as default one for the "
              "multiparameter.",
              &OxMultiParameterEditor::OnSetDefault);
    addButton("Info", "Edit information about the multiparameter",
              "<name>Edit information about the multiparameter</name> lets you write the help that the knob "
              "of the multiparameter shows among active presets.",
              &OxMultiParameterEditor::OnEditInfo);
}

void OxMultiParameterEditor::Actualise()
{
    // The name and group edits are not in the list, so a refresh leaves alone what the user is
    // typing; OnPaste sets them by hand.
    ActualiseControls(values);
    targets->Actualise();
}

// Follows a change of Mode. Rebuilding the targets, rather than refreshing them, is what makes
// Targets::AddSettings choose again between ranges and banks.
void OxMultiParameterEditor::ShowMode()
{
    switchTime->SetEnabled(multiParameter.IsSwitch());
    targets->Rebuild();
}

void OxMultiParameterEditor::ShowButtons()
{
    multiParameter.Adapter.RefreshView(OxModulationView::MultiParameterButtons);
}

void OxMultiParameterEditor::OnPaste(OxOnItemParams<OxCaptionButton*>*)
{
    // The paste replaces the targets to which the panel's controls are bound, so ReplaceTargets
    // deletes those controls first and rebuilds the panel afterwards. The lines below then bring
    // the rest of the window in step with whatever the multiparameter holds.
    targets->ReplaceTargets([this] { multiParameter.PasteFromClipboard(); });
    name->SetText(multiParameter.Name);
    group->SetText(multiParameter.Group);
    ActualiseControls(values);
    ShowMode();
    ShowButtons();
}

// Serves both edits and stores both texts, whichever of them has changed. The lock covers just the
// two strings and is released before the main window is refreshed.
void OxMultiParameterEditor::OnName(OxOnNotifyParams*)
{
    {
        OxLocker locker(multiParameter.Adapter.GetStateLock());
        multiParameter.Name = name->GetText();
        multiParameter.Group = group->GetText();
    }
    ShowButtons();
}

void OxMultiParameterEditor::OnMode(OxOnNotifyParams* params)
{
    {
        OxLocker locker(multiParameter.Adapter.GetStateLock());
        // This step is what sets a change of Mode apart from one of ValueMode; what follows is the
        // same for both.
        multiParameter.AcceptValue();
    }
    OnValueMode(params);
}

void OxMultiParameterEditor::OnValueMode(OxOnNotifyParams*)
{
    ShowMode();
    ShowButtons();
}

void OxMultiParameterEditor::OnSetDefault(OxOnClickParams*)
{
    // With the value at 0.3, the default becomes 0.3 and the value itself stays.
    multiParameter.Value.Float.Default = multiParameter.Value.Float.Value;
}

void OxMultiParameterEditor::OnEditInfo(OxOnClickParams*)
{
    OxEditOptions options;
    options.multiLine = true;
    // The dialog works on a copy, so cancelling leaves Info as it was, and the state lock is taken
    // only after the dialog has closed instead of being held while the user types.
    OxString text = multiParameter.Info;
    if (!OxAskText(OxTranslate("Specify multiparameter information"), text, this, OxString(), options))
        return;
    OxLocker locker(multiParameter.Adapter.GetStateLock());
    multiParameter.Info = text;
}
