#pragma once

#include "core/ObjectRef.h"

#include <cstdint>
#include <utility>

// A few objects or numbers that hang on an object under four-character codes (see OxString::ToFourCC).
template <int Slots = 8>
class OxTagTable {
    static_assert((Slots & (Slots - 1)) == 0);

public:
    OxTagTable() = default;
    OxTagTable(const OxTagTable&) = delete;
    ~OxTagTable() { Clear(); }

    // Doesn't replace an equal key. False when the table is full; an owned object is deleted then.
    bool SetTag(int key, OxObjectRef object)
    {
        Slot* slot = FindSlot(Free, GetHome(key));
        if (!slot) {
            object.Release();
            return false;
        }
        *slot = {key, object};
        return true;
    }
    bool SetNumber(int key, intptr_t number)
    {
        return SetTag(key, OxObjectRef(OxObjectRef::Borrowed, (OxObject*)number));
    }

    bool HasTag(int key) const { return FindSlot(key, GetHome(key)) != nullptr; }
    OxObject* GetTag(int key) const // null when there is none
    {
        const Slot* slot = FindSlot(key, GetHome(key));
        return slot ? slot->object.Get() : nullptr;
    }
    intptr_t GetNumber(int key) const { return (intptr_t)GetTag(key); }

    void RemoveTag(int key)
    {
        if (Slot* slot = FindSlot(key, GetHome(key)))
            slot->Clear();
    }

    void Clear()
    {
        for (Slot& slot : slots)
            slot.Clear();
    }

private:
    static constexpr int Free = -1;

    struct Slot {
        int key = Free;
        OxObjectRef object;

        void Clear()
        {
            key = Free;
            object.Release();
        }
    };

    static int GetHome(int key) { return (key ^ key >> 8 ^ key >> 16 ^ key >> 24) & (Slots - 1); }

    const Slot* FindSlot(int key, int home) const // removed tags leave gaps, so a free slot ends nothing
    {
        for (int i = 0; i < Slots; i++) {
            const Slot& slot = slots[(home + i) & (Slots - 1)];
            if (slot.key == key)
                return &slot;
        }
        return nullptr;
    }
    Slot* FindSlot(int key, int home) { return const_cast<Slot*>(std::as_const(*this).FindSlot(key, home)); }

    Slot slots[Slots];
};
