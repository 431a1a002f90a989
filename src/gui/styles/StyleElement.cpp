/*
 * Loads the pictures, colours and opacities of one drawn thing from XML and paints it to suit the
 * state of its control. Loading works downwards: attributes of the element become defaults for its
 * looks, and those of a look become defaults for its pictures. Values stay unscaled while they are
 * handed down and are scaled once, by the look or picture that keeps them. Drawing chooses a look
 * and an opacity separately, paints the first picture that fits and lays fill and outline over it.
 */
#include "gui/styles/StyleElement.h"

#include "core/StoreContext.h"
#include "graphics/DrawerToOxBitmap.h"
#include "gui/Control.h"
#include "gui/styles/BaseStyle.h"

#include <cmath>

namespace {
// Multiplies two opacities of 0..255. The added 1 keeps both ends exact: 255 by 255 gives 255 *
// 256 >> 8 = 255, and an alpha of 0 gives 0.
uint8_t Scale(int alpha, int by)
{
    return (uint8_t)(by * (alpha + 1) >> 8);
}

OxColor ReadColor(const OxXMLItem& item, const char* name, OxColor defaultColor)
{
    OxString text = item.GetAttribute(name);
    return text.IsEmpty() ? defaultColor : OxColor::FromText(text);
}

template <class E>
E ReadEnum(const OxXMLItem& item, const char* name, E defaultValue)
{
    OxString text = item.GetAttribute(name);
    return text.IsEmpty() ? defaultValue : E::Parse(text);
}

// Each main colour works on the result of those before it, so their order matters. The strength
// travels as the alpha of the colour.
void Tint(OxBitmap& bitmap, const int (&tints)[4], bool withSaturation, const OxBaseStyle& style)
{
    for (int i = 0; i < 4; i++) {
        if (tints[i] == 0)
            continue;
        OxColor color = style.GetMainColor(i).GetFaded(tints[i]);
        if (withSaturation)
            bitmap.ColorizeWithSaturation(color);
        else
            bitmap.Colorize(color);
    }
}
} // namespace

// Pictures

void OxStyleElement::PictureRules::Load(OxXMLItem& item, const PictureRules& defaults)
{
    OxStoreContext context(false, item);
    context.Store("minw", minimalTarget.x, defaults.minimalTarget.x);
    context.Store("minh", minimalTarget.y, defaults.minimalTarget.y);
    context.Store("hcorner", corner.x, defaults.corner.x);
    context.Store("vcorner", corner.y, defaults.corner.y);
    fill = ReadEnum(item, "fill", defaults.fill);
    horizontalFill = ReadEnum(item, "hfill", defaults.horizontalFill);
    verticalFill = ReadEnum(item, "vfill", defaults.verticalFill);
    for (int i = 0; i < 4; i++)
        context.Store("changecolortomain" + OxString::FromInt64(i), tints[i], defaults.tints[i]);
    context.Store("colorizewithsaturation", tintsSaturation, defaults.tintsSaturation);
}

void OxStyleElement::Picture::Load(OxXMLItem& item, OxBaseStyle& style, const PictureRules& defaults)
{
    PictureRules::Load(item, defaults);
    double scale = style.LoadPicture(item.GetRequiredAttribute("id"), bitmap);
    corner = {(int)(corner.x * scale), (int)(corner.y * scale)};
    // The target has to hold both corners and a pixel between them, so the corners must be scaled
    // first. A corner of 8 at a scale of 1.5 becomes 12, and nothing narrower than 2 * 12 + 1 = 25
    // gets this picture, whatever minw says.
    minimalTarget = {std::max(style.ScaleX(minimalTarget.x), 2 * corner.x + 1),
                     std::max(style.ScaleY(minimalTarget.y), 2 * corner.y + 1)};

    OxStoreContext context(false, item);
    float contrast, brightness, saturation, factor;
    context.Store("changecontrast", contrast, 1);
    context.Store("changebrightness", brightness, 0);
    context.Store("changesaturation", saturation, 0);
    context.Store("multiplysaturation", factor, 1);
    if (contrast != 1 || brightness != 0)
        bitmap.ChangeContrastBrightness((int)(contrast * 255), (int)(brightness * 255));
    if (saturation != 0 || factor != 1)
        bitmap.ChangeSaturation((int)saturation, factor);
    // Comes last so that contrast and saturation change the picture but not the main colours laid
    // over it.
    Tint(bitmap, tints, tintsSaturation, style);
}

