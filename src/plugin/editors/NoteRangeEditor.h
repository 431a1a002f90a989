#pragma once

#include "gui/Panel.h"
#include "plugin/midi/NoteRange.h"

class OxControlValue;
class OxEnableButton;
class OxValue;

inline constexpr const char* OxMIDIChannelNames[] = {"All", "1",  "2",  "3",  "4",  "5",  "6",  "7", "8",
                                                     "9",   "10", "11", "12", "13", "14", "15", "16"};

// Base of the panels for what listens to notes: to which ones, and a switch for all of it in the caption.
// Without a parent it is a window. Settings change at once.
class OxNoteRangeEditor : public OxPanel {
public:
    void Actualise() override;

protected:
    struct Setting {
        const char *id, *label, *help;
    };

    OxNoteRangeEditor(OxControl* parent, const char* id, const char* windowTitle, bool& enabled);

    void AddCheckBox(const Setting& setting, bool& state); // in one row
    // The range, with one value more. `purpose` completes "defines the minimum velocity ...";
    // `arrangement` is an OxEditorMode.
    OxControlValue* AddRange(OxNoteRange& range, int arrangement, const char* purpose, const Setting& setting,
                             OxValue* value);

private:
    OxEnableButton* enable;
    OxLayout* checkBoxes;
};
