/*
 * Applies the attributes of a tag to its item by means of tables that pair a name with a small
 * function. Each OxReadAttributes picks the tables for its type, beginning with that of the base
 * class where one is used, and Read looks the names up without regard to case. The functions
 * convert the text and write straight into the fields of the item, so a field whose attribute is
 * absent keeps the value it had.
 */
#include "gui/richtext/STMLAttributes.h"

#include "graphics/TextLayout.h"
#include "gui/richtext/STMLParagraph.h"
#include "gui/richtext/STMLTable.h"

namespace {
// The functions in the tables are lambdas without captures, which convert to plain pointers; this
// lets the tables be constexpr.
template <class Item>
struct Attribute {
    const char* name;
    void (*set)(Item& item, const OxString& value);
};

// Of several with one name the first is the one that was written last.
template <class Item, int Count>
void Read(const Attribute<Item> (&table)[Count], Item& item, const OxList<OxAttribute*>& attributes)
{
    // Goes backwards so that what was written last is applied last and wins: for size=2 size=5 the
    // list holds 5 before 2, and 5 stays. The same order decides between different names that
    // write one field, such as icon and number of an image.
    for (int i = attributes.GetCount() - 1; i >= 0; i--)
        for (const Attribute<Item>& known : table)
            if (attributes[i]->name.EqualsNoCase(known.name))
                known.set(item, attributes[i]->value);
}

int ReadPixels(const OxString& text)
{
    constexpr int Max = 1000;
    // Clamped in 64 bits before the cast, so 5000000000 gives 1000 instead of a wrapped number,
    // and -3 gives 0.
    return (int)std::clamp<int64_t>(text.ToInt64(), 0, Max);
}

bool ReadFlag(const OxString& text)
{
    return text.ToInt32() != 0;
}

uint8_t ReadHexAlpha(const OxString& text)
{
    // Hexadecimal without a prefix: 80 gives 128. Only the low byte is kept, so 180 gives 128 as
    // well.
    return (uint8_t)text.ToInt64(16);
}

// Read for paragraphs and cells. When a tag has several of these, DrawBackground decides and not
// their order: invert goes before fillalpha, and fillalpha before fill.
constexpr Attribute<OxSTMLItem> BackgroundAttributes[] = {
    {"invert", [](OxSTMLItem& item, const OxString& text) { item.isInverted = ReadFlag(text); }},
    {"fillalpha", [](OxSTMLItem& item, const OxString& text) { item.fillAlpha = ReadHexAlpha(text); }},
    {"fill", [](OxSTMLItem& item, const OxString& text) { item.fill = OxColor::FromText(text); }},
};

constexpr Attribute<OxSTMLParagraph> ParagraphAttributes[] = {
    {"singleline",
     [](OxSTMLParagraph& paragraph, const OxString& text) {
         // Cleared first, so that singleline=0 also takes away a flag that is already set.
         paragraph.flags &= ~OxTextFlags::SingleLine;
         paragraph.flags |= ReadFlag(text) ? OxTextFlags::SingleLine : 0;
     }},
};

// Only the height may be a percentage or a named size; the others are plain numbers from 0 to
// 1000, or an opacity.
constexpr Attribute<OxSTMLTableRow> RowAttributes[] = {
    {"height", [](OxSTMLTableRow& row, const OxString& text) { row.height.Parse(text); }},
    {"padding", [](OxSTMLTableRow& row, const OxString& text) { row.padding = ReadPixels(text); }},
    {"cellspaces", [](OxSTMLTableRow& row, const OxString& text) { row.cellSpacing = ReadPixels(text); }},
    {"border", [](OxSTMLTableRow& row, const OxString& text) { row.border = ReadPixels(text); }},
    {"borderalpha", [](OxSTMLTableRow& row, const OxString& text) { row.borderAlpha = ReadHexAlpha(text); }},
};

// Padding and border are those of the single cell; the row has fields of its own under the same
// names.
constexpr Attribute<OxSTMLTableCell> CellAttributes[] = {
    {"width", [](OxSTMLTableCell& cell, const OxString& text) { cell.width.Parse(text); }},
    {"valign", [](OxSTMLTableCell& cell,
                  const OxString& text) { cell.verticalAlignment = OxVerticalObjectLayout::Parse(text); }},
    {"padding", [](OxSTMLTableCell& cell, const OxString& text) { cell.padding = ReadPixels(text); }},
    {"autosize", [](OxSTMLTableCell& cell, const OxString& text) { cell.autosize = ReadFlag(text); }},
    {"border", [](OxSTMLTableCell& cell, const OxString& text) { cell.border = ReadPixels(text); }},
    {"borderalpha",
     [](OxSTMLTableCell& cell, const OxString& text) { cell.borderAlpha = ReadHexAlpha(text); }},
};

// Shared by images, lines, rectangles and indicators. An object is never made smaller than its
// natural size by width or height, as OxSTMLSizeSpec::Fit takes the larger of the two.
constexpr Attribute<OxSTMLObject> ObjectAttributes[] = {
    {"width", [](OxSTMLObject& object, const OxString& text) { object.width.Parse(text); }},
    {"height", [](OxSTMLObject& object, const OxString& text) { object.height.Parse(text); }},
    {"align",
     [](OxSTMLObject& object, const OxString& text) {
         object.horizontalAlignment = OxHorizontalObjectLayout::Parse(text);
     }},
    {"valign", [](OxSTMLObject& object,
                  const OxString& text) { object.verticalAlignment = OxVerticalObjectLayout::Parse(text); }},
};

// All four write the same pair of source and index, so an image has one source, the one written
// last.
constexpr Attribute<OxSTMLImage> ImageAttributes[] = {
    {"id", [](OxSTMLImage& image,
              const OxString& text) { image.SetSource(OxSTMLImage::Numbered, (int)text.ToFourCC()); }},
    {"number", [](OxSTMLImage& image,
                  const OxString& text) { image.SetSource(OxSTMLImage::Numbered, text.ToInt32()); }},
    {"icon", [](OxSTMLImage& image,
                const OxString& text) { image.SetSource(OxSTMLImage::Icon, OxStdIcon::Parse(text)); }},
    {"bitmap", [](OxSTMLImage& image,
                  const OxString& text) { image.SetSource(OxSTMLImage::Bitmap, OxStdBitmap::Parse(text)); }},
};

// Unlike fillalpha and borderalpha, alpha is decimal here: 80 means 80 and not 128. Size is the
// thickness, while the length comes from the width among the object attributes.
constexpr Attribute<OxSTMLLine> LineAttributes[] = {
    {"size", [](OxSTMLLine& line, const OxString& text) { line.thickness = ReadPixels(text); }},
    {"color", [](OxSTMLLine& line, const OxString& text) { line.color = OxStdColor::Parse(text); }},
    {"alpha", [](OxSTMLLine& line, const OxString& text) { line.alpha = (uint8_t)text.ToInt64(); }},
    {"hspace", [](OxSTMLLine& line, const OxString& text) { line.horizontalSpace = ReadPixels(text); }},
    {"vspace", [](OxSTMLLine& line, const OxString& text) { line.verticalSpace = ReadPixels(text); }},
};

// Rectangle and indicator each declare these two colours themselves and not in a common base, so
// the table is made once for each type.
template <class Object>
constexpr Attribute<Object> ColorAttributes[] = {
    {"color", [](Object& object, const OxString& text) { object.color = OxColor::FromText(text); }},
    {"bordercolor",
     [](Object& object, const OxString& text) { object.borderColor = OxColor::FromText(text); }},
};

// Stored without any check; OxSTMLIndicator::GetPosition brings values outside the range back to
// its ends when drawing.
constexpr Attribute<OxSTMLIndicator> IndicatorAttributes[] = {
    {"value", [](OxSTMLIndicator& indicator, const OxString& text) { indicator.value = text.ToDouble(); }},
    {"min", [](OxSTMLIndicator& indicator, const OxString& text) { indicator.minimum = text.ToDouble(); }},
    {"max", [](OxSTMLIndicator& indicator, const OxString& text) { indicator.maximum = text.ToDouble(); }},
    {"middle", [](OxSTMLIndicator& indicator, const OxString& text) { indicator.middle = text.ToDouble(); }},
};
} // namespace

