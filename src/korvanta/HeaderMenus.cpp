/*
 * Fills the menus of two caption buttons and runs what is chosen in them. A menu is kept in a
 * member and shown without waiting; its close handler later reads the chosen id. Channel modes use
 * their index as id. In the settings menu, ids below FirstCommand are editor modes, and the others
 * lead to rows of a table, whose functions run within OxReportErrors. The commands that open pages
 * get the address from FindPage and do nothing when it is empty.
 */
#include "core/File.h"
#include "core/Format.h"
#include "core/HTTPStream.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/WaitWindow.h"
#include "gui/lists/Menu.h"
#include "gui/styles/Style.h"
#include "gui/windows/Windows.h"
#include "hosts/Product.h"
#include "korvanta/Header.h"
#include "korvanta/SettingsWindow.h"
#include "korvanta/UpdateCheck.h"

// Serves as a marker that is compared by address, not by its letters, so the table and OnSettings
// must use this same array.
static constexpr char EditorModes[] = "editor modes"; // the place of these in the menu

using Header = OxKorvantaAudioEffectPlugin::Header;

// Channel mode

void Header::OnChannelMode(OxOnItemParams<OxCaptionButton*>*)
{
    // Held by the member because ShowModalAsync doesn't wait for the choice, and the close handler
    // still needs the menu.
    menu.Set(new OxMenu(nullptr, "ChannelModeMenu"));
    for (int mode = 0; mode < OxChannelMode::Count; mode++) {
        const OxChannelModeInfo& info = OxChannelModes[mode];
        OxString text = OxFormat("<b>{0}</b><p>{1}")
                            .Arg(OxTranslate(info.alternativeName))
                            .Arg(OxTranslate(info.description));
        auto* item = new OxMenuItem(OxContentDataRef::FromMarkup(text), mode);
        item->isEnabled = plugin.IsChannelModeAvailable(mode);
        menu->AddItem(item);
    }
    menu->SetSelected(plugin.requestedChannelMode);
    menu->OnClose.AddHandler(this, &Header::OnChannelModeMenu);
    menu->ShowModalAsync(&editor);
}

void Header::OnChannelModeMenu(OxOnNotifyParams*)
{
    if (menu->chosenId == OxMenu::NothingChosen)
        return;
    // The id is the mode itself. Processing is set up after the change, so that it finds the new
    // mode; the label in the caption follows with the next Update.
    plugin.requestedChannelMode = menu->chosenId;
    plugin.InitProcessing();
}

// Settings

// Without a command: a separator
struct Header::MenuCommand {
    const char* text = nullptr;
    const char* help = nullptr;
    OxStdIcon::Value icon = OxStdIcon::Process;
    void (Header::*run)() = nullptr;
};

// The order here is that of the menu, and a row's position plus FirstCommand is its id. A row
// without a function to run becomes a separator, except for the marker.
const Header::MenuCommand Header::MenuCommands[] = {
    {"Settings", "Shows settings of the processing, mostly of its quality and performance.",
     OxStdIcon::Process, &Header::ShowSettings},
    {"MIDI settings", "Displays a setup for external MIDI controllers.", OxStdIcon::Process,
     &Header::ShowMIDISettings},
    {"Style", "Shows a style configuration, which defines appearance and size of the plug-in.",
     OxStdIcon::Eye, &Header::EditStyle},
    {},
    {"Set default editor size",
     "Sets current size of the GUI as default for all new instances of this plug-in.", OxStdIcon::Process,
     &Header::SetDefaultSize},
    {"Reset default editor size and style", "Reverts to original style and default size of the GUI.",
     OxStdIcon::Process, &Header::ResetSizeAndStyle},
    {"Set default settings", "Makes the current settings the ones with which the plug-in starts.",
     OxStdIcon::Process, &Header::SetDefaultSettings},
    {},
    {EditorModes},
    {},
    {"Check for updates", "Checks Korvanta server for potential updates.", OxStdIcon::Process,
     &Header::CheckForUpdates},
    {"Home", "Opens the page of this plug-in.", OxStdIcon::WWW, &Header::OpenHomePage},
    {"Audio tutorials", "Opens Korvanta audio processing tutorials page.", OxStdIcon::WWW,
     &Header::OpenTutorials},
    {"Contact support", "Lets you write a message to Korvanta.", OxStdIcon::Pencil, &Header::ContactSupport},
    {"Mail support", "Opens a message to Korvanta in your mail client.", OxStdIcon::Mail,
     &Header::MailSupport},
};

void Header::OnSettings(OxOnItemParams<OxCaptionButton*>*)
{
    menu.Set(new OxMenu(nullptr, "MixerModeMenu"));
    int id = FirstCommand;
    for (const MenuCommand& command : MenuCommands) {
        // Has to come before the test of run, which is null in the marker's row too and would make
        // it a separator.
        if (command.text == EditorModes)
            AddEditorModes();
        else if (command.run)
            menu->AddItem(
                new OxMenuItem(OxTranslate(command.text), OxTranslate(command.help), command.icon, id));
        else
            menu->AddSeparator();
        // Counts separators and the marker as well, to stay in step with the table: the command
        // for the default size in row 4 gets 14, and 14 - 10 leads back to row 4.
        id++;
    }
    menu->OnClose.AddHandler(this, &Header::OnSettingsMenu);
    menu->ShowModalAsync(&editor);
}

