/*
 * Pins down how strings share storage, search, compare, convert and format. Narrow literals stand
 * for one character per byte and u"" literals for UTF-16 units, while Text turns a string into
 * UTF-8 for comparing and printing. Many cases use positions out of range, empty arguments or the
 * string itself as argument, since these have fixed results that callers can rely on. The locale
 * test changes a setting of the whole process and has to undo it.
 */
#include "core/ByteBuffer.h"
#include "core/CharFilter.h"
#include "core/StringList.h"
#include "support/TemporaryFolder.h"
#include "support/Text.h"
#include "support/Variable.h"

#include <clocale>
#include <fstream>
#include <gtest/gtest.h>
#include <ostream>
#include <string>

// GoogleTest prints strings with this when a comparison fails. It stands outside any namespace so
// that lookup by argument type finds it.
std::ostream& operator<<(std::ostream& out, const OxString& text)
{
    return out << Text(text);
}

TEST(String, CopiesShareUntilOneChanges)
{
    OxString literal = "abc", copy = literal;
    EXPECT_TRUE(copy.IsLiteral());
    copy.Append("d");
    EXPECT_EQ(literal, "abc");

    OxString shared = copy;
    EXPECT_EQ(shared.GetData(), copy.GetData());
    // A part that covers the whole string shares its storage, too.
    EXPECT_EQ(copy.Mid(0).GetData(), copy.GetData());
    shared.SetChar(0, 'X');
    EXPECT_EQ(copy, "abcd");
    EXPECT_EQ(shared, "Xbcd");

    // By now copy is the only holder, because SetChar gave shared its own storage. That is why
    // Append may work in place.
    const void* storage = copy.GetData();
    copy.Append("efghijk"); // 11 characters fill the block
    EXPECT_EQ(copy.GetData(), storage);

    OxString moved = std::move(copy);
    EXPECT_EQ(moved, "abcdefghijk");
    // The source of a move is empty afterwards, which the tests treat as guaranteed.
    EXPECT_TRUE(copy.IsEmpty());
}

TEST(String, CanBeItsOwnArgument)
{
    OxString text = OxString("ab") + "c";
    // The argument is the storage that is being changed, so it must stay readable until all of it
    // is copied.
    text.Append(text);
    EXPECT_EQ(text, "abcabc");
    // "abcabc" goes in behind the first letter: a + abcabc + bcabc.
    text.Insert(1, text);
    EXPECT_EQ(text, "aabcabcbcabc");
    text = OxString::FromChars("a.a");
    // The dot that comes in with the replacement isn't replaced again, hence the count of 1.
    EXPECT_EQ(text.ReplaceChar('.', text), 1);
    EXPECT_EQ(text, "aa.aa");
    OxStringList pieces;
    pieces.Add("x y z");
    // The string to split is an element of the list that receives the pieces, and the list may
    // move its elements when it grows. Pieces are added behind what is there.
    pieces[0].Split(' ', pieces);
    EXPECT_EQ(pieces.Join("|"), "x y z|x|y|z");
}

TEST(String, FindsAndCuts)
{
    OxString text = "a.b.c";
    EXPECT_EQ(text.Find('x'), -1);
    EXPECT_EQ(text.Find('a', 5), -1);
    EXPECT_EQ(text.Find(".c"), 3);
    // An empty text is never found, unlike with std::string.
    EXPECT_EQ(text.Find(""), -1);
    EXPECT_EQ(text.FindNoCase(".C", 1), 3);
    EXPECT_EQ(text.ReverseFind('.'), 3);
    // The search runs backwards from index 2, so the dot at 3 is out of reach.
    EXPECT_EQ(text.ReverseFind('.', 2), 1);
    EXPECT_EQ(text.ReverseFind('.', -1), -1);
    EXPECT_EQ(text.Mid(3, 100), ".c");
    // A count that is too large is cut, but a negative start gives an empty result and isn't moved
    // to 0.
    EXPECT_EQ(text.Mid(-1, 3), "");
    EXPECT_EQ(text.Mid(5), "");
    EXPECT_EQ(text.GetBeforeLastDot(), "a.b");
    EXPECT_EQ(text.GetAfterLastDot(), "c");
    EXPECT_EQ(OxString("name").GetAfterLastDot(), "");
    // Deletes up to the end, leaving "a". The insertion at 9, past the end, then appends.
    text.Delete(1, 100);
    text.InsertChar(9, '!');
    EXPECT_EQ(text, "a!");
}

