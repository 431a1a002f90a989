#include "hosts/Product.h"
#include "hosts/vst2/AudioPluginVSTAdapter.h"

using namespace Vst2;

static OxAudioPluginVSTAdapter* CreateVstPlugin(HostCallback host)
{
    return OxGuard((OxAudioPluginVSTAdapter*)nullptr, [&]() -> OxAudioPluginVSTAdapter* {
        OxLibraryUse use; // the plug-in is made before its adapter
        if (OxAudioPlugin* plugin = CreatePluginObject())
            return new OxAudioPluginVSTAdapter(host, plugin);
        OxTrace("Error creating Vst plugin object.");
        return nullptr;
    });
}

// Exported as "main" too, for older hosts; the linker gives it that name, which C++ keeps to itself.
extern "C" __attribute__((visibility("default"))) Effect* VSTPluginMain(HostCallback host)
{
    if (!host || host(nullptr, HostOp::GetVersion, 0, 0, nullptr, 0) == 0)
        return nullptr;
    OxAudioPluginVSTAdapter* adapter = CreateVstPlugin(host);
    if (!adapter)
        return nullptr;
    adapter->GetEffect()->uniqueId = Product.vst2Id;
    return adapter->GetEffect();
}
