/*
 * Compares, hashes and scores names. Comparisons that ignore accents test the units as they are
 * and reduce them to base letters, and on request to one case, only where they differ. Both
 * storage forms can be mixed, as units are widened to 16 bits before the test. Scoring splits the
 * names into words and rewards words that follow each other in both.
 */
#include "core/CharFilter.h"
#include "core/Characters.h"
#include "core/StringList.h"

#include <algorithm>
#include <iterator>

namespace {

struct BaseLetter {
    char16_t unit, base;
};

// Must be sorted by `unit`, as OxGetBaseLetter does a binary search and takes the first entry for
// the lowest.
constexpr BaseLetter BaseLetters[] = {
#include "core/BaseLetters.inc"
};

template <bool IgnoreCase>
char16_t Fold(char16_t unit)
{
    // The accent goes first, so that 'É' becomes 'E' and then 'e'.
    unit = OxGetBaseLetter(unit);
    return IgnoreCase ? OxFoldCase(unit) : unit;
}

char16_t Widen(char unit)
{
    return (unsigned char)unit;
}
char16_t Widen(char16_t unit)
{
    return unit;
}

// The result is the difference of the first units that still differ when folded. A shorter text
// sorts first through its terminator: "ab" against "abc" gives 0 - 'c' = -99.
template <bool IgnoreCase, class A, class B>
int CompareUnits(const A* a, const B* b, int count) // both end with a zero
{
    for (; count > 0; a++, b++, count--) {
        char16_t x = Widen(*a), y = Widen(*b);
        if (x != y) {
            x = Fold<IgnoreCase>(x);
            y = Fold<IgnoreCase>(y);
            if (x != y)
                return x - y;
        }
        if (x == 0)
            return 0;
    }
    return 0;
}

template <bool IgnoreCase>
int Compare(const OxString& a, int aFrom, const OxString& b, int bFrom, int count)
{
    // At most the terminator, so a start past the end compares as an empty text.
    aFrom = std::clamp(aFrom, 0, a.GetLength());
    bFrom = std::clamp(bFrom, 0, b.GetLength());
    auto compareTo = [&](const auto* units) {
        return b.IsLiteral() ? CompareUnits<IgnoreCase>(units, (const char*)b.GetData() + bFrom, count)
                             : CompareUnits<IgnoreCase>(units, (const char16_t*)b.GetData() + bFrom, count);
    };
    return a.IsLiteral() ? compareTo((const char*)a.GetData() + aFrom)
                         : compareTo((const char16_t*)a.GetData() + aFrom);
}

// The words of a name without punctuation; a number joins the word before it: "Band 2".
OxStringList GetWords(const OxString& name)
{
    OxStringList pieces, words;
    name.Split(' ', pieces);
    for (OxString& piece : pieces) {
        piece.Filter(OxCharFilter::AlphaStrictFilter);
        // IsDigits is true for an empty text, so this has to come before it.
        if (piece.IsEmpty())
            continue;
        if (!words.IsEmpty() && piece.IsDigits())
            words.GetLast() += " " + piece;
        else
            words.Add(piece);
    }
    return words;
}

bool HasWord(const OxStringList& words, const OxString& word)
{
    return std::any_of(words.begin(), words.end(),
                       [&](const OxString& other) { return other.CompareNoAccent(word) == 0; });
}

int GetRunLength(const OxStringList& a, int i, const OxStringList& b, int j)
{
    int run = 0;
    while (i + run < a.GetCount() && j + run < b.GetCount() && a[i + run].EqualsNoCase(b[j + run]))
        run++;
    return run;
}

} // namespace

char16_t OxGetBaseLetter(char16_t unit)
{
    if (unit < BaseLetters[0].unit)
        return unit;
    const BaseLetter* found =
        std::lower_bound(BaseLetters, std::end(BaseLetters), unit,
                         [](const BaseLetter& letter, char16_t key) { return letter.unit < key; });
    // When the unit isn't listed, lower_bound gives the next higher entry or the end.
    return found != std::end(BaseLetters) && found->unit == unit ? found->base : unit;
}

int OxString::CompareNoCase(int from, const OxString& other, int otherFrom, int count) const
{
    return Compare<true>(*this, from, other, otherFrom, count);
}

int OxString::CompareNoAccent(int from, const OxString& other, int otherFrom, int count) const
{
    return Compare<false>(*this, from, other, otherFrom, count);
}

bool OxString::operator==(const OxString& other) const
{
    return length == other.length && StartsWith(other);
}

// Only spreads names over buckets, so long ones are sampled.
int OxString::GetHash() const
{
    // From 16 units on, only unit 0 counts, and from 20 on unit 4 as well. Short names use every
    // unit: "ab" gives 97 ^ (98 << 1) = 165.
    int end = length < 16 ? length : std::min(length / 4, 8);
    int step = length < 16 ? 1 : 4;
    int hash = 0;
    for (int i = 0; i < end; i += step)
        hash ^= (int8_t)OxFoldCase(GetChar(i)) << i;
    return hash;
}

int OxString::GetWordMatchScore(const OxString& other) const
{
    OxStringList words = GetWords(*this), otherWords = GetWords(other);
    int equal = (int)std::count_if(words.begin(), words.end(),
                                   [&](const OxString& word) { return HasWord(otherWords, word); });
    // A name without words gives Max too, as 0 >= 0.
    if (equal >= words.GetCount() || equal >= otherWords.GetCount())
        return Max;
    int score = 0;
    for (int i = 0; i < words.GetCount(); i++) {
        for (int j = 0; j < otherWords.GetCount();) {
            int run = GetRunLength(words, i, otherWords, j);
            // Squares favour long runs. For "one two three" and "one two four", the run from "one"
            // gives 4 and the one from "two" gives 1, so 5 in all.
            score += run * run;
            j += std::max(run, 1);
        }
    }
    return score;
}

uint32_t OxString::ToFourCC() const
{
    uint32_t code = 0;
    // The first unit goes into the lowest byte: "ab" gives 0x6261, with the upper bytes zero.
    for (int i = 0; i < std::min(length, 4); i++)
        code |= (uint32_t)(GetChar(i) & 0xFF) << (8 * i);
    return code;
}
