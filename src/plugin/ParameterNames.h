#pragma once

#include "core/List.h"
#include "core/String.h"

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
    // Sorted by hash. The names themselves are asked for again, since a thousand of them take much memory.
    class Table {
    public:
        using GetName = OxString (*)(OxAudioPlugin& plugin, int index);

        explicit Table(GetName getName) : getName(getName) {}
        void Reset() { entries.Clear(); }
        int Find(OxAudioPlugin& plugin, int parameterCount, const OxString& name);

    private:
        struct Entry {
            uint32_t hash;
            int index;
        };

        int Find(OxAudioPlugin& plugin, const OxString& name) const;

        const GetName getName;
        OxList<Entry> entries;
    };

    static OxString GetIdentifier(OxAudioPlugin& plugin, int index);
    static OxString GetNormalized(OxAudioPlugin& plugin, int index);

    Table identifiers{GetIdentifier};
    Table normalized{GetNormalized}; // without the separators between the parts of an identifier
};
