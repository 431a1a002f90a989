/*
 * Reads a stored value back; whether it changed is not reported.
 */
#include "values/Storable.h"

void OxStorable::Load(OxXMLItem& item)
{
    if (const OxString* text = item.FindAttribute(key))
        SetValueText(*text);
    else
        SetDefault();
}
