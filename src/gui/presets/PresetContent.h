#pragma once

#include "gui/Content.h"

class OxControl;
class OxPresetManagerBase;

// What stands for a preset in lists and menus. None for one without the name that others of its kind have.
OxContentDataRef OxGetPresetContent(OxPresetManagerBase& presets, OxXMLItem& preset, OxControl& control);
