#pragma once

#include "values/Enums.h"

// What the user reads about a channel mode, and the channels that it needs.
struct OxChannelModeInfo {
    const char* name;
    const char* alternativeName;
    const char* shortName;
    const char* description;
    int inputs, outputs;
    bool transformsPair;
};

extern const OxChannelModeInfo OxChannelModes[OxChannelMode::Count];
