#pragma once

#include <string>
#include <string_view>
#include <vector>

/// Texts that hold a list, such as "1,2,3".
namespace values {

/// Empty entries are dropped.
std::vector<std::string> Split(std::string_view text, char separator = ',');
/// Empty entries stay; an empty text has one.
std::vector<std::string> SplitAll(std::string_view text, char separator = ',');
/// Split, each entry read as a whole number.
std::vector<int32_t> Numbers(std::string_view text, char separator = ',');
std::string Join(const std::vector<std::string>& parts, std::string_view separator = ",");

/// Entry `index` without making the others; the empty text where the list is too short. Empty entries are dropped.
std::string_view Entry(std::string_view text, size_t index, char separator = ',');
/// As Entry, but empty entries count.
std::string_view EntryOfAll(std::string_view text, size_t index, char separator = ',');

/// Whether that id stands in a text of ids, whatever separates them: 12 does not stand in "112".
bool NamesId(std::string_view text, int64_t id);

/// The length that servers and old clients count: characters beyond U+FFFF are two.
size_t Utf16Length(std::string_view utf8);
/// The first characters, up to that length. Never half a character.
std::string_view Utf16Prefix(std::string_view utf8, size_t length);

}
