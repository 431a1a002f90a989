/*
 * Turns physical quantities into display text and reads such text back, in pairs that share a
 * scale. On the way out a value is converted to the shown scale and its size picks the number of
 * decimals; variants such as a squared root or a logarithm convert first and hand on to the plain
 * formatter. On the way back Quantity finds the number and its unit, and a NaN from it runs
 * through the arithmetic behind it up to the caller. No state is kept between calls.
 */
#include "values/Formatters.h"

#include "core/Characters.h"
#include "core/Format.h"
#include "core/Rounding.h"
#include "values/Enums.h"

#include <algorithm>
#include <cmath>
#include <limits>

// Where the number of decimals changes, what rounds up to the limit reads like the limit itself: hosts give
// values back as floats.

OxString FormatPercent(double fraction)
{
    // The limit applies to the fraction: 0.00995 is 0.995%, which one decimal would round up to 1.
    return OxFormat(std::abs(fraction) < 0.00995 ? "{0.2}%" : "{0.1}%").Arg(fraction * 100);
}

static OxString FormatGain(double gain, const char* fine, const char* coarse)
{
    // The logarithm of 0 is minus infinity, so this case gets a word, which ParseVolumeDB knows as
    // well.
    if (OxIsZero(gain))
        return "silence";
    double decibels = 20 * std::log10(gain);
    return OxFormat(std::abs(decibels) < 9.995 ? fine : coarse).Arg(decibels);
}

OxString FormatVolumeDB(double gain)
{
    return FormatGain(gain, "{0;.2} dB", "{0;.1} dB");
}

OxString FormatVolumeSqrt(double root)
{
    // A root of 0.5 is a gain of 0.25, about -12 dB.
    return FormatVolumeDB(root * root);
}

OxString FormatSummedPower(double power)
{
    // Half the power falls to each channel, and its root is the gain: a power of 2 gives 1, which
    // is 0 dB.
    return FormatVolumeDB(std::sqrt(power / 2));
}

OxString FormatDB(double gain)
{
    constexpr double Inaudible = 1e-7; // what keeps denormal numbers out of the processing is less
    // The limit is -140 dB; whatever lies below it, negative numbers included, reads as silence.
    return FormatGain(gain < Inaudible ? 0 : gain, "{0;.2}", "{0;.1}");
}

OxString FormatFrequency(double frequency)
{
    return FormatFrequencyWithSeparator(frequency, " ");
}

OxString FormatFrequencyLog(double exponent)
{
    return FormatFrequency(std::pow(10, exponent));
}

OxString FormatFrequencyWithSeparator(double frequency, const OxString& separator)
{
    double size = std::abs(frequency);
    if (size < 0.00001)
        return OxFormat("0{0}Hz").Arg(separator);
    // The limits go from large to small and the first that fits counts: 12345 is shown in kHz,
    // 9999.4 still in whole Hz.
    if (size >= 9999.5)
        return OxFormat("{0;.1}{1}kHz").Arg(frequency * 0.001).Arg(separator);
    if (size >= 99.95)
        return OxFormat("{0}{1}Hz").Arg(OxRoundHalfUp(frequency)).Arg(separator);
    const char* pattern = size < 0.99995 ? "{0;.4}{1}Hz" : size < 9.995 ? "{0;.2}{1}Hz" : "{0;.1}{1}Hz";
    return OxFormat(pattern).Arg(frequency).Arg(separator);
}

OxString FormatFrequencyLogWithSeparator(double exponent, const OxString& separator)
{
    return FormatFrequencyWithSeparator(std::pow(10, exponent), separator);
}

static constexpr const char* NoteNames[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};

OxString FormatFrequencyAsNote(double frequency)
{
    constexpr int OctavesBelow = 100; // that have a name
    // The added octaves keep low notes above 0, where % and / round downwards. 440 Hz gives 12 *
    // (-0.25 + 105) = 1257: name 9 in octave 104 - 100, so A4.
    double note = 12 * (std::log2(frequency / OxNote60Frequency) + 5 + OctavesBelow);
    // Written as a negation to catch NaN, which a negative frequency gives; 0 gives minus
    // infinity. From -0.5 on the nearest note is at least 0, a valid index.
    if (!(note >= -0.5) || std::isinf(note))
        return OxString();
    int64_t nearest = OxRoundHalfUp(note);
    return OxFormat("{0}{1} ({2+} cents)")
        .Arg(NoteNames[nearest % 12])
        .Arg(nearest / 12 - OctavesBelow)
        .Arg(OxRoundHalfUp((note - nearest) * 100));
}

