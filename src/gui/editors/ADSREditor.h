#pragma once

#include "gui/Panel.h"
#include "gui/graphs/EnvelopeGraph.h"

class OxADSR;
class OxSelector;
class OxValue;

// How an OxADSREditor is arranged.
struct OxADSREditorOptions {
    bool graphBeside = false;          // at the right of the values instead of below
    bool onePerRow = false;            // each value has a row to itself
    OxControl* captionOwner = nullptr; // gets the button for drawn stages; null: the editor
};

// The stages of an envelope by their lengths and shapes, or with an attack and a release that the user draws.
// The envelope follows at once; OnNotify tells of each change by the user.
class OxADSREditor : public OxPanel {
public:
    OxADSREditor(OxControl* parent, const OxString& id, OxADSR& adsr,
                 int kind, // of controls: OxEditorMode
                 const OxADSREditorOptions& options = OxADSREditorOptions());
    ~OxADSREditor() override;

    void Actualise() override;

private:
    enum CustomPart { Preview, Attack, Release };

    OxControl* AddValue(OxControl& panel, const char* valueId, const char* label, const char* valueHelp,
                        OxValue* value);
    void AddStages(OxControl& panel);
    void AddCustomShape(OxControl& panel);
    void ShowEnvelope();

    void OnEdit(OxOnNotifyParams*);
    void OnEditBegin(OxOnNotifyParams*);
    void OnEditEnd(OxOnNotifyParams*);
    void OnCustomShape(OxOnItemParams<OxCaptionButton*>*) { OnEdit(nullptr); }
    void OnPart(OxOnNotifyParams*) { Actualise(); }

    OxADSR& adsr;
    const int kind;
    const OxADSREditorOptions options;
    OxControl *stages, *customShape; // one of them is shown
    OxSelector* part;
    OxControlList values;
    OxEnvelope preview; // the whole envelope, over 0..1
    OxEnvelopeGraph graph;
    OxGraphEditor* editor;
};
