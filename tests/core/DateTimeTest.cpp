/*
 * Checks that dates survive being written and parsed, and that day and second counts follow the
 * Gregorian calendar.
 */
#include "core/DateTime.h"
#include "core/Object.h"

#include <gtest/gtest.h>

TEST(DateTime, ReadsItsOwnText)
{
    EXPECT_TRUE(OxDateTime().ToString() == "1980-01-01 00:00:00");
    OxDateTime now = OxDateTime::Now();
    EXPECT_TRUE(OxDateTime::Parse(now.ToDateString() + " " + now.ToTimeString(true)) == now);
    OxDateTime time = OxDateTime::Parse("  2013-06-17 09:05:00.250000  ");
    EXPECT_TRUE(time.ToString() == "2013-06-17 09:05:00");
    EXPECT_EQ(time.microseconds, 250000);
    // A month that can't be read becomes 0 and takes the day with it, which falls back to 1; the
    // missing seconds are 0.
    EXPECT_TRUE(OxDateTime::Parse("2013-xx-17 10:00").ToString() == "2013-00-01 10:00:00");
    EXPECT_THROW(OxDateTime::Parse("2013-06-17"), OxException);
}

TEST(DateTime, CountsDaysAndSeconds)
{
    auto parse = [](const char* date) { return OxDateTime::Parse(date + OxString(" 00:00:00")); };
    EXPECT_EQ(parse("2013-12-31").GetDayOfYear(), 364);
    EXPECT_EQ(parse("2012-12-31").GetDayOfYear(), 365);
    // Days count from 0. 1900 is no leap year but 2000 is, because a century must be divisible by
    // 400.
    EXPECT_EQ(parse("1900-12-31").GetDayOfYear(), 364);
    EXPECT_EQ(parse("2000-12-31").GetDayOfYear(), 365);
    EXPECT_EQ(parse("0001-01-01").ToSeconds(), 0);
    // 730119 days lead from 0001-01-01 to 2000-01-01, and January and February of that leap year
    // add 31 + 29 = 60.
    EXPECT_EQ(parse("2000-03-01").ToSeconds(), 86400LL * (730119 + 60));
    OxDateTime unixEpoch = parse("1970-01-01");
    EXPECT_NEAR(double(OxDateTime::NowUTC().ToSeconds() - unixEpoch.ToSeconds()), double(time(nullptr)), 2);
}
