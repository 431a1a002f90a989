/*
 * A hash table with linear probing: both methods walk on from the id's home slot, wrapping at 64,
 * and as entries are never removed, a free slot ends a search.
 */
#include "graphics/BitmapCache.h"

void OxBitmapCache::Insert(int id, int kind, OxBitmap* bitmap)
{
    for (int i = 0; i < Size; i++) {
        Entry& entry = entries[(GetHome(id) + i) % Size];
        if (entry.id == -1) {
            entry = {id, kind, bitmap};
            return;
        }
    }
}

const OxBitmapCache::Entry* OxBitmapCache::Find(int id) const
{
    for (int i = 0; i < Size; i++) {
        const Entry& entry = entries[(GetHome(id) + i) % Size];
        if (entry.id == -1)
            return nullptr;
        if (entry.id == id)
            return &entry;
    }
    return nullptr;
}
