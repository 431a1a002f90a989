/*
 * Turns the stream of tags and text into a tree of paragraphs, rows, cells and objects. Tags are
 * looked up in a table of handlers and then among the sets defined in the markup, whose recorded
 * tags are replayed through the same lookup. The handlers move two pointers: the container takes
 * new items, the paragraph takes text, and either may be null. Style tags change stacks, whose
 * tops BeginRun copies into the run for the text to come. A row remembers the container it stands
 * in, so that closing it leads back there.
 */
#include "gui/richtext/STMLParser.h"

#include "core/Format.h"
#include "graphics/TextLayout.h"
#include "gui/richtext/STMLAttributes.h"
#include "gui/richtext/STMLParagraph.h"
#include "gui/richtext/STMLTable.h"

// Returns the first match, or null when the attribute is missing. The result points into the
// attribute and lives no longer than that.
static const OxString* FindValue(const OxList<OxAttribute*>& attributes, const char* name)
{
    for (const OxAttribute* attribute : attributes)
        if (attribute->name.EqualsNoCase(name))
            return &attribute->value;
    return nullptr;
}

const OxSTMLParser::TagDefinition OxSTMLParser::Tags[] = {
    {"p", &OxSTMLParser::OnParagraph, 0},
    {"tr", &OxSTMLParser::OnRow, 0},
    {"td", &OxSTMLParser::OnCell, 0},
    {"li", &OxSTMLParser::OnListItem, 0},
    {"img", &OxSTMLParser::OnImage, 0},
    {"b", &OxSTMLParser::OnFont, OxStdFont::Bold},
    {"i", &OxSTMLParser::OnFont, OxStdFont::Italic},
    {"s", &OxSTMLParser::OnFont, OxStdFont::Small},
    {"l1", &OxSTMLParser::OnFont, OxStdFont::Large1},
    {"l2", &OxSTMLParser::OnFont, OxStdFont::Large2},
    {"l3", &OxSTMLParser::OnFont, OxStdFont::Large3},
    {"l4", &OxSTMLParser::OnFont, OxStdFont::Large4},
    {"normal", &OxSTMLParser::OnFont, OxStdFont::Normal},
    {"cd", &OxSTMLParser::OnColor, OxStdColor::Text},
    {"clight", &OxSTMLParser::OnColor, OxStdColor::Light},
    {"cdark", &OxSTMLParser::OnColor, OxStdColor::Dark},
    {"cred", &OxSTMLParser::OnColor, OxStdColor::Red},
    {"cgreen", &OxSTMLParser::OnColor, OxStdColor::Green},
    {"cblue", &OxSTMLParser::OnColor, OxStdColor::Blue},
    {"ci", &OxSTMLParser::OnInverse, 0},
    {"alpha", &OxSTMLParser::OnAlpha, 0},
    {"left", &OxSTMLParser::OnAlignment, 0},
    {"center", &OxSTMLParser::OnAlignment, OxTextFlags::Center},
    {"right", &OxSTMLParser::OnAlignment, OxTextFlags::Right},
    {"justify", &OxSTMLParser::OnAlignment, OxTextFlags::Justify},
    {"hline", &OxSTMLParser::OnLine, 0},
    {"rectangle", &OxSTMLParser::OnObject<OxSTMLRectangle>, 0},
    {"indicator", &OxSTMLParser::OnObject<OxSTMLIndicator>, 0},
};

bool OxSTMLParser::OnElement(const OxString& name, OxList<OxAttribute*>& attributes, bool closing)
{
    // Tested before recording, as the closing tag would otherwise be recorded in the set instead
    // of ending it.
    if (name.EqualsNoCase("tagset")) {
        const OxString* setName = FindValue(attributes, "name");
        definedSet = closing ? nullptr : new TagSet{setName ? *setName : OxString(), {}};
        if (definedSet)
            tagSets.Add(definedSet);
    } else if (definedSet) {
        definedSet->entries.Add({name, attributes, closing});
    } else {
        Dispatch(name, attributes, closing);
    }
    return false;
}

