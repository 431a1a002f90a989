#pragma once

class OxCaptionButton;
class OxControl;
class OxPresetManagerBase;

// Buttons in the caption of a control through which its user reaches the presets of what it edits: all of
// them, the previous and the next one. The first is returned.
OxCaptionButton& OxCreatePresetBar(OxControl& control, OxPresetManagerBase& presets, bool showsText = true,
                                   bool opensMenu = false); // with those of the top level, not the window

// Gives random settings, mixed from presets. Tells the user when there are too few of them.
void OxRandomizeFromPresets(OxPresetManagerBase& presets, OxControl& control);
// A button that does so, before the bar
void OxCreateRandomPresetButton(OxControl& control, OxPresetManagerBase& presets);
