#include "plugin/ParameterNames.h"

#include "core/CharFilter.h"
#include "core/Characters.h"
#include "plugin/AudioPlugin.h"

namespace {
OxString Normalize(OxString identifier)
{
    identifier.ReplaceNoCase("- Shape - Shape", "Shape");
    identifier.ReplaceNoCase(" - ", " ");
    return identifier;
}

// Where the word in front of the parenthesis starts: at the last capital letter that begins a word.
int FindWordStart(const OxString& text, int parenthesis)
{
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
        if (open < 1 || close < 0)
            return text;
        OxString inner = text.Mid(open + 1, close - open - 1);
        int start = FindWordStart(text, open);
        text.Delete(open - 1, close - open + 2); // with the blank in front
        text.Insert(start, inner + " ");
    }
}
} // namespace

void OxParameterNames::Reset()
{
    identifiersBuilt = normalizedBuilt = false;
}

int OxParameterNames::Identifier::GetHash() const
{
    uint32_t hash = 0;
    for (int i = 0; i < GetLength(); i++)
        hash = hash * 31 + OxFoldCase(OxGetBaseLetter(GetChar(i)));
    return (int)(hash ^ hash >> 16);
}

int OxParameterNames::Find(const Table& table, const OxString& name)
{
    const Entry* entry = table.Find(Identifier(name));
    if (!entry)
        entry = table.Find(Identifier("Band 1 " + name));
    return entry ? entry->index : -1;
}

int OxParameterNames::Find(OxAudioPlugin& plugin, int parameterCount, const OxString& identifier)
{
    if (identifier.IsEmpty())
        return 0;
    if (!identifiersBuilt) {
        identifiers.Clear();
        for (int i = 0; i < parameterCount; i++)
            identifiers.Add({plugin.GetParameterID(i), i});
        identifiersBuilt = true;
    }
    return Find(identifiers, identifier);
}

int OxParameterNames::FindCompatible(OxAudioPlugin& plugin, int parameterCount, const OxString& identifier,
                                     OxString* currentID)
{
    int found = Find(plugin, parameterCount, identifier);
    if (found >= 0)
        return found;
    if (!normalizedBuilt) {
        normalized.Clear();
        for (int i = 0; i < parameterCount; i++)
            normalized.Add({Normalize(plugin.GetParameterID(i)), i});
        normalizedBuilt = true;
    }
    OxString wanted = MoveParenthesesForward(identifier);
    found = Find(normalized, wanted);
    if (found < 0) {
        OxString letters = wanted;
        letters.Filter(OxCharFilter::AlphaStrictFilter);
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
