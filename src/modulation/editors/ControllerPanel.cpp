/*
 * Builds a panel that lists the records of one kind and edits the selected one. The template holds
 * what both kinds share, and overloads on the type of the record choose the source and the values
 * that differ. The controls get pointers into the record itself, so an edit needs no step that
 * copies it back. Whenever the selection or the controlled parameter changes, the controls are
 * deleted and built again for the record that is then selected. Flags kept per row, not per
 * control, decide which records take an incoming MIDI source, so listening goes on when another
 * row is selected.
 */
#include "modulation/editors/ControllerPanel.h"

#include "core/Format.h"
#include "gui/CaptionButton.h"
#include "gui/controls/Button.h"
#include "gui/controls/CheckBox.h"
#include "gui/controls/EnableButton.h"
#include "gui/controls/Switcher.h"
#include "gui/controls/Tracker.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/layouts/LayoutSide.h"
#include "modulation/Settings.h"
#include "plugin/editors/NoteRangeEditor.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/editors/ParameterSelector.h"
#include "plugin/parameters/ParameterBaseCustom.h"
#include "values/UnitValues.h"
#include "values/ValueEnum.h"
#include "values/ValueList.h"

namespace {
// Writes the index and the ID of the same parameter under one hold of the state lock, so code that
// takes this lock can't meet a new index with an old ID.
template <class Record>
void AssignParameter(Record& record, int index, OxAudioPlugin& plugin)
{
    OxLocker locker(plugin.GetStateLock());
    record.ParameterIndex = index;
    record.ParameterName = plugin.GetParameterID(index);
}

// The two overloads give Learn one way to write the source, whichever kind of record it handles.
OxRelaxed<int>& GetSource(OxController& record)
{
    return record.Controller;
}

OxRelaxed<int>& GetSource(OxNoteController& record)
{
    return record.Note;
}
} // namespace

// A row keeps no copy of what it shows. It asks the record at each call, which is why invalidating
// the list is enough after a record has changed. The records must outlive the list.
template <class Record>
class OxControllerPanel<Record>::Row : public OxListItem {
public:
    Row(Record& record, OxAudioPlugin& plugin) : record(record), plugin(plugin) {}

    OxContentDataRef GetContent() override
    {
        return OxContentDataRef::FromLabel(
            OxGetShownParameter(plugin, record.ParameterName, record.ParameterIndex));
    }
    OxCheckBoxState GetCheck() override
    {
        return record.Enabled.Switch.Value ? OxCheckBoxState::On : OxCheckBoxState::Off;
    }
    void SetCheck(OxCheckBoxState state) override
    {
        // An empty name means that no parameter has been assigned yet. The one at the current
        // index is then made definite before the switch changes, and this happens for switching
        // off as well as for switching on.
        if (record.ParameterName.IsEmpty())
            AssignParameter(record, record.ParameterIndex, plugin);
        // Any state other than Off counts as on.
        record.Enabled.Switch.Value = state != OxCheckBoxState::Off;
        // Comes after the assignment, so whoever is told about the edit finds the new value.
        OxReportEdit(record.Enabled);
    }

private:
    Record& record;
    OxAudioPlugin& plugin;
};

template <class Record>
OxControllerPanel<Record>::OxControllerPanel(OxControl* parent, const char* id, const char* caption,
                                             OxAudioPlugin& plugin, Record (&records)[OxControllers::Count],
                                             bool& isEnabled, const OxStringList& sourceNames)
    : OxPanel(parent, id, caption, OxCaptionType::Normal), plugin(plugin), records(records),
      sourceNames(sourceNames)
{
    enable = new OxEnableButton(*this, &isEnabled);
    list = new OxListBoxT<Row>(this, id);
    list->minimalClientSize.x = 150;
    list->itemChecks = true;
    list->SetHelp(
        OxTranslate("<name>List</name> holds the controlled parameters. A box switches one on or off."));
    list->OnChange.AddHandler(this, &OxControllerPanel::OnSelect);
    // One row for each record, in the order of the array: the number of a row serves as the index
    // into both records and learns.
    for (Record& record : records)
        list->AddItem(new Row(record, plugin));
    (new OxLayoutLeft(this))->Add(list);
    settings = new OxContainer(this, "Settings");
    SetClientControl(settings);
    // Needs the rows to be there, because it reads the selected item and the record that belongs
    // to it.
    CreateSettings();
}

template <class Record>
void OxControllerPanel<Record>::Select(int row, bool learn)
{
    // Set before the settings are made, so the Learn button that they contain starts with the new
    // state.
    learns[row] = learn;
    list->SetSelected(row);
    // Called here in any case, so the result doesn't depend on whether SetSelected reports a
    // change, for instance when the row was selected already.
    CreateSettings();
}

