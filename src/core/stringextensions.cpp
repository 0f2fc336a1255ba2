#include "core/stringextensions.h"

namespace {

/// Replaces each `what` in the text by `with`.
void ReplaceAll(std::string& text, std::string_view what, std::string_view with)
{
    for (size_t at = 0; (at = text.find(what, at)) != text.npos; at += with.size())
        text.replace(at, what.size(), with);
}

}

std::string StringExtensions::ToString(const std::vector<int32_t>& numbers, std::string_view key) { return values::Join(numbers, key); }

std::string StringExtensions::GetPathFileName(std::string_view path)
{
    const size_t slash = path.rfind('/');
    return std::string(slash == path.npos ? path : path.substr(slash));
}

std::string StringExtensions::ChangeEnter(std::string text)
{
    ReplaceAll(text, "\\n", "\n");
    return text;
}

std::string StringExtensions::CleanRichText(std::string text)
{
    for (const char* tag : { "<b>", "</b>", "<i>", "</i>", "</size>", "</color>" })
        ReplaceAll(text, tag, "");
    for (const char* tag : { "<color=", "<size=" }) {
        for (size_t from = 0, to; (from = text.find(tag, from)) != text.npos && (to = text.find('>', from)) != text.npos;)
            text.erase(from, to - from + 1);
    }
    return text;
}
