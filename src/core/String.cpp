/*
 * Stores and edits text that may start as a pointer to an 8-bit literal and turns into a 16-bit
 * buffer, with a Header in front, when it is changed. The flag `literal` tells which member of the
 * union counts. An edit calls Reserve, which makes the buffer private, before it writes the units,
 * the zero at the end and the length. Without Reserve it would change the copies that share the
 * buffer, or write through a literal.
 */
#include "core/String.h"

#include "core/Object.h"

#include <algorithm>
#include <atomic>
#include <bit>
#include <cstring>
#include <string>

namespace {

// The 4 units left out are the 8 bytes of Header: (2^29 - 4) * 2 + 8 = 2^30.
constexpr int MaxUnits = (1 << 29) - 4; // of a buffer of 2^30 bytes, which is the largest

[[noreturn]] void ThrowTooLong()
{
    throw OxException("Out of memory.");
}

int GetBlockSize(int units, int headerSize)
{
    if (units > MaxUnits)
        ThrowTooLong();
    // Rounding up to a power of two leaves room for later appends: 13 units need 34 bytes and get
    // 64.
    return (int)std::bit_ceil((unsigned)(units * 2 + headerSize));
}

int AddLengths(int a, int b)
{
    // The test is >= to keep one unit free for the terminator, and 64 bits keep the sum from
    // overflowing.
    if ((int64_t)a + b >= MaxUnits)
        ThrowTooLong();
    return a + b;
}

void CopyUnits(char16_t* to, const OxString& from, int start, int count)
{
    if (!from.IsLiteral()) {
        std::memmove(to, (const char16_t*)from.GetData() + start, count * sizeof(char16_t));
        return;
    }
    // Unsigned, so that byte 0xE9 widens to 0x00E9 and not to 0xFFE9.
    const auto* bytes = (const unsigned char*)from.GetData() + start;
    std::copy(bytes, bytes + count, to);
}

} // namespace

OxString::OxString(const char* literal)
{
    SetLiteral(literal);
}

OxString::OxString(const char16_t* text)
{
    if (text)
        *this = FromWide(text, (int)std::char_traits<char16_t>::length(text));
}

OxString::OxString(const OxString& other) : narrow(other.narrow), length(other.length), literal(other.literal)
{
    // Relaxed is enough, as `other` holds a reference that keeps the buffer alive meanwhile.
    if (!literal)
        std::atomic_ref(GetHeader()->references).fetch_add(1, std::memory_order_relaxed);
}

OxString::OxString(OxString&& other) noexcept
    : narrow(other.narrow), length(other.length), literal(other.literal)
{
    other.SetLiteral("");
}

OxString& OxString::operator=(const OxString& other)
{
    // The temporary takes its reference before the old buffer is released, so assigning a string
    // to itself keeps the text.
    return *this = OxString(other);
}

OxString& OxString::operator=(OxString&& other) noexcept
{
    if (this == &other)
        return *this;
    Release();
    narrow = other.narrow;
    length = other.length;
    literal = other.literal;
    other.SetLiteral("");
    return *this;
}

OxString OxString::FromChars(const char* text, int length)
{
    OxString result;
    if (!text)
        return result;
    length = length < 0 ? (int)std::strlen(text) : length;
    result.Reserve(AddLengths(length, 1));
    std::copy((const unsigned char*)text, (const unsigned char*)text + length, result.wide);
    result.wide[length] = 0;
    result.length = length;
    return result;
}

OxString OxString::FromWide(const char16_t* text, int length)
{
    OxString result;
    if (text)
        result.AppendCodeUnits(text, length);
    return result;
}

OxString OxString::FromCodeUnit(char16_t unit)
{
    return FromWide(&unit, 1);
}

char16_t* OxString::NewUnits(int n)
{
    int size = GetBlockSize(n, sizeof(Header));
    auto* header = (Header*)OxAllocate(size);
    *header = {size, 1};
    return (char16_t*)(header + 1);
}

// Leaves the fields as they were, so the caller must set new ones at once unless the string is
// being destroyed.
void OxString::Release()
{
    if (literal)
        return;
    if (std::atomic_ref(GetHeader()->references).fetch_sub(1, std::memory_order_acq_rel) == 1)
        OxFree(GetHeader());
}

