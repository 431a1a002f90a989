/*
 * Finds, replaces, splits, trims and filters text with a few templates that take the test or the
 * folding as a parameter. Replaced text is built apart from the old one and then assigned; units
 * that are only dropped or mapped are written in place after Reserve. Where nothing has to change,
 * the storage stays shared.
 */
#include "core/CharFilter.h"
#include "core/Characters.h"
#include "core/StringList.h"

#include <algorithm>

// Searching, replacing, splitting and trimming.

namespace {

// Folds only `text`; `part` must come folded already.
template <class Fold>
int FindText(const OxString& text, const OxString& part, int from, Fold fold)
{
    // An empty part is never found, or ReplaceAll would find it at the same place forever.
    if (part.IsEmpty())
        return -1;
    for (int start = std::max(from, 0); start <= text.GetLength() - part.GetLength(); start++) {
        int i = 0;
        while (i < part.GetLength() && fold(text[start + i]) == part[i])
            i++;
        if (i == part.GetLength())
            return start;
    }
    return -1;
}

template <class Test>
int CountLeading(const OxString& text, Test test)
{
    int count = 0;
    while (count < text.GetLength() && test(text[count]))
        count++;
    return count;
}

template <class Test>
int GetLengthWithoutTrailing(const OxString& text, Test test)
{
    int length = text.GetLength();
    while (length > 0 && test(text[length - 1]))
        length--;
    return length;
}

bool IsBlankOrDigit(char16_t unit)
{
    return OxIsBlank(unit) || OxIsDigit(unit);
}

} // namespace

int OxString::Find(char16_t ch, int from) const
{
    for (int i = std::max(from, 0); i < length; i++)
        if (GetChar(i) == ch)
            return i;
    return -1;
}

int OxString::Find(const OxString& text, int from) const
{
    return FindText(*this, text, from, [](char16_t unit) { return unit; });
}

int OxString::FindNoCase(const OxString& text, int from) const
{
    return FindText(*this, text.ToLower(), from, OxFoldCase);
}

int OxString::ReverseFind(char16_t ch, int from) const
{
    int i = std::min(from, length - 1);
    while (i >= 0 && GetChar(i) != ch)
        i--;
    // A negative `from` may lie below -1.
    return std::max(i, -1);
}

// True for an empty text.
bool OxString::IsDigits() const
{
    return CountLeading(*this, OxIsDigit) == length;
}

bool OxString::StartsWith(const OxString& prefix) const
{
    if (prefix.length > length)
        return false;
    for (int i = 0; i < prefix.length; i++)
        if (GetChar(i) != prefix[i])
            return false;
    return true;
}

// `by` may be this string, as the result grows apart and is assigned last. The search goes on
// behind the match, not in the inserted text: "aa" for 'a' in "aba" gives "aabaa" and returns 2.
template <class Finder>
int OxString::ReplaceAll(int matchLength, const OxString& by, Finder find)
{
    OxString result;
    int count = 0, end = 0;
    for (int start = find(0); start >= 0; start = find(end)) {
        result.Append(*this, end, start - end);
        result.Append(by);
        end = start + matchLength;
        count++;
    }
    if (count == 0)
        return 0;
    result.Append(*this, end, length - end);
    *this = std::move(result);
    return count;
}

int OxString::ReplaceChar(char16_t ch, const OxString& by)
{
    return ReplaceAll(1, by, [&](int from) { return Find(ch, from); });
}

int OxString::ReplaceNoCase(const OxString& what, const OxString& by)
{
    return ReplaceAll(what.length, by, [&](int from) { return FindNoCase(what, from); });
}

// Leading separators are skipped, one at the end adds nothing, two in a row give an empty piece.
void OxString::Split(char16_t separator, OxStringList& pieces) const
{
    OxString text = *this; // may be one of the pieces
    int start = CountLeading(text, [&](char16_t unit) { return unit == separator; });
    // With ',' the text ",a,,b," gives "a", "" and "b".
    while (start < text.length) {
        int end = text.Find(separator, start);
        end = end < 0 ? text.length : end;
        pieces.Add(text.Mid(start, end - start));
        start = end + 1;
    }
}

