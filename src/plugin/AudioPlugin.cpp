/*
 * Passes edits, changed values and MIDI on to the host adapter, and silently drops them while none
 * is set. A change of all values is first noted in a flag, so that many of them during a HostPause
 * reach the host as one message when the last pause ends. The preset document is read only when
 * its list is asked for, and the list then points into that document.
 */
#include "plugin/AudioPlugin.h"

#include "core/File.h"
#include "core/StoreContext.h"
#include "plugin/AudioPluginAdapter.h"
#include "plugin/ParameterInterpolation.h"
#include "plugin/ParameterNames.h"
#include "plugin/Processing.h"
#include "presets/PresetDocument.h"

#include <algorithm>

OxAudioPlugin::OxAudioPlugin()
    : vendor("Korvanta"), interpolation(new OxParameterInterpolation), parameterNames(new OxParameterNames),
      processing(new Processing)
{
}

OxAudioPlugin::~OxAudioPlugin()
{
    DestroyEditor();
    ClearAutomationAdapters();
}

void OxAudioPlugin::SetBypass(bool on)
{
    bypass = on;
}

void OxAudioPlugin::EditBypass(bool on)
{
    SetBypass(on);
    if (adapter)
        adapter->SendBypassAutomation(on);
}

// Presets

void OxAudioPlugin::LoadPresetsFile(const OxString& path)
{
    presetsPath = path;
    presetsPending = true;
}

const OxPresetList& OxAudioPlugin::GetPresetElements()
{
    if (!presetsPending)
        return presetElements;
    // Cleared before the load, so that one that fails isn't tried again at each call.
    presetsPending = false;
    // The list points to items of the document, so it is emptied before a load can replace them.
    presetElements.Clear();
    OxGuard([&] {
        if (OxFile::Exists(presetsPath))
            presetDocument.LoadFromFile(presetsPath);
        else if (presetDocument.GetChildren().IsEmpty())
            OxPresetDocument::LoadFactoryPresets(presetDocument, "oxpresets");
    });
    for (OxXMLTreeIterator i(presetDocument); OxXMLItem* item = i.Next();)
        if (item->GetName().EqualsNoCase("preset"))
            presetElements.Add(item);
    return presetElements;
}

void OxAudioPlugin::Store(OxStoreContext& context)
{
    // Only a load changes what the editor shows; saving skips the loop.
    for (int i = 0; !context.IsSaving() && i < automationAdapters.GetCount(); i++)
        NeedUpdateEditor(automationAdapters[i]);
}

// Messages to the host

void OxAudioPlugin::SendAutomation(int index, double value)
{
    interpolation->MarkChanged(index);
    if (adapter)
        adapter->SendAutomation(index, std::clamp(value, 0.0, 1.0));
}

void OxAudioPlugin::BeginEdit(int index)
{
    if (adapter)
        adapter->BeginEdit(index);
}

void OxAudioPlugin::EndEdit(int index)
{
    if (adapter)
        adapter->EndEdit(index);
}

void OxAudioPlugin::SendParameterValue(int index)
{
    if (adapter)
        adapter->SendValue(index);
}

void OxAudioPlugin::SendAllParameterValues()
{
    valuesChanged = true;
    TellValues();
}

void OxAudioPlugin::SendMovedValue(int index)
{
    if (adapter)
        adapter->SendMovedValue(index);
}

void OxAudioPlugin::TellValues()
{
    // The pauses are tested first, as the exchange would clear the flag and lose the news. Of
    // several threads that get here, the exchange lets just one send.
    if (!hostPauses && valuesChanged.exchange(false) && adapter)
        adapter->SendAllValues();
}

OxAudioPlugin::HostPause::~HostPause()
{
    // Pauses may overlap: of two, the first to end takes the count from 2 to 1 and leaves the news
    // to the other.
    if (--plugin.hostPauses)
        return;
    OxGuard([this] {
        plugin.TellValues();
        plugin.UpdateLatency();
    });
}

void OxAudioPlugin::SendMIDIEvent(int offset, const uint8_t* message)
{
    if (adapter)
        adapter->GenerateMIDIEvent(offset, message);
}
