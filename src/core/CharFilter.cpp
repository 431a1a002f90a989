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

constexpr TestFilter All([](char16_t) { return true; }, 23);
constexpr TestFilter Letters(OxIsLetter, 1);
constexpr TestFilter
    Alpha([](char16_t unit) { return IsLetterOrDigit(unit) || unit == ' ' || unit == '-' || unit == '.'; },
          7);
constexpr TestFilter AlphaStrict(IsLetterOrDigit, 3);
constexpr TestFilter Integer([](char16_t unit) { return OxIsDigit(unit) || unit == '-'; }, 2);
constexpr TestFilter IntegerHexa([](char16_t unit) { return OxDigitValue(unit) >= 0; }, 10);
constexpr TestFilter Floating([](char16_t unit) { return OxIsDigit(unit) || unit == '-' || unit == '.'; }, 6);

} // namespace

constinit const Interface& AllFilter = All;
constinit const Interface& LettersFilter = Letters;
constinit const Interface& AlphaFilter = Alpha;
constinit const Interface& AlphaStrictFilter = AlphaStrict;
constinit const Interface& IntegerFilter = Integer;
constinit const Interface& IntegerHexaFilter = IntegerHexa;
constinit const Interface& FloatFilter = Floating;

} // namespace OxCharFilter
