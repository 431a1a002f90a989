#include "core/CharFilter.h"

#include "core/Characters.h"

namespace OxCharFilter {

namespace {

class TestFilter final : public Interface {
public:
    using Test = bool (*)(char16_t unit);

    constexpr TestFilter(Test test, uint8_t kind) : test(test), kind(kind) {}
    bool Accept(char16_t unit) const override { return test(unit); }
    void GetKind(uint8_t& result) const override { result = kind; }

private:
    Test test;
    uint8_t kind;
};

bool IsLetterOrDigit(char16_t unit)
{
    return OxIsLetter(unit) || OxIsDigit(unit);
}

constexpr TestFilter all([](char16_t) { return true; }, 23);
constexpr TestFilter letters(OxIsLetter, 1);
constexpr TestFilter
    alpha([](char16_t unit) { return IsLetterOrDigit(unit) || unit == ' ' || unit == '-' || unit == '.'; },
          7);
constexpr TestFilter alphaStrict(IsLetterOrDigit, 3);
constexpr TestFilter integer([](char16_t unit) { return OxIsDigit(unit) || unit == '-'; }, 2);
constexpr TestFilter integerHexa([](char16_t unit) { return OxDigitValue(unit) >= 0; }, 10);
constexpr TestFilter floating([](char16_t unit) { return OxIsDigit(unit) || unit == '-' || unit == '.'; }, 6);

} // namespace

constinit const Interface& AllFilter = all;
constinit const Interface& LettersFilter = letters;
constinit const Interface& AlphaFilter = alpha;
constinit const Interface& AlphaStrictFilter = alphaStrict;
constinit const Interface& IntegerFilter = integer;
constinit const Interface& IntegerHexaFilter = integerHexa;
constinit const Interface& FloatFilter = floating;

} // namespace OxCharFilter
