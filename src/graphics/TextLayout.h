#pragma once

#include "core/Rectangle.h"
#include "graphics/Font.h"
#include "graphics/TextFlags.h"

// In heights of its line, about 60 characters. Where a text can wrap, longer ones are broken: paths,
// addresses.
constexpr int OxLongestWord = 30;

// Part of a text that isn't broken: a character, or in a rich text an object.
struct OxTextElement {
    char16_t code = 0;                   // above ' ' for objects
    int advance = 0;                     // includes the space behind it
    int height = 0;                      // the least height of a line that has it
    int characterHeight = 0, ascent = 0; // 0 for objects
    bool IsBlank() const { return code == ' ' || code == '\t'; }
    bool IsControl() const { return code < ' ' && code != '\t'; } // takes no place
};

// Breaks a text into lines and places them. The source hands out its elements:
//     using Element = ...;      // OxTextElement or derived from it
//     bool Read(Element&);      // false at the end
//     void Seek(int index);
template <class Source>
class OxLineLayout {
public:
    explicit OxLineLayout(const Source& source) : source(source) {}

    void Begin(const OxRectangle& newRectangle, OxTextFlags newFlags);
    int GetLineCount() const { return lineCount; }
    int GetTotalHeight() const { return totalHeight; }
    int GetMaxWidth() const { return maxWidth; } // width of the widest line

    // Calls draw(element, x, top, bottom, baseline) for each element that takes a place, on the first line
    // and all others that start inside the rectangle. Top and bottom are those of the line. The element's
    // advance includes what a justified line adds to blanks.
    template <class Draw>
    void DrawLines(Draw draw);

private:
    struct Line {
        int width = 0, height = 0, characterHeight = 0, ascent = 0;
        int drawCount = 0, consumedCount = 0; // elements without and with the blank at which it was broken
        int blankCount = 0;
        bool endsParagraph = false;

        void Include(const OxTextElement& element)
        {
            height = std::max(height, element.height);
            characterHeight = std::max(characterHeight, element.characterHeight);
            ascent = std::max(ascent, element.ascent);
        }
        void Add(const OxTextElement& element)
        {
            width += element.advance;
            blankCount += element.IsBlank();
        }
        void EndAt(int count) { drawCount = consumedCount = count; }
        // Text stands in the middle beside higher objects.
        int GetBaseline() const
        {
            return characterHeight ? ascent + (height - characterHeight) / 2 : height - 1;
        }
    };

    Line ReadLine();
    Line ReadSingleLine();
    int GetLeft(const Line& line) const;
    template <class Draw>
    void DrawLine(const Line& line, int top, Draw& draw);

    Source source;
    OxRectangle rectangle;
    OxTextFlags flags;
    Line first;
    int lineCount = 0, totalHeight = 0, maxWidth = 0;
};

template <class Source>
void OxLineLayout<Source>::Begin(const OxRectangle& newRectangle, OxTextFlags newFlags)
{
    rectangle = newRectangle;
    flags = newFlags;
    lineCount = totalHeight = maxWidth = 0;
    bool isSingle = flags & OxTextFlags::SingleLine;
    source.Seek(0);
    for (int position = 0;;) {
        Line line = isSingle ? ReadSingleLine() : ReadLine();
        if (!line.consumedCount && !isSingle)
            break;
        if (lineCount++ == 0)
            first = line;
        totalHeight += line.height;
        maxWidth = std::max(maxWidth, line.width);
        if (isSingle)
            break;
        source.Seek(position += line.consumedCount);
    }
}

// Up to the last blank before the element that doesn't fit, or to that element when there is no blank.
template <class Source>
typename OxLineLayout<Source>::Line OxLineLayout<Source>::ReadLine()
{
    Line line, broken;
    int count = 0;
    for (typename Source::Element element; source.Read(element); count++) {
        line.Include(element);
        if (element.code <= ' ') {
            broken = line;
            broken.drawCount = count;
            broken.consumedCount = count + 1;
        }
        if (element.code == '\n') {
            broken.endsParagraph = true;
            return broken;
        }
        if (element.IsControl())
            continue;
        if (element.advance > rectangle.GetWidth() - line.width) {
            if (broken.consumedCount)
                return broken;
            line.EndAt(count);
            return line;
        }
        line.Add(element);
    }
    line.EndAt(count);
    line.endsParagraph = true;
    return line;
}

