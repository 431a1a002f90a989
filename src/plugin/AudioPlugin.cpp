#include "plugin/AudioPlugin.h"

#include "core/File.h"
#include "core/Library.h"
#include "core/StoreContext.h"
#include "plugin/AudioPluginAdapter.h"
#include "plugin/AutomationUpdateThread.h"
#include "plugin/ParameterInterpolation.h"
#include "plugin/ParameterNames.h"
#include "plugin/Processing.h"

OxAudioPlugin::OxAudioPlugin()
    : vendor("Korvanta"), interpolation(new OxParameterInterpolation), parameterNames(new OxParameterNames),
      updateThread(new OxAutomationUpdateThread(*this)), processing(new Processing)
{
    LoadFactoryPresets();
}

OxAudioPlugin::~OxAudioPlugin()
{
    updateThread.Release(); // it looks at what follows
    ClearAutomationAdapters();
    presetElements.Clear(true);
}

void OxAudioPlugin::SetBypass(bool on)
{
    bypass = on;
}

// Presets

void OxAudioPlugin::LoadFactoryPresets()
{
    OxGuard("OxAudioPlugin::LoadFactoryPresets", [this] {
        OxModule* module = OxGetModule();
        if (module && module->GetResources().HasResource("oxpresets"))
            presetDocument.LoadFromStream(module->GetResources().GetResource("oxpresets").GetContents());
    });
    CollectPresetElements();
}

void OxAudioPlugin::LoadPresetsFile(const OxString& path)
{
    OxGuard("OxAudioPlugin::LoadPresetsFile", [&] {
        if (!OxFile::Exists(path))
            return;
        presetElements.Clear(true);
        presetDocument.LoadFromFile(path);
    });
    CollectPresetElements();
}

void OxAudioPlugin::CollectPresetElements()
{
    presetElements.Clear(true);
    for (OxXMLTreeIterator i(presetDocument); OxXMLItem* item = i.Next();)
        if (item->GetName().EqualsNoCase("preset"))
            presetElements.Add(item);
}

void OxAudioPlugin::Store(OxStoreContext&) {}

// Messages to the host

void OxAudioPlugin::SendAutomation(int index, double value)
{
    interpolation->MarkChanged(index);
    if (adapter)
        adapter->SendAutomation(index, value);
}

void OxAudioPlugin::SendAllParameterValues()
{
    for (int i = 0; adapter && i < GetParameterCount(); i++)
        adapter->SendAutomation(i, GetParameter(i));
}

void OxAudioPlugin::SendMIDIEvent(int offset, const uint8_t* message)
{
    if (adapter)
        adapter->GenerateMIDIEvent(offset, message);
}
