#pragma once

#include "plugin/editors/NoteRangeEditor.h"

class OxMIDIResetProcessor;

// The notes that reset an oscillator, and the phase that it starts from.
class OxMIDIResetProcessorEditor : public OxNoteRangeEditor {
public:
    OxMIDIResetProcessorEditor(OxControl* parent, OxMIDIResetProcessor& processor, int arrangement);
};
