/*
 * Builds the controls that panels for note settings share and binds them to variables of the
 * caller. The constructor makes the switch and the layout that AddCheckBox fills; a derived class
 * then adds its check boxes and calls AddRange for velocities, notes, one value of its own and the
 * channel. Actualise goes on to the switch and the children.
 */
#include "plugin/editors/NoteRangeEditor.h"

#include "core/Format.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/ValueRows.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "values/UnitValues.h"
#include "values/ValueList.h"

namespace {
// T is deduced from all three arguments, which must agree, so velocities are given 1.0 and notes
// 127.
template <class Value, class T>
OxValue* MakeValue(T& variable, T maximum, T defaultValue)
{
    auto* value = new Value(&variable, 0, maximum);
    value->defaultValue = defaultValue;
    return value;
}
} // namespace

OxNoteRangeEditor::OxNoteRangeEditor(OxControl* parent, const char* id, const char* windowTitle,
                                     bool& enabled)
    : OxPanel(parent, id)
{
    if (!parent) {
        controlType = OxControlType::Window;
        CreateWindow(nullptr, OxTranslate(windowTitle));
    }
    Set(OxControlFlag::SaveChildState, false);
    enable = new OxEnableButton(*this, &enabled);
    checkBoxes = new OxLayoutTop(this);
}

void OxNoteRangeEditor::AddCheckBox(const Setting& setting, bool& state)
{
    auto* box = new OxCheckBox(this, setting.id, OxLabel(setting.label), &state);
    box->SetHelp(OxTranslate(setting.help));
    checkBoxes->Add(box);
}

OxControlValue* OxNoteRangeEditor::AddRange(OxNoteRange& range, int arrangement, const char* purpose,
                                            const Setting& setting, OxValue* value)
{
    new OxLayoutGrid(this, arrangement == OxEditorMode::Sliders ? 2 : 4);
    // Each row replaces it, so that the control of the caller's value, the last row, is returned.
    // The channel switcher below stays out of it.
    OxControlValue* control = nullptr;
    auto addRow = [&](const Setting& row, OxValue* rowValue) {
        control = OxAddValueControl(*this, arrangement, OxLabel(row.label), row.id, rowValue, true);
        // The text is translated with its {0} still in place, and the purpose, translated by
        // itself, goes in afterwards.
        control->SetHelp(OxFormat(OxTranslate(row.help)).Arg(OxTranslate(purpose)));
    };
    addRow({"MinVelocity", "Min velocity", "<name>Min velocity</name> defines the minimum velocity {0}"},
           MakeValue<OxValuePercents>(range.MinVelocity, 1.0, 0.0));
    addRow({"MaxVelocity", "Max velocity", "<name>Max velocity</name> defines the maximum velocity {0}"},
           MakeValue<OxValuePercents>(range.MaxVelocity, 1.0, 1.0));
    addRow({"MinNote", "Min note", "<name>Min note</name> defines the minimum note {0}"},
           MakeValue<OxValueNumber<int>>(range.MinNote, 127, 0));
    addRow({"MaxNote", "Max note", "<name>Max note</name> defines the maximum note {0}"},
           MakeValue<OxValueNumber<int>>(range.MaxNote, 127, 127));
    addRow(setting, value);

    if (arrangement == OxEditorMode::Knobs)
        new OxLayoutGrid(this, 2);
    // Entry 0 is "All", so the channels 1 to 16 stand at their own numbers.
    auto* channel = new OxSwitcher(
        this, "Channel",
        new OxValueList(&range.Channel, OxMIDIChannelNames, (int)std::size(OxMIDIChannelNames)), true);
    channel->SetHelp(OxTranslate("<name>Channel</name> defines the MIDI channel whose notes count."));
    AddLabeledControl(OxLabel("Channel"), channel);
    return control;
}

void OxNoteRangeEditor::Actualise()
{
    enable->Actualise();
    ActualiseControls(GetChildren());
}
