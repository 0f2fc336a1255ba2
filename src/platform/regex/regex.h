#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Regular expressions on UTF-8 text. \w and \d match letters and digits of all scripts.
namespace regex {

struct Match {
    std::string_view text;
    /// The texts of the groups, beginning with group 1. Groups that didn't take part in the match are empty.
    std::vector<std::string_view> groups;
};

class Pattern {
public:
    /// Compiles an expression. Throws an error with the position if it is invalid.
    explicit Pattern(std::string_view expression);

    /// Returns whether any part of the text matches.
    bool In(std::string_view text) const { return Find(text).has_value(); }
    /// Returns the first match at or after `from`. Its texts refer to `text`.
    std::optional<Match> Find(std::string_view text, size_t from = 0) const;
    std::vector<Match> FindAll(std::string_view text) const;
    std::string Replace(std::string_view text, const std::function<std::string(const Match&)>& with) const;
    std::string Replace(std::string_view text, std::string_view with) const;

private:
    std::shared_ptr<void> code_;
};

}
