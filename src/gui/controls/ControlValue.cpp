/*
 * Changes one value, or the two ends of a range, and shows the result as text. Each editing method
 * reports through OnChanged, which refreshes the display and then posts the notification within an
 * edit. Actualise also keeps the ends of a range in order, so it has to run after every change of
 * the values.
 */
#include "gui/controls/ControlValue.h"

#include "core/Format.h"
#include "core/Rounding.h"
#include "gui/loader/XmlLoader.h"

OxControlValue::OxControlValue(OxControl* parent, const OxString& id, OxValue* value, bool ownsValue,
                               OxValue* maximum, bool ownsMaximum)
    : OxControlContent(parent, id, OxContentDataRef::FromText(OxString())), value(value, ownsValue),
      maximum(maximum, ownsMaximum)
{
    if (value)
        OxControlValue::Actualise();
}

bool OxControlValue::HasDiscreteValues() const
{
    return value && !maximum && value->GetStepCount() > 0;
}

void OxControlValue::StepValue(int count, Target target)
{
    OxValue* edited = GetTarget(target);
    if (count && edited && edited->StepSmall(count))
        OnChanged();
}

void OxControlValue::StepIndex(int count)
{
    if (!HasDiscreteValues())
        return;
    int all = value->GetStepCount();
    // Wraps in both directions: from index 1 of 5, a count of -7 gives (1 - 2 + 5) % 5 = 4. Adding
    // the total keeps the sum from being negative.
    SelectIndex((value->GetIndex() + count % all + all) % all);
}

void OxControlValue::SetNormalizedValue(double position, Target target)
{
    OxValue* edited = GetTarget(target);
    if (edited && edited->SetNormalized(std::clamp(position, 0.0, 1.0)))
        OnChanged();
}

void OxControlValue::ResetToDefault()
{
    // Two separate steps, so that the maximum is reset even if the value has changed already, and
    // one notification covers both.
    bool changed = value && value->SetDefault();
    if (maximum && maximum->SetDefault())
        changed = true;
    if (changed)
        OnChanged();
}

void OxControlValue::BeginEdit()
{
    // Only the outermost begin posts. Each call needs its EndEdit, or the end would never be
    // posted.
    if (edits++ == 0)
        OnEditBegin.Post({nullptr, this});
}

void OxControlValue::EndEdit()
{
    if (--edits == 0)
        OnEditEnd.Post({nullptr, this});
}

void OxControlValue::OnChanged()
{
    // A single change thus gets a begin and an end of its own, while during a drag the count is
    // above 0 already and only the notification is posted.
    BeginEdit();
    Actualise();
    PostNotify();
    EndEdit();
}

void OxControlValue::Actualise()
{
    if (value && maximum) {
        double lower = value->GetNormalized(), upper = maximum->GetNormalized();
        // Ends at 0.7 and 0.3 become 0.3 and 0.7. The drag target changes along, so the user goes
        // on moving the same end past the other.
        if (upper < lower) {
            value->SetNormalized(upper);
            maximum->SetNormalized(lower);
            dragTarget = dragTarget == Value ? Maximum : Value;
        }
        content.Change().SetText(value->GetDisplayText() + " .. " + maximum->GetDisplayText());
    } else {
        content = value ? value->GetContent() : OxContentDataRef::FromText(OxString());
    }
    content.Change().textFlags = OxTextFlags::Center | OxTextFlags::Middle | OxTextFlags::SingleLine;
    Invalidate();
}

void OxControlValue::ArrangeChildren()
{
    OxControlContent::ArrangeChildren();
    Actualise();
}

void OxControlValue::Paint(OxDrawer& drawer)
{
    if (barAlpha && value) {
        OxRectangle bar = contentRect;
        bar.x2 = bar.x1 + (int)OxRoundHalfUp(value->GetNormalized() * (bar.x2 - bar.x1));
        drawer.FillRectangle(bar, drawer.GetColor(OxStdColor::Shape).GetFaded(barAlpha),
                             OxColorOp::Alphablend);
    }
    OxControlContent::Paint(drawer);
}

void OxControlValue::LoadFromXml(OxXMLItem& element)
{
    OxControlContent::LoadFromXml(element);
    if (OxXMLItem* definition = element.FindSubItem("value"))
        value.Set(OxXmlLoader::CreateValue(*definition));
    if (OxXMLItem* definition = element.FindSubItem("maxvalue"))
        maximum.Set(OxXmlLoader::CreateValue(*definition));
    Actualise();
}

bool OxControlValue::SaveState(OxXMLItem& element)
{
    bool saved = OxControlContent::SaveState(element);
    if (value)
        value->Store(element);
    // The maximum has an element of its own, as both values would otherwise store into the same
    // one.
    if (maximum)
        maximum->Store(element.AddSubItem("MaxValue"));
    return saved || value || maximum;
}

void OxControlValue::LoadState(OxXMLItem& element)
{
    OxControlContent::LoadState(element);
    if (value) {
        value->Load(element);
        // A stored value may lie outside the present range.
        value->Clamp();
    }
    if (maximum) {
        maximum->Load(element.AddSubItem("MaxValue"));
        maximum->Clamp();
    }
    Actualise();
    // Restoring is no user edit, so it notifies without OnEditBegin and OnEditEnd.
    Notify();
}
