#pragma once

class OxControl;
class OxPresetManagerBase;

// Lets the user load one of the presets that lie in no folder, or add one, and waits for that.
void OxShowPresetMenu(OxPresetManagerBase& presets, OxControl& control);
