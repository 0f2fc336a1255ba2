#pragma once

#include <fmt/ranges.h>

#include <concepts>
#include <string>
#include <string_view>
#include <vector>

/// Functions for texts that contain a list, such as "1,2,3".
namespace values {

/// Splits a text and drops empty entries.
std::vector<std::string> Split(std::string_view text, char separator = ',');
/// Splits a text and keeps empty entries. An empty text gives one empty entry.
std::vector<std::string> SplitAll(std::string_view text, char separator = ',');
/// Splits a text like Split and converts each entry to an integer.
std::vector<int32_t> Numbers(std::string_view text, char separator = ',');
std::string Join(const std::vector<std::string>& parts, std::string_view separator = ",");
/// Joins other parts, such as numbers.
template <class List>
    requires(!std::convertible_to<const List&, std::string_view>) // a text isn't a list of letters
std::string Join(const List& parts, std::string_view separator = ",")
{
    return fmt::format("{}", fmt::join(parts, separator));
}
/// Returns a list of zeros, with which many records begin.
std::string Zeros(size_t count);

/// Returns one entry without creating the others, or an empty text if the list is too short. Empty entries don't count.
std::string_view Entry(std::string_view text, size_t index, char separator = ',');
/// Like Entry, but empty entries count.
std::string_view EntryOfAll(std::string_view text, size_t index, char separator = ',');

/// Returns whether a text contains this id, with any separators. "112" doesn't contain 12.
bool NamesId(std::string_view text, int64_t id);

/// Returns the length in UTF-16 units, as servers and old clients count it: characters beyond U+FFFF count as two.
size_t Utf16Length(std::string_view utf8);
/// Returns the longest prefix of at most `length` UTF-16 units. It never cuts a character.
std::string_view Utf16Prefix(std::string_view utf8, size_t length);

}
