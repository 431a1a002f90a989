/*
 * Exercises text patterns in both directions. OxFormat puts values into numbered placeholders,
 * OxThrow and OxTranslate use such patterns for messages, and OxTokenReader takes a laid-out text
 * apart again. The translation table is shared by the whole process, so the test that installs one
 * removes it before it ends.
 */
#include "core/Format.h"
#include "core/TokenReader.h"
#include "core/Translations.h"

#include <gtest/gtest.h>

TEST(Format, FillsPlaceholdersInOrderOfTheirNumbers)
{
    EXPECT_TRUE(OxFormat("{1} is {0}").Arg("x").Arg("y").GetString() == "y is x");
    EXPECT_TRUE(OxFormat("{0}{1}").Arg("a").Arg("b").GetString() == "ab");
    EXPECT_TRUE(OxFormat("{1}{0}").Arg("a").Arg("b").GetString() == "ba");
    // An empty argument still uses up its number: {0} is "a", {1} is "" and {2} is "c", which
    // gives "ca".
    EXPECT_TRUE(OxFormat("{2}{0}{1}").Arg("a").Arg("").Arg("c").GetString() == "ca");
    EXPECT_TRUE(OxFormat("<{0}>").GetString() == "<>");
    // "b" belongs to {1}, which the pattern lacks, so it is dropped. The numbers 40 and -1 have no
    // argument and leave no text.
    EXPECT_TRUE(OxFormat("{0}{40}{-1}").Arg("a").Arg("b").GetString() == "a");
}

TEST(Format, Options)
{
    auto format = [](const char* pattern, auto value) { return OxFormat(pattern).Arg(value).GetString(); };
    EXPECT_TRUE(format("{{0}}", 1) == "{0}");
    EXPECT_TRUE(format("a}}b}", 1) == "a}b");
    EXPECT_TRUE(format("{0}%", (uint8_t)50) == "50%");
    EXPECT_TRUE(format("{0:02}", 5) == "05");
    EXPECT_TRUE(format("{0 3}", 7) == "  7");
    EXPECT_TRUE(format("{0x04}", 255) == "00FF");
    // The sign doesn't count towards the width: three digits are padded to 005 and the minus comes
    // in front.
    EXPECT_TRUE(format("{0:03}", -5L) == "-005");
    EXPECT_TRUE(format("{0+}", 3) == "+3");
    EXPECT_TRUE(format("{0+}", 0u) == "0");
    EXPECT_TRUE(format("{0}", 0.5) == "0.5000");
    EXPECT_TRUE(format("{0+.2}", 0.5) == "+0.50");
    EXPECT_TRUE(format("{+0.2}", 0.5) == "+0.50");
    // Separators and the order of options are free, and the plus changes nothing for a negative
    // value.
    EXPECT_TRUE(format("{0;+.02}", -0.5f) == "-0.50");
    EXPECT_TRUE(format("{0.12}", 1.0 / 3) == "0.333333333333");
    EXPECT_THROW(format("{0", 1), OxException);
    EXPECT_THROW(format("{0:0", 1), OxException);
}

TEST(Format, ThrowsWithTheFilledMessage)
{
    try {
        OxThrow(OxException::NotImplemented, "Service \"{0}\" is not implemented.", "write to stream");
    } catch (const OxException& exception) {
        EXPECT_TRUE(exception.message == "Service \"write to stream\" is not implemented.");
        EXPECT_EQ(exception.code, 1);
        return;
    }
    FAIL();
}

TEST(Format, TranslatesWhatUsersRead)
{
    auto* translations = new OxTranslations;
    translations->Add("Could not open {0}.", "", "{0} kann nicht geladen werden.");
    translations->Add("Open", "", "Offen");
    translations->Add("Open", "button", "Laden");
    OxInstallTranslations(translations);
    EXPECT_TRUE(OxTranslate("Open") == "Offen");
    EXPECT_TRUE(OxTranslate("Open", "button") == "Laden");
    // A context without an entry falls back to the source text, not to the entry that has no
    // context.
    EXPECT_TRUE(OxTranslate("Open", "menu") == "Open");
    try {
        // The pattern is looked up before it is filled, so the key contains {0} and not the file
        // name.
        OxThrow(0, "Could not open {0}.", "x.wav");
    } catch (const OxException& error) {
        EXPECT_TRUE(error.message == "x.wav kann nicht geladen werden.");
    }
    OxInstallTranslations(nullptr);
    EXPECT_TRUE(OxTranslate("Open") == "Open");
}

TEST(TokenReader, ReadsBackWhatAPatternLaidOut)
{
    uint8_t hour = 0, minute = 0, second = 99;
    int32_t fraction = 0;
    OxTokenReader time("{0:02}:{1:02}:{2:02}.{3}", "12:05:09.5000");
    time.ReadInt8(hour).ReadInt8(minute).ReadInt8(second).ReadInt32(fraction);
    EXPECT_EQ(time.GetTokenCount(), 4);
    EXPECT_EQ(hour * 10000 + minute * 100 + second, 120509);
    EXPECT_EQ(fraction, 5000);

    double x = 0, y = 0;
    int64_t color = 0;
    // Runs of blanks needn't be equally long in pattern and text. The hexadecimal number ends at
    // the first character that is no digit, so "FFxyz" gives 255.
    OxTokenReader mixed("({0},  {1}) {2x}", "(1.5, -2)  FFxyz");
    mixed.ReadDouble(x).ReadDouble(y).ReadInt64(color);
    EXPECT_EQ(x, 1.5);
    EXPECT_EQ(y, -2);
    EXPECT_EQ(color, 255);
}

TEST(TokenReader, StopsWhereTheTextDiffers)
{
    // The starting values show what happened to each variable: the failed read sets minute to 0,
    // while second keeps its 99 because reading has already stopped.
    uint8_t hour = 0, minute = 7, second = 99;
    OxTokenReader time("{0:02}:{1:02}:{2:02}", "12:xx:09");
    time.ReadInt8(hour).ReadInt8(minute).ReadInt8(second);
    EXPECT_EQ(time.GetTokenCount(), 1);
    EXPECT_EQ(hour, 12);
    EXPECT_EQ(minute, 0);
    EXPECT_EQ(second, 99);
    EXPECT_EQ(OxTokenReader("{0}-{1}", "2013/06").GetTokenCount(), 1);
    EXPECT_EQ(OxTokenReader("a{0}", "b1").GetTokenCount(), 0);
    EXPECT_THROW(OxTokenReader("{0", "1"), OxException);
}