void OxReadAttributes(OxSTMLParagraph& paragraph, const OxList<OxAttribute*>& attributes)
{
    // The type has to be named: the table is one of OxSTMLItem and the argument a paragraph, from
    // which the compiler would deduce two different items.
    Read<OxSTMLItem>(BackgroundAttributes, paragraph, attributes);
    Read(ParagraphAttributes, paragraph, attributes);
}

void OxReadAttributes(OxSTMLTableRow& row, const OxList<OxAttribute*>& attributes)
{
    // The background table is not read for a row, so invert, fill and fillalpha count as unknown
    // names there and belong on the cells.
    Read(RowAttributes, row, attributes);
}

void OxReadAttributes(OxSTMLTableCell& cell, const OxList<OxAttribute*>& attributes)
{
    Read<OxSTMLItem>(BackgroundAttributes, cell, attributes);
    Read(CellAttributes, cell, attributes);
}

void OxReadAttributes(OxSTMLImage& image, const OxList<OxAttribute*>& attributes)
{
    Read<OxSTMLObject>(ObjectAttributes, image, attributes);
    Read(ImageAttributes, image, attributes);
}

void OxReadAttributes(OxSTMLLine& line, const OxList<OxAttribute*>& attributes)
{
    Read<OxSTMLObject>(ObjectAttributes, line, attributes);
    Read(LineAttributes, line, attributes);
}

void OxReadAttributes(OxSTMLRectangle& rectangle, const OxList<OxAttribute*>& attributes)
{
    Read<OxSTMLObject>(ObjectAttributes, rectangle, attributes);
    Read(ColorAttributes<OxSTMLRectangle>, rectangle, attributes);
}

void OxReadAttributes(OxSTMLIndicator& indicator, const OxList<OxAttribute*>& attributes)
{
    Read<OxSTMLObject>(ObjectAttributes, indicator, attributes);
    Read(ColorAttributes<OxSTMLIndicator>, indicator, attributes);
    // The three tables have no name in common, so their order does not matter.
    Read(IndicatorAttributes, indicator, attributes);
}
