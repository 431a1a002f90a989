#pragma once

#include "gui/Window.h"
#include "gui/controls/BoolRef.h"
#include "modulation/LFO.h"

class OxEnableButton;
class OxTabSet;
template <class T>
class OxTargetEditor;

// Window for one modulator: what it does in each of its modes, and the parameters that it moves.
class OxLFOEditor : public OxWindow {
public:
    OxLFOEditor(OxControl* owner, OxLFO& modulator);

    void Actualise() override;

private:
    struct Setting;

    // Caption
    void AddCaptionButtons();
    void OnRandom(OxOnItemParams<OxCaptionButton*>*);
    void OnCopy(OxOnItemParams<OxCaptionButton*>*) { modulator.CopyToClipboard(); }
    void OnPaste(OxOnItemParams<OxCaptionButton*>*);

    // Modes
    void AddNormalPage(OxControl& page);
    void AddFollowerPage(OxControl& page);
    void AddEnvelopePage(OxControl& page);
    void AddRandomPage(OxControl& page);
    void AddPitchPage(OxControl& page);
    void AddFrequency(OxControl& page);
    void AddFollowerMode(OxControl& page);
    void AddProjection(OxControl& page, OxLFOProjection& projection, const char* source);
    void AddSideChain(OxControl& page);
    OxControl* AddPanel(OxControl& page, const char* panelId, const char* caption, const char* panelHelp);
    void AddBelow(OxControl& page, OxControl& panel);
    void AddGrid(OxControl& panel, int columns); // of values, each with its label
    void AddSettings(OxControl& panel, std::initializer_list<Setting> settings);
    void AddCheckBox(OxControl& panel, const char* boxId, const char* text, const char* boxHelp,
                     const OxBoolRef& state);
    void AddEnableButton(OxControl& panel, OxRelaxed<bool>& state, const char* buttonHelp);

    void OnChange(OxOnNotifyParams*) { Actualise(); }
    void OnAdvanced(OxOnClickParams*);
    void OnFollowerChange(OxOnNotifyParams*);

    OxLFO& modulator;
    const int kind;      // of value controls
    const bool hasPairs; // of value buttons in the shape, where the screen has room for them
    OxTabSet* modes;
    OxTargetEditor<OxLFOParameter>* targets;
    OxControlList values;          // that others may change
    OxControlList freeRunning;     // for an oscillator that doesn't follow the host
    OxControlList levelControlled; // for envelopes that the input triggers
    OxList<OxBorrowed<OxEnableButton>> switches;
    OxOwnedPointer<OxControl> advanced; // settings of the follower
    OxXMLItem beforeRandom;             // what a Shift-click brings back
    int randomUndoSlot = -1;            // where it belongs; -1: nowhere
};
