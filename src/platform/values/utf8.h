#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Checks of UTF-8 texts that come from elsewhere.
namespace values {

/// Removes the first character from the text and returns it. Returns null for a malformed one, and removes one byte of it.
std::optional<char32_t> NextCharacter(std::string_view& utf8);
bool IsUtf8(std::string_view text);
/// Returns whether this is a text that servers take from anybody: well formed, and without control characters but line ends and tabs.
bool IsText(std::string_view utf8);
/// Returns the text without malformed characters.
std::string WholeCharacters(std::string_view text);
/// Returns the text as a log or a terminal may have it: control characters are written out, and only its first line begins at the margin.
std::string Harmless(std::string_view text);
/// Returns the text without white space at both ends, also the wide one of Chinese keyboards.
std::string_view Trimmed(std::string_view text);
/// Returns the text with these ASCII signs in their wide forms, such as "，" for ",". It can then stand in a list that they separate, and
/// still looks as its player wrote it: a name that lost them could be somebody else's.
std::string Widened(std::string_view text, std::string_view signs);
/// Returns whether the text is one line of characters that have a width: no line breaks, controls, or marks of another direction.
bool IsVisible(std::string_view utf8);

}