// Doesn't release a buffer; the caller must have released it or moved it away.
void OxString::SetLiteral(const char* text)
{
    narrow = text ? text : "";
    length = (int)std::strlen(narrow);
    literal = true;
}

void OxString::Reserve(int n)
{
    n = std::max(n, 1);
    // A sole owner grows in place, which can move the buffer, and isn't cut when n is small. A
    // shared or literal text is cut to n - 1 units below, so callers pass at least length + 1 to
    // keep it whole.
    if (!literal && std::atomic_ref(GetHeader()->references).load(std::memory_order_acquire) == 1) {
        int size = GetBlockSize(n, sizeof(Header));
        if (size <= GetHeader()->size)
            return;
        auto* header = (Header*)OxReallocate(GetHeader(), size);
        header->size = size;
        wide = (char16_t*)(header + 1);
        return;
    }
    char16_t* units = NewUnits(n);
    int kept = std::min(length, n - 1);
    CopyUnits(units, *this, 0, kept);
    units[kept] = 0;
    // Only now, as the units were copied from the old storage.
    Release();
    wide = units;
    length = kept;
    literal = false;
}

void OxString::SetEmpty()
{
    AssignLiteral("");
}

void OxString::AssignFromChars(const char* text)
{
    *this = FromChars(text);
}

void OxString::AssignWide(const char16_t* text)
{
    *this = OxString(text);
}

void OxString::AssignLiteral(const char* text)
{
    Release();
    SetLiteral(text);
}

OxString& OxString::Append(const char* text)
{
    return Append(OxString(text));
}

OxString& OxString::Append(const OxString& text)
{
    if (!text.IsEmpty())
        Append(text, 0, text.length);
    return *this;
}

void OxString::Append(const OxString& text, int from, int count)
{
    int total = AddLengths(length, count);
    Reserve(total + 1);
    CopyUnits(wide + length, text, from, count); // also right when `text` is this string
    wide[total] = 0;
    length = total;
}

void OxString::AppendNewLine()
{
    AppendChars('\n', 1);
}

void OxString::AppendChars(char16_t ch, int count)
{
    if (count <= 0)
        return;
    int total = AddLengths(length, count);
    Reserve(total + 1);
    std::fill_n(wide + length, count, ch);
    wide[total] = 0;
    length = total;
}

// The units must not lie in this string's own buffer, which Reserve may move.
void OxString::AppendCodeUnits(const char16_t* units, int count)
{
    if (count <= 0)
        return;
    int total = AddLengths(length, count);
    Reserve(total + 1);
    std::copy(units, units + count, wide + length);
    wide[total] = 0;
    length = total;
}

void OxString::InsertChar(int index, char16_t ch)
{
    Insert(index, FromCodeUnit(ch));
}

void OxString::Insert(int index, const OxString& text)
{
    OxString inserted = text; // may be this string
    if (inserted.IsEmpty())
        return;
    index = std::clamp(index, 0, length);
    int total = AddLengths(length, inserted.length);
    Reserve(total + 1);
    // From the back, as the ranges may overlap; the terminator moves along. For "cd" into "abef"
    // at 2, "ef" goes from 2 to 4.
    std::copy_backward(wide + index, wide + length + 1, wide + total + 1);
    CopyUnits(wide + index, inserted, 0, inserted.length);
    length = total;
}

void OxString::Delete(int index, int count)
{
    if (index < 0 || index >= length || count <= 0)
        return;
    // Also keeps index + count from overflowing when count is Max.
    count = std::min(count, length - index);
    Reserve(length + 1);
    std::copy(wide + index + count, wide + length + 1, wide + index);
    length -= count;
}

void OxString::SetChar(int index, char16_t ch)
{
    if (index < 0 || index >= length)
        return;
    Reserve(length + 1);
    wide[index] = ch;
}

OxString OxString::Mid(int index, int count) const
{
    OxString result;
    if (index < 0 || index >= length || count <= 0)
        return result;
    count = std::min(count, length - index);
    // The whole text is shared; a part is copied, since it needs its own terminator.
    if (count == length)
        return *this;
    result.Append(*this, index, count);
    return result;
}

OxString operator+(const OxString& a, const OxString& b)
{
    OxString sum = a;
    return sum.Append(b);
}

OxString operator+(const char* a, const OxString& b)
{
    return OxString(a) + b;
}
