/*
 * Passes edits of a control on to the host. A Binding listens to the control, sends the
 * parameter's automation on each notification and brackets a drag with BeginEdit and EndEdit.
 */
#include "plugin/editors/ParameterBinding.h"

#include "gui/controls/ControlValue.h"
#include "plugin/AudioPlugin.h"

namespace {
class Binding : public OxEventTarget {
public:
    Binding(OxControl& control, OxAutomationAdapter& parameter) : parameter(parameter)
    {
        control.OnNotify.AddHandler(this, &Binding::OnEdit);
        // For other controls only OnEdit is hooked up, so their changes are sent without an edit
        // around them.
        if (auto* valueControl = dynamic_cast<OxControlValue*>(&control)) {
            valueControl->OnEditBegin.AddHandler(this, &Binding::OnBegin);
            valueControl->OnEditEnd.AddHandler(this, &Binding::OnEnd);
        }
    }

    ~Binding() override
    {
        if (isHeld) // the control goes while the user drags it
            OnEnd(nullptr);
    }

private:
    void OnBegin(OxOnNotifyParams*)
    {
        isHeld = true;
        parameter.plugin->BeginEdit(parameter.firstIndex);
    }
    void OnEdit(OxOnNotifyParams*) { parameter.SendAllAutomation(); }
    void OnEnd(OxOnNotifyParams*)
    {
        isHeld = false;
        parameter.plugin->EndEdit(parameter.firstIndex);
    }

    OxAutomationAdapter& parameter;
    bool isHeld = false;
};
} // namespace

void OxBindControlToParameter(OxControl& control, OxAutomationAdapter* parameter)
{
    static const int tag = (int)OxString("hcpA").ToFourCC();
    // The control owns the binding, whose destructor ends an edit still open; the parameter has to
    // outlive both.
    if (parameter)
        control.attachments.SetTag(tag, OxObjectRef(OxObjectRef::Owned, new Binding(control, *parameter)));
}