// The table comes first, so a set with the name of a built-in tag is not reached. Sets sharing a
// name are all replayed, in the order of their definition.
void OxSTMLParser::Dispatch(const OxString& name, const Attributes& attributes, bool closing)
{
    for (const TagDefinition& tag : Tags)
        if (name.EqualsNoCase(tag.name))
            return (this->*tag.handle)({attributes, closing, tag.value});
    for (const TagSet* set : tagSets)
        if (name.EqualsNoCase(set->name))
            Replay(*set, closing);
}

// The closing tag closes what the set opens, last first.
void OxSTMLParser::Replay(const TagSet& set, bool closing)
{
    // A set that uses itself would recurse without end; the ninth level throws instead.
    constexpr int MaxDepth = 8; // sets may use each other
    if (++replayDepth > MaxDepth)
        OxThrowInvalidFile("Elements are nested too deeply.");
    int count = set.entries.GetCount();
    for (int i = 0; i < count; i++) {
        const TagSet::Entry& entry = set.entries[closing ? count - 1 - i : i];
        // When closing, recorded closing tags are passed over and the opening ones dispatched as
        // closing. A set of b and cred pushes bold, then red, and later takes back red, then bold.
        if (!closing || !entry.closing)
            Dispatch(entry.name, entry.attributes, closing || entry.closing);
    }
    replayDepth--;
}

bool OxSTMLParser::OnText(const OxString& text)
{
    if (!container)
        return false;
    if (!paragraph)
        BeginParagraph();
    // There is a last run, since BeginParagraph adds one before it returns.
    OxString& last = paragraph->runs.GetLast()->text;
    // Blanks are cut at the start of a paragraph only. Text of nothing but blanks leaves the run
    // empty, so the next text still counts as first; after an image there are two runs and blanks
    // stay.
    bool isFirst = paragraph->runs.GetCount() == 1 && last.IsEmpty();
    last.Append(text);
    if (isFirst)
        last.TrimLeft();
    return false;
}

// The container must not be null; callers check it or have just set it.
template <class Item>
Item& OxSTMLParser::AddItem()
{
    Item* item = new Item;
    container->AddItem(item);
    return *item;
}

void OxSTMLParser::BeginParagraph()
{
    paragraph = &AddItem<OxSTMLParagraph>();
    paragraph->flags = alignment | (isSingleLine ? OxTextFlags::SingleLine : 0);
    // The paragraph must be set by now, as BeginRun would otherwise call back here.
    BeginRun();
}

// Text to come has the style of the open tags.
void OxSTMLParser::BeginRun()
{
    // Between cells the style stays on the stacks and reaches the first run of the next cell.
    if (!container)
        return;
    if (!paragraph)
        return BeginParagraph();
    // An empty run is restyled rather than left behind, so b and cred in a row give one run that
    // is both bold and red.
    if (paragraph->runs.IsEmpty() || !paragraph->runs.GetLast()->text.IsEmpty())
        paragraph->runs.Add(new OxSTMLRun);
    OxSTMLRun& run = *paragraph->runs.GetLast();
    run.font = fonts.IsEmpty() ? -1 : fonts.GetLast();
    run.color = colors.IsEmpty() ? -1 : colors.GetLast();
    run.alpha = (uint8_t)(alphas.IsEmpty() ? 255 : alphas.GetLast());
    run.isInverse = inverseCount > 0;
}

// Closing takes off the newest entry whatever its value, and does nothing to an empty stack.
void OxSTMLParser::SetStyle(OxList<int>& stack, int value, bool closing)
{
    if (!closing)
        stack.Add(value);
    else if (!stack.IsEmpty())
        stack.SetCount(stack.GetCount() - 1);
    BeginRun();
}

void OxSTMLParser::OnFont(const Tag& tag)
{
    SetStyle(fonts, tag.value, tag.closing);
}

void OxSTMLParser::OnColor(const Tag& tag)
{
    SetStyle(colors, tag.value, tag.closing);
}

void OxSTMLParser::OnAlpha(const Tag& tag)
{
    const OxString* value = FindValue(tag.attributes, "value");
    // A closing tag takes the newest alpha off, whatever value was read.
    SetStyle(alphas, value ? value->ToInt32() : 255, tag.closing);
}

void OxSTMLParser::OnInverse(const Tag& tag)
{
    inverseCount += tag.closing ? -1 : 1;
    BeginRun();
}

