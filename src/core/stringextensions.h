#pragma once

#include "platform/values/lists.h"

/// Texts as tables and servers write them.
class StringExtensions {
public:
    /// Empty pieces are dropped unless they count, spaces only if asked.
    static std::vector<std::string> ToArray(std::string_view text, char key = ',', bool removeEmptyEntries = true, bool delSpace = false)
    {
        if (delSpace) {
            std::string dense(text);
            std::erase(dense, ' ');
            return ToArray(dense, key, removeEmptyEntries);
        }
        return removeEmptyEntries || text.empty() ? values::Split(text, key) : values::SplitAll(text, key);
    }
    static std::string ToString(const std::vector<std::string>& parts, std::string_view key = ",") { return values::Join(parts, key); }
    static std::string ToString(const std::vector<int32_t>& numbers, std::string_view key = ",");

    /// "/c.png" of "a/b/c.png".
    static std::string GetPathFileName(std::string_view path);
    /// A backslash and an n stand for a line break.
    static std::string ChangeEnter(std::string text);
    /// Without its colours and sizes.
    static std::string CleanRichText(std::string text);
};
