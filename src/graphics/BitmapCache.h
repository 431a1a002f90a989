#pragma once

class OxBitmap;

// The numbered images of a rich text. An image is an object of the text, or a number in the style.
class OxBitmapCache {
public:
    enum Kind { Object, Icon, Bitmap };

    struct Entry {
        int id = -1; // free
        int kind = Object;
        OxBitmap* bitmap = nullptr; // not owned
    };

    void Insert(int id, int kind, OxBitmap* bitmap); // ignored when all 64 are in use
    const Entry* Find(int id) const;                 // null when absent

private:
    static constexpr int Size = 64;

    static int GetHome(int id) { return (id ^ id >> 8 ^ id >> 16 ^ id >> 24) & (Size - 1); }

    Entry entries[Size];
};