void OxStyleElement::Picture::Draw(OxDrawer& drawer, const OxRectangle& to, uint8_t alpha, OxColorOp op) const
{
    // A matching size is copied directly. Stretched copies are kept for alpha blending only,
    // because they are made by blending onto a transparent ground; other operations stretch on the
    // spot.
    int width = to.GetWidth(), height = to.GetHeight();
    if (width == bitmap.GetWidth() && height == bitmap.GetHeight())
        drawer.BitBlt(to, bitmap, 0, 0, alpha, op);
    else if (op == OxColorOp::Alphablend)
        drawer.BitBlt(to, GetFitted(width, height), 0, 0, alpha, op);
    else
        drawer.DrawBitmapFixedCorners(to, bitmap, bitmap.GetBounds(), corner, fill, horizontalFill,
                                      verticalFill, alpha, op);
}

// Stretching is most of the work when a control is painted again and again.
const OxBitmap& OxStyleElement::Picture::GetFitted(int width, int height) const
{
    for (const OxBitmap& known : fitted)
        if (known.GetWidth() == width && known.GetHeight() == height)
            return known;
    OxBitmap picture(width, height);
    picture.Fill({0, 0, 0, 0});
    OxDrawerToOxBitmap drawer(&picture);
    drawer.DrawBitmapFixedCorners(picture.GetBounds(), bitmap.CreatePremultipliedCopy(), bitmap.GetBounds(),
                                  corner, fill, horizontalFill, verticalFill, 255, OxColorOp::Alphablend);
    // Slots are filled in turn: 1, 2, 3, 0, then 1 again. A fifth size drops the oldest copy even
    // if it was just used, so the returned reference holds only until later calls come round to
    // its slot.
    nextFitted = (nextFitted + 1) % std::size(fitted);
    return fitted[nextFitted] = OxBitmap(picture.GetSystemBitmap(), true);
}

// Looks

void OxStyleElement::Look::LoadAttributes(OxXMLItem& item, const Look& other)
{
    OxStoreContext context(false, item);
    context.Store("width", size.x, other.size.x);
    context.Store("height", size.y, other.size.y);
    context.Store("minimalsizebycorners", sizeByCorners, other.sizeByCorners);
    context.Store("cornersize", radius, other.radius);
    op = ReadEnum(item, "op", other.op);
    context.Store("alpha", alpha, other.alpha);
    fill = ReadColor(item, "color", other.fill);
    outline = ReadColor(item, "rectanglecolor", other.outline);
    context.Store("rectangleborderx", inset.x, other.inset.x);
    context.Store("rectanglebordery", inset.y, other.inset.y);
    context.Store("gradient", gradient, 16); // not handed down
    rules.Load(item, other.rules);
}

void OxStyleElement::Look::Load(OxXMLItem& item, OxBaseStyle& style, const Look& other)
{
    LoadAttributes(item, other);
    isDefined = true;
    size = {style.ScaleX(size.x), style.ScaleY(size.y)};
    inset = {style.ScaleX(inset.x), style.ScaleY(inset.y)};
    radius = style.ScaleY(radius);
    for (OxXMLItemIterator i(item, "image"); OxXMLItem* image = i.Next();) {
        pictures.Add(new Picture);
        pictures.GetLast()->Load(*image, style, rules);
    }
    // The first picture overrides width and height from the XML; DrawFromTop and GetPictureSize
    // rely on this.
    if (!pictures.IsEmpty())
        size = {pictures[0]->bitmap.GetWidth(), pictures[0]->bitmap.GetHeight()};
    // As a bitmap of one pixel, each colour takes on the main colours in the same way as the
    // pictures do.
    for (OxColor* color : {&fill, &outline}) {
        OxBitmap pixel(1, 1);
        pixel.Fill(*color);
        Tint(pixel, rules.tints, rules.tintsSaturation, style);
        *color = *pixel.GetPixels();
    }
}

