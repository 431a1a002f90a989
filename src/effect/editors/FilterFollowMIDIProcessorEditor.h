#pragma once

#include "plugin/editors/NoteRangeEditor.h"

class OxFilterFollowMIDIProcessor;

// The notes that a filter follows.
class OxFilterFollowMIDIProcessorEditor : public OxNoteRangeEditor {
public:
    OxFilterFollowMIDIProcessorEditor(OxFilterFollowMIDIProcessor& processor, int arrangement);
};
