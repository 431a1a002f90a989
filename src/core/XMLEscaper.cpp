#include "core/XMLEscaper.h"

#include "core/Characters.h"

#include <algorithm>

namespace OxXMLEscaper {

struct Entity {
    char16_t character;
    const char* name;
    const char* reference;
    int nameLength;
};

static constexpr Entity Entities[] = {
    {'&', "amp", "&amp;", 3},    {'<', "lt", "&lt;", 2},     {'>', "gt", "&gt;", 2},
    {'\'', "apos", "&apos;", 4}, {'"', "quot", "&quot;", 4}, {'\n', "#10", "&#10;", 3},
};

static const Entity* FindEntity(char16_t unit)
{
    if (unit > '>' || (unit > '\'' && unit < '<')) // letters and digits, which long texts consist of
        return nullptr;
    for (const Entity& entity : Entities)
        if (entity.character == unit)
            return &entity;
    return nullptr;
}

// The codec drops half a pair with the quote behind it, and writes some characters as a single byte, which
// may be a quote.
static bool CanBeWritten(char16_t high, char16_t low)
{
    return OxIsHighSurrogate(high) && OxIsLowSurrogate(low) &&
           !(high == 0xDBFF && low > 0xDE00 && low <= 0xDEFF);
}

OxString Escape(const OxString& text)
{
    OxString escaped;
    int copied = 0;
    for (int i = 0; i < text.GetLength(); i++) {
        const Entity* entity = FindEntity(text[i]);
        bool isSurrogate = OxIsHighSurrogate(text[i]) || OxIsLowSurrogate(text[i]);
        if (isSurrogate && CanBeWritten(text[i], text[i + 1]))
            i++;
        else if (entity || isSurrogate) {
            escaped.Append(text, copied, i - copied);
            escaped.Append(entity ? entity->reference : "");
            copied = i + 1;
        }
    }
    return copied ? escaped.Append(text.Mid(copied)) : text;
}

static const Entity* MatchEntity(const OxString& text, int start)
{
    for (const Entity& entity : Entities)
        if (text.CompareNoCase(start, entity.name, 0, entity.nameLength) == 0)
            return &entity;
    return nullptr;
}

OxString Unescape(const OxString& text)
{
    OxString plain;
    int copied = 0;
    for (int i = text.Find('&'); i >= 0; i = text.Find('&', i)) {
        const Entity* entity = MatchEntity(text, ++i);
        if (!entity)
            continue;
        plain.Append(text.Mid(copied, i - 1 - copied));
        plain.AppendCodeUnits(&entity->character, 1);
        i = copied = std::min(i + entity->nameLength + 1, text.GetLength()); // with the semicolon
    }
    return copied ? plain.Append(text.Mid(copied)) : text;
}

} // namespace OxXMLEscaper
