#include "core/DateTime.h"

#include "core/TokenReader.h"
#include "platform/Clock.h"

#include <algorithm>

namespace {

constexpr const char* DatePattern = "{0:04}-{1:02}-{2:02}";
constexpr const char* TimePattern = "{0:02}:{1:02}:{2:02}";
constexpr const char* FractionPattern = "{0:02}:{1:02}:{2:02}.{3}";

bool IsLeapYear(int year)
{
    return year > 0 && year % 4 == 0 && (year % 100 != 0 || year % 400 == 0);
}

OxDateTime FromCalendar(const platform::CalendarTime& time)
{
    OxDateTime result;
    result.hour = (uint8_t)time.hour;
    result.minute = (uint8_t)time.minute;
    result.second = (uint8_t)time.second;
    result.microseconds = time.millisecond * 1000;
    result.year = (int16_t)time.year;
    result.month = (uint8_t)time.month;
    result.day = (uint8_t)time.day;
    return result;
}

} // namespace

OxDateTime OxDateTime::Now()
{
    return FromCalendar(platform::GetLocalTime());
}

OxDateTime OxDateTime::NowUTC()
{
    return FromCalendar(platform::GetUTCTime());
}

OxDateTime OxDateTime::Parse(const OxString& text)
{
    OxString trimmed = text.GetTrimmed();
    int blank = trimmed.Find(' ');
    if (blank < 0)
        OxThrow(OxException::General, "Invalid datetime format.");
    OxDateTime result;
    OxTokenReader(DatePattern, trimmed.Mid(0, blank))
        .ReadInt16(result.year)
        .ReadInt8(result.month)
        .ReadInt8(result.day);
    OxTokenReader(FractionPattern, trimmed.Mid(blank + 1))
        .ReadInt8(result.hour)
        .ReadInt8(result.minute)
        .ReadInt8(result.second)
        .ReadInt32(result.microseconds);
    return result;
}

int OxDateTime::GetDayOfYear() const
{
    static constexpr int DaysBefore[] = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334};
    int leapDay = IsLeapYear(year) && month > 2 ? 1 : 0;
    return day + DaysBefore[std::clamp<int>(month, 1, 12) - 1] + leapDay - 1;
}

int64_t OxDateTime::ToSeconds() const
{
    int past = year - 1;
    int64_t days = GetDayOfYear() + 365 * past + past / 400 + past / 4 - past / 100;
    return days * 86400 + hour * 3600 + minute * 60 + second;
}

OxString OxDateTime::ToDateString() const
{
    return OxFormat(DatePattern).Arg(year).Arg(month).Arg(day);
}

OxString OxDateTime::ToTimeString(bool withFraction) const
{
    return OxFormat(withFraction ? FractionPattern : TimePattern)
        .Arg(hour)
        .Arg(minute)
        .Arg(second)
        .Arg(microseconds);
}

OxString OxDateTime::ToString() const
{
    return ToDateString() + " " + ToTimeString();
}
