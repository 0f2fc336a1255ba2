#include "platform/values/lists.h"

#include "platform/values/numbers.h"

#include <fmt/format.h>

namespace values {

namespace {

/// Calls `use` with each entry, including empty ones, until it returns false.
template <class Use>
void Walk(std::string_view text, char separator, Use&& use)
{
    for (size_t begin = 0;;) {
        const size_t end = text.find(separator, begin);
        if (!use(text.substr(begin, end - begin)) || end == text.npos)
            return;
        begin = end + 1;
    }
}

/// Returns the entry with this index, or an empty text if the list is too short.
std::string_view Pick(std::string_view text, size_t index, char separator, bool skipEmpty)
{
    std::string_view found;
    Walk(text, separator, [&](std::string_view entry) {
        if ((skipEmpty && entry.empty()) || index-- > 0)
            return true;
        found = entry;
        return false;
    });
    return found;
}

/// Returns the length of a character in bytes and in UTF-16 units, from its first byte.
std::pair<size_t, size_t> Width(char first)
{
    const auto byte = static_cast<unsigned char>(first);
    return byte < 0xC0 ? std::pair(1, 1) : byte < 0xE0 ? std::pair(2, 1) : byte < 0xF0 ? std::pair(3, 1) : std::pair(4, 2);
}

}

std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    Walk(text, separator, [&](std::string_view entry) {
        if (!entry.empty())
            parts.emplace_back(entry);
        return true;
    });
    return parts;
}

/// Returns all entries of a list, including empty ones.
std::vector<std::string> SplitAll(std::string_view text, char separator)
{
    std::vector<std::string> parts;
    Walk(text, separator, [&](std::string_view entry) { return parts.emplace_back(entry), true; });
    return parts;
}

std::vector<int32_t> Numbers(std::string_view text, char separator)
{
    std::vector<int32_t> numbers;
    Walk(text, separator, [&](std::string_view entry) {
        if (!entry.empty())
            numbers.push_back(ParseInt(entry));
        return true;
    });
    return numbers;
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator)
{
    return fmt::format("{}", fmt::join(parts, separator));
}

std::string Zeros(size_t count) { return Join(std::vector(count, 0)); }

std::string_view Entry(std::string_view text, size_t index, char separator) { return Pick(text, index, separator, /*skipEmpty=*/true); }
std::string_view EntryOfAll(std::string_view text, size_t index, char separator)
{
    return Pick(text, index, separator, /*skipEmpty=*/false);
}

bool NamesId(std::string_view text, int64_t id)
{
    const auto isDigit = [&](size_t at) { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
    const std::string wanted = std::to_string(id);
    for (size_t at = text.find(wanted); at != text.npos; at = text.find(wanted, at + 1)) {
        if (!isDigit(at - 1) && !isDigit(at + wanted.size())) // if `at` is 0, at - 1 is a huge number, for which isDigit returns false
            return true;
    }
    return false;
}

size_t Utf16Length(std::string_view utf8)
{
    size_t length = 0;
    for (size_t i = 0; i < utf8.size(); i += Width(utf8[i]).first)
        length += Width(utf8[i]).second;
    return length;
}

std::string_view Utf16Prefix(std::string_view utf8, size_t length)
{
    size_t end = 0;
    while (end < utf8.size() && Width(utf8[end]).second <= length) {
        length -= Width(utf8[end]).second;
        end += Width(utf8[end]).first;
    }
    return utf8.substr(0, end);
}

}
