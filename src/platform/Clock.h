#pragma once

#include <cstdint>

namespace platform {

struct CalendarTime {
    int year, month, day; // month and day from 1
    int hour, minute, second, millisecond;
};

uint64_t GetMilliseconds(); // since some moment in the past; never jumps
CalendarTime GetLocalTime();
CalendarTime GetUTCTime();

} // namespace platform
