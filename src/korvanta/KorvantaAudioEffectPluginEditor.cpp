#include "core/File.h"
#include "core/Library.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/styles/TexturedStyle.h"
#include "gui/windows/WindowsModule.h"
#include "korvanta/Header.h"

namespace {
// What the user has chosen, or the look as it is made.
void LoadStyleSettings(OxXMLItem& settings)
{
    try {
        settings.LoadFromFile(OxKorvantaAudioEffectPlugin::GetStylePath());
    } catch (const OxException&) {
        settings.Clear();
        settings.SetAttribute("Style", "Default");
        const char* mainColors[] = {"506B877C", "008ADDFF", "BDCA26DC", "E3C812FF"};
        for (int i = 0; i < OxBaseStyle::MainColorCount; i++)
            settings.SetAttribute("maincolor" + OxString::FromInt64(i), mainColors[i]);
    }
}
} // namespace

OxString OxKorvantaAudioEffectPlugin::GetStylePath()
{
    return OxFile::CombinePath(OxGetModule()->GetModuleDataPath(), "Style.cfg");
}

void OxKorvantaAudioEffectPlugin::ChangeEditorMode(int mode)
{
    editorMode = mode;
    editorModeChanged.Post({});
    SetEditorMode(mode);
}

bool OxKorvantaAudioEffectPlugin::InitializeOxWindows()
{
    auto* module = dynamic_cast<OxWindowsModule*>(OxGetModule());
    if (!module)
        return false;
    auto* style = new OxTexturedStyle;
    OxXMLItem settings;
    LoadStyleSettings(settings);
    style->LoadSettings(settings);
    module->CreateWindows(style);
    return true;
}

void OxKorvantaAudioEffectPlugin::CreateEditorContents()
{
    OxAudioEffectPluginToAudioPluginAdapter::CreateEditorContents();
    Presets.exchangeAddress = GetPresetExchangeAddress();
    header.Set(new Header(*this));
}

void OxKorvantaAudioEffectPlugin::EndEditing()
{
    OxAudioEffectPluginToAudioPluginAdapter::EndEditing();
    if (header)
        header->EndMeasurement();
}

void OxKorvantaAudioEffectPlugin::DestroyEditorContents()
{
    header.Release();
    OxAudioEffectPluginToAudioPluginAdapter::DestroyEditorContents();
}

void OxKorvantaAudioEffectPlugin::ProcessUpdate()
{
    OxAudioEffectPluginToAudioPluginAdapter::ProcessUpdate();
    if (!header)
        return;
    header->Update();
    if (OxString error = OxWindows::Get()->GetStyle().TakeLoadError(); !error.IsEmpty())
        OxShowError(error, GetEditor());
}
