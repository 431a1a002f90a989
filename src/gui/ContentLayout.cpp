/*
 * Measures contents and paints them into rectangles. The size methods prefer a rich text, then a
 * custom object, then the pair of text and image, whose size Join makes from the measured text,
 * the image and the gap. Results include the borders, so a method that is given a width or height
 * takes the borders off before it measures and adds them again. Draw aligns the whole by the same
 * sizes and then shares out what lies within the borders. Fonts, metrics and standard images come
 * from the drawer, so a size holds for that drawer.
 */
#include "graphics/AlphaMask.h"
#include "graphics/Bitmap.h"
#include "graphics/TextLayout.h"
#include "gui/Content.h"
#include "gui/richtext/STML.h"

namespace {
using Point = OxVector2DT<int>;

// One below the largest int, so that adding 1 to it still fits.
constexpr int Unlimited = 0x7FFFFFFE;

// Both corners belong to the rectangle, so a width of 100 runs from 0 to 99. The result is the
// room that the text takes, not the width given.
Point MeasureText(const OxString& text, OxFont& font, int width, OxTextFlags flags)
{
    OxTextLayout layout({text, font});
    layout.Begin({0, 0, width - 1, Unlimited - 1}, flags);
    return {layout.GetMaxWidth(), layout.GetTotalHeight()};
}

// Finds the widest word: whatever isn't above a space ends a word and sets the sum back to 0. With
// 10 pixels for each character, spacing included, "ab cde" gives 20, 0, then 30.
int GetMinimalTextWidth(const OxString& text, OxFont& font, OxTextFlags flags)
{
    if (flags & OxTextFlags::SingleLine)
        return MeasureText(text, font, Unlimited, flags).x;
    int widest = 0, width = 0;
    for (int i = 0; i < text.GetLength(); i++) {
        width = text[i] > ' ' ? width + font.GetGlyph(text[i])->advance + font.GetCharacterSpacing() : 0;
        widest = std::max(widest, width);
    }
    // The limit, in line heights, keeps one very long word from forcing its full width on the
    // layout.
    return std::min(widest, OxLongestWord * font.GetLineHeight());
}

// The narrowest wrapping that isn't higher.
int GetTextWidthForHeight(const OxString& text, OxFont& font, int height, OxTextFlags flags)
{
    int low = GetMinimalTextWidth(text, font, flags);
    if (flags & OxTextFlags::SingleLine)
        return low;
    int high = MeasureText(text, font, Unlimited, {}).x;
    // Halving search: `low` is taken as too narrow and `high` as wide enough. From 40 and 200 it
    // tries 120; if the text fits the height and takes only 110, `high` becomes 110, else `low`
    // becomes 120. If nothing narrower fits, the unwrapped width stays.
    while (high - low > 1) {
        int middle = low + (high - low) / 2;
        Point size = MeasureText(text, font, middle, {});
        if (size.y <= height)
            high = size.x;
        else
            low = middle;
    }
    return high;
}
} // namespace

Point OxContentData::GetBorders(OxDrawer& drawer) const
{
    if (kinds & OwnBorders)
        return {borderX, borderY};
    return {drawer.GetMetric(OxStdMetric::XBorderInContent), drawer.GetMetric(OxStdMetric::YBorderInContent)};
}

// `imageKind` tells which member of the union may be read. Standard and provided images are
// fetched anew at each call, and null means that nothing is shown.
const OxBaseBitmap* OxContentData::GetImage(OxDrawer& drawer) const
{
    if (!(kinds & Image))
        return nullptr;
    switch (imageKind) {
    case ImageKind::StdIcon:
        return drawer.GetIcon(OxStdIcon(standardImage));
    case ImageKind::StdBitmap:
        return drawer.GetBitmap(OxStdBitmap(standardImage));
    case ImageKind::Mask:
        return mask;
    case ImageKind::Provided:
        return imageProvider(*this);
    default:
        return bitmap;
    }
}

Point OxContentData::GetImageSize(OxDrawer& drawer) const
{
    const OxBaseBitmap* image = GetImage(drawer);
    return image ? Point{image->GetWidth(), image->GetHeight()} : Point();
}

int OxContentData::GetGap(OxDrawer& drawer) const
{
    if (!(kinds & Image) || GetText().IsEmpty())
        return 0;
    return std::max(imageSpace, drawer.GetMetric(IsVertical() ? OxStdMetric::YSpaceInContent
                                                              : OxStdMetric::XSpaceInContent));
}