TEST(String, ReplacesWithoutSearchingTheReplacement)
{
    OxString text = "aba";
    EXPECT_EQ(text.ReplaceChar('a', "aa"), 2);
    EXPECT_EQ(text, "aabaa");
    // Counts the match at index 1 although the text stays the same.
    EXPECT_EQ(text.ReplaceNoCase("AB", "ab"), 1);
    // An empty search text matches nothing, so the loop can't get stuck in one place.
    EXPECT_EQ(text.ReplaceNoCase("", "x"), 0);
    EXPECT_EQ(text, "aabaa");
}

TEST(String, Splits)
{
    // Puts the count in front, which tells an empty list, "0:", from a list with one empty piece,
    // "1:". The type of the separator selects the overload. A single character drops empty pieces
    // at both ends, while a string keeps the leading one and drops only the last. Both keep those
    // in the middle.
    auto split = [](const OxString& text, auto separator) {
        OxStringList pieces;
        text.Split(separator, pieces);
        return OxString::FromInt32(pieces.GetCount()) + ":" + pieces.Join("|");
    };
    EXPECT_EQ(split(",a,,b,", u','), "3:a||b");
    EXPECT_EQ(split(",,,", u','), "0:");
    EXPECT_EQ(split("x AND y", OxString(" and ")), "2:x|y");
    EXPECT_EQ(split(";a;;b;", OxString(";")), "4:|a||b");
    EXPECT_EQ(split("ab", OxString()), "1:ab");
    EXPECT_EQ(split("", OxString(";")), "1:");
}

TEST(String, Trims)
{
    EXPECT_EQ(OxString(" \t x y \r\n").GetTrimmed(), "x y");
    EXPECT_EQ(OxString(" \n").GetTrimmed(), "");
    OxString text = "12 Band 12 ";
    // The space next to the number goes with it, on either side.
    text.TrimNumberRight();
    EXPECT_EQ(text, "12 Band");
    text.TrimNumberLeft();
    EXPECT_EQ(text, "Band");
    text = "a\x01\t\r\nb c";
    // Returns the blanked text and leaves the original, as the next step still finds the control
    // characters. Each of the four becomes one blank.
    EXPECT_EQ(text.BlankControlChars(), "a    b c");
    text.RemoveControlCharacters();
    // Tab and line feed stay, the carriage return doesn't.
    EXPECT_EQ(text, "a\t\nb c");
    text.RemoveWhitespace();
    EXPECT_EQ(text, "abc");
    text = "Q = -1.5 dB";
    text.Filter(OxCharFilter::FloatFilter);
    EXPECT_EQ(text, "-1.5");
}

TEST(String, NamesCompareWithoutCaseAndAccents)
{
    OxString name = "R\xE9sonance";
    EXPECT_TRUE(name.EqualsNoCase("RESONANCE"));
    EXPECT_TRUE(OxString(u"Rèsonance").EqualsNoCase(name));
    EXPECT_EQ(name.CompareNoAccent("Resonance"), 0);
    // Only accents are ignored here, so case still counts.
    EXPECT_NE(name.CompareNoAccent("RESONANCE"), 0);
    EXPECT_LT(OxString("abc").CompareNoCase("abcd"), 0);
    // Compares three characters, from index 0 here and from index 1 of the other text.
    EXPECT_EQ(OxString("abcX").CompareNoCase(0, "-ABCy", 1, 3), 0);
    EXPECT_FALSE(OxString("\xC6").EqualsNoCase("AE"));
    // Names that are equal without case need equal hashes, or a table by name would look in the
    // wrong place.
    EXPECT_EQ(OxString("Gain").GetHash(), OxString("GAIN").GetHash());
}

