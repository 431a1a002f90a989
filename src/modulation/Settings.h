#pragma once

#include "core/StoreContext.h"
#include "plugin/parameters/ParameterInfo.h"
#include "values/EnumIdentifierTable.h"

#include <initializer_list>

class OxAudioPlugin;

// Settings of the modulation layer: descriptors that the host automates and documents keep.

void OxInitSetting(OxParameterInfo& info, const OxString& name, double min, double max, double defaultValue,
                   const OxUnit& unit, int scale = 0);
void OxResetSettings(std::initializer_list<OxParameterInfo*> settings);

// What a missing key means is fixed for all time, whatever the default of the setting is now.
struct OxSettingKey {
    OxSettingKey(const char* name, OxParameterInfo& info, double missing)
        : Name(name), Info(info), Missing(missing)
    {
    }
    OxSettingKey(const char* name, OxParameterInfo& info) : OxSettingKey(name, info, info.GetDefault()) {}

    const char* Name;
    OxParameterInfo& Info;
    double Missing;
};
void OxStoreSettings(const OxStoreContext& context, std::initializer_list<OxSettingKey> keys);

// An enumeration, always written, by its identifier.
template <class E, class Mode>
void OxStoreMode(const OxStoreContext& context, const OxString& name, Mode& mode, int missing)
{
    OxXMLItem& item = context.GetItem();
    if (context.IsSaving())
        item.SetAttribute(name, OxEnumIdentifierFromIndex<E>(mode));
    else if (const OxString* text = item.FindAttribute(name))
        mode = E::Parse(*text);
    else
        mode = missing;
}

// The identifier of a parameter, always written, and the index that it stands for now.
void OxStoreParameter(const OxStoreContext& context, OxAudioPlugin& plugin, OxString& identifier,
                      OxRelaxed<int>& index);
// A document may name a parameter that the plug-in doesn't have.
OxString OxGetShownParameter(OxAudioPlugin& plugin, const OxString& identifier, int index);

void OxCopySettings(const char* clipboardFormat, const OxXMLItem& settings);
void OxPasteSettings(const char* clipboardFormat, OxXMLItem& settings); // throws when there are none
