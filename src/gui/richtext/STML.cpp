/*
 * Turns markup into the items of a rich text, and measures and draws them. SetText hands the
 * markup to a parser together with the text that it fills. The measuring and drawing methods then
 * bundle drawer, font and text colour into a context and leave the work to the container they
 * inherit from. DrawInRect lays out right before it draws, because Draw relies on the heights
 * found last.
 */
#include "gui/richtext/STML.h"

#include "core/Characters.h"
#include "core/Format.h"
#include "core/XMLEscaper.h"
#include "graphics/Drawer.h"
#include "gui/richtext/STMLParser.h"

// Halves of surrogate pairs would take a neighbouring character of the markup with them.
OxString OxSTML::Escape(const OxString& text)
{
    OxString clean = text;
    for (int i = 0; i < clean.GetLength(); i++) {
        bool isHigh = OxIsHighSurrogate(clean[i]), isLow = OxIsLowSurrogate(clean[i]);
        // A high half followed by a low one is a whole character, so both are skipped; a half
        // alone becomes U+FFFD, which keeps the length.
        if (isHigh && OxIsLowSurrogate(clean[i + 1]))
            i++;
        else if (isHigh || isLow)
            clean.SetChar(i, 0xFFFD);
    }
    return OxXMLEscaper::Escape(clean);
}

OxString OxSTML::MakeIcon(int icon)
{
    if (icon < 0)
        return OxString();
    return OxFormat("<img icon={0} align=center valign=center>").Arg(OxStdIcon::Identifiers[icon]);
}

void OxSTML::SetText(const OxString& markup)
{
    OxSTMLParser(*this, isSingleLine).Parse(markup);
}

const OxBitmap* OxSTML::GetImage(int number, OxDrawer& drawer) const
{
    for (int i = images.GetCount(); i-- > 0;) // the last one that was set
        if (const NumberedImage& image = images[i]; image.number == number)
            return image.icon >= 0             ? drawer.GetIcon(image.icon)
                   : image.standardBitmap >= 0 ? drawer.GetBitmap(image.standardBitmap)
                                               : image.bitmap;
    return nullptr;
}

OxSTMLLayoutContext OxSTML::GetContext(OxDrawer& drawer, int font) const
{
    // Any font number below Normal, such as the default of -1, becomes Normal here.
    return {*this, drawer, std::max<int>(font, OxStdFont::Normal), drawer.GetColor(OxStdColor::Text)};
}

void OxSTML::DrawInRect(OxDrawer& drawer, const OxRectangle& rectangle, bool inverted, int font,
                        OxColor color)
{
    OxSTMLLayoutContext context = GetContext(drawer, font);
    if (color.alpha)
        context.color = color;
    Layout(context, rectangle.GetWidth(), rectangle.GetHeight());
    Draw(context, rectangle, inverted);
}

int OxSTML::MeasureHeight(OxDrawer& drawer, int width, int* naturalWidth, int font)
{
    int widest = 0;
    int height = Measure(GetContext(drawer, font), width, widest);
    if (naturalWidth)
        *naturalWidth = widest;
    return height;
}

int OxSTML::FindWidthForHeight(OxDrawer& drawer, int heightLimit, int font)
{
    OxSTMLLayoutContext context = GetContext(drawer, font);
    // Halves the span between the minimal width and the width without wrapping. With 40 and 200
    // the first try is 120: when the text is too high there, the search goes on in 120..200,
    // otherwise in 40..120.
    int tooSmall = GetMinimalWidth(context), fitting = 0, unused;
    Measure(context, Unlimited, fitting);
    while (fitting - tooSmall > 1) {
        int middle = (tooSmall + fitting) / 2;
        (Measure(context, middle, unused) > heightLimit ? tooSmall : fitting) = middle;
    }
    return fitting;
}

int OxSTML::ComputeMinimalWidth(OxDrawer& drawer, int font)
{
    return GetMinimalWidth(GetContext(drawer, font));
}

int OxSTML::ComputeMinimalHeight(OxDrawer& drawer, int font)
{
    return GetMinimalHeight(GetContext(drawer, font));
}
