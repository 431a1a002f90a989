/*
 * Reads the system's clocks: the monotonic one for measuring spans, the real-time one for calendar
 * time, where local time and UTC differ only in the conversion function handed to a shared helper.
 */
#include "platform/Clock.h"

#include <ctime>

namespace platform {

namespace {

CalendarTime GetCalendarTime(tm* (*convert)(const time_t*, tm*))
{
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    tm parts = {};
    convert(&now.tv_sec, &parts);
    // tm counts years from 1900 and months from 0, so 125 and 0 become 2025 and 1.
    return {parts.tm_year + 1900,
            parts.tm_mon + 1,
            parts.tm_mday,
            parts.tm_hour,
            parts.tm_min,
            parts.tm_sec,
            (int)(now.tv_nsec / 1000000)};
}

} // namespace

uint64_t GetMilliseconds()
{
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    return (uint64_t)now.tv_sec * 1000 + now.tv_nsec / 1000000;
}

CalendarTime GetLocalTime()
{
    return GetCalendarTime(localtime_r);
}

CalendarTime GetUTCTime()
{
    return GetCalendarTime(gmtime_r);
}

} // namespace platform
