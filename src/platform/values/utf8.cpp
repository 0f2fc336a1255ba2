#include "platform/values/utf8.h"

#include "platform/regex/regex.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

namespace values {

namespace {

/// Returns the length of a character in bytes from its first byte, or 0 if no character begins with this byte.
size_t SizeOf(uint8_t first) { return first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0; }

/// Returns whether a code is a valid character that needs `size` bytes and not fewer.
bool IsCharacter(char32_t code, size_t size)
{
    constexpr std::array<char32_t, 5> least { 0, 0, 0x80, 0x800, 0x10000 };
    return code >= least[size] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
}

}

std::optional<char32_t> NextCharacter(std::string_view& utf8)
{
    const auto first = static_cast<uint8_t>(utf8.front());
    const size_t size = SizeOf(first);
    char32_t code = size < 2 ? first : first & (0x7F >> size);
    bool isWhole = size > 0 && size <= utf8.size();
    for (size_t i = 1; isWhole && i < size; ++i) {
        const auto next = static_cast<uint8_t>(utf8[i]);
        isWhole = (next & 0xC0) == 0x80;
        code = code << 6 | (next & 0x3F);
    }
    isWhole = isWhole && IsCharacter(code, size);
    utf8.remove_prefix(isWhole ? size : 1);
    return isWhole ? std::optional(code) : std::nullopt;
}

bool IsUtf8(std::string_view text)
{
    while (!text.empty())
        if (!NextCharacter(text))
            return false;
    return true;
}

bool IsComposed(std::string_view text)
{
    constexpr char32_t firstComposed = 0x2E80;
    while (!text.empty())
        if (NextCharacter(text).value_or(0) >= firstComposed)
            return true;
    return false;
}

bool IsText(std::string_view text)
{
    while (!text.empty()) {
        const auto code = NextCharacter(text);
        const bool isControl = code && (*code < 0x20 || (*code >= 0x7F && *code < 0xA0));
        if (!code || (isControl && *code != '\n' && *code != '\r' && *code != '\t'))
            return false;
    }
    return true;
}

std::string WholeCharacters(std::string_view text)
{
    std::string whole;
    while (!text.empty()) {
        const std::string_view rest = text;
        if (NextCharacter(text))
            whole += rest.substr(0, rest.size() - text.size());
    }
    return whole;
}

std::string Harmless(std::string_view text)
{
    std::string harmless;
    while (!text.empty()) {
        const std::string_view rest = text;
        const auto code = NextCharacter(text);
        if (code == '\n')
            harmless += "\n    ";
        else if (!code || (*code < 0x20 && *code != '\t') || (*code >= 0x7F && *code < 0xA0))
            harmless += fmt::format("\\x{:02x}", code ? uint32_t(*code) : uint8_t(rest.front()));
        else
            harmless += rest.substr(0, rest.size() - text.size());
    }
    return harmless;
}

std::string_view Trimmed(std::string_view text)
{
    constexpr std::array<std::string_view, 6> blanks { " ", "\t", "\r", "\n", "\u00A0", "\u3000" };
    for (bool isBlank = true; isBlank;) {
        isBlank = false;
        for (const std::string_view blank : blanks) {
            const bool begins = text.starts_with(blank), ends = text.ends_with(blank);
            text.remove_prefix(begins ? blank.size() : 0);
            text.remove_suffix(ends && text.size() >= blank.size() ? blank.size() : 0);
            isBlank = isBlank || begins || ends;
        }
    }
    return text;
}

std::string Lower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(
        lower, lower.begin(), [](char letter) { return letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter; });
    return lower;
}

std::string Widened(std::string_view text, std::string_view signs)
{
    std::string wide;
    for (const char letter : text) {
        if (letter > ' ' && signs.find(letter) != signs.npos) {
            const auto code = static_cast<uint32_t>(letter) - '!' + 0xFF01; // "！", with which the wide forms begin
            wide += { static_cast<char>(0xE0 | code >> 12), static_cast<char>(0x80 | (code >> 6 & 0x3F)),
                static_cast<char>(0x80 | (code & 0x3F)) };
        } else {
            wide += letter;
        }
    }
    return wide;
}

bool IsVisible(std::string_view utf8)
{
    // control characters, marks of the writing direction, line ends, and all characters that are normally invisible
    static const regex::Pattern unseen(R"([\p{Cc}\p{Cf}\p{Zl}\p{Zp}\p{Default_Ignorable_Code_Point}])");
    return IsUtf8(utf8) && !unseen.In(utf8);
}

}
