/*
 * Holds what a control shows, such as text, an image, rich text or a custom object, in data that
 * several handles can share. OxContentDataRef counts the references and makes a private copy in
 * Change before anything is written. The From functions fill fresh data through it. In
 * OxContentData, `kinds` records which parts are present, so text and image can stand together,
 * while rich text and custom content first reset the rest.
 */
#include "gui/Content.h"

#include "core/Format.h"
#include "core/XMLItem.h"
#include "graphics/Bitmap.h"
#include "graphics/TextLayout.h"
#include "gui/richtext/STML.h"

OxContentDataRef::OxContentDataRef(const OxContentDataRef& other) : data(other.data)
{
    if (data)
        data->references++;
}

// `other` is a copy with a reference of its own. The swap leaves it holding the old data, so
// assigning a handle to itself does no harm.
OxContentDataRef& OxContentDataRef::operator=(OxContentDataRef other) noexcept
{
    std::swap(data, other.data);
    return *this;
}

void OxContentDataRef::Release()
{
    if (data && --data->references == 0)
        delete data;
    // Cleared even when others still hold the data, so a second Release does nothing.
    data = nullptr;
}

// Gives data that belongs to this handle alone: new if there was none, copied if it was shared.
// Don't keep the result: once the handle is copied, writing through it would change the copy's
// content as well.
OxContentData& OxContentDataRef::Change()
{
    if (!data)
        data = new OxContentData;
    else if (data->references > 1)
        *this = OxContentDataRef(new OxContentData(*data));
    return *data;
}

OxContentDataRef OxContentDataRef::FromText(const OxString& text, OxTextFlags textFlags)
{
    OxContentDataRef content;
    content.Change().SetText(text);
    // After Change the data exists and has one owner, so it can be written to directly.
    content.data->textFlags = textFlags;
    return content;
}

OxContentDataRef OxLabel(const char* text)
{
    return OxContentDataRef::FromLabel(OxTranslate(text));
}

// The bitmap is only pointed to and isn't deleted with the content, so it must outlive it.
OxContentDataRef OxContentDataRef::FromImage(const OxBitmap* bitmap, OxStretchFlags imageFlags)
{
    OxContentDataRef content;
    content.Change().SetImage(bitmap);
    content.data->imageFlags = imageFlags;
    return content;
}

OxContentDataRef OxContentDataRef::FromStdIcon(OxStdIcon icon, OxStretchFlags imageFlags)
{
    OxContentDataRef content;
    content.Change().SetStdIcon(icon);
    content.data->imageFlags = imageFlags;
    return content;
}

OxContentDataRef OxContentDataRef::FromTextAndIcon(const OxString& text, OxStdIcon icon)
{
    OxContentDataRef content = FromText(text);
    // FromText has created the data already, so no Change is needed.
    content.data->SetStdIcon(icon);
    return content;
}

OxContentDataRef OxContentDataRef::FromTextAndBitmap(const OxString& text, OxStdBitmap bitmap)
{
    OxContentDataRef content = FromText(text);
    content.data->SetStdBitmap(bitmap);
    return content;
}

OxContentDataRef OxContentDataRef::FromTextAndMask(const OxString& text, const OxAlphaMask* mask,
                                                   OxStdColor color)
{
    OxContentDataRef content = FromText(text);
    content.data->SetMask(mask);
    content.data->maskColorIndex = color;
    return content;
}

// The content becomes the owner of the rich text and deletes it later.
OxContentDataRef OxContentDataRef::FromSTML(OxSTML* richText)
{
    OxContentDataRef content;
    content.Change().SetSTML(richText);
    return content;
}

OxContentDataRef OxContentDataRef::FromMarkup(const OxString& markup)
{
    OxContentDataRef content;
    content.Change().SetSTMLText(markup);
    return content;
}

void OxContentDataRef::LoadFromXml(OxXMLItem& element)
{
    Change().LoadFromXml(element);
}

bool OxContentDataRef::IsEmpty() const
{
    return !data || data->IsEmpty();
}

OxString OxContentDataRef::GetText() const
{
    return data ? data->GetText() : OxString();
}

// The base classes copy the pointers first; what is owned is then replaced by a duplicate, or both
// objects would delete the same thing. Custom content that isn't owned stays shared.
OxContentData::OxContentData(const OxContentData& other) : OxObject(other), OxContentFields(other)
{
    if (richText)
        richText = new OxSTML(*richText);
    if (customContent && ownsCustomContent)
        customContent = customContent->Clone();
    if (ownedBitmap) {
        ownedBitmap = new OxBitmap(*ownedBitmap);
        // Only a pointer to the owned bitmap moves on to the duplicate; a borrowed bitmap stays
        // the same.
        if (imageKind == ImageKind::Bitmap && bitmap == other.ownedBitmap)
            bitmap = ownedBitmap;
    }
}

// Leaves the pointers as they were, so the caller must overwrite them, as Reset does.
void OxContentData::DeleteOwned()
{
    delete richText;
    if (ownsCustomContent)
        delete customContent;
    delete ownedBitmap;
}

