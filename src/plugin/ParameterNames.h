#pragma once

#include "core/NameHashTable.h"

class OxAudioPlugin;

// Finds global parameter indices by the identifiers under which documents refer to them. The tables are made
// when they are first needed.
class OxParameterNames {
public:
    void Reset(); // the parameters have changed

    int Find(OxAudioPlugin& plugin, int parameterCount, const OxString& identifier); // -1 when absent
    // Also tries the forms of older versions, and at last takes the most similar one, if any resembles it.
    int FindCompatible(OxAudioPlugin& plugin, int parameterCount, const OxString& identifier,
                       OxString* currentID);

private:
    // Identifiers begin alike by the dozen, so all of their letters count for the bucket.
    struct Identifier : OxString {
        Identifier(const OxString& text) : OxString(text) {}
        int GetHash() const;
    };
    struct Entry {
        Identifier name;
        int index;
    };
    using Table = OxNameHashTable<Entry, 1024>;

    static int Find(const Table& table, const OxString& name);

    Table identifiers;
    Table normalized; // without the separators between the parts of an identifier
    bool identifiersBuilt = false, normalizedBuilt = false;
};
