#pragma once

#include <charconv>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>

namespace values {

// Converts a text to a number. The whole text must be a number, optionally with a sign and surrounding blanks. Anything else throws.
int32_t ParseInt(std::string_view text);
int64_t ParseLong(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
bool ParseBool(std::string_view text); // true or false, in any case of letters

/// Returns the number if the text is one and nothing else: no blanks, and no sign but "-".
template <class Number>
std::optional<Number> FindNumber(std::string_view text)
{
    Number number {};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && end == text.data() + text.size() ? std::optional(number) : std::nullopt;
}

/// Truncates a number toward zero and clamps it to the limits of the type. NaN becomes 0.
template <class Whole = int32_t>
constexpr Whole ToWhole(double number)
{
    if (number != number)
        return 0;
    if (number >= static_cast<double>(std::numeric_limits<Whole>::max()))
        return std::numeric_limits<Whole>::max();
    if (number <= static_cast<double>(std::numeric_limits<Whole>::min()))
        return std::numeric_limits<Whole>::min();
    return static_cast<Whole>(number);
}

/// Formats a number for players: 120, 0.05, or 0.3 instead of 0.300000012. Never uses an exponent.
std::string Shown(float number);
std::string Shown(double number);

/// Formats a number with a fixed number of decimals. Halves are rounded away from zero, judged by the number's shortest decimal
/// form.
std::string Fixed(float number, int decimals);
std::string Fixed(double number, int decimals);

/// Formats a number as a percentage: "15%" for 0.15.
std::string Percent(float number, int decimals = 0);

}
