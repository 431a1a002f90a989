#pragma once

#include "core/String.h"

template <class T>
struct OxVector2DT {
    T x = 0, y = 0;

    bool operator==(const OxVector2DT&) const = default;
    OxVector2DT operator+(const OxVector2DT& other) const { return {T(x + other.x), T(y + other.y)}; }
    OxVector2DT operator-(const OxVector2DT& other) const { return {T(x - other.x), T(y - other.y)}; }
    OxVector2DT GetMax(const OxVector2DT& other) const // of each coordinate
    {
        return {x < other.x ? other.x : x, y < other.y ? other.y : y};
    }
    OxVector2DT GetMin(const OxVector2DT& other) const
    {
        return {x < other.x ? x : other.x, y < other.y ? y : other.y};
    }

    OxString ToText() const; // "640,480"; integers only
};

template <>
OxString OxVector2DT<int>::ToText() const;

OxVector2DT<int> ParseIntVector2D(const OxString& text); // also "640;480"; what is missing is 0
