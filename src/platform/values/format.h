#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace values {

/// An argument of Format. A std::string must outlive the call.
using Argument = std::variant<int64_t, float, double, std::string_view>;

/// Replaces the placeholders of a pattern: "{0}", "{1:00}", "{0:f2}", "{0:0.0}", "{0:p0}" or "{0:X2}"; "{{" is a brace. Patterns
/// come from tables and servers, so a missing argument or an unknown format throws.
std::string Format(std::string_view pattern, std::span<const Argument> arguments);
std::string Format(std::string_view pattern, std::initializer_list<Argument> arguments);
/// Replaces the letters "\\n", which tables contain, by line breaks.
std::string WithBreaks(std::string text);
/// Formats one argument by a format such as "f1", "0.00" or "D2". An empty format gives the plain text.
std::string Formatted(const Argument& value, std::string_view form);

}
