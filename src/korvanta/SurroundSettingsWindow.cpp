/*
 * Lets the user choose which channels of a surround signal are processed. The window is one grid
 * with a row for each channel: a check box tied directly to the plug-in's selection, the channel's
 * number, and its speaker in three common arrangements. Cells are filled strictly from left to
 * right, so each row has to fill or skip all five.
 */
#include "korvanta/SurroundSettingsWindow.h"

#include "gui/Panel.h"
#include "gui/controls/Static.h"
#include "gui/layouts/LayoutClient.h"
#include "gui/layouts/LayoutGrid.h"

using SurroundSettingsWindow = OxKorvantaAudioEffectPlugin::SettingsWindow::SurroundSettingsWindow;

namespace {
// Speakers of a channel in the usual arrangements; none where there are fewer channels
constexpr struct {
    const char *title, *id;
    // Entries that a row leaves out are null, which marks a channel without a speaker.
    const char* speakers[OxAudioPlugin::channelStride];
} Arrangements[] = {
    {"5.1", "51", {"L", "R", "C", "LFe", "L surr", "R surr"}},
    {"6.1", "61", {"L", "R", "C", "LFe", "L surr", "R surr", "C surround"}},
    {"7.1", "71", {"L", "R", "C", "LFe", "L surr", "R surr", "L center", "R center"}},
};

void AddText(OxControl& panel, const OxString& id, const OxString& text)
{
    panel.layouts.GetLast()->AddFromXml(new OxStatic(&panel, id, OxContentDataRef::FromLabel(text)));
}
} // namespace

SurroundSettingsWindow::SurroundSettingsWindow(OxKorvantaAudioEffectPlugin& plugin, OxControl* owner)
    : OxWindow(owner, "SurroundSettings", OxTranslate("Surround settings")), plugin(plugin)
{
    SetHelp(OxTranslate("<name>Surround settings</name> select which channels of a surround signal are "
                        "processed. The columns tell which speaker a channel belongs to."));
    auto* panel = new OxPanel(this, "EnabledChannels");
    (new OxLayoutVertical(this))->Add(panel);
    // Check box, number and three arrangements make five; a further arrangement needs a further
    // column.
    auto* grid = new OxLayoutGrid(panel, 5);

    // Leaves the corner above the check boxes empty.
    grid->AdvanceCells(1);
    AddText(*panel, "Number", OxTranslate("Channel"));
    for (const auto& arrangement : Arrangements)
        AddText(*panel, arrangement.title, arrangement.title);
    for (int channel = 0; channel < channelStride; channel++) {
        OxString number = OxString::FromInt64(channel + 1);
        auto* box = new OxCheckBox(panel, "check" + number, OxLabel(""), &plugin.surroundSelection[channel]);
        box->Set(OxControlFlag::UseParentHelp);
        box->OnNotify.AddHandler(this, &SurroundSettingsWindow::OnChannel);
        grid->AddFromXml(box);
        AddText(*panel, "index" + number, number);
        for (const auto& [title, id, speakers] : Arrangements) {
            // Channel index 6, shown as 7, has no speaker in 5.1, "C surround" in 6.1 and "L
            // center" in 7.1. Without the skipped cell, the later texts would slip one column to
            // the left.
            if (speakers[channel])
                AddText(*panel, id + number, speakers[channel]);
            else
                grid->AdvanceCells(1);
        }
    }
}