template <class Record>
void OxControllerPanel<Record>::Learn(int channel, int source)
{
    // Goes through all rows, not just the selected one. If rows 0 and 3 listen, channel and source
    // go to both. The flags stay set, so the next call overwrites the same records until their
    // Learn is switched off.
    for (int i = 0; i < OxControllers::Count; i++) {
        if (!learns[i])
            continue;
        records[i].Channel = channel;
        GetSource(records[i]) = source;
    }
    // A refresh is enough here: the controls are bound to the fields that have just changed, and
    // the selection is the same.
    Actualise();
}

template <class Record>
void OxControllerPanel<Record>::Actualise()
{
    enable->Actualise();
    list->Invalidate();
    // The button was given its own content when it was made, so invalidating the list doesn't
    // reach it.
    parameter->SetContent(list->GetSelectedItem()->GetContent());
    ActualiseControls(values);
}

template <class Record>
void OxControllerPanel<Record>::OnChooseParameter(OxOnClickParams*)
{
    int parameter = OxSelectParameter(plugin, GetRecord().ParameterIndex, *topWindow);
    // A negative result means that nothing was chosen, and the record stays as it was.
    if (parameter < 0)
        return;
    AssignParameter(GetRecord(), parameter, plugin);
    list->Invalidate();
    // The position sliders were made with the index of the parameter, so a new parameter needs new
    // sliders. Actualise would only refresh the ones for the previous parameter.
    CreateSettings();
}

// Settings of the selected record

template <class Record>
void OxControllerPanel<Record>::CreateSettings()
{
    {
        LayoutPause pause(*this);
        Record& record = GetRecord();
        // Cleared before the children are deleted, so the list doesn't keep pointers to controls
        // that are gone. This also deletes the old parameter button, which is replaced right
        // after.
        values.Clear();
        settings->DeleteChildren();
        parameter = new OxButton(settings, "Parameter", list->GetSelectedItem()->GetContent(), this,
                                 &OxControllerPanel::OnChooseParameter);
        parameter->SetHelp(OxTranslate("<name>Parameter button</name> lets you choose the parameter being "
                                       "controlled. The set contains all automatable parameters."));
        (new OxLayoutTop(settings))->Add(parameter);

        auto addPanel = [this](const char* id) {
            auto* panel = new OxPanel(settings, id, id, OxCaptionType::Small);
            (new OxLayoutTop(settings))->Add(panel);
            return panel;
        };
        OxControl* source = addPanel("MIDI");
        // Bound to the flag of the row that is selected now. The button for another row is made
        // when that row is selected.
        new OxCaptionButton(*source, "Learn", OxLabel("Learn"),
                            OxTranslate("<name>Learn</name> enables or disables MIDI learn."),
                            &learns[list->GetSelected()]);
        // Four columns hold two pairs of label and control in one line: the channel and the
        // source.
        new OxLayoutGrid(source, 4);
        AddSwitcher(*source, "Channel", "Channel", "<name>Channel</name> defines controller MIDI channel.",
                    new OxValueList(&record.Channel, OxMIDIChannelNames, (int)std::size(OxMIDIChannelNames)))
            ->layoutRatio.x = 0; // names of controllers are longer
        AddSource(*source, record);
        AddValues(*addPanel("Values"), record);
    }
    // Stands outside the block, so the layout pause has ended and all new controls are in place.
    ResetMinimalSize();
}

template <class Record>
OxControl* OxControllerPanel<Record>::AddSwitcher(OxControl& panel, const char* controlId, const char* label,
                                                  const char* controlHelp, OxValue* value)
{
    auto* control = new OxSwitcher(&panel, controlId, value, true);
    control->SetHelp(OxTranslate(controlHelp));
    panel.AddLabeledControl(OxLabel(label), control);
    // Being in this list is what lets Actualise refresh the control, so each control made for a
    // record has to be added.
    values.Add(control);
    return control;
}

template <class Record>
void OxControllerPanel<Record>::AddSlider(OxControl& panel, const char* controlId, const char* label,
                                          const char* controlHelp, OxParameterInfo& info, OxValue* value)
{
    auto* control = new OxTracker(&panel, controlId, value, true);
    control->SetHelp(OxTranslate(controlHelp));
    // The control edits what value points to, while the binding names the parameter of info. Both
    // must therefore belong to the same field.
    OxBindControlToParameter(*control, info.CustomParameter);
    panel.AddLabeledControl(OxLabel(label), control);
    values.Add(control);
}

