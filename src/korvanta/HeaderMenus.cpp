#include "core/File.h"
#include "core/Format.h"
#include "gui/lists/Menu.h"
#include "gui/styles/Style.h"
#include "gui/windows/Windows.h"
#include "korvanta/Header.h"

using Header = OxKorvantaAudioEffectPlugin::Header;

// Channel mode

void Header::OnChannelMode(OxOnItemParams<OxCaptionButton*>*)
{
    menu.Set(new OxMenu(nullptr, "ChannelModeMenu"));
    for (int mode = 0; mode < OxChannelMode::Count; mode++) {
        const OxChannelModeInfo& info = OxChannelModes[mode];
        auto* item = new OxMenuItem(OxTranslate(info.alternativeName), OxTranslate(info.description),
                                    OxMenuItem::NoIcon, mode);
        item->isEnabled = mode != OxChannelMode::Surround || OxAudioPlugin::IsSurroundActivated();
        menu->AddItem(item);
    }
    menu->OnClose.AddHandler(this, &Header::OnChannelModeMenu);
    menu->ShowModalAsync(&editor);
}

void Header::OnChannelModeMenu(OxOnNotifyParams*)
{
    if (menu->chosenId == OxMenu::NothingChosen)
        return;
    plugin.requestedChannelMode = menu->chosenId;
    plugin.InitProcessing();
}

// Settings

// Null commands are separators; those with an argument are one of several choices.
struct Header::MenuCommand {
    const char* text = nullptr;
    const char* help = nullptr;
    OxStdIcon::Value icon = OxStdIcon::Process;
    void (Header::*run)() = nullptr;
};

const Header::MenuCommand Header::MenuCommands[] = {
    {"Style", "Shows a style configuration, which defines appearance and size of the plugin.", OxStdIcon::Eye,
     &Header::EditStyle},
    {},
    {"Set default editor size",
     "Sets current size of the GUI as default for all new instances of this plugin.", OxStdIcon::Process,
     &Header::SetDefaultSize},
    {"Reset default editor size and style", "Reverts to original style and default size of the GUI.",
     OxStdIcon::Process, &Header::ResetSizeAndStyle},
    {"Set default settings",
     "Sets current settings as defaults which will be used everytime the plugin is open.", OxStdIcon::Process,
     &Header::SetDefaultSettings},
    {},
};

void Header::OnSettings(OxOnItemParams<OxCaptionButton*>*)
{
    menu.Set(new OxMenu(nullptr, "MixerModeMenu"));
    int id = FirstCommand;
    for (const MenuCommand& command : MenuCommands) {
        if (command.run)
            menu->AddItem(
                new OxMenuItem(OxTranslate(command.text), OxTranslate(command.help), command.icon, id));
        else
            menu->AddSeparator();
        id++;
    }
    for (int mode = 0; mode < OxEditorMode::GetCount(); mode++)
        menu->AddItem(new OxMenuItem(
            OxEditorMode::Identifiers[mode],
            OxTranslate(
                "Changes the editor mode for all instances of the plugin, the change may need restart of "
                "your host."),
            plugin.editorMode == mode ? OxStdIcon::CheckBoxOn : OxStdIcon::CheckBoxOff, mode));
    menu->OnClose.AddHandler(this, &Header::OnSettingsMenu);
    menu->ShowModalAsync(&editor);
}

void Header::OnSettingsMenu(OxOnNotifyParams*)
{
    int id = menu->chosenId;
    if (id >= FirstCommand)
        (this->*MenuCommands[id - FirstCommand].run)();
    else if (id != OxMenu::NothingChosen)
        plugin.ChangeEditorMode(id);
}

void Header::EditStyle()
{
    OxStyle& style = OxWindows::Get()->GetStyle();
    style.Configure(&editor);
    OxXMLItem settings("StyleConfiguration");
    style.SaveSettings(settings);
    settings.SaveToFile(OxKorvantaAudioEffectPlugin::GetStylePath(), "utf-8");
}

void Header::SetDefaultSize()
{
    OxControl::Point size = editor.GetCurrentSize();
    plugin.WriteDefaultEditorSize(size.x, size.y);
}

void Header::ResetSizeAndStyle()
{
    plugin.ResetDefaultEditorSize();
    OxGuard([] { OxFile::DeleteFile(OxKorvantaAudioEffectPlugin::GetStylePath()); });
}

void Header::SetDefaultSettings()
{
    plugin.SetDefaultSettingsToCurrent();
}
