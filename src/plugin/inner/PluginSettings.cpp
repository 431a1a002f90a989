/*
 * Saves an inner plug-in's parameters as attributes of an XML item and reads them back, either all
 * of them together with the custom settings or a single group for presets. Both directions build
 * the attribute name in GetKey, so a value is found again only if loading uses the same group mode
 * as storing. Either way of loading ends in FinishLoad, which updates the plug-in once the
 * descriptors hold their new values.
 */
#include "plugin/inner/Plugin.h"

namespace {
// The second of two equal groups shares the keys of the first.
OxString GetKey(const OxParameterInfo& info, bool groupMode)
{
    OxString key = "parameter" + info.Caption;
    if (groupMode)
        key.TrimNumberRight();
    return key;
}

int FindItemName(const OxParameterInfo::EnumerationValue& value, const OxString& name)
{
    for (int i = 0; i < value.Count; i++)
        if (name.EqualsNoCase(value.ItemNames[i]))
            return i;
    return value.Default;
}
} // namespace

void OxPlugin::StoreParameter(OxXMLItem& item, const OxParameterInfo& info, bool groupMode)
{
    OxString key = GetKey(info, groupMode);
    switch (info.Kind) {
    case OxParameterInfo::FloatKind:
        item.SetAttribute(key, info.Float.Value);
        break;
    case OxParameterInfo::IntegerKind:
        item.SetAttribute(key, info.Integer.Value);
        break;
    case OxParameterInfo::EnumerationKind:
        // Stored by name, so a saved choice survives a new order of the items. The suffix keeps it
        // apart from the plain key, under which LoadParameter expects a number.
        item.SetAttribute(key + "Enum", info.Enumeration.ItemNames[info.Enumeration.Value]);
        break;
    case OxParameterInfo::SwitchKind:
        item.SetAttribute(key, (int)info.Switch.Value);
        break;
    case OxParameterInfo::GroupKind:
        // A group without a switch has a null pointer here, and nothing is written for it.
        if (info.Group.Enable)
            item.SetAttribute(key, (int)*info.Group.Enable);
        break;
    case OxParameterInfo::TextKind:
        item.SetAttribute(key, info.Text);
        break;
    }
}

void OxPlugin::LoadParameter(OxXMLItem& item, OxParameterInfo& info, bool groupMode)
{
    OxString key = GetKey(info, groupMode);
    // Null when the attribute is missing. The value then goes back to its default, or to empty
    // text, instead of keeping what was set before the load.
    const OxString* text = item.FindAttribute(key);
    switch (info.Kind) {
    case OxParameterInfo::FloatKind:
        info.Float.Value = text ? text->ToDouble() : info.Float.Default;
        break;
    case OxParameterInfo::IntegerKind:
        info.Integer.Value = text ? text->ToInt32() : info.Integer.Default;
        break;
    case OxParameterInfo::EnumerationKind:
        if (const OxString* itemName = item.FindAttribute(key + "Enum"))
            info.Enumeration.Value = FindItemName(info.Enumeration, *itemName);
        else // as older versions stored it
            info.Enumeration.Value = text ? text->ToInt32() : info.Enumeration.Default;
        break;
    case OxParameterInfo::SwitchKind:
        info.Switch.Value = text ? text->ToInt32() != 0 : info.Switch.Default;
        break;
    case OxParameterInfo::GroupKind:
        if (info.Group.Enable)
            *info.Group.Enable = text ? text->ToInt32() != 0 : info.Group.EnableAtInit;
        break;
    case OxParameterInfo::TextKind:
        info.Text = text ? *text : OxString();
        break;
    }
    info.Clamp();
}

bool OxPlugin::StoreSettings(OxXMLItem& item)
{
    for (int i = 0; i < parameters.DescriptorCount; i++)
        StoreParameter(item, parameters.Descriptors[i], false);
    StoreCustom(OxStoreContext(true, item));
    return false;
}

bool OxPlugin::LoadSettings(OxXMLItem& item)
{
    for (int i = 0; i < parameters.DescriptorCount; i++)
        LoadParameter(item, parameters.Descriptors[i], false);
    OxGuard([&] { // damaged custom settings leave the parameters in effect
        OxLocker locker(lockRef);
        StoreCustom(OxStoreContext(false, item));
    });
    FinishLoad();
    return false;
}

int OxPlugin::GetGroupEnd(int first) const
{
    // The descriptor at first is the group's own, so the search starts behind it. With the kinds
    // group, float, switch, group, GetGroupEnd(0) is 3; the last group ends at DescriptorCount.
    int end = first + 1;
    while (end < parameters.DescriptorCount && parameters.Descriptors[end].Kind != OxParameterInfo::GroupKind)
        end++;
    return end;
}

void OxPlugin::StoreParameterGroup(int first, OxXMLItem& item)
{
    // Starts at the group's own descriptor, so its switch is stored along with the members.
    for (int i = first; i < GetGroupEnd(first); i++)
        StoreParameter(item, parameters.Descriptors[i], true);
}

void OxPlugin::LoadParameterGroup(int first, OxXMLItem& item)
{
    for (int i = first; i < GetGroupEnd(first); i++)
        LoadParameter(item, parameters.Descriptors[i], true);
    FinishLoad();
    // Comes last, so that listeners are told only after Update has worked with the loaded values.
    NotifyParametersChanged();
}

void OxPlugin::FinishLoad()
{
    for (int i = 0; i < parameters.DescriptorCount; i++)
        parameters.Descriptors[i].ForgetModulation();
    Update();
}