OxString FormatNote(int note)
{
    // The remainder of a negative note would be an index in front of the table.
    return note < 0 ? OxString() : NoteNames[note % 12] + OxString::FromInt32(note / 12);
}

OxString FormatPan(double pan)
{
    if (OxIsZero(pan))
        return "center";
    return OxFormat(pan < 0 ? "{0}% left" : "{0}% right").Arg(OxSaturate<int>(std::abs(pan) * 100));
}

OxString FormatDegrees(double turn)
{
    static constexpr const char* Degree = "\xB0";
    if (OxIsZero(turn))
        return OxFormat("0{0} (0%)").Arg(Degree);
    return OxFormat("{0}{1} ({2.1}%)").Arg(OxRoundHalfUp(turn * 360)).Arg(Degree).Arg(turn * 100);
}

OxString FormatTimeMS(double seconds)
{
    if (OxIsZero(seconds))
        return "0 ms";
    double size = std::abs(seconds), milliseconds = seconds * 1000;
    if (size >= 0.00995)
        return OxString::FromInt64(OxRoundHalfUp(milliseconds)) + " ms";
    // These limits are in seconds: 0.0004 is 0.4 ms and gets two decimals, 0.005 gets one.
    int decimals = size < 0.0000995 ? 3 : size < 0.000995 ? 2 : 1;
    return OxString::FromDouble(milliseconds, decimals) + " ms";
}

OxString FormatSignalGeneratorShape(double shape)
{
    constexpr int Last = OxSignalShape::GetCount() - 1;
    // NaN fails the comparison and becomes 0, so the conversion to int below is always defined.
    shape = shape > 0 ? std::min<double>(shape, Last) : 0;
    // The last shape counts as 100% of the final pair, which keeps first + 1 a valid index. 2.3
    // gives 2 and a share of 30.
    int first = std::min((int)shape, Last - 1);
    int64_t share = OxRoundHalfUp((shape - first) * 100);
    OxString firstName = OxEnumIdentifierFromIndex<OxSignalShape>(first);
    OxString secondName = OxEnumIdentifierFromIndex<OxSignalShape>(first + 1);
    if (share == 0)
        return firstName;
    if (share == 100)
        return secondName;
    return OxFormat("{0}% {1}, {2}% {3}").Arg(100 - share).Arg(firstName).Arg(share).Arg(secondName);
}

namespace {
constexpr double Unreadable = std::numeric_limits<double>::quiet_NaN();

// Whether exactly three digits follow, as in "12 500"; behind the decimal point another number begins.
bool SeparatesThousands(const OxString& text, int at)
{
    auto isDigit = [&](int i) { return OxIsDigit(text[at + i]); };
    int point = text.Find('.');
    return text[at] == ' ' && isDigit(1) && isDigit(2) && isDigit(3) && !isDigit(4) &&
           (point < 0 || point > at);
}

// A number and the first letter behind it, in lower case
struct Quantity {
    explicit Quantity(const OxString& text)
    {
        OxString plain = text;
        plain.ReplaceChar(',', "."); // many keyboards have no other decimal point beside their digits
        for (char16_t blank : {u'\u00A0', u'\u2007', u'\u2009', u'\u202F'}) // narrow or unbreakable
            plain.ReplaceChar(blank, " ");
        number = plain.ToDouble(&end);
        int joined = 0;
        // Joins one group per turn and reads again: "12 500 Hz" gives 12, then 12500 once the
        // blank is deleted. "1 000 000" takes two turns.
        while (SeparatesThousands(plain, end)) {
            plain.Delete(end, 1);
            joined++;
            number = plain.ToDouble(&end);
        }
        if (end == 0)
            number = Unreadable;
        while (end < plain.GetLength() && OxIsBlank(plain[end]))
            end++;
        unit = OxFoldCase(plain[end]);
        // The other replacements keep the length, so adding the deleted blanks makes this a
        // position in the caller's text, which ParseSignalGeneratorShape cuts there.
        end += joined;
        if (unit == 'k')
            number *= 1000;
    }

