#pragma once

#include "core/List.h"

#include <algorithm>

// First in, first out, between blocks of different sizes. What is queued lies in one piece.
template <class T>
class OxArrayQueue : public OxObject {
public:
    void Reserve(int count) { EnsureRoom(count); } // appending allocates only beyond this many values
    void Clear() { count = 0; }

    void Append(const T* source, int n)
    {
        EnsureRoom(count + n);
        std::copy_n(source, n, values.GetData() + count);
        count += n;
    }
    void WriteRepeated(const T& value, int n)
    {
        EnsureRoom(count + n);
        std::fill_n(values.GetData() + count, n, value);
        count += n;
    }
    void Read(T* out, int n) // removes the oldest values
    {
        if (n > count)
            throw OxException("Not enough data in the queue.");
        std::copy_n(values.GetData(), n, out);
        Drop(n);
    }
    void Drop(int n) // the oldest values, as far as there are some
    {
        n = std::clamp(n, 0, count);
        std::copy(values.GetData() + n, values.GetData() + count, values.GetData());
        count -= n;
    }

    int GetCount() const { return count; }
    const T* GetData() const { return values.GetData(); }

private:
    void EnsureRoom(int n)
    {
        if (values.GetCount() < n)
            values.Resize(n);
    }

    OxList<T> values; // the first `count` are queued
    int count = 0;
};
