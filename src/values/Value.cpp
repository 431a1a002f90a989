/*
 * Implements what values share whatever their type: text through an optional converter, and
 * discrete steps as evenly spaced positions from 0 to 1. Derived classes supply the conversion
 * between position and variable.
 */
#include "values/Value.h"

#include "core/Rounding.h"

#include <algorithm>

void OxValue::LoadDefinition(OxXMLItem& item)
{
    if (const OxString* text = item.FindAttribute("id"))
        key = *text;
}

OxString OxValue::GetDisplayText() const
{
    if (!textConverter)
        return FormatValue();
    return textConverter(const_cast<OxValue&>(*this), OxString(), GetTag()); // an empty text changes nothing
}

bool OxValue::SetFromDisplayText(const OxString& text)
{
    // A converter's result doesn't tell whether the value changed, so a change is assumed.
    bool changed = true;
    if (textConverter)
        textConverter(*this, text, GetTag());
    else
        changed = ParseText(text);
    // Typed text may lie outside the limits, whichever way it was read.
    Clamp();
    return changed;
}

double OxValue::GetPosition(int index) const
{
    int count = GetStepCount();
    // With 5 steps, index 1 stands at 0.25. One step or a continuous value has no spacing to
    // divide by.
    return count > 1 ? index / (count - 1.0) : 0;
}

OxString OxValue::GetTextForIndex(int index) const
{
    return GetTextFrom01(GetPosition(index));
}

int OxValue::GetIndex() const
{
    int count = GetStepCount();
    // Rounds to the nearest step: with 5 of them, 0.3 * 4 = 1.2 gives 1.
    return count > 1 ? (int)OxRoundHalfUp(GetNormalized() * (count - 1)) : 0;
}

bool OxValue::SetIndex(int index)
{
    return SetNormalized(GetPosition(index));
}

bool OxValue::StepPosition(int count)
{
    return SetNormalized(std::clamp(GetNormalized() + count * 0.001, 0.0, 1.0));
}
