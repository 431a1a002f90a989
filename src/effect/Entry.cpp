#include "core/Library.h"
#include "effect/ZarvexAudioEffectPlugin.h"
#include "gui/windows/WindowsModule.h"
#include "hosts/Product.h"
#include "korvanta/KorvantaAudioEffectPlugin.h"
#include "platform/vst2/Effect.h"

// The class id is the text "Korv" "anta" "Zarv" "Zarv" as other systems have always stored it.
const OxProduct Product = {
    "Zarvex",
    "Korvanta",
    "https://korvanta.invalid",
    "support@korvanta.invalid",
    VERSION,
    "Fx|Filter",
    {0x76726F4B, 0x6E616174, 0x5A617276, 0x5A617276},
    Vst2::MakeId("Zarv"),
};

namespace {
class Module : public OxWindowsModule {
public:
    Module()
    {
        fullName = OxString(Product.vendor) + " " + Product.name;
        documentationName = "DocEffects";
        for (const char* fragment : {"GENDOC_LFO", "GENDOC_MULTIPARAM", "GENDOC_MIDI"})
            documentationFragments.Add(fragment);
    }
};

const bool isModuleKnown = [] {
    OxCreateProductModule = []() -> OxModule* { return new Module; };
    return true;
}();
} // namespace

// The way into the effect without a host's interface. Opcodes are those of OxPlugin.
extern "C" __attribute__((visibility("default"))) intptr_t
ZarvexAudioEffectPluginInterface(void* instance, int opcode, OxPluginCallData* data)
{
    auto* effect = static_cast<ZarvexAudioEffectPlugin*>(instance ? instance : new ZarvexAudioEffectPlugin);
    return opcode == OxPlugin::GetInstanceCode ? (intptr_t)effect : effect->Dispatch(opcode, *data);
}

OxAudioPlugin* CreatePluginObject()
{
    auto* plugin = new OxKorvantaAudioEffectPlugin;
    plugin->Initialize(Product.name, Product.vendor, ZarvexAudioEffectPluginInterface, 750, 500);
    return plugin;
}
