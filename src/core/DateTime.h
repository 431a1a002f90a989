#pragma once

#include "core/String.h"

// Wall-clock date and time; its fields are never checked. Its text is "2013-06-17 09:05:00".
struct OxDateTime {
    uint8_t hour = 0, minute = 0, second = 0;
    int32_t microseconds = 0;
    int16_t year = 1980;
    uint8_t month = 1, day = 1;

    static OxDateTime Now(); // local
    static OxDateTime NowUTC();
    static OxDateTime Parse(const OxString& text); // a fraction of the second may follow

    bool operator==(const OxDateTime&) const = default;
    int GetDayOfYear() const;  // the first day is 0
    int64_t ToSeconds() const; // since the start of year 1
    int64_t ToMicroseconds() const { return ToSeconds() * 1000000 + microseconds; }

    OxString ToDateString() const;
    OxString ToTimeString(bool withFraction = false) const; // the fraction as a plain number of microseconds
    OxString ToString() const;
};
