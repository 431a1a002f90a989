/*
 * Shows and applies the settings outside of presets: general switches, the channel mode and the
 * accuracy of modulation. The constructor builds three panels, and the boxes in them come from
 * tables or from the list of channel modes. Each box carries its index, by which the handlers find
 * the entry again, so the order of a table and the numbers given to its boxes must agree. Changes
 * take effect at once, without an OK; some of them reach just new instances or a restarted host,
 * which the user is told.
 */
#include "korvanta/SettingsWindow.h"

#include "core/Format.h"
#include "gui/Panel.h"
#include "gui/controls/Button.h"
#include "gui/dialogs/MessageDialogWindow.h"
#include "gui/dialogs/WaitWindow.h"
#include "gui/layouts/LayoutGrid.h"
#include "gui/windows/Windows.h"
#include "korvanta/SurroundSettingsWindow.h"

using Plugin = OxKorvantaAudioEffectPlugin;
using SettingsWindow = Plugin::SettingsWindow;

// Switches and choices are found again by their number, which they carry under this key.
static constexpr int NumberKey = 0;

// One row of the general settings. Both functions are plain pointers, so the lambdas can't capture
// anything and get the plug-in or the window as an argument. After set, isOn is asked again and
// has the last word on what the box shows.
struct SettingsWindow::Switch {
    const char *id, *caption, *info;
    bool (*isOn)(Plugin& plugin);
    void (*set)(SettingsWindow& window, bool on);
};

// The preset exchange has to stay first, because AddSwitches puts the button for it after entry 0.
// The other entries can move freely, as their numbers are given anew whenever the window is built.
const SettingsWindow::Switch SettingsWindow::Switches[] = {
    {"enableonlinepresetexchange", "Enable online preset exchange",
     "This feature shares your presets and receives presets from other users.",
     [](Plugin&) { return !GetPresetExchangeAddress().IsEmpty(); },
     [](SettingsWindow& window, bool on) { window.SetPresetExchange(on); }},
    {"showconfirmations", "Show confirmations for destructive actions",
     "Should a confirmation window be shown when resetting settings etc.?",
     [](Plugin&) { return GetConfirmationEnabled(); },
     [](SettingsWindow&, bool on) { SetConfirmationEnabled(on); }},
    {"hqupsampling", "High-quality upsampling",
     "Provides maximum quality when upsampling, but requires more CPU and induces latency.",
     [](Plugin& plugin) { return (bool)plugin.highQualityUpsampling; },
     [](SettingsWindow& window, bool on) { window.SetHighQualityUpsampling(on); }},
    {"automationcompatibilitymode", "Automation compatibility mode",
     "Keeps the numbers of the parameters, by which hosts find them.<p>Leave it on: without it, automation "
     "in your projects moves other parameters.",
     [](Plugin&) { return GetAutomationCompatibilityMode(); },
     [](SettingsWindow& window, bool on) { window.SetCompatibility(on); }},
    {"TabletMode", "Tablet mode",
     "Enables better support for tablets at the expense of worse support for mouse.",
     [](Plugin&) { return OxWindows::Get()->IsTabletMode(); },
     [](SettingsWindow&, bool on) { SetTabletMode(on); }},
    {"SurroundActivated", "Activate surround",
     "You may disable surround for some older hosts, which do not support surround-compliant plug-ins.",
     [](Plugin&) { return IsSurroundActivated(); },
     [](SettingsWindow& window, bool on) { window.SetSurround(on); }},
};

namespace {
struct Protection {
    const char *name, *description;
    int blockSize; // samples between two updates of the modulation
};
// At 48 kHz, 2048 samples last about 43 ms, 256 about 5.3 ms and 8 about 0.17 ms. The entry whose
// size equals MaxLFOBlockSize is shown as checked; with a size that isn't listed, none is.
constexpr Protection Protections[] = {
    {"Minimal", "Updates every 2048 samples.", 2048},
    {"Normal", "Updates every 256 samples, which is usually good enough.", 256},
    {"High", "Updates every 32 samples and needs more CPU.", 32},
    {"Very high", "Updates every 8 samples and needs much CPU.", 8},
    {"Extreme", "Updates every sample and needs the most CPU.", 1},
};

// The sender must be a control that AddBox has numbered; the cast doesn't check it.
int GetNumber(const OxOnNotifyParams* params)
{
    return (int)static_cast<OxControl*>(params->sender)->attachments.GetNumber(NumberKey);
}

// The panel must already have a layout, as it has when it comes from AddPanel, since the box goes
// into the last one. The number is attached before the handler, which relies on it.
template <class Window>
OxCheckBox* AddBox(OxControl& panel, Window* window, int number, const char* id, const char* caption,
                   const char* info, bool isOn, void (Window::*onClick)(OxOnNotifyParams*))
{
    auto* box = new OxCheckBoxWithInfo(&panel, id, OxTranslate(caption), OxTranslate(info), isOn);
    box->attachments.SetNumber(NumberKey, number);
    box->OnNotify.AddHandler(window, onClick);
    panel.layouts.GetLast()->AddFromXml(box);
    return box;
}
} // namespace

