#pragma once

#include "core/List.h"
#include "core/ObjectRef.h"

#include <concepts>

// Registry searched by name or by number. The key of an entry is the entry itself, or its member `name` or
// `key`. Entries that are pointers belong to the table. Filled once, then only read.
template <class T, int Buckets = 32>
class OxNameHashTable {
    static_assert((Buckets & (Buckets - 1)) == 0);

public:
    OxNameHashTable() = default;
    OxNameHashTable(const OxNameHashTable&) = delete;
    ~OxNameHashTable() { Clear(); }

    int GetCount() const { return count; }

    int Add(T entry) // equal ones come behind it; returns the index within its bucket
    {
        count++;
        OxList<T>& bucket = buckets[GetBucket(GetKey(entry))];
        return bucket.InsertSorted(std::move(entry),
                                   [](const T& a, const T& b) { return Compare(GetKey(a), GetKey(b)); });
    }

    // The entry, or a pointer to it where entries are values; null when there is none.
    template <class Key>
    auto Find(const Key& key) const
    {
        const OxList<T>& bucket = buckets[GetBucket(key)];
        int index = bucket.FindSorted(key, [](const T& a, const Key& b) { return Compare(GetKey(a), b); });
        if constexpr (std::is_pointer_v<T>)
            return index < 0 ? nullptr : bucket[index];
        else
            return index < 0 ? nullptr : &bucket[index];
    }

    template <class Visit>
    void ForEach(Visit visit) const // visits bucket after bucket, each sorted by key
    {
        for (const OxList<T>& bucket : buckets)
            for (const T& entry : bucket)
                visit(entry);
    }

    void Attach(const OxObjectRef& object)
    {
        attached.Release();
        attached = object;
    }

    void Clear()
    {
        count = 0;
        for (OxList<T>& bucket : buckets)
            bucket.Clear();
        attached.Release();
    }

private:
    static const auto& GetKey(const T& entry)
    {
        if constexpr (std::is_pointer_v<T>)
            return GetMemberKey(*entry);
        else
            return GetMemberKey(entry);
    }

    template <class Entry>
    static const auto& GetMemberKey(const Entry& entry)
    {
        if constexpr (requires { entry.name; })
            return entry.name;
        else if constexpr (requires { entry.key; })
            return entry.key;
        else
            return entry;
    }

    static int GetBucket(int key) { return key & (Buckets - 1); }
    static int GetBucket(const OxString& name) { return name.GetHash() & (Buckets - 1); }
    template <std::derived_from<OxString> Name> // calls the entry's own hash
    static int GetBucket(const Name& name)
    {
        return name.GetHash() & (Buckets - 1);
    }
    static int Compare(const OxString& a, const OxString& b) { return a.CompareNoCase(b); }
    static int Compare(int a, int b) { return (a > b) - (a < b); }

    OxList<T> buckets[Buckets];
    int count = 0;
    OxObjectRef attached;
};