// An image of 16 x 16, a gap of 4 and a text of 50 x 13 make 70 x 16 side by side, or 50 x 33 when
// stacked.
Point OxContentData::Join(OxDrawer& drawer, Point textSize) const
{
    Point image = GetImageSize(drawer);
    if (IsVertical())
        return {std::max(image.x, textSize.x), image.y + GetGap(drawer) + textSize.y};
    return {image.x + GetGap(drawer) + textSize.x, std::max(image.y, textSize.y)};
}

void OxContentData::Measure(OxDrawer& drawer, int& width, int& height) const
{
    width = height = 0;
    if (kinds & RichText) {
        height = richText->ComputeMinimalHeight(drawer, font);
        width = richText->FindWidthForHeight(drawer, height, font);
    } else if (customContent) {
        Point size = customContent->Measure(*this, drawer);
        width = size.x;
        height = size.y;
    } else if (!draw) {
        OxFont& textFont = *drawer.GetFont(font);
        Point size = Join(drawer, MeasureText(GetText(), textFont, Unlimited, {}));
        width = size.x;
        // An empty content of the kind Text still gets the height of a line.
        height = IsEmpty() && kinds & Text ? textFont.GetLineHeight() : size.y;
    }
    Point border = GetBorders(drawer);
    // A width of 0 stays 0, while the height gets its borders in any case.
    width += width > 0 ? 2 * border.x : 0;
    height += 2 * border.y;
}

int OxContentData::MinimalWidth(OxDrawer& drawer) const
{
    int borders = 2 * GetBorders(drawer).x;
    if (kinds & RichText)
        return richText->ComputeMinimalWidth(drawer, font) + borders;
    if (customContent)
        return customContent->MinimalWidth(*this, drawer) + borders;
    int textWidth = GetMinimalTextWidth(GetText(), *drawer.GetFont(font), textFlags);
    return Join(drawer, {textWidth, 0}).x + borders;
}

int OxContentData::MinimalHeight(OxDrawer& drawer) const
{
    int borders = 2 * GetBorders(drawer).y;
    if (kinds & RichText)
        return richText->ComputeMinimalHeight(drawer, font) + borders;
    if (customContent)
        return customContent->MinimalHeight(*this, drawer) + borders;
    // Without a limit to the width nothing wraps, which gives the least height.
    return Join(drawer, MeasureText(GetText(), *drawer.GetFont(font), Unlimited, {})).y + borders;
}

int OxContentData::HeightForWidth(OxDrawer& drawer, int width, int* usedWidth) const
{
    Point border = GetBorders(drawer), size;
    width -= 2 * border.x;
    if (kinds & RichText) {
        size.y = richText->MeasureHeight(drawer, width, &size.x, font);
    } else if (customContent) {
        size = customContent->SizeForWidth(*this, drawer, width);
    } else {
        // Joined with an empty text, the image leaves its own width plus the gap. Of 100 pixels
        // with borders of 3, an image of 16 and a gap of 4 leave the text 100 - 6 - 20 = 74. A
        // stacked image takes no width from the text.
        int beside = IsVertical() ? 0 : Join(drawer, {}).x;
        size = Join(drawer, MeasureText(GetText(), *drawer.GetFont(font), width - beside, textFlags));
    }
    if (usedWidth)
        *usedWidth = size.x + 2 * border.x;
    return size.y + 2 * border.y;
}

int OxContentData::WidthForHeight(OxDrawer& drawer, int height) const
{
    Point border = GetBorders(drawer);
    height -= 2 * border.y;
    if (kinds & RichText)
        return richText->FindWidthForHeight(drawer, height, font) + 2 * border.x;
    if (customContent)
        return customContent->WidthForHeight(*this, drawer, height) + 2 * border.x;
    int above = IsVertical() ? Join(drawer, {}).y : 0;
    int textWidth = GetTextWidthForHeight(GetText(), *drawer.GetFont(font), height - above, textFlags);
    return Join(drawer, {textWidth, 0}).x + 2 * border.x;
}

