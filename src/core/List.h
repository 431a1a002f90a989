#pragma once

#include "core/Object.h"
#include "core/OwnedPointer.h"

#include <bit>
#include <cstring>
#include <new>
#include <type_traits>
#include <utility>

// Growable array. Lists of pointers own their objects: what is removed is deleted. Lists of OxBorrowed don't.
// Capacities are powers of two above 2 and shrink with the count, so don't remove on the audio thread.
template <class T, int Growth = 2>
class OxList {
    static constexpr bool OwnsPointers = std::is_pointer_v<T>;

public:
    OxList() = default;
    OxList(const OxList& other) { Assign(other); }
    OxList(OxList&& other) noexcept { Take(other); }
    ~OxList() { Clear(); }
    OxList& operator=(const OxList& other)
    {
        Assign(other);
        return *this;
    }
    OxList& operator=(OxList&& other) noexcept
    {
        if (this != &other) {
            Clear();
            Take(other);
        }
        return *this;
    }

    int GetCount() const { return count; }
    int GetCapacity() const { return capacity; }
    bool IsEmpty() const { return count == 0; }
    T& GetItem(int index) { return items[index]; } // no check
    const T& GetItem(int index) const { return items[index]; }
    T& operator[](int index) { return items[index]; }
    const T& operator[](int index) const { return items[index]; }
    T& GetLast() { return items[count - 1]; }
    const T& GetLast() const { return items[count - 1]; }
    T* GetData() { return items; }
    const T* GetData() const { return items; }
    T* begin() { return items; }
    T* end() { return items + count; }
    const T* begin() const { return items; }
    const T* end() const { return items + count; }

    int Add(T element) // returns the new count
    {
        EnsureCapacity(count + 1);
        new (items + count) T(std::move(element));
        return ++count;
    }

    void AppendRepeated(int n, const T& value)
    {
        if (n <= 0)
            return;
        T copy = value;
        EnsureCapacity((int64_t)count + n);
        for (int i = 0; i < n; i++)
            new (items + count + i) T(copy);
        count += n;
    }

    // Makes the count exactly n: the rest is removed, or filled up with `value`.
    void Resize(int n, const T& value = T())
    {
        if (n < count)
            SetCount(n);
        else
            AppendRepeated(n - count, value);
    }

    int Insert(int index, T element) // returns the index, cut into the list
    {
        index = index < 0 ? 0 : index > count ? count : index;
        EnsureCapacity(count + 1);
        Relocate(items + index + 1, items + index, count - index);
        new (items + index) T(std::move(element));
        count++;
        return index;
    }

    void RemoveAt(int index)
    {
        [[maybe_unused]] T removed = Detach(index);
        if constexpr (OwnsPointers)
            delete removed;
    }

    T Detach(int index) // removes the element and hands it to the caller
    {
        if (index < 0 || index >= count)
            throw OxException("Index out of range.");
        T removed = std::move(items[index]);
        items[index].~T();
        Relocate(items + index, items + index + 1, count - index - 1);
        count--;
        SetCapacity(GetCapacityFor(count));
        return removed;
    }

    void SetCount(int n) // only ever shortens
    {
        n = n < 0 ? 0 : n;
        if (n > count)
            return;
        Destroy(n);
        SetCapacity(GetCapacityFor(count));
    }

    void Clear()
    {
        Destroy(0);
        SetCapacity(0);
    }

    // Empties the list and keeps its storage, for lists that are filled again and again.
    void Reset() { Destroy(0); }

    void MoveItem(int from, int to)
    {
        if (count == 0)
            return;
        from = from < 0 ? 0 : from >= count ? count - 1 : from;
        to = to < 0 ? 0 : to >= count ? count - 1 : to;
        T moved = std::move(items[from]);
        for (; from < to; from++)
            items[from] = std::move(items[from + 1]);
        for (; from > to; from--)
            items[from] = std::move(items[from - 1]);
        items[to] = std::move(moved);
    }

    void Swap(int i, int j) { std::swap(items[i], items[j]); }

    void Assign(const OxList& other) // lists of pointers create a copy of each object
    {
        if (this == &other)
            return;
        Clear();
        EnsureCapacity(other.count);
        for (const T& element : other) {
            if constexpr (OwnsPointers)
                new (items + count) T(element ? new std::remove_pointer_t<T>(*element) : nullptr);
            else
                new (items + count) T(element);
            count++;
        }
    }

    void MoveAllTo(OxList& target)
    {
        if (&target == this)
            return;
        target.EnsureCapacity((int64_t)target.count + count);
        Relocate(target.items + target.count, items, count);
        target.count += std::exchange(count, 0);
        SetCapacity(0);
    }

