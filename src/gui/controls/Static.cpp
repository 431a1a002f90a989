/*
 * Sets up labels that can't be reached with the Tab key, on one line or wrapped.
 */
#include "gui/controls/Static.h"

OxStatic::OxStatic(OxControl* parent, const OxString& id, const OxContentDataRef& content, bool stretch)
    : OxControlContent(parent, id, content)
{
    Set(OxControlFlag::TabStop, false);
    Set(OxControlFlag::Passive);
    controlType = OxControlType::Static;
    layoutRatio.x = stretch ? 100 : 0;
    SetDefaultSize();
}

// SingleLine is taken out of whatever flags the caller passes, since it would prevent the
// wrapping.
OxStaticMultiLine::OxStaticMultiLine(OxControl* parent, const OxString& id, const OxString& text,
                                     OxTextFlags flags)
    : OxStatic(parent, id, OxContentDataRef::FromText(text, OxTextFlags(flags & ~OxTextFlags::SingleLine)),
               true)
{
    Set(OxControlFlag::Plastic);
}
