#pragma once

#include "core/Module.h"
#include "gui/windows/Windows.h"
#include "presets/PresetUI.h"

// A library that has windows. Others that it loads share what belongs to all windows.
class OxWindowsModule : public OxModule {
public:
    ~OxWindowsModule() override;

    void Initialize() override;
    void DLLLoaded(OxDynamicLibrary& library) override;

    // For modules that have styles to offer: services to other libraries.
    virtual int CreateStyle(const OxString& /*name*/) { return 0; }
    virtual void RegisterStyle(bool /*on*/) {}

    // With the first editor; nothing when they exist. Takes what it is given, see OxWindows.
    void CreateWindows(OxStyle* style = nullptr, OxWindowSystem* windowSystem = nullptr);

private:
    OxOwnedPointer<OxWindows> windows; // none when another library has created them
    OxOwnedPointer<OxPresetUI> presetUI;
};
