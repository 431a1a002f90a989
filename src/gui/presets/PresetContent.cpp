/*
 * Chooses what to show for a preset: the content its manager supplies, or else a left-aligned
 * label with its name.
 */
#include "gui/presets/PresetContent.h"

#include "core/Format.h"
#include "presets/PresetManagerBase.h"

OxContentDataRef OxGetPresetContent(OxPresetManagerBase& presets, OxXMLItem& preset, OxControl& control)
{
    OxContentDataRef content;
    if (presets.GetPresetContent(preset, content, &control))
        return content;
    OxString name = presets.HasNames() ? GetPresetName(preset) : OxTranslate("Unnamed preset");
    // With an empty name no label is made, and the menu and the window leave out a preset whose
    // content is empty.
    if (!name.IsEmpty()) {
        content = OxContentDataRef::FromLabel(name);
        content.Change().alignment = OxAlignment::Left;
    }
    return content;
}