// Colour, borders and alignment outlast a change of content; the other fields return to their
// defaults.
void OxContentData::Reset()
{
    DeleteOwned();
    OxContentFields fresh;
    fresh.textColor = textColor;
    fresh.borderX = borderX;
    fresh.borderY = borderY;
    fresh.alignment = alignment;
    static_cast<OxContentFields&>(*this) = fresh;
}

void OxContentData::SetText(const OxString& newText)
{
    kinds |= Text;
    text = newText;
    // GetText prefers a provider, so an old one would hide the new text.
    textProvider = nullptr;
}

void OxContentData::SetTextProvider(TextProvider provider)
{
    kinds |= Text;
    textProvider = provider;
}

void OxContentData::SetImage(const OxBitmap* newBitmap)
{
    kinds |= Image;
    imageKind = ImageKind::Bitmap;
    bitmap = newBitmap;
}

// Unlike SetImage, this makes the content the owner. The bitmap taken before is deleted, but one
// set with SetImage is left alone.
void OxContentData::TakeImage(OxBitmap* newBitmap)
{
    SetImage(newBitmap);
    delete ownedBitmap;
    ownedBitmap = newBitmap;
}

void OxContentData::SetMask(const OxAlphaMask* newMask)
{
    kinds |= Image;
    imageKind = ImageKind::Mask;
    mask = newMask;
}

void OxContentData::SetImageProvider(ImageProvider provider)
{
    kinds |= Image;
    imageKind = ImageKind::Provided;
    imageProvider = provider;
}

void OxContentData::SetStandardImage(ImageKind kind, int index)
{
    kinds |= Image;
    imageKind = kind;
    // Icons and bitmaps share this number; imageKind tells which of them it means.
    standardImage = index;
}

void OxContentData::SetStdIcon(OxStdIcon icon)
{
    SetStandardImage(ImageKind::StdIcon, icon);
}

void OxContentData::SetStdBitmap(OxStdBitmap newBitmap)
{
    SetStandardImage(ImageKind::StdBitmap, newBitmap);
}

void OxContentData::SetBorders(int x, int y)
{
    kinds |= OwnBorders;
    // Borders are kept in 16 bits, so they must lie between -32768 and 32767.
    borderX = (int16_t)x;
    borderY = (int16_t)y;
}

void OxContentData::SetSTML(OxSTML* newRichText)
{
    Reset();
    // Assigned rather than added: rich text takes the place of text and image.
    kinds = RichText;
    richText = newRichText;
}

void OxContentData::SetSTMLText(const OxString& markup)
{
    // The flag is read while the argument is built, before SetSTML resets the fields.
    SetSTML(new OxSTML(markup, textFlags & OxTextFlags::SingleLine));
}

// `owned` decides whether the object is deleted with the content and cloned when that is copied;
// otherwise it must outlive it.
void OxContentData::SetCustomContent(OxCustomContent* object, bool owned)
{
    Reset();
    customContent = object;
    ownsCustomContent = owned;
}

void OxContentData::LoadFromXml(OxXMLItem& element)
{
    // Markup wins over text, icon and bitmap, and an icon over a bitmap. This comes before the
    // font because SetSTMLText resets the fields and would discard it.
    if (const OxString* markup = element.FindAttribute("stml")) {
        SetSTMLText(*markup);
    } else {
        if (const OxString* text = element.FindAttribute("text"))
            SetText(*text);
        if (const OxString* icon = element.FindAttribute("icon"))
            SetStandardImage(ImageKind::StdIcon, OxStdIcon::Parse(*icon));
        else if (const OxString* picture = element.FindAttribute("bitmap"))
            SetStandardImage(ImageKind::StdBitmap, OxStdBitmap::Parse(*picture));
    }
    if (const OxString* text = element.FindAttribute("font"))
        font = OxStdFont::Parse(*text);
    if (const OxString* text = element.FindAttribute("alignment"))
        alignment = (uint8_t)OxAlignment::Parse(*text);
    // The other border is passed on as it is, so with only borderx="4" a borderY of 2 remains 2.
    if (const OxString* text = element.FindAttribute("borderx"))
        SetBorders(text->ToInt32(), borderY);
    if (const OxString* text = element.FindAttribute("bordery"))
        SetBorders(borderX, text->ToInt32());
    imageSpace = element.GetInt32("spacebetweentextandbitmap", imageSpace);
}

bool OxContentData::IsEmpty() const
{
    // An image or rich text counts as content even if it shows nothing, but text has to be
    // non-empty. GetText comes last because it may call the provider.
    return !draw && !customContent && !(kinds & (Image | RichText)) && GetText().IsEmpty();
}

// Rich text decides first, then custom content. Plain text wraps unless it is marked as a single
// line or `draw` is set; an image alone doesn't.
bool OxContentData::CanWrap() const
{
    if (kinds & RichText)
        return richText->CanWrap();
    if (customContent)
        return customContent->CanWrap();
    return !draw && kinds & Text && !(textFlags & OxTextFlags::SingleLine);
}

OxString OxContentData::GetText() const
{
    // Rich text and custom content alone give an empty string here, since they don't set Text.
    if (!(kinds & Text))
        return OxString();
    return textProvider ? textProvider(*this) : text;
}
