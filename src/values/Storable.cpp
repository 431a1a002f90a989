#include "values/Storable.h"

void OxStorable::Load(OxXMLItem& item)
{
    if (item.HasAttribute(key))
        SetValueText(item.GetAttribute());
    else
        SetDefault();
}
