/*
 * Shows the presets directly under the document's root in a modal menu, followed by three
 * commands, and then acts on the chosen id. If the document cannot be loaded, the preset window is
 * opened instead.
 */
#include "gui/presets/PresetMenu.h"

#include "core/Format.h"
#include "gui/lists/Menu.h"
#include "gui/presets/PresetContent.h"
#include "gui/presets/PresetWindow.h"
#include "presets/PresetManagerBase.h"

namespace {
enum Command { Edit = 100000, Add }; // ids below are positions of presets
}

void OxShowPresetMenu(OxPresetManagerBase& presets, OxControl& control, const char* editHelp,
                      const char* closeHelp)
{
    // Must live until the end of the function, since the list of shown presets points to its
    // elements.
    OxPresetDocument document = presets.GetDocument();
    try {
        document.Load();
    } catch (const OxException&) {
        OxPresetWindow::Open(presets, control);
        return;
    }
    OxMenu menu;
    OxPresetList shown;
    for (OxXMLItemIterator i(document.GetRoot(), "preset"); OxXMLItem* preset = i.Next();)
        if (OxContentDataRef content = OxGetPresetContent(presets, *preset, control)) {
            // The id is the position in shown, not in the document. If the second of three presets
            // has no content, the third gets id 1 and is found again as shown[1].
            menu.AddItem(new OxMenuItem(content, shown.GetCount()));
            shown.Add(preset);
        }
    const struct {
        const char *text, *help;
        OxStdIcon icon;
        int id;
    } commands[] = {
        {"Add", "Stores the present settings as a new preset.", OxStdIcon::Add, Add},
        {"Edit", editHelp, OxStdIcon::Process, Edit},
        {"Close", closeHelp, OxStdIcon::Close, OxMenu::NothingChosen},
    };
    // Close carries the id for no choice, so it matches none of the actions below.
    for (const auto& [text, help, icon, id] : commands)
        menu.AddItem(new OxMenuItem(OxTranslate(text), OxTranslate(help), icon, id));
    menu.RunModal(&control);
    if (menu.chosenId == Edit)
        OxPresetWindow::Open(presets, control);
    else if (menu.chosenId == Add)
        presets.AddPreset();
    else if (menu.chosenId != OxMenu::NothingChosen)
        presets.LoadPreset(*shown[menu.chosenId], &control);
}
