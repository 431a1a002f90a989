#pragma once

#include "values/EnumIdentifierTable.h"

// Where a text stands in its rectangle; left and top without flags.
struct OxTextFlags : OxEnumType<OxTextFlags> {
    using OxEnumType::OxEnumType;
    enum Value : uint8_t {
        None = 0,
        Center = 1,
        Right = 2,
        Justify = Center | Right, // all lines but the last of a paragraph
        Bottom = 4,
        Middle = 8,
        SingleLine = 16, // ends at the first line feed
    };
    friend constexpr Value operator|(Value a, Value b) { return Value(int(a) | int(b)); }
};
