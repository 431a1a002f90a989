/*
 * Checks the functions that write numbers as text with a unit, and those that read such text back.
 * Three of the tests run through a table whose rows name the function or unit to call, its input
 * and the expected result. The one for units goes both ways, from typed text to number to shown
 * text. NaN stands for text that can't be read.
 */
#include "values/Formatters.h"

#include "core/Vector2D.h"
#include "values/Unit.h"

#include <cmath>
#include <gtest/gtest.h>

static void ExpectText(const OxString& text, const char* expected)
{
    // The cast keeps one byte of each character, so the degree sign compares as the single byte B0
    // of the expected texts.
    std::string actual;
    for (int i = 0; i < text.GetLength(); i++)
        actual += (char)text[i];
    EXPECT_EQ(actual, expected);
}

TEST(Formatters, WriteQuantities)
{
    // The scale of a value depends on the function: FormatFrequencyLog takes a power of ten, so 3
    // is 1000 Hz, FormatDegrees a fraction of a turn, so 0.25 is 90 degrees, and FormatTimeMS
    // seconds. Shape 5.25 is 75% of shape 5 and 25% of the next.
    struct {
        OxString (*format)(double);
        double value;
        const char* text;
    } cases[] = {
        {FormatPercent, 0.5, "50.0%"},
        {FormatPercent, -0.005, "-0.50%"},
        {FormatVolumeDB, 0.5, "-6.02 dB"},
        {FormatVolumeDB, 0.1, "-20.0 dB"},
        {FormatVolumeDB, 0, "silence"},
        {FormatDB, 1, "0.00"},
        {FormatDB, 1e-15, "silence"},
        {FormatFrequency, 0.000001, "0 Hz"},
        {FormatFrequency, 0.5, "0.5000 Hz"},
        {FormatFrequency, 5, "5.00 Hz"},
        {FormatFrequency, 50, "50.0 Hz"},
        {FormatFrequency, -440.5, "-440 Hz"},
        {FormatFrequency, 9999.4, "9999 Hz"},
        {FormatFrequency, 9999.998, "10.0 kHz"}, // 10 kHz as a float of a host
        {FormatFrequency, 10000, "10.0 kHz"},
        {FormatFrequencyLog, 3, "1000 Hz"},
        {FormatFrequencyAsNote, 440, "A4 (0 cents)"},
        {FormatFrequencyAsNote, 450, "A4 (+39 cents)"},
        {FormatFrequencyAsNote, 10, "D#-1 (+49 cents)"},
        {FormatFrequencyAsNote, 0, ""},
        {FormatPan, 0, "center"},
        {FormatPan, -0.5, "50% left"},
        {FormatPan, 0.999, "99% right"},
        {FormatDegrees, 0.25, "90\xB0 (25.0%)"},
        {FormatDegrees, 0, "0\xB0 (0%)"},
        {FormatTimeMS, 0.00005, "0.050 ms"},
        {FormatTimeMS, 0.0005, "0.50 ms"},
        {FormatTimeMS, 0.005, "5.0 ms"},
        {FormatTimeMS, 0.0104, "10 ms"},
        {FormatTimeMS, 0.009999999, "10 ms"},
        {FormatSignalGeneratorShape, 5.25, "75% Sine, 25% Harmonics"},
        {FormatSignalGeneratorShape, 15, "Mess"},
        {FormatSignalGeneratorShape, -1, "Exponencial"},
        {GraphAxisDBText, 6, "+6.00 dB"},
    };
    for (const auto& c : cases)
        ExpectText(c.format(c.value), c.text);
}

