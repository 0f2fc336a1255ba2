#pragma once

#include "platform/values/lists.h"

/// Functions for texts from tables and servers.
class StringExtensions {
public:
    /// Splits a text. Empty parts are dropped unless `removeEmptyEntries` is false; spaces stay unless `delSpace` is true.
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

    /// Returns the last part of a path with its slash: "/c.png" for "a/b/c.png".
    static std::string GetPathFileName(std::string_view path);
    /// Replaces the two characters "\n" by a line break.
    static std::string ChangeEnter(std::string text);
    /// Removes the tags for bold and italic letters, colours and sizes.
    static std::string CleanRichText(std::string text);
};
