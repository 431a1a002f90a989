#include "hosts/Product.h"
#include "hosts/vst2/AudioPluginVSTAdapter.h"

using namespace Vst2;

static OxAudioPluginVSTAdapter* CreateVstPlugin(HostCallback host)
{
    return OxGuard("VST Plugin main", (OxAudioPluginVSTAdapter*)nullptr, [&]() -> OxAudioPluginVSTAdapter* {
        const OxLibraryUse use; // the plug-in is made before its adapter
        if (OxAudioPlugin* plugin = CreatePluginObject())
            return new OxAudioPluginVSTAdapter(host, plugin);
        OxTrace("Error creating Vst plugin object.");
        return nullptr;
    });
}

extern "C" {

// Older hosts look for "main", a name that C++ keeps to itself.
__attribute__((visibility("default"))) Effect* OldVSTPluginMain(HostCallback host) __asm__("main");
__attribute__((visibility("default"))) Effect* VSTPluginMain(HostCallback host);

Effect* VSTPluginMain(HostCallback host)
{
    if (!host || host(nullptr, HostOp::GetVersion, 0, 0, nullptr, 0) == 0)
        return nullptr;
    OxAudioPluginVSTAdapter* adapter = CreateVstPlugin(host);
    if (!adapter)
        return nullptr;
    adapter->GetEffect()->uniqueId = Product.vst2Id;
    return adapter->GetEffect();
}

Effect* OldVSTPluginMain(HostCallback host)
{
    return VSTPluginMain(host);
}
}
