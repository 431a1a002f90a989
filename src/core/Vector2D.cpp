#include "core/Vector2D.h"

#include "core/TokenReader.h"

template <>
OxString OxVector2DT<int>::ToText() const
{
    return OxFormat("{0},{1}").Arg(x).Arg(y);
}

static bool Read(const char* pattern, const OxString& text, OxVector2DT<int>& pair)
{
    pair = {};
    OxTokenReader reader(pattern, text);
    reader.ReadInt32(pair.x).ReadInt32(pair.y);
    return reader.GetTokenCount() == 2;
}

OxVector2DT<int> ParseIntVector2D(const OxString& text)
{
    OxVector2DT<int> pair;
    if (!Read("{0},{1}", text, pair))
        Read("{0};{1}", text, pair);
    return pair;
}