SettingsWindow::SettingsWindow(Plugin& plugin, OxControl* owner)
    : OxWindow(owner, "Settings", OxTranslate("Settings")), plugin(plugin)
{
    SetHelp(OxTranslate("<name>Settings</name> define the quality of the processing, the channels that are "
                        "processed, and how the plug-in works with its host and its user."));
    // Must exist before the first AddPanel, which places its panel in the last layout of the
    // window. General settings and channel mode share the first row.
    auto* grid = new OxLayoutGrid(this, 2); // low enough for small screens
    AddSwitches(*AddPanel("general", "General settings"));
    OxControl* channel = AddPanel("Channel", "Channel mode");
    channel->layoutRatio.x = 0; // else the widest text widens both
    AddChannelModes(*channel);
    OxControl* protection = AddPanel("Modulator", "Accuracy of modulation and automation");
    // The third panel takes both columns of the second row.
    grid->SetSpan(protection, 2);
    AddProtections(*protection);
}

OxControl* SettingsWindow::AddPanel(const char* id, const char* caption)
{
    auto* panel = new OxPanel(this, id, caption, OxCaptionType::Normal);
    layouts.GetLast()->AddFromXml(panel);
    // This grid belongs to the panel, not to the window; the boxes and buttons added later find it
    // as the panel's last layout.
    new OxLayoutGrid(panel);
    return panel;
}

// General settings

void SettingsWindow::AddSwitches(OxControl& panel)
{
    int number = 0;
    for (const Switch& each : Switches) {
        AddBox(panel, this, number, each.id, each.caption, each.info, each.isOn(plugin),
               &SettingsWindow::OnSwitch);
        // True from the second switch on, so the button follows the first one alone. The increment
        // happens in either case and keeps the number in step with the table.
        if (number++ > 0)
            continue;
        auto* exchange = new OxButton(&panel, "onlinepresetexchangenow",
                                      OxContentDataRef::FromText(OxTranslate("Exchange now!")), this,
                                      &SettingsWindow::OnExchangeNow);
        exchange->SetHelp(OxTranslate("<name>Exchange now! button</name> exchanges presets at once."));
        panel.layouts.GetLast()->AddFromXml(exchange);
    }
}

void SettingsWindow::OnSwitch(OxOnNotifyParams* params)
{
    auto* box = static_cast<OxCheckBox*>(params->sender);
    const Switch& changed = Switches[GetNumber(params)];
    // A setter may return without a change or throw, in which case the error is reported and the
    // next line still runs.
    OxReportErrors(this, [&] { changed.set(*this, box->GetCheckState()); });
    // The box shows what really holds now. If the user declines to switch the compatibility mode
    // off, for example, it becomes checked again.
    box->SetCheckState(changed.isOn(plugin));
}

void SettingsWindow::SetPresetExchange(bool on)
{
    // Without a usable address the exchange stays off; FindPage has told the user why. Switching
    // off needs no address.
    if (on && FindPage(PresetExchangePage, *this).IsEmpty())
        return;
    SetPresetExchangeEnabled(on);
    // The plug-in holds its own copy of the address, otherwise renewed when an editor is created,
    // so it has to follow the switch here.
    plugin.Presets.exchangeAddress = GetPresetExchangeAddress();
}

