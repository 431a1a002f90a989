#pragma once

#include "core/Object.h"

#include <concepts>

// Fills the numbered placeholders of a pattern in the order of their numbers:
//   OxFormat("Could not load \"{0}\" ({1}).").Arg(name).Arg(code).GetString()
// Options behind the number: '+' sign, 'x' hexadecimal, '.n' decimals (default 4; from 10 on significant
// digits), ' n' and '0n' smallest width. "{{" and "}}" stand for the braces.
class OxFormat {
public:
    static constexpr int MaxPlaceholders = 32;

    explicit OxFormat(const OxString& pattern);
    OxFormat(const OxFormat&) = delete;

    OxFormat& Arg(const OxString& text);
    OxFormat& Arg(const char* text) { return Arg(OxString(text)); }
    OxFormat& Arg(double value);
    template <std::integral T>
    OxFormat& Arg(T value)
    {
        if constexpr (std::signed_integral<T>)
            return ArgSigned(value);
        else
            return ArgUnsigned(value);
    }

    OxString GetString() const { return result; }
    operator OxString() const { return result; }

private:
    friend class OxTokenReader;

    struct Placeholder {
        int position = -1; // where the text stands in the result
        bool hexadecimal = false, plus = false;
        uint8_t width = 0, precision = 4;
        char16_t fill = ' ';
        int8_t order = 0; // among those at the same position
    };

    // Reads what follows a '{' and leaves `index` behind the '}'; returns the placeholder's number.
    static int ParsePlaceholder(const OxString& pattern, int& index, Placeholder& placeholder);
    void AddPlaceholder(int number, const Placeholder& placeholder);
    OxFormat& ArgSigned(int64_t value);
    OxFormat& ArgUnsigned(uint64_t value);
    OxFormat& ArgNumber(const OxString& digits, bool positive);
    const Placeholder& GetNext() const;

    Placeholder placeholders[MaxPlaceholders];
    OxString result;
    int count = 0;
    int next = 0;
};

// Every text that a user sees passes through here before it is formatted. See Translations.h.
OxString OxTranslate(const OxString& text, const OxString& context = OxString());

// Throws an OxException whose message is the translated pattern filled with the arguments.
template <class... Args>
[[noreturn]] void OxThrow(int code, const char* pattern, const Args&... args)
{
    OxFormat message(OxTranslate(pattern));
    (message.Arg(args), ...);
    throw OxException(message.GetString(), code);
}

// Throws "Invalid file contents. " followed by the reason, both translated.
[[noreturn]] void OxThrowInvalidFile(const char* reason);
