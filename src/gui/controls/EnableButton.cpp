#include "gui/controls/EnableButton.h"

#include "core/Format.h"
#include "gui/Control.h"

OxEnableButton::OxEnableButton(OxControl& panel, const OxValueBinding<bool>& state, const OxString& help,
                               const OxString& name)
    : OxCaptionButton(name, OxContentDataRef::FromStdIcon(OxStdIcon::Enable), true, state), panel(panel)
{
    helpText = help.IsEmpty() ? OxTranslate(Help) : help;
    OnItem.AddHandler(this, &OxEnableButton::OnClick);
    panel.AddCaptionButton(this);
    Actualise();
}

void OxEnableButton::Actualise()
{
    panel.Set(OxControlFlag::ChildrenEnabled, switchedState.Get());
    panel.Invalidate();
}

void OxEnableButton::OnClick(OxOnItemParams<OxCaptionButton*>*)
{
    Actualise();
    panel.PostNotify();
}
