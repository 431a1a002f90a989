#pragma once

#include "core/TextReader.h"

// Cuts the lines of a text into the pieces of a markup language. The next line is decoded only when it is
// needed, since the codec may change at the end of a line. Blanks are the codes up to 32; delimiters are
// < > " / ! and =.
class OxMLTokenizer {
public:
    explicit OxMLTokenizer(OxTextReader& source) : source(source) {}

    bool IsEnd() const { return ended; } // whether somebody tried to read beyond the last line
    void SetCodec(const OxString& name) { source.SetCodec(name); }

    OxString ReadToken();     // a delimiter or a word; empty at the end
    char16_t ReadDelimiter(); // 0 when something else comes next, which stays
    char16_t ReadNonBlank();
    bool Skip(char16_t unit); // false when something else comes next

    // Up to a character, which is consumed. Runs of blanks and line breaks become one space.
    OxString ReadUntil(char16_t stop);
    // As above, or unchanged but for the line breaks, which vanish. The character must come.
    OxString ReadUntilChar(char16_t stop, bool normalise);
    // Words joined by single spaces up to a text without blanks, which must come.
    OxString ReadUntilSequence(const OxString& terminator);

private:
    bool HasChar(); // reads on to the next lines when this one has ended
    bool SkipBlanks();
    void Append(OxString& text, int start) const; // the line from there to the position
    bool ReadNormalised(char16_t stop, OxString& text);

    OxTextReader& source;
    OxString line;
    int position = 0;
    bool ended = false;
};