void SettingsWindow::OnExchangeNow(OxOnClickParams*)
{
    // Looked up afresh instead of taken from Presets.exchangeAddress, which follows the switch.
    OxString address = FindPage(PresetExchangePage, *this);
    if (address.IsEmpty())
        return;
    OxReportErrors(this, [&] {
        int count = 0;
        // The count is used just when the wait has succeeded; after a cancelled one no result is
        // shown. A count of 3 is put into the text, while 0 gives the other message.
        if (!OxWaitFor(this, OxTranslate("Performing online preset exchange"),
                       [&] { count = plugin.Presets.OnlinePresetExchange(address); }))
            return;
        OxShowInformation(
            count ? OxFormat(OxTranslate("{0} presets have been added.")).Arg(count).GetString()
                  : OxTranslate("There are no new presets available. Note that presets are managed by our "
                                "administrators and this is done usually once a week."),
            this);
    });
}

void SettingsWindow::SetHighQualityUpsampling(bool on)
{
    plugin.highQualityUpsampling = on;
    // Comes after the assignment, so that the processing is set up with the new value.
    plugin.InitProcessing();
}

void SettingsWindow::SetCompatibility(bool on)
{
    // Asked just when switching off, which is what can harm existing projects. Returning here
    // leaves the mode as it was, and OnSwitch corrects the box.
    if (!on && !OxShowQuestion(OxTranslate("Without it, automation in your existing projects moves other "
                                           "parameters than before. Switch it off all the same?"),
                               this))
        return;
    SetAutomationCompatibilityMode(on);
    // The constructor of the plug-in reads the mode, so this instance keeps its order of
    // parameters.
    OxShowInformation(OxTranslate("New instances of the plug-in use the changed order of parameters. If "
                                  "automation in your projects now moves the wrong parameters, change this "
                                  "setting back."),
                      this);
}

void SettingsWindow::SetSurround(bool on)
{
    SetSurroundActivated(on);
    OxShowInformation(OxTranslate("Please restart your host for the change to take effect. You may also need "
                                  "to make your host rescan the plug-ins."),
                      this);
}

// Channel mode

void SettingsWindow::AddChannelModes(OxControl& panel)
{
    // The number of a box is its index in OxChannelModes, which OnChannelMode stores directly.
    for (int mode = 0; mode < OxChannelMode::Count; mode++) {
        const OxChannelModeInfo& info = OxChannelModes[mode];
        OxCheckBox* box = AddBox(panel, this, mode, "", info.alternativeName, info.description,
                                 mode == plugin.requestedChannelMode, &SettingsWindow::OnChannelMode);
        // A mode with 2 inputs is disabled on a bus of 1 channel. Its box is added nevertheless,
        // so the user sees that the mode exists.
        box->SetEnabled(plugin.IsChannelModeAvailable(mode));
        channelModes.Add(box);
    }
    // The button for choosing channels makes sense just where the bus is wide enough for surround.
    if (!plugin.IsChannelModeAvailable(OxChannelMode::Surround))
        return;
    auto* surround =
        new OxButton(&panel, "SurroundSettings", OxContentDataRef::FromText(OxTranslate("Surround settings")),
                     this, &SettingsWindow::OnSurroundSettings);
    surround->SetHelp(OxTranslate(
        "<name>Surround settings button</name> lets you select the channels that are processed."));
    panel.layouts.GetLast()->AddFromXml(surround);
}

void SettingsWindow::OnChannelMode(OxOnNotifyParams* params)
{
    // Stored as a request; InitProcessing follows so that the processing is set up again with it.
    plugin.requestedChannelMode = GetNumber(params);
    plugin.InitProcessing();
}

void SettingsWindow::OnSurroundSettings(OxOnClickParams*)
{
    // The temporary window lives until the end of the statement, thus for as long as RunModal
    // runs.
    SurroundSettingsWindow(plugin, this).RunModal();
}

// Protection from audible steps of the modulation

void SettingsWindow::AddProtections(OxControl& panel)
{
    int number = 0;
    // Numbered in the order of the table, so that OnProtection can use the number as an index.
    for (const Protection& protection : Protections)
        protections.Add(AddBox(panel, this, number++, "", protection.name, protection.description,
                               protection.blockSize == plugin.MaxLFOBlockSize,
                               &SettingsWindow::OnProtection));
}

void SettingsWindow::OnProtection(OxOnNotifyParams* params)
{
    OxLocker locker(plugin.GetStateLock()); // blocks work with it
    // The box "High" has number 2 and so gives 32. Unlike the channel mode, this needs no
    // InitProcessing here.
    plugin.MaxLFOBlockSize = Protections[GetNumber(params)].blockSize;
}
