#include "core/datetime.h"

#include <ctime>
#include <stdexcept>

namespace {

/// Converts the result of a C library function. It is null if the year is too large for a calendar.
DateTime FromParts(const std::tm* known)
{
    if (!known)
        throw std::out_of_range("a time beyond all calendars");
    const std::tm& parts = *known;
    return { parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec };
}

/// Returns the date and time in the form that the C library uses.
std::tm PartsOf(const DateTime& time)
{
    std::tm parts {};
    parts.tm_year = time.year - 1900;
    parts.tm_mon = time.month - 1;
    parts.tm_mday = time.day;
    parts.tm_hour = time.hour;
    parts.tm_min = time.minute;
    parts.tm_sec = time.second;
    parts.tm_isdst = -1; // the time zone's rules decide on daylight saving time
    return parts;
}

}

DateTime DateTime::FromSeconds(int64_t seconds)
{
    const std::time_t time = seconds;
    std::tm parts {};
    return FromParts(gmtime_r(&time, &parts));
}

int64_t DateTime::Seconds() const
{
    std::tm parts = PartsOf(*this);
    return timegm(&parts);
}

int32_t DateTime::DayOfWeek() const
{
    std::tm parts = PartsOf(*this);
    timegm(&parts);
    return parts.tm_wday;
}

DateTime DateTime::FromStamp(int64_t stamp)
{
    const std::time_t time = stamp;
    std::tm parts {};
    return FromParts(localtime_r(&time, &parts));
}

int64_t DateTime::Stamp() const
{
    std::tm parts = PartsOf(*this);
    return mktime(&parts);
}