void OxContentData::Draw(OxDrawer& drawer, const OxRectangle& rectangle) const
{
    OxRectangle inside = rectangle;
    // Any other alignment needs the content's real size: the height at the full width, then the
    // narrowest width for that height. Both are cut to the rectangle, so the aligned part can't
    // stick out.
    if (alignment != (OxAlignment::Left | OxAlignment::Top)) {
        int height = HeightForWidth(drawer, rectangle.GetWidth());
        int width = WidthForHeight(drawer, height);
        inside = OxDrawer::AlignRect(
            alignment, rectangle,
            {std::min(width, rectangle.GetWidth()), std::min(height, rectangle.GetHeight())});
    }
    Point border = GetBorders(drawer);
    inside = {inside.x1 + border.x, inside.y1 + border.y, inside.x2 - border.x, inside.y2 - border.y};

    OxClipRestorer clip(drawer, rectangle);

    bool hasOwnColor = textColorIndex == -1;
    OxColor color = (hasOwnColor ? textColor : drawer.GetColor(textColorIndex)).GetFaded(textAlpha);
    if (draw)
        draw(*this, drawer, inside);
    else if (customContent)
        customContent->Draw(*this, drawer, inside);
    else if (kinds & RichText)
        richText->DrawInRect(drawer, inside, false, font, hasOwnColor ? color : color.WithAlpha(0));
    else
        DrawTextAndImage(drawer, inside, color);
}

void OxContentData::DrawTextAndImage(OxDrawer& drawer, const OxRectangle& r, OxColor color) const
{
    OxRectangle textRect = r, imageRect = r;
    OxString shownText = GetText();
    // Only when both are there do they share the room; a lone text or image gets all of it. With
    // `r.x1` 10, an image of 16 at the left and a gap of 4, the image covers 10 to 25 and the text
    // starts at 30.
    if (kinds & Image && !shownText.IsEmpty()) {
        Point image = GetImageSize(drawer);
        int gap = GetGap(drawer);
        switch (arrangement) {
        case ImageRight:
            imageRect.x1 = r.x2 - image.x + 1;
            textRect.x2 = imageRect.x1 - gap - 1;
            break;
        case ImageLeft:
            imageRect.x2 = r.x1 + image.x - 1;
            textRect.x1 = imageRect.x2 + gap + 1;
            break;
        case ImageBelow:
            imageRect.y1 = r.y2 - image.y + 1;
            textRect.y2 = imageRect.y1 - gap - 1;
            break;
        case ImageAbove:
            imageRect.y2 = r.y1 + image.y - 1;
            textRect.y1 = imageRect.y2 + gap + 1;
            break;
        }
    }
    if (!shownText.IsEmpty()) {
        OxFont& textFont = *drawer.GetFont(font);
        OxTextFlags flags = textFlags;
        constexpr int CenteredLine = OxTextFlags::Center | OxTextFlags::SingleLine;
        if ((flags & CenteredLine) == CenteredLine &&
            MeasureText(shownText, textFont, Unlimited, {}).x > textRect.GetWidth())
            flags = OxTextFlags::Value(flags & ~OxTextFlags::Center); // what is cut keeps its start, or sign
        drawer.AlignedTextOut(textFont, textRect, shownText, flags, color, OxColorOp::Alphablend);
    }
    if (kinds & Image)
        DrawImage(drawer, imageRect);
}

void OxContentData::DrawImage(OxDrawer& drawer, const OxRectangle& rectangle) const
{
    const OxBaseBitmap* image = GetImage(drawer);
    if (!image)
        return;
    // The added 1 keeps full strength full: 255 * 256 >> 8 is 255, where 255 * 255 >> 8 would be
    // 254.
    auto alpha = (uint8_t)(imageAlpha * (drawer.GetStateMetric() + 1) >> 8);
    if (imageKind != ImageKind::Mask) {
        drawer.AlignedStretchBlt(rectangle, static_cast<const OxBitmap&>(*image), image->GetBounds(),
                                 imageFlags, alpha, OxColorOp::Alphablend);
        return;
    }
    // A mask has no colours, so it is turned into a temporary bitmap first. The alpha is already
    // in that colour; passing it to the drawing call too would fade the image twice.
    OxBitmap colored;
    mask->ToBitmap(colored, drawer.GetColor(maskColorIndex).GetFaded(alpha));
    drawer.AlignedStretchBlt(rectangle, colored, colored.GetBounds(), imageFlags, 255, OxColorOp::Alphablend);
}
