/*
 * Decides from the time stored in the file's root whether the presets are due for another exchange
 * with the server.
 */
#include "core/DateTime.h"
#include "presets/PresetManagerBase.h"

bool OxPresetManagerBase::IsExchangeDue(const OxXMLItem& root) const
{
    if (exchangeAddress.IsEmpty())
        return false;
    OxString last = root.GetAttribute("LastOnlineExchange");
    return root.FindAttributeIndex("LastOnlineExchange") < 0 ||
           OxDateTime::Now().ToSeconds() - OxDateTime::Parse(last).ToSeconds() > exchangeInterval * 86400ll;
}
