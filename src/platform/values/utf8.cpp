#include "platform/values/utf8.h"

#include <algorithm>
#include <array>

namespace values {

namespace {

/// The bytes of a character by its first one, or 0 when no character begins so.
size_t SizeOf(uint8_t first) { return first < 0x80 ? 1 : first < 0xC2 ? 0 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : first < 0xF5 ? 4 : 0; }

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

bool IsVisible(std::string_view utf8)
{
    struct Range {
        char32_t first, last;
    };
    constexpr std::array unseen { Range { 0, 0x1F }, Range { 0x7F, 0x9F }, Range { 0xAD, 0xAD }, Range { 0x34F, 0x34F },
        Range { 0x61C, 0x61C }, Range { 0x115F, 0x1160 }, Range { 0x17B4, 0x17B5 }, Range { 0x180B, 0x180F }, Range { 0x200B, 0x200F },
        Range { 0x2028, 0x202E }, Range { 0x2060, 0x206F }, Range { 0x3164, 0x3164 }, Range { 0xFE00, 0xFE0F }, Range { 0xFEFF, 0xFEFF },
        Range { 0xFFA0, 0xFFA0 }, Range { 0xFFF0, 0xFFFB }, Range { 0xE0000, 0xE0FFF } };
    while (!utf8.empty()) {
        const auto code = NextCharacter(utf8);
        if (!code || std::ranges::any_of(unseen, [&](const Range& range) { return *code >= range.first && *code <= range.last; }))
            return false;
    }
    return true;
}

}
