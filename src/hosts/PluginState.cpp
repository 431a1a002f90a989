/*
 * Saves a plug-in's settings as a compressed XML document and loads them again. Both ways run the
 * same Store calls, and the context's first argument decides whether they write or read, so the
 * two can't drift apart.
 */
#include "hosts/PluginState.h"

#include "core/MemoryStream.h"
#include "core/StoreContext.h"
#include "hosts/HostedEditor.h"
#include "plugin/AudioPlugin.h"

OxByteBufferRef OxSavePluginState(OxAudioPlugin& plugin, const OxStoreMore& storeMore)
{
    OxAudioPlugin::HostPause pause(plugin); // it may wait for a thread that waits for the windows
    OxEditorAccess windowsHeld;
    plugin.FinishPresetStep();
    OxXMLItem settings("settings");
    OxStoreContext context(true, settings);
    plugin.Store(context);
    if (storeMore)
        storeMore(context);
    OxMemoryStream stream;
    settings.SaveCompressed(stream);
    stream.Compact();
    return stream.GetBuffer();
}

void OxLoadPluginState(OxAudioPlugin& plugin, const void* data, int size, const OxStoreMore& storeMore)
{
    OxMemoryStream stream;
    stream.SetData(data, size);
    OxXMLItem settings;
    // Checked before the plug-in is paused or touched, so data of another kind leaves it as it
    // was.
    if (!settings.LoadCompressed(stream) || !settings.GetName().EqualsNoCase("settings"))
        return;
    OxAudioPlugin::HostPause pause(plugin);
    OxEditorAccess windowsHeld;
    plugin.FinishPresetStep(); // it would come afterwards
    // The same order as in saving: the plug-in first, then what the caller adds.
    OxStoreContext context(false, settings);
    plugin.Store(context);
    if (storeMore)
        storeMore(context);
}
