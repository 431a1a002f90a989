#include "gui/Panel.h"

#include "core/Format.h"

OxPanel::OxPanel(OxControl* parent, const OxString& id, bool hasBackground) : OxControl(parent, id)
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::Passive);
    controlType = hasBackground ? OxControlType::Panel : OxControlType::Empty;
    SetDefaultSize();
}

OxPanel::OxPanel(OxControl* parent, const OxString& id, const char* caption, OxCaptionType type,
                 const char* help)
    : OxPanel(parent, id)
{
    SetCaption(OxTranslate(caption), type);
    SetHelp(OxTranslate(help));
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
