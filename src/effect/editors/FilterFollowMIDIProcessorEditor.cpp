/*
 * Builds the settings window for a filter's MIDI following on top of a general note range editor,
 * adding a check box and an offset in semitones. The controls are bound to the processor's own
 * settings, so the processor must outlive the window.
 */
#include "effect/editors/FilterFollowMIDIProcessorEditor.h"

#include "core/Format.h"
#include "effect/FilterFollowMIDIProcessor.h"
#include "gui/controls/ControlValue.h"
#include "plugin/editors/ParameterBinding.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/ValueNumber.h"

OxFilterFollowMIDIProcessorEditor::OxFilterFollowMIDIProcessorEditor(OxFilterFollowMIDIProcessor& processor,
                                                                     int arrangement)
    : OxNoteRangeEditor(nullptr, "OxFilterFollowMIDIProcessorEditor", "MIDI follow settings",
                        processor.Enabled.GetVariable())
{
    minimalClientSize.x = 300;
    SetHelp(OxTranslate("<name>MIDI follow settings panel</name> configures MIDI follow feature, which sets "
                        "up filter frequency according to MIDI notes being pressed."));
    AddCheckBox(
        {"NoteOnOnlyFirst", "Note-on only first",
         "<name>Note-on only first</name> makes the filter follow a note only when no other note is held."},
        processor.NoteOnOnlyFirst);
    OxParameterInfo& info = processor.GetOffset();
    // Edits the parameter's value in place. The limits repeat those of the offset's row in the
    // parameter table and have to change together with them.
    auto* offset = new OxValueNumber<double>(&info.Float.Value, -84, 84);
    offset->format = "{+0.02} semitones";
    offset->defaultValue = 0;
    OxControl* control =
        AddRange(processor, arrangement, "to adjust the filter frequency.",
                 {"Offset", "Offset",
                  "<name>Offset</name> defines offset from the default MIDI note frequency in semitones."},
                 offset);
    control->Set(OxControlFlag::ValueBox, false); // too narrow for the text
    control->minimalClientSize.x = 110;
    // The offset is hidden from the main panel, so its control is tied to the parameter here.
    OxBindControlToParameter(*control, info.CustomParameter);
}
