#pragma once

#include <compare>
#include <cstdint>

/// A date and time as a clock on the wall shows it, without a time zone.
struct DateTime {
    int32_t year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;

    /// From, and back to, the seconds since the beginning of 1970 on the same wall.
    static DateTime FromSeconds(int64_t seconds);
    int64_t Seconds() const;

    /// 0 is Sunday.
    int32_t DayOfWeek() const;
    bool IsSameDay(const DateTime& other) const { return year == other.year && month == other.month && day == other.day; }
    auto operator<=>(const DateTime&) const = default;

    // By the device's clock and time zone. What belongs to the game goes by the server's: see Func::GetTime.
    static DateTime FromStamp(int64_t stamp);
    int64_t Stamp() const;
};