// A blank at the end of the text keeps its place, but isn't drawn.
template <class Source>
typename OxLineLayout<Source>::Line OxLineLayout<Source>::ReadSingleLine()
{
    Line line;
    line.endsParagraph = true;
    int count = 0;
    typename Source::Element element;
    while (source.Read(element)) {
        line.Include(element);
        if (element.code == '\n') {
            line.EndAt(count);
            return line;
        }
        if (!element.IsControl())
            line.Add(element);
        count++;
    }
    line.EndAt(count - (count && element.code <= ' '));
    return line;
}

template <class Source>
int OxLineLayout<Source>::GetLeft(const Line& line) const
{
    int free = rectangle.GetWidth() - line.width;
    switch (flags & OxTextFlags::Justify) {
    case OxTextFlags::Center:
        return rectangle.x1 + ((free + 1) >> 1);
    case OxTextFlags::Right:
        return rectangle.x1 + free;
    default:
        return rectangle.x1;
    }
}

template <class Source>
template <class Draw>
void OxLineLayout<Source>::DrawLines(Draw draw)
{
    int top = rectangle.y1, free = rectangle.GetHeight() - totalHeight;
    if (free > 0 && flags & (OxTextFlags::Middle | OxTextFlags::Bottom))
        top += flags & OxTextFlags::Middle ? free / 2 : free;
    Line line = first;
    for (int i = 0, position = 0; i < lineCount; i++) {
        source.Seek(position);
        if (i > 0) {
            line = ReadLine();
            source.Seek(position);
        }
        DrawLine(line, top, draw);
        top += line.height;
        if (top > rectangle.y2)
            break;
        position += line.consumedCount;
    }
}

// Spreads what a justified line leaves free: evenly behind all elements, and the rest over its blanks.
template <class Source>
template <class Draw>
void OxLineLayout<Source>::DrawLine(const Line& line, int top, Draw& draw)
{
    int step = 0, rest = 0, blanks = line.blankCount;
    if ((flags & OxTextFlags::Justify) == OxTextFlags::Justify && !line.endsParagraph) {
        rest = rectangle.GetWidth() - line.width;
        if (line.consumedCount > 1) {
            step = rest / (line.consumedCount - 1);
            rest %= line.consumedCount - 1;
        }
    }
    int x = GetLeft(line), baseline = top + line.GetBaseline();
    typename Source::Element element;
    for (int i = 0; i < line.drawCount && source.Read(element); i++) {
        if (element.IsControl())
            continue;
        if (element.IsBlank() && blanks > 0) {
            int share = rest / blanks--;
            element.advance += share;
            rest -= share;
        }
        draw(element, x, top, top + line.height - 1, baseline);
        x += element.advance + step;
    }
}

// The characters of a text in one font.
class OxTextSource {
public:
    struct Element : OxTextElement {
        const OxGlyph* glyph = nullptr;
    };

    OxTextSource(const OxString& text, OxFont& font) : text(text), font(&font) {}

    bool Read(Element& element)
    {
        if (position >= text.GetLength())
            return false;
        element.code = text[position++];
        element.height = element.characterHeight = font->GetLineHeight();
        element.ascent = font->GetAscent();
        if (!element.IsControl()) {
            element.glyph = font->GetGlyph(element.code);
            element.advance = element.glyph->advance + font->GetCharacterSpacing();
        }
        return true;
    }
    void Seek(int index) { position = index; }

private:
    OxString text;
    OxFont* font;
    int position = 0;
};

using OxTextLayout = OxLineLayout<OxTextSource>;
