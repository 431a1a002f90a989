#pragma once

#include <cstdint>

// Decides which characters may stand in a text.
namespace OxCharFilter {

class Interface {
public:
    virtual bool Accept(char16_t unit) const = 0;
    virtual void GetKind(uint8_t& kind) const = 0;

protected:
    ~Interface() = default;
};

extern const Interface& AllFilter;
extern const Interface& LettersFilter;
extern const Interface& AlphaFilter;       // letters, digits, blank, '-' and '.'
extern const Interface& AlphaStrictFilter; // letters and digits
extern const Interface& IntegerFilter;
extern const Interface& IntegerHexaFilter;
extern const Interface& FloatFilter;

} // namespace OxCharFilter
