/*
 * Creates an inner plug-in through its entry function and talks to it by opcodes in one direction
 * and callback codes in the other. Creation runs in a fixed order: connect, fetch the parameter
 * table, initialize. Arguments travel in an OxPluginCallData that lives on the caller's stack, so
 * a plug-in must not keep its address.
 */
#include "plugin/inner/PluginHost.h"

#include "plugin/inner/AudioEffectPlugin.h"

#include <iterator>

namespace {
intptr_t HostCallback(void* host, int code, OxPluginCallData* data)
{
    return static_cast<OxPluginHost*>(host)->Dispatch(code, *data);
}
} // namespace

OxPluginHost::~OxPluginHost()
{
    if (created)
        DestroyInstance();
}

intptr_t OxPluginHost::Dispatch(int code, OxPluginCallData& data)
{
    // Codes 1 to 8 are known. One of them without a handler still returns 0, while others give -1.
    if (code <= 0 || code >= (int)std::size(handlers))
        return -1;
    if (handlers[code])
        handlers[code](*this, (int)data[0]);
    return 0;
}

void* OxPluginHost::GetInstance()
{
    OxPluginCallData data;
    return (void*)Call(OxPlugin::GetInstanceCode, data);
}

void OxPluginHost::DestroyInstance()
{
    OxPluginCallData data;
    Call(OxPlugin::DestroyCode, data);
}

void OxPluginHost::SendParameterChange(int index)
{
    OxPluginCallData data(index);
    Call(OxPlugin::ParameterChangeCode, data);
}

void OxPluginHost::OpenEditor(const OxPluginEditorAreas& areas)
{
    OxPluginCallData data((intptr_t)&areas);
    Call(OxPlugin::CreateEditorCode, data);
}

void OxPluginHost::CloseEditor()
{
    OxPluginCallData data;
    Call(OxPlugin::DestroyEditorCode, data);
}

intptr_t OxPluginHost::Call(int opcode, OxPluginCallData& data)
{
    return entry ? entry(instance, opcode, &data) : -1;
}

int OxAudioEffectPluginHost::CreateInstance()
{
    OxPluginCallData data((intptr_t)this, (intptr_t)HostCallback);
    // The entry function gets a null instance here, as its answer is what sets it. It must be
    // present: the -1 that Call returns without one would pass for an instance.
    instance = (void*)Call(OxPlugin::ConnectCode, data);
    return instance ? 0 : 1;
}

int CreateAudioEffectPluginHost(OxPluginFunction entry, const OxString& name, OxAudioEffectPluginHost*& host)
{
    if (!entry)
        return 4;
    OxOwnedPointer<OxAudioEffectPluginHost> newHost(new OxAudioEffectPluginHost);
    newHost->entry = entry;
    if (newHost->CreateInstance() != 0)
        return 5;
    // Set before the table is fetched, so that a failure there still destroys the plug-in along
    // with newHost.
    newHost->created = true;
    OxPluginCallData data;
    newHost->parameterTable = (OxPluginParameterTable*)newHost->Call(OxPlugin::GetParameterTableCode, data);
    if (!newHost->parameterTable)
        return 6;
    newHost->Call(OxPlugin::InitializeCode, data);
    newHost->pluginName = name;
    // The caller owns the host from here on. After an error its pointer is unchanged.
    host = newHost.Detach();
    return 0;
}
