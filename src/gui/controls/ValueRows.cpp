#include "gui/controls/ValueRows.h"

#include "gui/controls/Knob.h"
#include "gui/controls/Tracker.h"
#include "gui/controls/ValueButton.h"
#include "gui/layouts/LayoutGrid.h"

OxControlValue* OxAddValueControl(OxControl& panel, int kind, const OxContentDataRef& label,
                                  const OxString& id, OxValue* value, bool ownsValue)
{
    if (kind != OxEditorMode::Knobs)
        return OxAddLabeledValueControl(panel, kind, label, id, value, ownsValue);
    auto* knob = new OxKnob(&panel, id, value, ownsValue);
    knob->SetLabel(label);
    auto* grid = panel.layouts.IsEmpty() ? new OxLayoutGrid(&panel, 2)
                                         : dynamic_cast<OxLayoutGrid*>(panel.layouts.GetLast());
    if (!grid) {
        panel.layouts.GetLast()->AddFromXml(knob);
        return knob;
    }
    grid->AddFromXml(knob);
    grid->SetSpan(knob, 2);
    return knob;
}

OxControlValue* OxAddLabeledValueControl(OxControl& panel, int kind, const OxContentDataRef& label,
                                         const OxString& id, OxValue* value, bool ownsValue)
{
    OxControlValue* control;
    if (kind == OxEditorMode::Buttons)
        control = new OxValueButton(&panel, id, value, ownsValue);
    else
        control = new OxTracker(&panel, id, value, ownsValue);
    panel.AddLabeledControl(label, control);
    return control;
}