TEST(Units, ReadWhatTheyShow)
{
    // A degree text holds two rounded numbers, and the value has to show as both: 0.4% alone is
    // 1.44 degrees, which would show as 1, while 1.5 degrees is 0.4167% and rounds to 2 and 0.4%.
    // VolumeSqrt holds the root of the amplitude: 10^-0.15 squared is 10^-0.3, or -6 dB.
    struct {
        const OxUnit& unit;
        const char* typed;
        double value;
        const char* shown;
    } cases[] = {
        {OxUnits::Percent, "12.5 %", 0.125, "12.5%"},
        {OxUnits::TimeMS, "250", 0.25, "250 ms"},
        {OxUnits::Degrees, "90", 0.25, "90\xB0 (25.0%)"},
        {OxUnits::Degrees, "50 %", 0.5, "180\xB0 (50.0%)"},
        {OxUnits::FrequencyLog, "1000 Hz", 3, "1000 Hz"},
        {OxUnits::FrequencyLog, "none", NAN, ""},
        {OxUnits::PositiveFrequency, "0", NAN, ""},
        {OxUnits::VolumeSqrt, "-6", std::pow(10, -0.15), "-6.00 dB"},
        {OxUnits::Volume, "-20 dB", 0.1, "-20.0 dB"},
        {OxUnits::FrequencyLog, "12.5 kHz", std::log10(12500), "12.5 kHz"},
        {OxUnits::FrequencyLog, "12,5k", std::log10(12500), "12.5 kHz"},
        {OxUnits::TimeMS, "1.5 s", 1.5, "1500 ms"},
        {OxUnits::Degrees, "2\xB0 (0.4%)", 1.5 / 360, "2\xB0 (0.4%)"},
        {OxUnits::Volume, "silence", 0, "silence"},
    };
    for (const auto& c : cases) {
        double value = c.unit.Parse(c.typed);
        // NaN equals nothing, not even itself, so it needs a check of its own; the shown text
        // isn't compared then.
        if (std::isnan(c.value)) {
            EXPECT_TRUE(std::isnan(value)) << c.typed;
            continue;
        }
        EXPECT_NEAR(value, c.value, 1e-12);
        ExpectText(c.unit.Format(value), c.shown);
    }
}

TEST(Formatters, ReadWhatTheyWrite)
{
    // A space continues a number only before a group of exactly three digits in its whole part, so
    // "1 2000" is 1. Octal 240 is the no-break space; its escape ends after three digits, where a
    // hexadecimal one would swallow the 500 behind it.
    struct {
        double (*parse)(const OxString&);
        const char* text;
        double value;
    } cases[] = {
        {ParseNumber, "+10", 10},
        {ParseNumber, " 1.2k", 1200},
        {ParseNumber, "1 200 000.5 Hz", 1200000.5},
        {ParseNumber, "-12\240500,5\240k", -12500500},
        {ParseNumber, "1 2", 1},
        {ParseNumber, "1 2000", 1},
        {ParseNumber, "0.5 250", 0.5},
        {ParsePan, "50% left", -0.5},
        {ParsePan, "center", 0},
        {ParseNote, "C#5", 61},
        {ParseNote, "61", 61},
        {ParseSignalGeneratorShape, "75% Sine, 25% Harmonics", 5.25},
        {ParseSignalGeneratorShape, "75% Sine, 25% Har", 5.25},
        {ParseSignalGeneratorShape, "Mess", 15},
        {ParseSwitch, "on", 1},
    };
    for (const auto& c : cases)
        EXPECT_DOUBLE_EQ(c.parse(c.text), c.value) << c.text;
    for (auto parse : {ParseNumber, ParseVolumeDB, ParseFrequencyLog, ParseNote, ParseDegrees, ParseSwitch,
                       ParseSignalGeneratorShape})
        EXPECT_TRUE(std::isnan(parse("none")));
}

TEST(Vector2D, ReadsIntegerPairs)
{
    using Pair = OxVector2DT<int>;
    ExpectText(Pair{640, -480}.ToText(), "640,-480");
    // The extra parentheses keep the macro from splitting its arguments at the comma inside the
    // braces.
    EXPECT_EQ(ParseIntVector2D("640,480"), (Pair{640, 480}));
    EXPECT_EQ(ParseIntVector2D("640;480"), (Pair{640, 480}));
    EXPECT_EQ(ParseIntVector2D("640"), (Pair{640, 0}));
    EXPECT_EQ(ParseIntVector2D("wide"), Pair());
}
