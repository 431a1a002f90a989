#pragma once

#include "core/Event.h"

// The presets of one owner, as code that doesn't know the owner sees them.
class OxPresetManagerBase : public OxEventTarget
{
public:
    // Loads settings mixed from randomly chosen presets; 0 when there are too few of them.
    virtual int RandomizeUsingPresets() = 0;

    OxString identifier; // names the presets file
};