void Header::AddEditorModes()
{
    constexpr const char* Help[] = {
        "Shows values as sliders, here and in new instances of the plug-in.",
        "Shows values as knobs, here and in new instances of the plug-in.",
        "Shows values as small fields, here and in new instances of the plug-in."};
    // There are three help texts, so a further mode needs another one above. The modes must also
    // stay below FirstCommand, or they would be taken for commands.
    for (int mode = 0; mode < OxEditorMode::GetCount(); mode++)
        menu->AddItem(
            new OxMenuItem(OxEditorMode::Identifiers[mode], OxTranslate(Help[mode]),
                           plugin.editorMode == mode ? OxStdIcon::CheckBoxOn : OxStdIcon::CheckBoxOff, mode));
}

void Header::OnSettingsMenu(OxOnNotifyParams*)
{
    OxReportErrors(&editor, [this, id = menu->chosenId] {
        // Relies on NothingChosen being less than FirstCommand, as it would otherwise be used as a
        // row of the table. Rows without a function got no item with their id, so run isn't null
        // here.
        if (id >= FirstCommand)
            (this->*MenuCommands[id - FirstCommand].run)();
        else if (id != OxMenu::NothingChosen)
            plugin.ChangeEditorMode(id);
    });
}

void Header::ShowSettings()
{
    settingsWindow.Set(new SettingsWindow(plugin, &editor));
    settingsWindow->ShowModalAsync(&editor);
}

void Header::EditStyle()
{
    OxStyle& style = OxWindows::Get()->GetStyle();
    // Works on the style that OxWindows holds, not on a copy for this editor. It is saved once
    // Configure returns, without asking how the dialog ended.
    style.Configure(&editor);
    OxXMLItem settings("StyleConfiguration");
    style.SaveSettings(settings);
    settings.SaveToFile(OxKorvantaAudioEffectPlugin::GetStylePath(), "utf-8");
}

void Header::SetDefaultSize()
{
    OxControl::Point size = editor.GetCurrentSize();
    plugin.WriteDefaultEditorSize(size.x, size.y);
    OxShowInformation(OxTranslate("Default editor size has successfully been set."), &editor);
}

void Header::ResetSizeAndStyle()
{
    // With confirmations switched off, the question is skipped and the reset goes ahead.
    if (OxAudioPlugin::GetConfirmationEnabled() &&
        !OxShowQuestion(OxTranslate("Are you sure you want to reset the default editor size and style?"),
                        &editor))
        return;
    plugin.ResetDefaultEditorSize();
    // This is the file that EditStyle writes. The style in use isn't replaced here, which is why
    // the message asks for a restart.
    OxGuard([] { OxFile::DeleteFile(OxKorvantaAudioEffectPlugin::GetStylePath()); });
    OxShowInformation(OxTranslate("Default editor size and style have successfully been reverted to original "
                                  "settings. Please restart your host for the changes to take effect."),
                      &editor);
}

void Header::SetDefaultSettings()
{
    plugin.SetDefaultSettingsToCurrent();
    OxShowInformation(OxTranslate("Default settings have successfully been set."), &editor);
}

// The maker's server

void Header::CheckForUpdates()
{
    OxString address = FindPage("/updatecheck.php", editor);
    if (address.IsEmpty())
        return;
    OxString newest;
    try {
        if (!OxWaitFor(&editor, OxTranslate("Looking for a newer version"),
                       [&] { newest = OxFindNewerVersion(address, Product.name, Product.version); }))
            return;
    } catch (const OxException& exception) {
        // Caught here rather than left to OxReportErrors in OnSettingsMenu, so that the hint about
        // the connection comes before the actual error.
        OxShowError(
            OxTranslate("Couldn't connect to Korvanta server. Please check your internet connection.") +
                "\n" + exception.message,
            &editor);
        return;
    }
    if (newest.IsEmpty()) {
        OxShowInformation(OxTranslate("No new updates have been found."), &editor);
        return;
    }
    OxString question =
        OxFormat(
            OxTranslate(
                "There is a newer version {0} available. Would you like to proceed to the download page?"))
            .Arg(newest);
    // The address of the check also serves for the redirect. The name is encoded, since a space or
    // an ampersand in it would break the query.
    if (OxShowQuestion(question, &editor, true))
        OxFile::ExecuteWWW(address + "?cmd=redirect&product=" + OxHTTPStream::EncodeFormValue(Product.name));
}

void Header::OpenHomePage()
{
    OpenPage("/plugins/product.php?id=" + OxHTTPStream::EncodeFormValue(Product.name));
}

void Header::OpenPage(const OxString& page)
{
    OxString address = FindPage(page, editor);
    if (!address.IsEmpty())
        OxFile::ExecuteWWW(address);
}