OxStyleElement::Point OxStyleElement::Look::GetSize() const
{
    if (pictures.IsEmpty())
        return size;
    if (!sizeByCorners)
        return {pictures.GetLast()->bitmap.GetWidth(), pictures.GetLast()->bitmap.GetHeight()};
    Point largest;
    for (const Picture* picture : pictures)
        largest = {std::max(largest.x, picture->minimalTarget.x),
                   std::max(largest.y, picture->minimalTarget.y)};
    return largest;
}

const OxStyleElement::Picture* OxStyleElement::Look::FindPicture(const OxRectangle& to) const
{
    // The order in the XML decides, so larger minimal targets must come first. With minimums of 40
    // and 10, a square of 30 gets the second; the other way round, the one for 10 would win at any
    // size that fits either.
    for (const Picture* picture : pictures)
        if (picture->minimalTarget.x <= to.GetWidth() && picture->minimalTarget.y <= to.GetHeight())
            return picture;
    return nullptr;
}

void OxStyleElement::Look::Draw(OxDrawer& drawer, const OxRectangle& area, uint8_t stateAlpha) const
{
    // The opacity of the look applies to the picture alone; fill and outline are faded only by
    // that of the state.
    if (const Picture* picture = FindPicture(area))
        picture->Draw(drawer, area, Scale(alpha, stateAlpha), op);
    DrawColors(drawer, {area.x1 + inset.x, area.y1 + inset.y, area.x2 - inset.x, area.y2 - inset.y}, gradient,
               stateAlpha);
}

void OxStyleElement::Look::DrawColors(OxDrawer& drawer, const OxRectangle& to, int shade,
                                      uint8_t stateAlpha) const
{
    OxColor faded = fill.GetFaded(stateAlpha);
    if (fill.alpha) {
        if (radius > 0)
            drawer.FillRoundRectangle(to, radius, faded, op);
        else if (shade)
            drawer.FillRectangleGradientMirrored(to, faded, faded.GetShade(shade), OxGradientDirection::Down,
                                                 op);
        else
            drawer.FillRectangle(to, faded, op);
    }
    DrawOutline(drawer, to, stateAlpha);
}

void OxStyleElement::Look::DrawOutline(OxDrawer& drawer, const OxRectangle& to, uint8_t stateAlpha) const
{
    if (!outline.alpha)
        return;
    if (radius > 0)
        drawer.RoundRectangle(to, radius, outline.GetFaded(stateAlpha), op);
    else
        drawer.Rectangle(to, outline.GetFaded(stateAlpha), op);
}

// Elements

void OxStyleElement::Load(OxXMLItem& item, OxBaseStyle& style)
{
    // Must keep the order of the enum of states, since one index serves this list, looks and
    // alphas.
    static constexpr const char* Names[] = {"normal",  "focused",   "hl",      "focusedhl",
                                            "clicked", "clickedhl", "disabled"};
    Look defaults;
    defaults.LoadAttributes(item, Look());
    // The result is not needed: the call demands the normal look, on which GetLook falls back in
    // the end.
    item.GetRequiredSubItem(Names[Normal]);
    OxStoreContext context(false, item);
    for (int i = 0; i < Count; i++) {
        looks[i] = Look();
        if (OxXMLItem* state = item.FindSubItem(Names[i]))
            looks[i].Load(*state, style, defaults);
        // Read from the element and not from the item of the state, so that a state without an
        // item can have an opacity, such as hlalpha.
        context.Store(OxString(Names[i]) + "alpha", alphas[i], 255);
    }
    context.Store("borderx", border.x, 0);
    context.Store("bordery", border.y, 0);
    context.Store("contentoffsetx", contentOffset.x, 0);
    context.Store("contentoffsety", contentOffset.y, 0);
}

