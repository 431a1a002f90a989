/*
 * Builds, updates and takes down the editor of the plug-in, and runs the morphing of presets.
 * InitializeOxWindows loads the style and creates the window system; CreateEditorContents then
 * adds the header, which exists as long as the editor's contents do. The other methods therefore
 * test the header before they use it. OnPresetMorph works on the live settings and the slots that
 * the plug-in keeps.
 */
#include "core/File.h"
#include "core/Format.h"
#include "core/Library.h"
#include "core/Shell.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/styles/TexturedStyle.h"
#include "gui/windows/WindowsModule.h"
#include "korvanta/ABCDEditor.h"
#include "korvanta/Header.h"

#include <atomic>

namespace {
// What the user has chosen, or the look as it is made.
void LoadStyleSettings(OxXMLItem& settings)
{
    try {
        settings.LoadFromFile(OxKorvantaAudioEffectPlugin::GetStylePath());
    } catch (const OxException&) {
        // Drops whatever a failed load may have left, so that it doesn't mix with the default
        // look.
        settings.Clear();
        settings.SetAttribute("Style", "Default");
        // Four colours are given, so MainColorCount must not exceed four.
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
    // Leads to OnEditorModeChanged, registered in the constructor, which rebuilds the editor.
    editorModeChanged.Post({});
    SetEditorMode(mode);
}

bool OxKorvantaAudioEffectPlugin::InitializeOxWindows()
{
    auto* module = dynamic_cast<OxWindowsModule*>(OxGetModule());
    if (!module)
        return false;
    try {
        auto* style = new OxTexturedStyle;
        OxXMLItem settings;
        LoadStyleSettings(settings);
        style->LoadSettings(settings);
        module->CreateWindows(style);
        return true;
    } catch (const OxException& exception) {
        // Shared by all instances in the process. The exchange returns the old value, so even with
        // several threads one caller alone shows the warning.
        static std::atomic<bool> isTold = false; // hosts ask again and again
        if (!isTold.exchange(true))
            OxShowSystemWarning(
                OxTranslate("Could not load required resources. The software hasn't been installed "
                            "correctly. Please reinstall the software and contact our support if it won't "
                            "help.") +
                " (" + exception.message + ")");
        return false;
    }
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
    // Goes before the contents of the base, in reverse order of their creation.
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

// The blend becomes the settings of the live slot. When that is one of the corners, the user may move it
// away.
void OxKorvantaAudioEffectPlugin::OnPresetMorph()
{
    // Kept for a cancelled dialog, since the blending changes the live settings while it is open.
    OxXMLItem before;
    {
        OxLocker editorHeld(editorLock);
        StoreLiveSlot();
        before.CopyFrom(GetSlot(presetIndex));
    }
    int load = GetLoadCount();
    bool isAccepted = ABCDEditor(*this, editor).RunModal() == OxModalValue::OK;
    // Something else was loaded while the dialog was open; restoring or moving slots now would
    // spoil it.
    if (load != GetLoadCount())
        return;
    if (!isAccepted) {
        StoreSettings({false, before});
        SendAllParameterValues();
        return;
    }
    constexpr int FirstFree = 4;
    // Slots E to H are no corners: with F live, 5 >= 4, the blend simply stays there. With B live,
    // 1 < 4, the user is asked.
    if (presetIndex >= FirstFree)
        return;
    OxString question =
        OxFormat(OxTranslate("Slot {0} is selected, so the result of the morphing replaces it, and the next "
                             "morphing will start from other settings.<p><p><b>Would you like to select slot "
                             "E instead, so that A, B, C and D are kept?"))
            .Arg(SlotNames[presetIndex]);
    // The count is compared again, as a load may also happen while the question is open.
    if (OxShowQuestion(OxContentDataRef::FromMarkup(question), editor, true) && load == GetLoadCount()) {
        previousSlot = presetIndex;
        // Nothing needs loading: the live settings, which are the blend, now count as those of E
        // and replace what E held. The corner keeps what StoreLiveSlot saved before the dialog.
        presetIndex = selectedSlot = FirstFree;
    }
}
