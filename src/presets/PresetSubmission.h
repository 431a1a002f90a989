#pragma once

#include "core/WebForm.h"
#include "core/XMLItem.h"

// The settings of the plug-in as a preset that its maker may add to the factory's, with what the user tells
// about it.
void OxSubmitPreset(const OxXMLItem& settings, const OxPresetNote& note, const OxString& address);
