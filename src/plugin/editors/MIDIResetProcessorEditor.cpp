/*
 * Builds the settings of a MIDI reset: check boxes for the note events that trigger it, then the
 * range of notes and the starting phase. The base class supplies the switch, the rows and the
 * refresh, so the constructor is all there is here.
 */
#include "plugin/editors/MIDIResetProcessorEditor.h"

#include "core/Format.h"
#include "plugin/midi/MIDIResetProcessor.h"
#include "values/UnitValues.h"

// The controls are bound straight to the processor's fields, so the processor has to outlive the
// editor.
OxMIDIResetProcessorEditor::OxMIDIResetProcessorEditor(OxControl* parent, OxMIDIResetProcessor& processor,
                                                       int arrangement)
    : OxNoteRangeEditor(parent, "MIDIResetEditor", "MIDI reset settings", processor.ResetEnabled)
{
    minimalClientSize.x = 200;
    layoutRatio.y = 0;
    // Without a parent the base has already made a window with its own title.
    if (parent)
        SetCaption(OxTranslate("MIDI reset"), OxCaptionType::Small);
    SetHelp(OxTranslate(
        "<name>MIDI reset panel</name> configures MIDI reset feature, which will reset the oscillator when a "
        "MIDI note is received. This way you can make the oscillator \"in-sync\" with your playing. Note "
        "that once you enable it, the oscillator will not be in phase-sync with the host."));
    AddCheckBox({"NoteOn", "Note-on",
                 "<name>Note-on</name> controls if the MIDI reset should occur when a note is pressed."},
                processor.NoteOn);
    AddCheckBox({"NoteOnOnlyFirst", "Note-on only first",
                 "<name>Note-on only first</name> controls if the MIDI reset should occur when a note is "
                 "pressed only if it is the first note (thus no other note is being held)."},
                processor.NoteOnOnlyFirst);
    AddCheckBox({"NoteOff", "Note-off",
                 "<name>Note-off</name> controls if the MIDI reset should occur when a note is released."},
                processor.NoteOff);
    AddCheckBox({"NoteOffOnlyLast", "Note-off only last",
                 "<name>Note-off only last</name> controls if the MIDI reset should occur when a note is "
                 "released only if it is the last note (thus no other note is being held afterwards)."},
                processor.NoteOffOnlyLast);
    // The processor is itself the note range. The purpose completes the help texts, as in "defines
    // the minimum velocity to reset the oscillator."; the one for the phase has no {0} to fill.
    AddRange(processor, arrangement, "to reset the oscillator.",
             {"Phase", "Phase", "<name>Phase</name> defines initial oscillator phase after reset."},
             new OxValueDegreesFrom01(&processor.Phase, 0, 1));
}
