#pragma once

#include "core/List.h"
#include "core/StoreContext.h"
#include "graphics/Bitmap.h"

// Complete settings that come with the product in a file of their own. While there are any, the editor first
// offers these alone.
class OxActivePresets {
public:
    struct ActivePresetEntry {
        OxString name;
        OxString data; // hexadecimal, of a settings document
    };

    void LoadList(const OxString& path);          // a file that can't be read ends the list
    bool LoadSettings(OxXMLItem& settings) const; // of the current entry; false when there is none
    void Store(const OxStoreContext& context);

    OxList<ActivePresetEntry> Entries;
    OxBitmap Image; // shown beside them; empty: none
    int Current = 0;
    bool Edit = false; // the full editor is shown all the same
};
