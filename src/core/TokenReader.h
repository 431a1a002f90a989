#pragma once

#include "core/Format.h"

// Reads values back out of a text that was laid out by a pattern of OxFormat. Compare GetTokenCount with the
// number of values expected, after reading.
class OxTokenReader {
public:
    OxTokenReader(const OxString& pattern, const OxString& text);

    OxTokenReader& ReadInt64(int64_t& value);
    OxTokenReader& ReadInt32(int32_t& value);
    OxTokenReader& ReadInt16(int16_t& value);
    OxTokenReader& ReadInt8(uint8_t& value);
    OxTokenReader& ReadDouble(double& value);
    OxTokenReader& ReadFloat(float& value);
    int GetTokenCount() const { return tokenCount; }

private:
    struct Token {
        OxString text;
        bool hexadecimal = false;
    };

    bool HasToken() const { return next < tokenCount && next < OxFormat::MaxPlaceholders; }
    template <class T>
    OxTokenReader& ReadInteger(T& value); // a token without digits ends the reading

    Token tokens[OxFormat::MaxPlaceholders];
    int tokenCount = 0;
    int next = 0;
};