    double number;
    char16_t unit;
    int end; // where the unit starts
};
} // namespace

double ParseNumber(const OxString& text)
{
    return Quantity(text).number;
}

double ParsePercent(const OxString& text)
{
    return ParseNumber(text) * 0.01;
}

double ParseVolumeDB(const OxString& text)
{
    return text.GetTrimmed().EqualsNoCase("silence") ? 0 : std::pow(10, ParseNumber(text) * 0.05);
}

double ParseVolumeSqrt(const OxString& text)
{
    return std::sqrt(ParseVolumeDB(text));
}

double ParseSummedPower(const OxString& text)
{
    double level = ParseVolumeDB(text);
    return 2 * level * level;
}

double ParseFrequency(const OxString& text)
{
    double frequency = ParseNumber(text);
    // NaN fails the comparison too, so ParseFrequencyLog never takes the logarithm of 0 or less.
    return frequency > 0 ? frequency : Unreadable;
}

double ParseFrequencyLog(const OxString& text)
{
    return std::log10(ParseFrequency(text));
}

double ParseNote(const OxString& text)
{
    OxString trimmed = text.GetTrimmed();
    // Comparing with FormatNote itself keeps both directions in step: "c5" gives 60. Names run
    // from C0 to G10; a plain number is not limited to 127.
    for (int note = 0; note < 128; note++)
        if (trimmed.EqualsNoCase(FormatNote(note)))
            return note;
    return ParseNumber(text);
}

double ParsePan(const OxString& text)
{
    if (text.FindNoCase("center") >= 0)
        return 0;
    return text.FindNoCase("left") >= 0 ? -ParsePercent(text) : ParsePercent(text);
}

// The percentage is finer than the degree in front of it, which alone decides near the middle between two.
double ParseDegrees(const OxString& text)
{
    Quantity first(text);
    if (first.unit == '%')
        return first.number * 0.01;
    double degrees = first.number;
    int percentage = text.Find('(');
    // A degree stands for what rounds to it, so the percentage may only refine within that span.
    // "90° (25.1%)" gives 90.36 degrees; if only the degrees are changed to 45, the result is
    // 45.499, which still reads as 45.
    if (percentage >= 0 && !std::isnan(degrees))
        degrees = std::clamp(ParsePercent(text.Mid(percentage + 1)) * 360, degrees - 0.5, degrees + 0.499);
    return degrees / 360;
}

double ParseTimeMS(const OxString& text)
{
    Quantity time(text);
    return time.unit == 's' ? time.number : time.number * 0.001;
}

// Of two shapes the first is enough, since they are neighbours: some hosts cut the text.
double ParseSignalGeneratorShape(const OxString& text)
{
    Quantity share(text);
    OxString name = text;
    // The name lies between the percent sign and the comma.
    if (share.unit == '%')
        name = text.Mid(share.end + 1, std::max(text.Find(',') - share.end - 1, 0));
    // With 70% of shape 2 the result is 2 + 1 - 0.7 = 2.3, the position that
    // FormatSignalGeneratorShape started from.
    for (int shape = 0; shape < OxSignalShape::GetCount(); shape++)
        if (name.GetTrimmed().EqualsNoCase(OxEnumIdentifierFromIndex<OxSignalShape>(shape)))
            return share.unit == '%' ? shape + 1 - share.number * 0.01 : shape;
    return share.number;
}

double ParseSwitch(const OxString& text)
{
    OxString trimmed = text.GetTrimmed();
    if (trimmed.EqualsNoCase("On") || trimmed.EqualsNoCase("Off"))
        return trimmed.EqualsNoCase("On");
    double number = ParseNumber(text);
    // NaN differs from 0 and would read as on, so it is passed through first.
    return std::isnan(number) ? number : number != 0;
}

OxString GraphAxisPercentText(double value)
{
    return FormatPercent(value);
}

OxString GraphAxisDBText(double value)
{
    // The value is in decibels already, not a gain as in FormatVolumeDB.
    return OxFormat("{+0.2} dB").Arg(value);
}

OxString GraphAxisFrequencyLogText(double value)
{
    return FormatFrequencyLog(value);
}
