#pragma once

template <class T>
struct OxVector2DT {
    T x = 0, y = 0;

    bool operator==(const OxVector2DT&) const = default;
    OxVector2DT operator+(const OxVector2DT& other) const { return {T(x + other.x), T(y + other.y)}; }
    OxVector2DT operator-(const OxVector2DT& other) const { return {T(x - other.x), T(y - other.y)}; }
};