void OxSTMLParser::OnAlignment(const Tag& tag)
{
    // Must precede OnParagraph, which gives the new paragraph this alignment. The closing tag ends
    // the paragraph but leaves the alignment in force.
    if (!tag.closing)
        alignment = tag.value; // also of the paragraphs to come
    OnParagraph(tag);
}

void OxSTMLParser::OnParagraph(const Tag& tag)
{
    // An opening tag ends the paragraph before it too, so closing tags may be left out.
    paragraph = nullptr;
    if (tag.closing || !container)
        return;
    BeginParagraph();
    OxReadAttributes(*paragraph, tag.attributes);
}

void OxSTMLParser::OnImage(const Tag& tag)
{
    if (tag.closing || !container)
        return;
    // Provides an empty run in the current style, which the image then takes over.
    BeginRun();
    OxSTMLImage* image = new OxSTMLImage;
    OxSTMLRun& run = *paragraph->runs.GetLast();
    run.object = image;
    // One character makes RunSource deliver the object once. It also makes the run count as
    // filled, so that the BeginRun below adds a fresh one and later text stays out of the image's
    // run.
    run.text = " ";
    OxReadAttributes(*image, tag.attributes);
    BeginRun();
}

// Stands below the paragraph, which still takes the text that follows.
template <class Object>
void OxSTMLParser::OnObject(const Tag& tag)
{
    if (!tag.closing && container)
        OxReadAttributes(AddItem<Object>(), tag.attributes);
}

void OxSTMLParser::OnLine(const Tag& tag)
{
    OnObject<OxSTMLLine>(tag);
    // Unlike after other objects, text that follows stands below the line.
    if (!tag.closing)
        paragraph = nullptr;
}

// A row between the cells of another one comes behind that one.
OxSTMLTableRow& OxSTMLParser::OpenRow()
{
    constexpr int MaxDepth = 16; // cells as wide as their content are measured twice in each row
    if (openRows.GetCount() == MaxDepth)
        OxThrowInvalidFile("Elements are nested too deeply.");
    // The container is null only while a row is open, so there is a last row to ask.
    if (!container)
        container = openRows.GetLast().outer;
    OxSTMLTableRow& row = AddItem<OxSTMLTableRow>();
    // Recorded before the container is cleared, since CloseRow returns to it.
    openRows.Add({&row, container});
    container = nullptr;
    paragraph = nullptr;
    return row;
}

// Needs an open row and adds to the innermost one. A cell still open simply stops receiving items.
OxSTMLTableCell& OxSTMLParser::OpenCell()
{
    OxSTMLTableCell* cell = new OxSTMLTableCell;
    openRows.GetLast().row->cells.Add(cell);
    container = cell;
    paragraph = nullptr;
    return *cell;
}

// Ends a cell left open as well. Without an open row it does nothing.
void OxSTMLParser::CloseRow()
{
    if (openRows.IsEmpty())
        return;
    container = openRows.GetLast().outer;
    paragraph = nullptr;
    openRows.SetCount(openRows.GetCount() - 1);
}

void OxSTMLParser::OnRow(const Tag& tag)
{
    if (tag.closing)
        CloseRow();
    else
        OxReadAttributes(OpenRow(), tag.attributes);
}

void OxSTMLParser::OnCell(const Tag& tag)
{
    if (openRows.IsEmpty())
        return;
    if (!tag.closing) {
        OxReadAttributes(OpenCell(), tag.attributes);
        return;
    }
    container = nullptr;
    paragraph = nullptr;
}

// A list item is a row of two cells: a bullet as wide as its picture, and the content, which stays
// open. An item not closed before the next one takes that in as a nested row.
void OxSTMLParser::OnListItem(const Tag& tag)
{
    if (tag.closing)
        return CloseRow();
    const OxString* size = FindValue(tag.attributes, "size");
    // Without a size the second bullet is used; values other than 1 and 2 give the third.
    int level = size ? size->ToInt32() : 2;
    OpenRow();
    OxSTMLTableCell& bulletCell = OpenCell();
    bulletCell.autosize = true;
    AddItem<OxSTMLImage>().SetSource(OxSTMLImage::Icon, level == 1   ? OxStdIcon::Bullet1
                                                        : level == 2 ? OxStdIcon::Bullet2
                                                                     : OxStdIcon::Bullet3);
    OpenCell();
}
