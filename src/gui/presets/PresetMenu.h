#pragma once

class OxControl;
class OxPresetManagerBase;

// Lets the user load one of the presets that lie in no folder, or add one, and waits for that. The help texts
// of two commands are translated.
void OxShowPresetMenu(OxPresetManagerBase& presets, OxControl& control,
                      const char* editHelp = "Shows a preset editor providing additional features.",
                      const char* closeHelp = "Closes this menu.");