// Unlike the form above, a leading separator gives an empty piece, and so does an empty text.
void OxString::Split(const OxString& separator, OxStringList& pieces) const
{
    OxString text = *this, folded = separator.ToLower();
    int start = 0;
    do {
        // An empty separator isn't found, so the whole text becomes one piece and start = length
        // ends the loop.
        int end = FindText(text, folded, start, OxFoldCase);
        end = end < 0 ? text.length : end;
        pieces.Add(text.Mid(start, end - start));
        // "a, b, " split at ", " gives "a" and "b": start is then 6, the length, so a separator at
        // the end adds nothing.
        start = end + folded.length;
    } while (start < text.length);
}

void OxString::TrimLeft()
{
    *this = Mid(CountLeading(*this, OxIsBlank));
}

void OxString::TrimRight()
{
    *this = Mid(0, GetLengthWithoutTrailing(*this, OxIsBlank));
}

void OxString::Trim()
{
    *this = GetTrimmed();
}

OxString OxString::GetTrimmed() const
{
    int start = CountLeading(*this, OxIsBlank);
    // For " a b " this is Mid(1, 4 - 1), which gives "a b". With nothing but blanks, start is the
    // length, and Mid returns an empty text despite the negative count.
    return Mid(start, GetLengthWithoutTrailing(*this, OxIsBlank) - start);
}

void OxString::TrimNumberLeft()
{
    *this = Mid(CountLeading(*this, IsBlankOrDigit));
}

void OxString::TrimNumberRight()
{
    *this = Mid(0, GetLengthWithoutTrailing(*this, IsBlankOrDigit));
}

template <class Keep>
void OxString::KeepOnly(Keep keep)
{
    int kept = CountLeading(*this, keep);
    if (kept == length)
        return;
    Reserve(length + 1);
    // The unit at `kept` failed the test, so the scan starts behind it. `kept` stays below i, so
    // no unread unit is overwritten. Removing the blanks of "a b c" starts with kept = 1 and ends
    // with 3.
    for (int i = kept + 1; i < length; i++)
        if (keep(wide[i]))
            wide[kept++] = wide[i];
    wide[kept] = 0;
    length = kept;
}

void OxString::RemoveControlCharacters()
{
    KeepOnly([](char16_t unit) { return unit == 0 || unit == '\t' || unit == '\n' || unit >= ' '; });
}

void OxString::RemoveWhitespace()
{
    KeepOnly([](char16_t unit) { return !OxIsBlank(unit); });
}

void OxString::Filter(const OxCharFilter::Interface& filter)
{
    KeepOnly([&](char16_t unit) { return filter.Accept(unit); });
}

template <class Map>
OxString OxString::Mapped(Map map) const
{
    OxString result = *this;
    // Units before i stay as they are; if that is all of them, the result goes on sharing this
    // string's storage.
    int i = CountLeading(*this, [&](char16_t unit) { return map(unit) == unit; });
    if (i == length)
        return result;
    result.Reserve(length + 1);
    for (; i < length; i++)
        result.wide[i] = map(result.wide[i]);
    return result;
}

OxString OxString::BlankControlChars() const
{
    // Tab, newline and zero become blanks too, as they lie below ' '.
    return Mapped([](char16_t unit) -> char16_t { return std::max<char16_t>(unit, ' '); });
}

OxString OxString::ToUpper() const
{
    // Relies on OxIsLower accepting only letters whose capital is 32 lower, as with 'a' 97 and 'A'
    // 65.
    return Mapped([](char16_t unit) -> char16_t { return OxIsLower(unit) ? unit - 32 : unit; });
}

OxString OxString::ToLower() const
{
    return Mapped(OxFoldCase);
}

OxString OxString::GetBeforeLastDot() const
{
    int dot = ReverseFind('.');
    return dot < 0 ? *this : Mid(0, dot);
}

OxString OxString::GetAfterLastDot() const
{
    int dot = ReverseFind('.');
    // A dot at the end gives an empty text, the same as no dot.
    return dot < 0 ? OxString() : Mid(dot + 1);
}
