/*
 * Ties a caption button to the ChildrenEnabled flag of its panel, which Actualise sets from the
 * bound state.
 */
#include "gui/controls/EnableButton.h"

#include "core/Format.h"

OxEnableButton::OxEnableButton(OxControl& panel, const OxValueBinding<bool>& state, const OxString& help,
                               const OxString& name)
    : OxCaptionButton(panel, name, OxContentDataRef::FromStdIcon(OxStdIcon::Enable),
                      help.IsEmpty() ? OxTranslate(Help) : help, this, &OxEnableButton::OnClick, state),
      panel(panel)
{
    Actualise();
}

void OxEnableButton::Actualise()
{
    panel.Set(OxControlFlag::ChildrenEnabled, switchedState.Get());
    panel.Invalidate();
}

void OxEnableButton::OnClick(OxOnItemParams<OxCaptionButton*>*)
{
    // The flag follows the state before the panel's listeners are told of the click.
    Actualise();
    panel.PostNotify();
}
