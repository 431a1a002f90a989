/*
 * Turns markup into a sequence of OnElement and OnText calls. The main loop alternates between
 * reading text up to the next '<' and choosing a function by the delimiter behind it. A true from
 * a handler travels up through these functions and ends the scan, while broken syntax leaves
 * through OxThrowInvalidFile. Nesting is not checked: a closing tag is reported by its name alone.
 */
#include "core/MLParser.h"

#include "core/Format.h"
#include "core/MLTokenizer.h"
#include "core/MemoryStream.h"
#include "core/XMLEscaper.h"

#include <algorithm>

bool OxMLParser::Parse(const OxString& text)
{
    OxMemoryStream stream;
    stream.SetBuffer(text.ToUTF8(false));
    OxTextReader reader(stream, "utf-8");
    OxMLTokenizer tokenizer(reader);
    return Parse(tokenizer);
}

bool OxMLParser::Parse(OxMLTokenizer& tokenizer)
{
    // The flag becomes true only after a '<' and what follows it were handled, so plain text gives
    // false at the first end test, even though OnText has received it.
    for (bool anyMarkup = false;; anyMarkup = true) {
        OxString text = OxXMLEscaper::Unescape(tokenizer.ReadUntil('<'));
        if (!text.IsEmpty() && OnText(text))
            return true;
        if (tokenizer.IsEnd())
            return anyMarkup;
        if (ParseMarkup(tokenizer))
            return true;
    }
}

// What follows a '<'. Returns true to stop, as the functions below do.
bool OxMLParser::ParseMarkup(OxMLTokenizer& tokenizer)
{
    switch (tokenizer.ReadDelimiter()) {
    // 0 covers '?' too, which is no delimiter: a heading goes to ParseTag with a name such as
    // "?xml".
    case 0:
        return ParseTag(tokenizer);
    case '/':
        return ParseClosingTag(tokenizer);
    case '!':
        return ParseDeclaration(tokenizer);
    // A stray delimiter, as in "<=", is dropped together with the '<', and what follows is read as
    // text.
    default:
        return false;
    }
}

bool OxMLParser::ParseClosingTag(OxMLTokenizer& tokenizer)
{
    OxString name = tokenizer.ReadToken();
    if (tokenizer.ReadDelimiter() != '>')
        OxThrowInvalidFile("Invalid closing element syntax.");
    OxList<OxAttribute*> none;
    return OnElement(name, none, true);
}

// Comments, character data, document types
bool OxMLParser::ParseDeclaration(OxMLTokenizer& tokenizer)
{
    switch (tokenizer.ReadNonBlank()) {
    case '-':
        tokenizer.ReadUntilSequence("-->");
        return false;
    case '[': {
        OxString kind = tokenizer.ReadUntil('[');
        OxString data = tokenizer.ReadUntilSequence("]]>").GetTrimmed();
        // Unlike other text the data is not unescaped, but its runs of blanks have shrunk to
        // single spaces. Sections of another kind are consumed without a report.
        return kind.EqualsNoCase("CDATA") && !data.IsEmpty() && OnText(data);
    }
    default:
        tokenizer.ReadUntilChar('>', true);
        return false;
    }
}

static OxString ReadAttributeValue(OxMLTokenizer& tokenizer)
{
    // The apostrophe is not among the tokenizer's delimiters and is tried separately. Without a
    // quote the value is a single word, such as 5 in size=5.
    char16_t quote = tokenizer.Skip('\'') ? '\'' : tokenizer.ReadDelimiter();
    if (quote == '\'' || quote == '"')
        return OxXMLEscaper::Unescape(tokenizer.ReadUntilChar(quote, false));
    return OxXMLEscaper::Unescape(tokenizer.ReadToken());
}

// Adds the attributes up to the end of the tag, which is '>', or '/' and '?' in front of it.
static char16_t ReadAttributes(OxMLTokenizer& tokenizer, OxList<OxAttribute*>& attributes)
{
    while (true) {
        char16_t delimiter = tokenizer.ReadDelimiter();
        if (delimiter == '>')
            return delimiter;
        if (delimiter == '/') {
            if (tokenizer.ReadDelimiter() != '>')
                OxThrowInvalidFile("Invalid element finishing sequence.");
            return delimiter;
        }
        if (delimiter)
            OxThrowInvalidFile("Special character found where attribute expected.");
        OxString name = tokenizer.ReadToken();
        // In a heading that ends with "1.0"?> the '?' is a word of its own, because the closing
        // quote is consumed before it and the '>' ends it.
        if (name == "?") {
            if (tokenizer.ReadDelimiter() != '>')
                OxThrowInvalidFile("Invalid special element sequence.");
            return '?';
        }
        if (tokenizer.ReadDelimiter() != '=')
            OxThrowInvalidFile("Invalid character found where attribute expected.");
        attributes.Add(new OxAttribute{std::move(name), ReadAttributeValue(tokenizer)});
    }
}

// Of those with the same name the last one comes first.
static void SortAttributes(OxList<OxAttribute*>& attributes)
{
    auto isBehind = [](const OxAttribute* a, const OxAttribute* b) {
        // Equal names count as out of order, so that duplicates also lead to the sort.
        return a->name.CompareNoCase(b->name) >= 0;
    };
    if (std::adjacent_find(attributes.begin(), attributes.end(), isBehind) == attributes.end())
        return; // mostly they come in order
    // Reversing first lets the stable sort keep later duplicates in front: b=1 a=2 A=3 becomes A=3
    // a=2 b=1.
    std::reverse(attributes.begin(), attributes.end());
    std::stable_sort(attributes.begin(), attributes.end(),
                     [&](const OxAttribute* a, const OxAttribute* b) { return !isBehind(a, b); });
}

bool OxMLParser::ParseTag(OxMLTokenizer& tokenizer)
{
    OxString name = tokenizer.ReadToken();
    if (name.IsEmpty())
        OxThrowInvalidFile("No element name found.");
    OxList<OxAttribute*> attributes;
    char16_t end = ReadAttributes(tokenizer, attributes);
    SortAttributes(attributes);
    // A heading is not reported to the handlers; only its encoding matters, which applies to lines
    // that are not decoded yet.
    if (name[0] == '?') {
        for (const OxAttribute* attribute : attributes)
            if (attribute->name.EqualsNoCase("encoding"))
                tokenizer.SetCodec(attribute->value);
        return false;
    }
    if (end == '/' && OnElement(name, attributes, false))
        return true;
    return OnElement(name, attributes, end != '>');
}
