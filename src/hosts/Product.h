#pragma once

#include "platform/vst3/Base.h"

class OxAudioPlugin;

// What the effect of this library tells its hosts. Defined once, beside the effect.
struct OxProduct {
    const char* name;
    const char* vendor;
    const char* url;
    const char* email;
    const char* version;
    const char* subcategories;
    Vst3::Id vst3Id; // both are stored in projects
    int32_t vst2Id;
};

extern const OxProduct Product;
OxAudioPlugin* CreatePluginObject();
