#pragma once

#include <compare>
#include <cstdint>

/// A date and time without a time zone, as a wall clock shows it.
struct DateTime {
    int32_t year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;

    /// Convert from and to seconds since the beginning of 1970, without regard to time zones.
    static DateTime FromSeconds(int64_t seconds);
    int64_t Seconds() const;

    /// Returns 0 for Sunday, up to 6 for Saturday.
    int32_t DayOfWeek() const;
    bool IsSameDay(const DateTime& other) const { return year == other.year && month == other.month && day == other.day; }
    auto operator<=>(const DateTime&) const = default;

    // Convert from and to a Unix timestamp, using the device's time zone. Times in the game must be in the server's zone instead: see
    // Func::GetTime.
    static DateTime FromStamp(int64_t stamp);
    int64_t Stamp() const;
};