    int IndexOf(const T& element) const
    {
        for (int i = 0; i < count; i++)
            if (items[i] == element)
                return i;
        return -1;
    }

    // Orders are functions compare(element, key) and compare(element, element): below 0, 0 or above.
    template <class Compare>
    int InsertSorted(T element, Compare compare) // equal ones come behind it
    {
        int index = 0;
        while (index < count && compare(items[index], element) < 0)
            index++;
        return Insert(index, std::move(element));
    }

    template <class Key, class Compare>
    int FindSorted(const Key& key, Compare compare) const // -1 when absent
    {
        return FindSorted(key, 0, count - 1, compare);
    }

    template <class Key, class Compare>
    int FindSorted(const Key& key, int first, int last, Compare compare) const // from first to last, included
    {
        while (first <= last) {
            int middle = first + (last - first) / 2;
            int order = compare(items[middle], key);
            if (order == 0)
                return middle;
            if (order < 0)
                first = middle + 1;
            else
                last = middle - 1;
        }
        return -1;
    }

    template <class Compare>
    void Sort(Compare compare) // not stable
    {
        if (count > 1)
            Sort(0, count - 1, compare);
    }

    template <class Compare>
    void Sort(int first, int last, Compare compare);

    void EnsureCapacity(int64_t n)
    {
        if (capacity < GetCapacityFor(n))
            SetCapacity(GetCapacityFor(n));
    }

private:
    static int GetCapacityFor(int64_t n)
    {
        if (n > 1 << 30)
            throw OxException("Out of memory.");
        return n <= 2 ? (int)n : (int)std::bit_ceil((unsigned)n);
    }

    static void Relocate(T* to, T* from, int n)
    {
        if (n <= 0)
            return;
        if constexpr (std::is_trivially_copyable_v<T>) {
            std::memmove((void*)to, (const void*)from, sizeof(T) * n);
        } else if (to < from) {
            for (int i = 0; i < n; i++) {
                new (to + i) T(std::move(from[i]));
                from[i].~T();
            }
        } else {
            for (int i = n - 1; i >= 0; i--) {
                new (to + i) T(std::move(from[i]));
                from[i].~T();
            }
        }
    }

    void SetCapacity(int n)
    {
        if (n == capacity)
            return;
        static_assert(alignof(T) <= alignof(std::max_align_t));
        if constexpr (std::is_trivially_copyable_v<T>) {
            items = (T*)OxReallocate((void*)items, sizeof(T) * n);
        } else {
            T* moved = (T*)OxReallocate(nullptr, sizeof(T) * n);
            Relocate(moved, items, count);
            OxReallocate(items, 0);
            items = moved;
        }
        capacity = n;
    }

    void Destroy(int from)
    {
        while (count > from) {
            T& last = items[--count];
            if constexpr (OwnsPointers)
                delete last;
            last.~T();
        }
    }

    void Take(OxList& other)
    {
        capacity = std::exchange(other.capacity, 0);
        items = std::exchange(other.items, nullptr);
        count = std::exchange(other.count, 0);
    }

    int capacity = 0;
    T* items = nullptr;
    int count = 0;
};

// Quicksort around the middle of three; short ranges are finished by selection.
template <class T, int Growth>
template <class Compare>
void OxList<T, Growth>::Sort(int first, int last, Compare compare)
{
    while (last - first >= 7) {
        int middle = first + (last - first) / 2;
        if (compare(items[first], items[last]) > 0)
            Swap(first, last);
        if (compare(items[first], items[middle]) > 0)
            Swap(first, middle);
        if (compare(items[middle], items[last]) > 0)
            Swap(middle, last);
        int pivot = middle, i = first, j = last;
        while (i <= j) {
            while (i < pivot && compare(items[i], items[pivot]) <= 0)
                i++;
            while (j > pivot && compare(items[j], items[pivot]) >= 0)
                j--;
            if (i >= j)
                break;
            Swap(i, j);
            if (pivot == i) {
                pivot = j;
                i++;
            } else if (pivot == j) {
                pivot = i;
                j--;
            } else {
                i++;
                j--;
            }
        }
        Sort(first, pivot - 1, compare);
        first = pivot + 1;
    }
    for (int end = last; end > first; end--) {
        int greatest = first;
        for (int i = first + 1; i <= end; i++)
            if (compare(items[i], items[greatest]) > 0)
                greatest = i;
        if (greatest != end)
            Swap(greatest, end);
    }
}
