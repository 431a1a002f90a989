/*
 * Puts an envelope graph, two percent scales and a preset bar into one control, and that control
 * into a window with OK and Cancel. A change travels from the graph's OnChange through the
 * control's OnNotify to that of the window. The envelope is edited in place, so the window keeps a
 * copy to restore.
 */
#include "gui/graphs/EnvelopeEditor.h"

#include "core/Rounding.h"
#include "gui/controls/DialogButtons.h"
#include "gui/presets/PresetBar.h"

OxEnvelopeEditorControl::OxEnvelopeEditorControl(OxControl* parent, const OxString& id, OxEnvelope* envelope,
                                                 OxSynchronizer* lock, OxControl* presetsOwner)
    : OxControl(parent, id), presets(&graph, "oxenvelope", this), editor(new OxGraphEditor(this, "Graph"))
{
    controlType = OxControlType::Empty;
    editor->controlType = OxControlType::NoBackground;
    editor->Set(OxControlFlag::UseParentHelp);
    editor->minimalClientSize = {300, 200};
    editor->axisX.renderer = &percentsX;
    editor->axisY.renderer = &percentsY;
    SetClientControl(editor);
    // Needs the editor to exist already, as it repaints it.
    SetEnvelope(envelope, lock);
    editor->AddGraph(&graph);
    graph.OnChange.AddHandler(this, &OxEnvelopeEditorControl::OnGraphChange);
    OxCreatePresetBar(presetsOwner ? *presetsOwner : *this, presets);
}

void OxEnvelopeEditorControl::SetEnvelope(OxEnvelope* envelope, OxSynchronizer* lock)
{
    graph.SetEnvelope(envelope, lock);
    OxGraph::Ranges ranges = graph.GetRanges();
    // Rounds because products fall short: 0.29 * 100 is slightly below 29, and a cast would give
    // 28.
    auto toPercent = [](double value) { return (int)OxRoundHalfUp(value * 100); };
    percentsX.SetRange(toPercent(ranges.minX), toPercent(ranges.maxX));
    percentsY.SetRange(toPercent(ranges.minY), toPercent(ranges.maxY));
    SetEnabled(envelope);
    editor->Invalidate();
}

OxEnvelopeEditor::OxEnvelopeEditor(OxControl* owner, const OxString& id, const OxString& title,
                                   OxEnvelope& envelope, OxSynchronizer* lock)
    : OxWindow(owner, id, title), envelope(envelope), lock(lock), before(envelope)
{
    OxDialogButtons::CreateOkCancel(*this);
    auto* editor = new OxEnvelopeEditorControl(this, "graph", &envelope, lock, this);
    editor->SetHelp(OxTranslate("<name>Shape graph</name> holds the shape that you draw."));
    editor->OnNotify.AddHandler(this, &OxEnvelopeEditor::OnChange);
    SetClientControl(editor);
    OnClose.AddHandler(this, &OxEnvelopeEditor::OnClosed);
}

void OxEnvelopeEditor::OnClosed(OxOnNotifyParams*)
{
    // Closing in a way other than OK counts as cancelling.
    if (modalResult == OxModalValue::OK)
        return;
    {
        // The lock covers just the copying and is released before the owner is told.
        OxLocker locker(lock);
        envelope = before;
    }
    PostNotify();
}