const OxStyleElement::Look& OxStyleElement::GetLook(int state) const
{
    auto has = [=](int bits) { return (state & bits) == bits; };
    auto choose = [&](int bits, int look) { return has(bits) && looks[look].isDefined; };
    using Control = OxControl;
    // Pressed counts more than focused, and focused more than hot, but only looks that are defined
    // take part. Pressed and hot with only "clicked" there gives Pressed; with neither pressed
    // look, the focused ones are tried. A disabled control goes straight to Disabled or Normal.
    int look = Normal;
    if (!has(Control::StateEnabled))
        look = looks[Disabled].isDefined ? Disabled : Normal;
    else if (choose(Control::StatePressed | Control::StateHot, PressedHot))
        look = PressedHot;
    else if (choose(Control::StatePressed, Pressed))
        look = Pressed;
    else if (choose(Control::StateFocused | Control::StateHot, FocusedHot))
        look = FocusedHot;
    else if (choose(Control::StateFocused, Focused))
        look = Focused;
    else if (choose(Control::StateHot, Hot))
        look = Hot;
    return looks[look];
}

// A state without a look of its own still has its own opacity.
uint8_t OxStyleElement::GetAlpha(int state) const
{
    bool isHot = state & OxControl::StateHot;
    // Same precedence as in GetLook, but without asking whether the look exists: pressed and hot
    // with only a "clicked" look draws that look with clickedhlalpha.
    int look = !(state & OxControl::StateEnabled) ? Disabled
               : state & OxControl::StatePressed  ? (isHot ? PressedHot : Pressed)
               : state & OxControl::StateFocused  ? (isHot ? FocusedHot : Focused)
               : isHot                            ? Hot
                                                  : Normal;
    return (uint8_t)alphas[look];
}

void OxStyleElement::Draw(OxDrawer& drawer, const OxRectangle& rectangle, int state) const
{
    const Look& look = GetLook(state);
    look.Draw(drawer, rectangle, GetAlpha(state));
    // Comparing addresses tells whether a pressed look was really found. After a fallback, the
    // focused look may be the one already drawn.
    bool isPressed = &look == &looks[Pressed] || &look == &looks[PressedHot];
    if (isPressed && state & OxControl::StateFocused) // a switch that is on shows the focus, too
        looks[Focused].DrawOutline(drawer, rectangle, GetAlpha(state));
}

void OxStyleElement::DrawCentered(OxDrawer& drawer, const OxRectangle& rectangle, int state) const
{
    const Look& look = GetLook(state);
    uint8_t alpha = GetAlpha(state);
    if (const Picture* picture = look.FindPicture(rectangle))
        drawer.AlignedStretchBlt(rectangle, picture->bitmap, picture->bitmap.GetBounds(),
                                 OxStretchFlags::Center, Scale(look.alpha, alpha), look.op);
    look.DrawColors(drawer, rectangle, 0, alpha);
}

void OxStyleElement::DrawFromTop(OxDrawer& drawer, const OxRectangle& rectangle, int state) const
{
    // The look keeps its own height and the clip cuts off the rest. A look of 40 in a rectangle of
    // 25 shows its upper 25 rows; in a higher rectangle the rows below it stay unpainted.
    OxClipRestorer clip(drawer, rectangle);
    const Look& look = GetLook(state);
    look.Draw(drawer, {rectangle.x1, rectangle.y1, rectangle.x2, rectangle.y1 + look.size.y - 1},
              GetAlpha(state));
}

OxStyleElement::Point OxStyleElement::GetPictureSize() const
{
    return looks[Normal].pictures.IsEmpty() ? Point() : looks[Normal].size;
}
