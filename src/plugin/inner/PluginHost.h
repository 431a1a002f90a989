#pragma once

#include "plugin/inner/Plugin.h"

// Host side of an inner plug-in: sends it opcodes and turns its callback codes into calls of handlers.
class OxPluginHost : public OxEventTarget {
public:
    using Handler = void (*)(OxPluginHost& host, int index);

    ~OxPluginHost() override; // deletes the plug-in

    virtual int CreateInstance() = 0; // 0 success
    intptr_t Dispatch(int code, OxPluginCallData& data);

    void* GetInstance();
    void DestroyInstance();
    void SendParameterChange(int index);
    void OpenEditor(const OxPluginEditorAreas& areas);
    void CloseEditor();
    intptr_t Call(int opcode, OxPluginCallData& data); // -1 without an entry function

    OxPluginFunction entry = nullptr;
    void* instance = nullptr;
    Handler handlers[9] = {}; // by callback code
    OxPluginParameterTable* parameterTable = nullptr;
    OxString pluginName;
    bool created = false;      // the plug-in goes with this host
    OxObject* owner = nullptr; // whom the handlers serve
};

class OxAudioEffectPluginHost : public OxPluginHost {
public:
    int CreateInstance() override;
};

// 0 success, 4 no entry function, 5 no instance, 6 no parameter table.
int CreateAudioEffectPluginHost(OxPluginFunction entry, const OxString& name, OxAudioEffectPluginHost*& host);
