#pragma once

#include "core/Format.h"

#include <cstdint>
#include <iterator>
#include <type_traits>

// The identifiers of an enumeration by value, and an index that finds a value by its identifier. The
// compiler builds it: identifiers are hashed over their first letters, and those that fall on the same
// position are chained.
struct OxEnumIdentifierTable {
    const char* const* identifiers;
    int identifierCount; // those behind the first `count` are shown but not parsed
    int count;
    int prefixLength;
    const int16_t* slots; // the value stored at each position
    const int16_t* next;  // the next value of the chain, `count` at its end

    OxString GetIdentifier(int value) const;
    int Find(const OxString& text) const; // -1 when absent; letter case doesn't matter
};

template <class Text>
constexpr uint32_t OxEnumIdentifierHash(const Text& text, int length)
{
    uint32_t hash = 1;
    for (int i = 0; i < length; i++) {
        int unit = text[i];
        if (unit >= 'A' && unit <= 'Z')
            unit += 'a' - 'A';
        hash ^= (uint32_t)((int8_t)unit * (i + 5));
    }
    return hash;
}

template <int N>
class OxEnumIndex {
public:
    constexpr explicit OxEnumIndex(const char* const* identifiers) : identifiers(identifiers)
    {
        ChoosePrefixLength();
        Place();
    }

    int prefixLength = 1;
    int16_t slots[N] = {};
    int16_t next[N] = {};

private:
    static constexpr int GetLength(const char* text)
    {
        int length = 0;
        while (text[length])
            length++;
        return length;
    }

    constexpr int GetPosition(int value, int prefix) const
    {
        int length = GetLength(identifiers[value]);
        return OxEnumIdentifierHash(identifiers[value], length < prefix ? length : prefix) % N;
    }

    // A longer prefix costs time in every look-up, so it has to pay by shorter chains.
    constexpr void ChoosePrefixLength()
    {
        int longest = 0;
        for (int value = 0; value < N; value++)
            if (int length = GetLength(identifiers[value]); length > longest)
                longest = length;

        int best = 0x7FFFFFFF;
        for (int length = 1; length <= longest; length++) {
            int counts[N] = {};
            int largest = 0, collisions = 0;
            for (int value = 0; value < N; value++) {
                int count = ++counts[GetPosition(value, length)];
                largest = count > largest ? count : largest;
                collisions += count > 1;
            }
            int cost = largest * collisions;
            if (length + cost >= best)
                continue;
            prefixLength = length;
            if (largest <= 2)
                return;
            best = cost + length / 4;
        }
    }

    constexpr void Place()
    {
        bool taken[N] = {}, placed[N] = {};
        for (int value = 0; value < N; value++) {
            next[value] = N;
            int position = GetPosition(value, prefixLength);
            if (taken[position])
                continue;
            taken[position] = placed[value] = true;
            slots[position] = (int16_t)value;
        }
        int free = 0;
        for (int value = 0; value < N; value++) {
            if (placed[value])
                continue;
            while (taken[free])
                free++;
            int position = GetPosition(value, prefixLength);
            slots[free] = (int16_t)value;
            next[free] = next[position];
            next[position] = (int16_t)free++;
        }
    }

    const char* const* identifiers;
};

// Lets an enumeration that lies in a class E, as E::Value, be used as a type of that name: `OxColorOp op`.
// Other numbers are only taken explicitly.
template <class E>
struct OxEnumType {
    int value = 0;

    constexpr OxEnumType() = default;
    template <class Value>
        requires std::is_same_v<Value, typename E::Value>
    constexpr OxEnumType(Value value) : value(value)
    {
    }
    constexpr explicit OxEnumType(int value) : value(value) {}
    constexpr operator int() const { return value; }
};

// Base of an enumeration that is shown, saved and loaded by name. The derived class lists its Identifiers
// in the order of the values. Variables that are bound to a value are plain integers.
template <class E>
struct OxEnumeration : OxEnumType<E> {
    using OxEnumType<E>::OxEnumType;

    static constexpr int ParsedCount = 0;                // when fewer than all identifiers are parsed
    static constexpr const char* InvalidError = nullptr; // pattern, when unknown texts are refused

    static constexpr int GetCount()
    {
        return E::ParsedCount ? E::ParsedCount : (int)std::size(E::Identifiers);
    }

    static bool TryParse(const OxString& text, int& value) // leaves the value when it is no identifier
    {
        int found = GetTable().Find(text);
        if (found < 0)
            return false;
        value = found;
        return true;
    }

    static E Parse(const OxString& text) // 0 when it is empty or, unless refused, unknown
    {
        int value = 0;
        if (!TryParse(text, value) && E::InvalidError && !text.IsEmpty())
            OxThrow(OxException::General, E::InvalidError, text);
        return E(value);
    }

    static const OxEnumIdentifierTable& GetTable()
    {
        static constexpr OxEnumIndex<GetCount()> Index(E::Identifiers);
        static constexpr OxEnumIdentifierTable Table = {E::Identifiers, (int)std::size(E::Identifiers),
                                                        GetCount(),     Index.prefixLength,
                                                        Index.slots,    Index.next};
        return Table;
    }
};

template <class E>
OxString OxEnumIdentifierFromIndex(int value)
{
    return E::GetTable().GetIdentifier(value);
}
