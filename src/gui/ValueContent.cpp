#include "gui/Content.h"
#include "values/Value.h"

OxContentDataRef OxValue::GetContent() const
{
    return OxContentDataRef::FromLabel(GetDisplayText());
}

OxContentDataRef OxValue::GetContentForIndex(int index) const
{
    return OxContentDataRef::FromLabel(GetTextForIndex(index));
}
