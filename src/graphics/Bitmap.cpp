/*
 * Manages the pixel memory of a bitmap and the converted copies derived from it. Allocate and Free
 * are the base: creating, loading and assigning go through Allocate, which drops the old memory
 * and the copies first. GetTrueColor resolves a palette and CreatePremultipliedCopy builds on its
 * result; both keep what they made until ReleasePremultipliedCopy, so code that writes pixels has
 * to call that afterwards.
 */
#include "graphics/Bitmap.h"

#include "core/Format.h"

#include <algorithm>

namespace {
constexpr int PaletteSize = 256;
constexpr int64_t MaxIndices = 1 << 29;
} // namespace

OxBitmap::OxBitmap(const OxSysBitmap& memory, bool isPremultiplied)
    : memory(memory), colors(memory.GetPixels()), premultiplied(isPremultiplied)
{
    SetBounds(memory.GetWidth(), memory.GetHeight());
}

// An empty size leaves the bitmap empty and isn't an error. Sizes of at least MaxIndices skip the
// paletted allocation, so memory stays null and the check below throws.
void OxBitmap::Allocate(int width, int height, bool paletted, bool newDirectAccess)
{
    Free();
    if (width <= 0 || height <= 0)
        return;
    int64_t count = (int64_t)width * height;
    if (!paletted)
        memory = OxCreateDIBSection(width, height);
    else if (count < MaxIndices)
        memory = OxCreateDIBSection(PaletteSize + (int)(count / sizeof(OxColor)) + 1, 1);
    if (!memory)
        OxThrow(OxException::General, "Could not create system bitmap with direct access.");
    colors = memory.GetPixels();
    if (paletted)
        indices = (uint8_t*)(colors + PaletteSize);
    directAccess = newDirectAccess;
    SetBounds(width, height);
}

// The access flag counts only when memory is allocated; a bitmap that already fits keeps the one
// it has.
void OxBitmap::CreateSystemBitmap(int width, int height, bool newDirectAccess)
{
    if (IsPaletted() || width != GetWidth() || height != GetHeight())
        Allocate(width, height, false, newDirectAccess);
}

void OxBitmap::CreatePalettedSystemBitmap(int width, int height, const OxColor* palette)
{
    if (!IsPaletted() || width != GetWidth() || height != GetHeight()) {
        Allocate(width, height, true, true);
        if (colors)
            std::memcpy(colors, palette, PaletteSize * sizeof(OxColor));
    }
}

// The source comes by value, since Free would clear a reference to this bitmap's own memory.
bool OxBitmap::LoadFromSystemBitmap(OxSysBitmap source)
{
    Free();
    if (!source)
        return false;
    Allocate(source.GetWidth(), source.GetHeight(), false, false);
    OxColor* end = std::copy_n(source.GetPixels(), (size_t)GetWidth() * GetHeight(), colors);
    // GDI commonly leaves alpha at 0, which would make the image invisible. A single pixel with
    // another alpha keeps all of them as they are.
    if (std::all_of(colors, end, [](OxColor color) { return color.alpha == 0; }))
        SetAlpha(255);
    return true;
}

void OxBitmap::Assign(const OxBitmap& other)
{
    // Allocate would free the pixels before they were copied.
    if (this == &other)
        return;
    Allocate(other.GetWidth(), other.GetHeight(), other.IsPaletted(), false);
    if (IsEmpty())
        return;
    size_t count = (size_t)GetWidth() * GetHeight();
    // The indices follow the palette directly, so one copy takes both.
    if (IsPaletted())
        std::memcpy(colors, other.colors, PaletteSize * sizeof(OxColor) + count);
    else
        std::memcpy(colors, other.colors, count * sizeof(OxColor));
    premultiplied = other.premultiplied;
}

// Hands over the memory without copying pixels. The clip rectangle becomes the whole image, and
// the cached copies of both bitmaps are dropped.
void OxBitmap::TakeOver(OxBitmap& other)
{
    if (this == &other)
        return;
    Free();
    memory = other.memory;
    colors = other.colors;
    indices = other.indices;
    directAccess = other.directAccess;
    premultiplied = other.premultiplied;
    SetBounds(other.GetWidth(), other.GetHeight());
    other.Free();
}

void OxBitmap::Free()
{
    ReleasePremultipliedCopy();
    memory = OxSysBitmap();
    colors = nullptr;
    indices = nullptr;
    directAccess = premultiplied = false;
    SetBounds(0, 0);
}

void OxBitmap::Resize(int width, int height)
{
    if (width == GetWidth() && height == GetHeight())
        return;
    OxBitmap scaled;
    scaled.ScaleFrom(*this, width, height);
    TakeOver(scaled);
}

const OxBitmap& OxBitmap::GetTrueColor() const
{
    if (!IsPaletted())
        return *this;
    if (!trueColorCopy) {
        trueColorCopy.Set(new OxBitmap(GetWidth(), GetHeight()));
        for (size_t i = 0; i < (size_t)GetWidth() * GetHeight(); i++)
            trueColorCopy->colors[i] = colors[indices[i]];
    }
    return *trueColorCopy;
}

// Colours are scaled by alpha / 256, rounded down: 200 at alpha 128 becomes 100, and 255 at alpha
// 255 becomes 254. Alpha itself stays.
const OxBitmap& OxBitmap::CreatePremultipliedCopy() const
{
    if (premultiplied)
        return *this;
    if (!premultipliedCopy) {
        OxOwnedPointer<OxBitmap> copy(new OxBitmap(GetTrueColor()));
        for (size_t i = 0; i < (size_t)GetWidth() * GetHeight(); i++) {
            OxColor& color = copy->colors[i];
            color.blue = (uint8_t)(color.blue * color.alpha >> 8);
            color.green = (uint8_t)(color.green * color.alpha >> 8);
            color.red = (uint8_t)(color.red * color.alpha >> 8);
        }
        copy->premultiplied = true;
        // Stored only once it is complete, so an exception before this leaves no half-made copy to
        // be returned later.
        premultipliedCopy = std::move(copy);
    }
    return *premultipliedCopy;
}

void OxBitmap::ReleasePremultipliedCopy()
{
    trueColorCopy.Release();
    premultipliedCopy.Release();
}
