#define PCRE2_CODE_UNIT_WIDTH 8
#include "platform/regex/regex.h"

#include <fmt/format.h>
#include <pcre2.h>

#include <array>
#include <stdexcept>

namespace regex {

namespace {

/// Returns PCRE's description of an error.
std::string Cause(int error)
{
    std::array<PCRE2_UCHAR, 256> text {};
    pcre2_get_error_message(error, text.data(), text.size());
    return reinterpret_cast<const char*>(text.data());
}

/// Returns a match with its groups. `places` contains the begin and the end of each.
Match MatchAt(std::string_view text, const PCRE2_SIZE* places, uint32_t count)
{
    const auto part = [&](uint32_t i) {
        return places[2 * i] == PCRE2_UNSET ? std::string_view() : text.substr(places[2 * i], places[2 * i + 1] - places[2 * i]);
    };
    Match match { part(0), {} };
    for (uint32_t i = 1; i < count; ++i)
        match.groups.push_back(part(i));
    return match;
}

/// Returns the position of the next UTF-8 character. After an empty match the search continues there; otherwise it would find the same
/// match again.
size_t Next(std::string_view text, size_t at)
{
    for (++at; at < text.size() && (text[at] & 0xC0) == 0x80;)
        ++at;
    return at;
}

}

Pattern::Pattern(std::string_view expression)
{
    int error = 0;
    PCRE2_SIZE place = 0;
    pcre2_code* code = pcre2_compile(reinterpret_cast<PCRE2_SPTR>(expression.data()), expression.size(),
        PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF, &error, &place, nullptr);
    if (!code)
        throw std::runtime_error(fmt::format("{} at letter {} of the expression {}", Cause(error), place, expression));
    pcre2_jit_compile(code, PCRE2_JIT_COMPLETE); // only makes matching faster, so its result is ignored
    code_ = std::shared_ptr<void>(code, [](void* old) { pcre2_code_free(static_cast<pcre2_code*>(old)); });
}

std::optional<Match> Pattern::Find(std::string_view text, size_t from) const
{
    const auto* code = static_cast<const pcre2_code*>(code_.get());
    const std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> found(
        pcre2_match_data_create_from_pattern(code, nullptr), &pcre2_match_data_free);
    const int count = pcre2_match(code, reinterpret_cast<PCRE2_SPTR>(text.data()), text.size(), from, 0, found.get(), nullptr);
    if (count == PCRE2_ERROR_NOMATCH)
        return std::nullopt;
    if (count < 0)
        throw std::runtime_error(fmt::format("searching stopped: {}", Cause(count)));
    return MatchAt(text, pcre2_get_ovector_pointer(found.get()), pcre2_get_ovector_count(found.get()));
}

std::vector<Match> Pattern::FindAll(std::string_view text) const
{
    std::vector<Match> all;
    for (size_t from = 0; from <= text.size();) {
        auto match = Find(text, from);
        if (!match)
            break;
        const size_t at = match->text.data() - text.data();
        from = match->text.empty() ? Next(text, at) : at + match->text.size();
        all.push_back(std::move(*match));
    }
    return all;
}

std::string Pattern::Replace(std::string_view text, const std::function<std::string(const Match&)>& with) const
{
    std::string result;
    size_t done = 0;
    for (const Match& match : FindAll(text)) {
        const size_t at = match.text.data() - text.data();
        result.append(text, done, at - done).append(with(match));
        done = at + match.text.size();
    }
    return result.append(text, done);
}

std::string Pattern::Replace(std::string_view text, std::string_view with) const
{
    return Replace(text, [&](const Match&) { return std::string(with); });
}

}
