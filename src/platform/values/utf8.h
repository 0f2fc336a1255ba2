#pragma once

#include <optional>
#include <string>
#include <string_view>

/// Checks and conversions of UTF-8 texts from players, servers and other programs.
namespace values {

/// Removes the first character from the text and returns it. If it is malformed, removes one byte and returns null.
std::optional<char32_t> NextCharacter(std::string_view& utf8);
bool IsUtf8(std::string_view text);
/// Returns whether servers accept this text from players: it must be well-formed and contain no control characters except line ends and
/// tabs.
bool IsText(std::string_view utf8);
/// Returns the text without malformed characters.
std::string WholeCharacters(std::string_view text);
/// Returns the text in a form that is safe for logs and terminals: control characters are escaped, and all lines but the first are
/// indented, so that they can't be taken for lines of the log.
std::string Harmless(std::string_view text);
/// Returns the text without white space at both ends, including the wide blanks of Chinese keyboards.
std::string_view Trimmed(std::string_view text);
/// Returns the text with the letters A to Z in lower case. All other characters stay as they are.
std::string Lower(std::string_view text);
/// Replaces these ASCII signs by their wide forms, such as "," by "，". Then the text can be stored in a list with these separators, and
/// still looks as its player has written it. Removing the signs could turn a name into that of another player.
std::string Widened(std::string_view text, std::string_view signs);
/// Returns whether the text is a single line of visible characters, without control characters or marks of the writing direction.
bool IsVisible(std::string_view utf8);
/// Returns whether the text has Chinese or other characters that only input methods write. In a password, players don't see them: they have
/// typed Latin letters, and may get other characters for the same ones the next time.
bool IsComposed(std::string_view utf8);

}
