/*
 * Looks up a parameter in stages: by its exact identifier, then in a normalised form with
 * parentheses moved forward, and at last by the best word match. The first two use tables of
 * hashes, built at the first search and sorted for a binary search. They hold indices and hashes
 * only, so they must be reset when parameters change.
 */
#include "plugin/ParameterNames.h"

#include "core/CharFilter.h"
#include "core/Characters.h"
#include "plugin/AudioPlugin.h"

#include <algorithm>

namespace {
OxString Normalize(OxString identifier)
{
    // This has to come first: once the separators are gone, "A - Shape - Shape" would stay "A
    // Shape Shape" instead of becoming "A Shape".
    identifier.ReplaceNoCase("- Shape - Shape", "Shape");
    identifier.ReplaceNoCase(" - ", " ");
    return identifier;
}

// Where the word in front of the parenthesis starts: at the last capital letter that begins a word.
int FindWordStart(const OxString& text, int parenthesis)
{
    // In "Band 1 Dynamic range (Left)" this stops at the D, as the small r doesn't begin a name.
    // Without such a capital it ends at 0.
    int start = parenthesis - 1;
    while (start > 0 && !(text[start] >= 'A' && text[start] <= 'Z' && text[start - 1] <= ' '))
        start--;
    return start;
}

// "Gain (Left)" was the name of what is "Left Gain" now.
OxString MoveParenthesesForward(OxString text)
{
    for (;;) {
        int open = text.Find('('), close = text.Find(')', open + 1);
        // A parenthesis at the very start has no word to go in front of. The loop ends because
        // each pass takes away one closing parenthesis.
        if (open < 1 || close < 0)
            return text;
        OxString inner = text.Mid(open + 1, close - open - 1);
        int start = FindWordStart(text, open);
        // "Band 1 Gain (Left)" shrinks to "Band 1 Gain", then becomes "Band 1 Left Gain".
        text.Delete(open - 1, close - open + 2); // with the blank in front
        text.Insert(start, inner + " ");
    }
}

// Identifiers begin alike by the dozen, so all of their letters count. Equal but for case and accents means
// equal hashes.
uint32_t GetHash(const OxString& name)
{
    uint32_t hash = 0;
    for (int i = 0; i < name.GetLength(); i++)
        hash = hash * 31 + OxFoldCase(OxGetBaseLetter(name.GetChar(i)));
    return hash;
}
} // namespace

// Tables

int OxParameterNames::Table::Find(OxAudioPlugin& plugin, int parameterCount, const OxString& name)
{
    if (entries.IsEmpty()) {
        entries.EnsureCapacity(parameterCount);
        for (int i = 0; i < parameterCount; i++)
            entries.Add({GetHash(getName(plugin, i)), i});
        // Compared rather than subtracted, since the difference of two unsigned hashes can have
        // the wrong sign as an int.
        entries.Sort([](const Entry& a, const Entry& b) { return (a.hash > b.hash) - (a.hash < b.hash); });
    }
    // The name as given has precedence; only then does "Gain" stand for "Band 1 Gain".
    int found = Find(plugin, name);
    return found >= 0 ? found : Find(plugin, "Band 1 " + name);
}

int OxParameterNames::Table::Find(OxAudioPlugin& plugin, const OxString& name) const
{
    uint32_t hash = GetHash(name);
    const Entry* entry = std::lower_bound(entries.begin(), entries.end(), hash,
                                          [](const Entry& a, uint32_t b) { return a.hash < b; });
    // Different names can share a hash, so all neighbours with the same one are checked by name.
    for (; entry < entries.end() && entry->hash == hash; entry++)
        if (getName(plugin, entry->index).EqualsNoCase(name))
            return entry->index;
    return -1;
}

OxString OxParameterNames::GetIdentifier(OxAudioPlugin& plugin, int index)
{
    return plugin.GetParameterID(index);
}

OxString OxParameterNames::GetNormalized(OxAudioPlugin& plugin, int index)
{
    return Normalize(plugin.GetParameterID(index));
}

// Search

void OxParameterNames::Reset()
{
    identifiers.Reset();
    normalized.Reset();
}

int OxParameterNames::Find(OxAudioPlugin& plugin, int parameterCount, const OxString& identifier)
{
    // An empty identifier means parameter 0, not a failure.
    return identifier.IsEmpty() ? 0 : identifiers.Find(plugin, parameterCount, identifier);
}

int OxParameterNames::FindCompatible(OxAudioPlugin& plugin, int parameterCount, const OxString& identifier,
                                     OxString* currentID)
{
    // On an exact hit `currentID` stays untouched; it is written only when another form was
    // needed.
    int found = Find(plugin, parameterCount, identifier);
    if (found >= 0)
        return found;
    OxString wanted = MoveParenthesesForward(identifier);
    found = normalized.Find(plugin, parameterCount, wanted);
    if (found < 0) {
        OxString letters = wanted;
        letters.Filter(OxCharFilter::AlphaStrictFilter);
        // Parameter 0 is never guessed. A score must exceed the best so far, so 0 doesn't count
        // and the first of equals wins. Names of which the filter leaves nothing aren't compared.
        for (int i = 1, best = 0; i < parameterCount && !letters.IsEmpty(); i++) {
            int score = wanted.GetWordMatchScore(plugin.GetParameterID(i));
            if (score > best) {
                best = score;
                found = i;
            }
        }
    }
    if (currentID && found >= 0)
        *currentID = plugin.GetParameterID(found);
    return found;
}
