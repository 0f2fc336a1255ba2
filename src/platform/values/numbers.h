#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

namespace values {

// The whole text must be the number; blanks around it and a sign are allowed. Anything else throws.
int32_t ParseInt(std::string_view text);
int64_t ParseLong(std::string_view text);
float ParseFloat(std::string_view text);
double ParseDouble(std::string_view text);
bool ParseBool(std::string_view text); // true or false, in any case of letters

/// Toward zero, held inside the type's limits; what is no number is 0.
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

/// As players read it: 120, 0.05, 0.3 and not 0.300000012. Never with an exponent.
std::string Shown(float number);
std::string Shown(double number);

/// A fixed number of decimals. What lies in the middle goes away from zero, judged by the number as it is shown.
std::string Fixed(float number, int decimals);
std::string Fixed(double number, int decimals);

/// "15%" for 0.15.
std::string Percent(float number, int decimals = 0);

}
