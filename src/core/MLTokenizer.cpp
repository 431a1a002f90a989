/*
 * Splits lines of text into words, delimiters and longer passages for a markup parser. The reading
 * functions share the current line and the position in it, and reach further lines through
 * HasChar, which also notes the end. A word stops at the end of its line, while the ReadUntil
 * functions run on across lines. These differ in how they treat blanks and in whether a missing
 * terminator is an error.
 */
#include "core/MLTokenizer.h"

#include "core/Characters.h"
#include "core/Format.h"

static bool IsDelimiter(char16_t unit)
{
    return unit == '<' || unit == '>' || unit == '"' || unit == '/' || unit == '!' || unit == '=';
}

bool OxMLTokenizer::HasChar()
{
    // This loops because a fetched line may be empty. Once the source has ended, the line stays
    // empty, so later calls return false without asking the source again.
    while (position >= line.GetLength()) {
        position = 0;
        if (ended || !source.ReadText(line)) {
            line.SetEmpty();
            ended = true;
            return false;
        }
    }
    return true;
}

void OxMLTokenizer::Append(OxString& text, int start) const
{
    if (position > start)
        text.Append(line, start, position - start);
}

bool OxMLTokenizer::SkipBlanks()
{
    while (HasChar()) {
        if (!OxIsBlank(line[position]))
            return true;
        position++;
    }
    return false;
}

OxString OxMLTokenizer::ReadToken()
{
    if (!SkipBlanks())
        return OxString();
    // The first character is taken whatever it is, so the position advances even at a delimiter:
    // size=5 gives "size", "=" and "5".
    int start = position++;
    if (!IsDelimiter(line[start]))
        while (position < line.GetLength() && !OxIsBlank(line[position]) && !IsDelimiter(line[position]))
            position++;
    return line.Mid(start, position - start);
}

char16_t OxMLTokenizer::ReadDelimiter()
{
    return SkipBlanks() && IsDelimiter(line[position]) ? line[position++] : 0;
}

char16_t OxMLTokenizer::ReadNonBlank()
{
    return SkipBlanks() ? line[position++] : 0;
}

bool OxMLTokenizer::Skip(char16_t unit)
{
    bool found = SkipBlanks() && line[position] == unit;
    position += found;
    return found;
}

bool OxMLTokenizer::ReadNormalised(char16_t stop, OxString& text)
{
    bool blank = false;
    while (true) {
        // A line end counts as a blank, but must be noted before HasChar resets the position. At
        // position 0 nothing of the line has been read, so no blank arises.
        bool lineEnds = position > 0 && position >= line.GetLength();
        if (!HasChar())
            break;
        blank |= lineEnds;
        int start = position;
        while (position < line.GetLength() && line[position] != stop && !OxIsBlank(line[position]))
            position++;
        bool found = position < line.GetLength() && line[position] == stop;
        // The space is held back until a word or the stop character follows, so a run that spans
        // lines gives one: "a" and "  b<" on two lines become "a b".
        if (blank && (position > start || found)) {
            text.Append(" ");
            blank = false;
        }
        Append(text, start);
        if (found) {
            position++;
            return true;
        }
        if (position < line.GetLength()) {
            blank = true;
            position++;
        }
    }
    if (blank)
        text.Append(" ");
    return false;
}

OxString OxMLTokenizer::ReadUntil(char16_t stop)
{
    OxString text;
    ReadNormalised(stop, text);
    return text;
}

OxString OxMLTokenizer::ReadUntilChar(char16_t stop, bool normalise)
{
    OxString text;
    // Only a passage that has begun must be terminated; at the end of the text the result is
    // empty, without an exception.
    if (!HasChar())
        return text;
    if (normalise) {
        if (!ReadNormalised(stop, text))
            OxThrowInvalidFile("No ending delimiter found.");
        return text;
    }
    while (HasChar()) {
        int start = position;
        while (position < line.GetLength() && line[position] != stop)
            position++;
        Append(text, start);
        if (position < line.GetLength()) {
            position++;
            return text;
        }
    }
    OxThrowInvalidFile("No ending delimiter found.");
}

OxString OxMLTokenizer::ReadUntilSequence(const OxString& terminator)
{
    OxString text;
    if (!HasChar())
        return text;
    while (SkipBlanks()) {
        int start = position;
        bool found = false;
        while (position < line.GetLength() && !OxIsBlank(line[position]) && !found) {
            found = line[position] == terminator[0] &&
                    line.CompareNoCase(position, terminator, 0, terminator.GetLength()) == 0;
            // The position stays on the terminator when it is found, so that Append copies just
            // what precedes it: "a  b-->" gives "a b".
            position += !found;
        }
        if (!text.IsEmpty() && position > start)
            text.Append(" ");
        Append(text, start);
        if (found) {
            position += terminator.GetLength();
            return text;
        }
    }
    OxThrowInvalidFile("No ending delimiter found.");
}
