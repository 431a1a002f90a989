/*
 * Finds installed fonts by name and style, or by a character that they contain. Whichever search
 * comes first reads the font files below the system's font folder into one sorted list, which both
 * kinds of search then share. The search by name needs fonts of equal names to be neighbours in
 * that list; the search by character walks it in a circle.
 */
#include "core/File.h"
#include "core/LoadOrder.h"
#include "graphics/Font.h"

namespace {
OX_BUILT_AT(OxLoadOrder_SystemFonts) OxList<OxFontDescriptor*> systemFonts; // sorted
bool isScanned = false;

void ReScanSystemFonts()
{
    OxGuard([] {
        OxDirectoryListing listing;
        listing.path = OxFile::GetSystemPath(OxFile::Fonts);
        listing.recurse = true;
        OxFile::ListDirectory(listing);
        OxFontDescriptor font;
        for (const OxString& path : listing.result)
            if (font.ReadFile(path))
                systemFonts.Add(new OxFontDescriptor(font));
    });
    systemFonts.Sort([](const OxFontDescriptor* a, const OxFontDescriptor* b) { return a->Compare(*b); });
}
} // namespace

const OxFontDescriptor& OxFont::FindSystemFont(const OxString& name, bool bold, bool italic,
                                               bool acceptOtherStyle)
{
    // The flag is set before the scan, so there is one scan even when it finds nothing.
    if (!std::exchange(isScanned, true))
        ReScanSystemFonts();
    auto compare = [](const OxFontDescriptor* font, const OxString& key) {
        return font->GetName().CompareNoCase(key);
    };
    int first = systemFonts.FindSorted(name, compare);
    if (first < 0)
        OxThrow(OxException::General, "Font {0} was not found in the system.", name);
    // The hit can be any of several fonts with this name. Stepping back to the first lets the loop
    // below see every style: with names A, B, B, B and a hit at 2, it starts at 1.
    while (first > 0 && compare(systemFonts[first - 1], name) == 0)
        first--;
    for (int i = first; i < systemFonts.GetCount() && compare(systemFonts[i], name) == 0; i++)
        if (systemFonts[i]->IsBold() == bold && systemFonts[i]->IsItalic() == italic)
            return *systemFonts[i];
    if (!acceptOtherStyle)
        OxThrow(OxException::General, "Font {0} was not found in the system with correct styles.", name);
    return *systemFonts[first];
}

const OxFontDescriptor* OxFont::FindSystemFontWith(char16_t code)
{
    // Covers 0xD800 to 0xDFFF, the surrogates of UTF-16: 0xDC41 & 0xF800 is 0xD800 too.
    if ((code & 0xF800) == 0xD800) // half of a character
        return nullptr;
    if (!std::exchange(isScanned, true))
        ReScanSystemFonts();
    static int latest = 0; // texts stay in their script
    for (int i = 0; i < systemFonts.GetCount(); i++) {
        // Starts at the font that matched last and wraps around: with 5 fonts and latest 3 the
        // order is 3, 4, 0, 1, 2. An empty list never gets here, so there is no division by zero.
        int index = (latest + i) % systemFonts.GetCount();
        OxFontDescriptor& font = *systemFonts[index];
        if (!font.IsBold() && !font.IsItalic() && font.HasCharacter(code))
            return systemFonts[latest = index];
    }
    return nullptr;
}

void OxFont::LoadSystemFont(const OxString& name, bool bold, bool italic, bool acceptOtherStyle)
{
    LoadFromFile(FindSystemFont(name, bold, italic, acceptOtherStyle).GetSource());
    // Sets the style that was asked for, even when the font found has another one.
    SetStyle(bold, italic);
}
