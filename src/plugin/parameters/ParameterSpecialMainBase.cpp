/*
 * Carries the numbers of one object between host, object and editor. SetParameter writes through
 * Locate and lets Changed mark the object, both under the state lock, then reports once the lock
 * is free. In the other direction OnEdit sends the host what an editor has changed, measured
 * against the values kept in `reported`.
 */
#include "plugin/parameters/ParameterSpecialMainBase.h"

#include "gui/Control.h"
#include "plugin/AudioPlugin.h"
#include "plugin/inner/Plugin.h"
#include "plugin/parameters/ParameterInfo.h"

#include <cmath>

ParameterSpecialMainBase::ParameterSpecialMainBase(int count, OxOnEdit* edited)
    : reported(count), edited(edited)
{
    parameterCount = count;
    if (edited)
        edited->AddHandler(this, &ParameterSpecialMainBase::OnEdit);
}

void ParameterSpecialMainBase::SetParameter(int index, double position, bool quiet)
{
    if (std::isnan(position))
        return;
    {
        OxLocker locker(plugin->GetStateLock());
        bool isChanged = Set01(index, position);
        // Comes before the early return: the host's position is dealt with even if the object has
        // refused it. A quiet change isn't remembered and can still be sent to the host.
        if (!quiet) // by the host
            reported.Remember(*this, index);
        if (!isChanged)
            return;
        Changed(index);
    }
    ReportChange();
}

bool ParameterSpecialMainBase::Set01(int index, double position)
{
    OxParameterNumber number = Locate(index);
    // Locate may return an empty number for an index that has nothing behind it at present.
    // Reading then gives 0, an empty text or NaN.
    if (!number)
        return false;
    number.Set01(position);
    return true;
}

void ParameterSpecialMainBase::ReportChange()
{
    if (innerPlugin)
        innerPlugin->OnParameterChange(-1);
    // This runs on whatever thread sets the value, so the editor and `changed` are only requested
    // here; UpdateEditor serves them. onChange doesn't wait.
    if (editorSlot || changed)
        plugin->NeedUpdateEditor(this);
    onChange.Call({nullptr, this});
}

double ParameterSpecialMainBase::GetParameter(int index)
{
    OxParameterNumber number = Locate(index);
    return number ? number.Get01() : 0;
}

OxString ParameterSpecialMainBase::GetParameterIDPart(int)
{
    return OxJoinNames(groupName, objectName);
}

OxString ParameterSpecialMainBase::GetParameterValueName(int index)
{
    return GetParameterValueNameFrom01(index, GetParameter(index));
}

OxString ParameterSpecialMainBase::GetParameterValueNameFrom01(int index, double position)
{
    OxParameterNumber number = Locate(index);
    return number ? number.GetScale().Unit.Format(number.GetScale().ValueFrom01(position)) : OxString();
}

double ParameterSpecialMainBase::ParseParameterValueName(int index, const OxString& text)
{
    OxParameterNumber number = Locate(index);
    return number ? number.GetScale().ValueTo01(number.GetScale().Unit.Parse(text)) : NAN;
}

void ParameterSpecialMainBase::OnEdit(OxOnNotifyParams*)
{
    // Passes on whether the edit is still held, as during a drag.
    reported.SendChanges(*this, edited && edited->IsHeld());
}

void ParameterSpecialMainBase::UpdateEditor()
{
    // First, so that a later OnEdit sends only what differs from the values the editor is about to
    // show.
    reported.Remember(*this);
    // The slot outlasts the editor and holds null while none is open.
    if (editorSlot && *editorSlot)
        (*editorSlot)->Actualise();
    if (changed)
        changed->Post({nullptr, this});
}
