#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace values {

namespace {

std::string_view Trimmed(std::string_view text)
{
    constexpr std::string_view blanks = " \t\r\n";
    const size_t begin = text.find_first_not_of(blanks);
    return begin == text.npos ? "" : text.substr(begin, text.find_last_not_of(blanks) + 1 - begin);
}

template <class Number>
Number Parse(std::string_view text)
{
    std::string_view digits = Trimmed(text);
    if (digits.starts_with('+') && !digits.starts_with("+-"))
        digits.remove_prefix(1);
    Number number {};
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error == std::errc::result_out_of_range)
        throw std::out_of_range(fmt::format("{} does not fit", digits));
    if (error != std::errc() || end != digits.data() + digits.size())
        throw std::invalid_argument(fmt::format("'{}' is no number", text));
    return number;
}

/// The decimal digits of a number, as many as are reliable: 7 for a float, 15 for a double. So 0.1f gives 0.1.
struct Decimal {
    Decimal(double number, int precision)
        : negative(number < 0)
    {
        const std::string written = fmt::format("{:.{}e}", std::abs(number), precision - 1); // such as 1.234560e+02
        const size_t exponent = written.find('e');
        digits = written.substr(0, 1) + (precision > 1 ? written.substr(2, exponent - 2) : "");
        whole = std::stoi(written.substr(exponent + 1)) + 1;
    }

    /// Returns the number rounded to so many decimals. Halves are rounded away from zero.
    std::string Fixed(int decimals) const
    {
        // begins with the first digit after the point, or earlier
        std::string kept = whole < 0 ? std::string(-whole, '0') + digits : digits;
        const size_t wanted = std::max(whole, 0) + decimals;
        const bool up = kept.size() > wanted && kept[wanted] >= '5';
        kept.resize(wanted, '0');
        std::string text = "0" + kept;
        for (size_t i = text.size(); up && ++text[--i] > '9';)
            text[i] = '0';
        text.erase(0, std::min(text.find_first_not_of('0'), text.size() - decimals - 1));
        if (decimals > 0)
            text.insert(text.size() - decimals, ".");
        return negative && text.find_first_not_of("0.") != text.npos ? "-" + text : text;
    }

    bool negative;
    std::string digits;
    int whole; // number of digits before the point; if negative, number of zeros after it
};

/// Formats a number with this many decimals. `precision` is how many of its digits are reliable.
std::string FixedText(double number, int precision, int decimals)
{
    if (!std::isfinite(number))
        return std::isnan(number) ? "NaN" : number > 0 ? "∞" : "-∞";
    if (std::abs(number) < 1e15 && number == std::trunc(number)) // whole numbers keep all of their digits
        return fmt::format("{}{}{}", static_cast<int64_t>(number), decimals > 0 ? "." : "", std::string(decimals, '0'));
    return Decimal(number, precision).Fixed(decimals);
}

/// Formats a number with as many decimals as it needs.
std::string ShownText(double number, int precision)
{
    if (!std::isfinite(number) || number == std::trunc(number))
        return FixedText(number, precision, 0);
    const Decimal decimal(number, precision);
    std::string text = decimal.Fixed(std::max(0, precision - decimal.whole));
    if (text.find('.') != text.npos)
        text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.'))
        text.pop_back();
    return text;
}

}

int32_t ParseInt(std::string_view text) { return Parse<int32_t>(text); }
int64_t ParseLong(std::string_view text) { return Parse<int64_t>(text); }
float ParseFloat(std::string_view text) { return Parse<float>(text); }
double ParseDouble(std::string_view text) { return Parse<double>(text); }

bool ParseBool(std::string_view text)
{
    std::string word(Trimmed(text));
    for (char& c : word)
        c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 'a' - 'A') : c;
    if (word != "true" && word != "false")
        throw std::invalid_argument(fmt::format("'{}' is neither true nor false", text));
    return word == "true";
}

std::string Shown(float number) { return ShownText(number, 7); }
std::string Shown(double number) { return ShownText(number, 15); }
std::string Fixed(float number, int decimals) { return FixedText(number, 7, decimals); }
std::string Fixed(double number, int decimals) { return FixedText(number, 15, decimals); }
std::string Percent(float number, int decimals) { return Fixed(number * 100, decimals) + "%"; }

}