TEST(String, BaseLetters)
{
    // U+1FD2 loses two accents, one after the other. From 0xC6 on the characters stay as they are:
    // U+1F71 and U+212B decompose into one other character, not into a letter with an accent, and
    // U+AC00 is a Hangul syllable.
    const char16_t pairs[][2] = {{0xC0, 'A'},      {0xFF, 'y'},      {0x386, 0x391}, {0x1FD2, 0x3B9},
                                 {0x226E, '<'},    {0xFB4E, 0x5E4},  {0xC6, 0xC6},   {0x1F71, 0x1F71},
                                 {0x212B, 0x212B}, {0xAC00, 0xAC00}, {'e', 'e'},     {0xFFFF, 0xFFFF}};
    for (const auto& [unit, base] : pairs)
        EXPECT_EQ(OxGetBaseLetter(unit), base) << std::hex << (int)unit;
}

TEST(String, FindsRenamedParameters)
{
    EXPECT_EQ(OxString("Band 2 Gain").GetWordMatchScore("band 2 gain"), 5);
    EXPECT_EQ(OxString("Gain").GetWordMatchScore("Output Gain"), OxString::Max);
    EXPECT_EQ(OxString("Gain").GetWordMatchScore("Frequency"), 0);
}

TEST(String, ConvertsToBytes)
{
    EXPECT_STREQ(OxString(u"Ünïcode").ToNarrow().GetChars(), "Unicode");
    // The euro sign has no base letter, so the low byte of U+20AC is left.
    EXPECT_EQ(OxString(u"€").ToNarrow().GetData()[0], 0xAC);

    OxByteBufferRef wide = OxString("ab").ToWide();
    // Two units and a terminator, two bytes each.
    EXPECT_EQ(wide.GetSize(), 6);
    EXPECT_EQ(OxString::FromWideBytes(wide), "ab");
    wide = OxString(u"temporary").ToWide(); // keeps the units that it shows
    EXPECT_EQ(OxString::FromWideBytes(wide), "temporary");
    // On a little-endian machine the first byte is the low half of the first unit, so this changes
    // one letter.
    wide.GetWritableData()[0] = 'T';
    EXPECT_EQ(OxString::FromWideBytes(wide), "Temporary");
    // Reading ends at the zero byte, although four bytes were passed.
    EXPECT_EQ(OxString::FromBytes(OxByteBufferRef::View("ab\0c", 4)), "ab");
}

TEST(String, DecodesUTF8)
{
    const struct {
        const char* bytes;
        const char16_t* text;
    } cases[] = {
        {"a\xC3\xA9\xE2\x82\xAC", u"aé€"},
        {"\xF0\x9F\x98\x80", u"\xD83D\xDE00"},
        {"A\xC3"
         "AB",
         u"A\x01"
         u"B"}, // the second A goes with the broken sequence
        {"\xEF\xBB\xBF"
         "A",
         u"A"}, // byte-order mark
        {"\x80\xFF"
         "A\xE2\x82",
         u"A"}, // stray and unfinished
    };
    for (const auto& [bytes, text] : cases)
        EXPECT_EQ(OxString::FromUTF8(bytes), OxString(text));
}

TEST(String, EncodesUTF8)
{
    EXPECT_EQ(Text(u"aé€"), "a\xC3\xA9\xE2\x82\xAC");
    EXPECT_EQ(Text(u"\xD83D\xDE00"
                   u"A"),
              "\xF0\x9F\x98\x80"
              "A");
    // The high surrogate takes the A behind it along, and the low one at the end is dropped.
    EXPECT_EQ(Text(u"\xD83D"
                   u"AB\xDC00"),
              "B");                        // lone surrogates
    // The byte is the low half of the second unit, 0x41.
    EXPECT_EQ(Text(u"\xDBFF\xDE41"), "A"); // a raw byte
    // The terminator counts unless false is passed, as in the next line.
    EXPECT_EQ(OxString().ToUTF8().GetSize(), 1);
    EXPECT_EQ(OxString("\xE9").ToUTF8(false).GetSize(), 2);
}