template <class Record>
void OxControllerPanel<Record>::AddPosition(OxControl& panel, const char* controlId, const char* label,
                                            const char* controlHelp, OxParameterInfo& info,
                                            double defaultPosition)
{
    // The stored number is a position within the parameter that the record controls, hence the
    // index. With the defaults of 0 and 1 for the two ends, the whole range of that parameter is
    // covered.
    AddSlider(panel, controlId, label, controlHelp, info,
              new OxParameterPosition<double>(plugin, GetRecord().ParameterIndex, &info.Float.Value,
                                              defaultPosition));
}

template <class Record>
void OxControllerPanel<Record>::AddSource(OxControl& panel, OxController& record)
{
    AddSwitcher(panel, "Controller", "Controller", "<name>Controller</name> defines source controller.",
                new OxValueList(&record.Controller, sourceNames))
        ->minimalClientSize.x = 212; // the longest name
}

template <class Record>
void OxControllerPanel<Record>::AddSource(OxControl& panel, OxNoteController& record)
{
    // The limits 0 and 127 are those of MIDI note numbers.
    AddSwitcher(panel, "Note", "Note",
                "<name>Note</name> defines the MIDI note that controls the parameter. It is used in the "
                "<value>On/Off</value> and <value>Switch</value> modes.",
                new OxValueMIDINote(&record.Note, 0, 127));
}

template <class Record>
void OxControllerPanel<Record>::AddValues(OxControl& panel, OxController& record)
{
    AddPosition(panel, "Value", "Value",
                "<name>Value</name> defines center value (or minimum in case <reference>interval "
                "mode</reference> is used).",
                record.Value, 0);
    AddPosition(
        panel, "MaxValue", "Max value",
        "<name>Max value</name> defines maximum value in case <reference>interval mode</reference> is used.",
        record.MaxValue, 1);
    // Made by hand rather than by AddPosition, because this is a share of the range and not a
    // place in it. The default of 1 stands for 100%.
    auto* depth = new OxValuePercents(&record.Range.Float.Value, 0, 1);
    depth->defaultValue = 1;
    AddSlider(
        panel, "Depth", "Depth",
        "<name>Depth</name> defines the value range, size of the interval from which the values are used.",
        record.Range, depth);
    AddSwitcher(
        panel, "Range mode", "Range mode",
        "<name>Range mode</name> controls how the range is defined. <value>Up and down</value> goes both "
        "ways from the value, and compresses the interval when it doesn't fit. <value>Full range</value> "
        "keeps the interval and moves its center. <value>Up only</value> and <value>Down only</value> go one "
        "way from the value. <value>Interval</value> goes from the value to the maximum value.",
        new OxValueEnum<OxRangeMode>(&record.RangeMode));
    auto* invert = new OxCheckBox(&panel, "Invert", OxLabel("Invert"), &record.Invert.Switch.Value);
    invert->SetHelp(OxTranslate(
        "<name>Invert</name> checkbox inverts the controller shape, so minimum becomes maximum etc."));
    OxBindControlToParameter(*invert, record.Invert.CustomParameter);
    (new OxLayoutTop(&panel))->Add(invert);
    // The check box has no separate label and so doesn't pass through the helpers. What they do
    // besides, setting the help, binding and adding to values, is repeated for it here.
    values.Add(invert);
}

template <class Record>
void OxControllerPanel<Record>::AddValues(OxControl& panel, OxNoteController& record)
{
    AddSwitcher(
        panel, "Mode", "Mode",
        "<name>Mode</name> controls what the notes do. <value>Linear</value> and <value>Logarithmic</value> "
        "follow their pitch; the second one suits frequencies of oscillators. The <value>On/Off</value> "
        "modes react to one note, so they serve as triggers, and the <value>Switch</value> modes only to its "
        "presses. With <value>all octaves</value> the note counts in any octave.",
        new OxValueEnum<OxNoteControllerMode>(&record.Mode));
    // Value holds the minimum for note controllers, whereas for controllers it is the center or,
    // in interval mode, the minimum.
    AddPosition(panel, "MinValue", "Min value",
                "<name>Min value</name> defines minimum value for the target parameter.", record.Value, 0);
    AddPosition(panel, "MaxValue", "Max value",
                "<name>Max value</name> defines maximum value for the target parameter.", record.MaxValue, 1);
}

// The header declares both instantiations as extern, so the definitions made here are the ones
// that other sources link to. A further kind of record would need its own line, and its overloads
// of GetSource, AddSource and AddValues.
template class OxControllerPanel<OxController>;
template class OxControllerPanel<OxNoteController>;
