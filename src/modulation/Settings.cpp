/*
 * Helpers by which modulation settings are set up, reset, stored and passed through the clipboard.
 * One list of keys serves both directions, as the context decides whether OxStoreSettings reads or
 * writes. Parameters are stored by identifier, and their index is looked up again on loading.
 */
#include "modulation/Settings.h"

#include "core/Clipboard.h"
#include "core/Format.h"
#include "plugin/AudioPlugin.h"

void OxInitSetting(OxParameterInfo& info, const OxString& name, double min, double max, double defaultValue,
                   const OxUnit& unit, int scale)
{
    info.InitFloat(name, OxString(), OxString(), min, max, defaultValue, OxString(), &unit);
    info.Scale = scale;
}

void OxResetSettings(std::initializer_list<OxParameterInfo*> settings)
{
    for (OxParameterInfo* info : settings)
        info->SetValue(info->GetDefault());
}

// Missing is a double for all kinds: integers cut off its fraction, and switches take anything but
// 0 as on.
void OxStoreSettings(const OxStoreContext& context, std::initializer_list<OxSettingKey> keys)
{
    for (const OxSettingKey& key : keys) {
        OxParameterInfo& info = key.Info;
        if (info.Kind == OxParameterInfo::FloatKind)
            context.Store(key.Name, info.Float.Value, key.Missing);
        else if (info.Kind == OxParameterInfo::IntegerKind)
            context.Store(key.Name, info.Integer.Value, (int)key.Missing);
        else
            context.Store(key.Name, info.Switch.Value, key.Missing != 0);
        // A document may hold values out of range, so they are limited as soon as they are read.
        if (!context.IsSaving())
            info.Clamp();
    }
}

void OxStoreParameter(const OxStoreContext& context, OxAudioPlugin& plugin, OxString& identifier,
                      OxRelaxed<int>& index)
{
    OxXMLItem& item = context.GetItem();
    // The index isn't saved, since it holds only for the present parameter list.
    if (context.IsSaving())
        return item.SetAttribute("ParameterName", identifier);
    identifier = item.GetAttribute("ParameterName");
    index = plugin.FindParameterIndexCompatible(identifier);
}

// A negative index means that the plug-in has no such parameter; the stored identifier then still
// tells which one was meant.
OxString OxGetShownParameter(OxAudioPlugin& plugin, const OxString& identifier, int index)
{
    return index < 0 ? identifier : plugin.GetParameterID(index);
}

void OxCopySettings(const char* clipboardFormat, const OxXMLItem& settings)
{
    OxXMLItem::SaveToClipboard(OxRegisterClipboardFormat(clipboardFormat), settings);
}

// Throws when the clipboard has nothing in this format, so callers need to handle the exception.
void OxPasteSettings(const char* clipboardFormat, OxXMLItem& settings)
{
    if (!OxXMLItem::LoadFromClipboard(OxRegisterClipboardFormat(clipboardFormat), settings))
        throw OxException(OxTranslate("No data present in clipboard. "), OxException::InvalidData);
}
