/*
 * Creates the shared OxWindows for a module, or takes over one that another module made. DLLLoaded
 * passes the current instance to a loaded library through a service, whose handler stores it
 * there, so that CreateWindows then finds it and makes no second one.
 */
#include "gui/windows/WindowsModule.h"

#include "core/DynamicLibrary.h"
#include "gui/dialogs/PresetWindowUI.h"
#include "gui/styles/Style.h"
#include "gui/windows/WindowSystem.h"

namespace {
constexpr char ShareWindows[] = "OxWindowsConfiguration";
}

OxWindowsModule::~OxWindowsModule()
{
    // Released in the reverse order of their making. The instance is cleared last, so Get still
    // answers while they go.
    presetUI.Release();
    windows.Release();
    OxWindows::Set(nullptr);
}

void OxWindowsModule::Initialize()
{
    OxModule::Initialize();
    AddService(ShareWindows, [](OxModule&, OxServiceArguments& arguments) {
        // Only the shared pointer is set; the windows member stays as it is, so this module does
        // not own what it was given.
        OxWindows::Set((OxWindows*)arguments.value);
        return 0;
    });
    AddService("OxWindowsCreateStyle", [](OxModule& module, OxServiceArguments& arguments) {
        auto* name = (const char*)arguments.value;
        return static_cast<OxWindowsModule&>(module).CreateStyle(name ? OxString::FromChars(name)
                                                                      : OxString());
    });
    AddService("OxWindowsRegisterStyle", [](OxModule& module, OxServiceArguments& arguments) {
        static_cast<OxWindowsModule&>(module).RegisterStyle(arguments.value);
        return 0;
    });
}

void OxWindowsModule::DLLLoaded(OxDynamicLibrary& library)
{
    OxModule::DLLLoaded(library);
    OxGuard([&] {
        OxServiceArguments arguments;
        arguments.value = OxWindows::Get();
        library.CallService(ShareWindows, arguments);
    });
}

void OxWindowsModule::CreateWindows(OxStyle* style, OxWindowSystem* windowSystem)
{
    if (OxWindows::Get())
        return;
    windows.Set(new OxWindows(style, windowSystem));
    OxWindows::Set(windows.Get());
    presetUI.Set(new OxPresetWindowUI);
}