TEST(String, FormatsIntegers)
{
    EXPECT_EQ(OxString::FromInt64(0), "0");
    EXPECT_EQ(OxString::FromInt64(255, 16, 4, '0'), "00FF");
    // The width is for the digits alone, and the sign comes on top.
    EXPECT_EQ(OxString::FromInt64(-5, 10, 3, '0'), "-005");
    // This value has no positive counterpart in 64 bits, so it can't simply be negated first.
    EXPECT_EQ(OxString::FromInt64(INT64_MIN), "-9223372036854775808");
    EXPECT_EQ(OxString::FromUInt64(UINT64_MAX, 16), "FFFFFFFFFFFFFFFF");
    EXPECT_EQ(OxString::FromInt64(1, 10, 99).GetLength(), 99);
}

TEST(String, ParsesIntegers)
{
    // Reading stops at the first character that is no digit in the radix: "129" in base 8 is 1 * 8
    // + 2 = 10 with two characters used. A minus sign counts as used even alone, but a plus sign
    // isn't accepted.
    const struct {
        const char* text;
        int radix;
        int64_t value;
        int used;
    } cases[] = {{"-12x", 10, -12, 3}, {"ff", 16, 255, 2}, {"fg", 16, 15, 1}, {"+5", 10, 0, 0},
                 {"-", 10, 0, 1},      {"", 10, 0, 0},     {"129", 8, 10, 2}};
    for (const auto& [text, radix, value, expected] : cases) {
        // Stays -1 if the call forgets to set it.
        int used = -1;
        EXPECT_EQ(OxString(text).ToInt64(radix, &used), value) << text;
        EXPECT_EQ(used, expected) << text;
    }
}

// As some hosts do. Few systems have such a locale installed, so its file is written here.
static bool SetLocaleWithComma()
{
    TemporaryFolder folder;
    // glibc looks for locales in this folder, so the variable and the folder must last until
    // setlocale has returned.
    Variable path("LOCPATH", folder.path.c_str());
    std::filesystem::create_directory(folder.path + "/comma");
    // The places count from the start of the file. The eight numbers take 32 bytes, so the first
    // value is at 32, and "UTF-8", 12 bytes into the values, is at 44. Changing a value's length
    // moves those behind it.
    const uint32_t head[] = {0x20031115 ^ LC_NUMERIC, 6, 32, 34, 34, 36, 40, 44}; // places of six values
    const char values[] = ",\0\0\0,\0\0\0\0\0\0\0UTF-8";
    std::ofstream file(folder.path + "/comma/LC_NUMERIC", std::ios::binary);
    // setlocale reads the file while this stream is still open, so the bytes must have left its
    // buffer.
    file.write((const char*)head, sizeof head).write(values, sizeof values).flush();
    return std::setlocale(LC_NUMERIC, "comma");
}

TEST(String, NumbersIgnoreTheLocale)
{
    ASSERT_TRUE(SetLocaleWithComma());
    EXPECT_EQ(OxString::PrintF("%.2f|%+d|%s", 0.5, 3, "\xE9"), "0.50|+3|\xE9");
    EXPECT_EQ(std::to_string(0.5), "0,500000"); // the host keeps its own
    // Longer results are cut to 8191 characters.
    EXPECT_EQ(OxString::PrintF("%9000d", 1).GetLength(), 8191);
    EXPECT_EQ(OxString::FromDouble(0.5, 4), "0.5000");
    EXPECT_EQ(OxString::FromDouble(2.0 / 3, 2), "0.67");
    EXPECT_EQ(OxString::FromDouble(123456, 10), "123456");
    EXPECT_EQ(OxString::FromDouble(1e-7 / 3, 12), "3.33333333333e-08");
    // Sign, 309 digits, point and 9 decimals make 320.
    EXPECT_EQ(OxString::FromDouble(-1e308, 9).GetLength(), 320);
    // Leading blanks are skipped and reading ends at the first character that doesn't fit. The
    // comma ends a number even in this locale, and special values and hexadecimal ones count as 0.
    const struct {
        const char* text;
        double value;
    } cases[] = {{" 1.5 dB", 1.5}, {"+2e3", 2000}, {"-.5", -.5}, {"nan", 0}, {"-inf", 0},
                 {"0x10", 0},      {"1,5", 1},     {"+-1", 0},   {"", 0},    {"text", 0}};
    for (const auto& [text, value] : cases)
        EXPECT_EQ(OxString(text).ToDouble(), value) << text;
    // Back to the locale that every C program starts with, for the tests that follow.
    std::setlocale(LC_ALL, "C");
}
