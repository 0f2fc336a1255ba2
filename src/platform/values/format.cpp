#include "platform/values/format.h"

#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>
#include <type_traits>

namespace values {

namespace {

bool IsOneOf(char letter, char small) { return std::tolower(static_cast<unsigned char>(letter)) == small; }

double NumberOf(const Argument& value)
{
    return std::visit(
        [](auto held) -> double {
            if constexpr (std::is_same_v<decltype(held), std::string_view>)
                throw std::invalid_argument(fmt::format("'{}' is no number", held));
            else
                return static_cast<double>(held);
        },
        value);
}

std::string WithDecimals(const Argument& value, int decimals)
{
    const float* narrow = std::get_if<float>(&value);
    return narrow ? Fixed(*narrow, decimals) : Fixed(NumberOf(value), decimals);
}

/// Formats a number by a pattern such as "00", "0.00" or "0.##". Each "0" stands for a digit that is always written, each "#" for a decimal
/// that is left out if it is 0.
std::string Patterned(const Argument& value, std::string_view form)
{
    const size_t point = std::min(form.find('.'), form.size());
    const std::string_view before = form.substr(0, point), behind = form.substr(std::min(point + 1, form.size()));
    std::string text = WithDecimals(value, static_cast<int>(behind.size()));
    for (size_t spare = behind.size() - std::min(behind.find('#'), behind.size()); spare > 0 && text.ends_with('0'); --spare)
        text.pop_back();
    if (text.ends_with('.'))
        text.pop_back();
    const size_t sign = text.starts_with('-');
    const size_t digits = std::min(text.find('.'), text.size()) - sign;
    const size_t wanted = std::count(before.begin(), before.end(), '0');
    return text.insert(sign, digits < wanted ? wanted - digits : 0, '0');
}

/// Returns the text for a placeholder such as "0" or "1:0.0", which is given without its braces.
std::string Filled(std::string_view place, std::span<const Argument> arguments)
{
    const size_t colon = std::min(place.find(':'), place.size());
    const int32_t index = ParseInt(place.substr(0, colon));
    if (index < 0 || static_cast<size_t>(index) >= arguments.size())
        throw std::out_of_range(fmt::format("nothing to put into {{{}}}", place));
    return Formatted(arguments[index], place.substr(std::min(colon + 1, place.size())));
}

}

std::string Formatted(const Argument& value, std::string_view form)
{
    if (const auto* text = std::get_if<std::string_view>(&value); text || form.empty()) {
        if (text)
            return std::string(*text);
        if (const auto* whole = std::get_if<int64_t>(&value))
            return std::to_string(*whole);
        const auto* narrow = std::get_if<float>(&value);
        return narrow ? Shown(*narrow) : Shown(std::get<double>(value));
    }
    if (form.find_first_not_of("0#.") == form.npos)
        return Patterned(value, form);
    // Without a number behind the letter, "d" and "x" write at least one digit, and "f" and "p" two decimals.
    const int digits = form.size() > 1 ? ParseInt(form.substr(1)) : IsOneOf(form[0], 'd') || IsOneOf(form[0], 'x') ? 1 : 2;
    if (IsOneOf(form[0], 'f'))
        return WithDecimals(value, digits);
    if (IsOneOf(form[0], 'p'))
        return Percent(static_cast<float>(NumberOf(value)), digits);
    if (IsOneOf(form[0], 'd'))
        return fmt::format("{:0{}}", std::get<int64_t>(value), digits);
    if (IsOneOf(form[0], 'x'))
        return fmt::format(fmt::runtime(form[0] == 'x' ? "{:0{}x}" : "{:0{}X}"), std::get<int64_t>(value), digits);
    throw std::invalid_argument(fmt::format("unknown number form '{}'", form));
}

std::string Format(std::string_view pattern, std::span<const Argument> arguments)
{
    std::string made;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        const bool twice = i + 1 < pattern.size() && pattern[i + 1] == c;
        if ((c != '{' && c != '}') || twice) {
            made += c;
            i += (c == '{' || c == '}');
            continue;
        }
        const size_t end = c == '{' ? pattern.find('}', i) : pattern.npos;
        if (end == pattern.npos)
            throw std::invalid_argument(fmt::format("a single brace in '{}'", pattern));
        made += Filled(pattern.substr(i + 1, end - i - 1), arguments);
        i = end;
    }
    return made;
}

std::string Format(std::string_view pattern, std::initializer_list<Argument> arguments)
{
    return Format(pattern, std::span(arguments.begin(), arguments.size()));
}

std::string WithBreaks(std::string text)
{
    for (size_t at = text.find("\\n"); at != text.npos; at = text.find("\\n", at + 1))
        text.replace(at, 2, "\n");
    return text;
}

}
