#include "gui/Panel.h"

OxPanel::OxPanel(OxControl* parent, const OxString& id, bool hasBackground) : OxControl(parent, id)
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::Passive);
    controlType = hasBackground ? OxControlType::Panel : OxControlType::Empty;
    SetDefaultSize();
}

OxContainer::OxContainer(OxControl* parent, const OxString& id) : OxPanel(parent, id, false)
{
    Set(OxControlFlag::HelpGroup);
}

OxSpacer::OxSpacer(OxControl* parent, const OxString& id, Point room) : OxControl(parent, id)
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::Passive);
    controlType = OxControlType::Empty;
    minimalClientSize = room;
    layoutRatio = {0, 0};
}
