#pragma once

#include "gui/Window.h"
#include "gui/graphs/EnvelopeGraph.h"

// Envelope with scales in percent and presets, within a window. OnNotify tells of changes.
class OxEnvelopeEditorControl : public OxControl {
public:
    // Edits the envelope in place; null: there is none for now. See OxEnvelopeGraph::SetEnvelope. The buttons
    // of the presets are in its own caption or in that of another control.
    OxEnvelopeEditorControl(OxControl* parent, const OxString& id, OxEnvelope* envelope,
                            OxSynchronizer* lock = nullptr, OxControl* presetsOwner = nullptr);

    void SetEnvelope(OxEnvelope* envelope, OxSynchronizer* lock = nullptr);

    OxPresetManagerT<OxEnvelopeGraph> presets;

private:
    void OnGraphChange(OxOnNotifyParams*) { PostNotify(); }

    OxAxisRendererPercents percentsX{0, 100}, percentsY{0, 100};
    OxEnvelopeGraph graph;
    OxGraphEditor* editor;
};

// The same in a window of its own. Cancelling puts back what was there, and tells of that as well.
class OxEnvelopeEditor : public OxWindow {
public:
    OxEnvelopeEditor(OxControl* owner, const OxString& id, const OxString& title, OxEnvelope& envelope,
                     OxSynchronizer* lock = nullptr);

private:
    void OnChange(OxOnNotifyParams*) { PostNotify(); }
    void OnClosed(OxOnNotifyParams*);

    OxEnvelope& envelope;
    OxSynchronizer* lock;
    OxEnvelope before;
};
