#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Regular expressions on UTF-8 text; letters, digits and words are those of all scripts.
namespace regex {

struct Match {
    std::string_view text;
    /// In order, from the first on. Empty where the group took no part.
    std::vector<std::string_view> groups;
};

class Pattern {
public:
    /// A wrong expression throws and says where.
    explicit Pattern(std::string_view expression);

    /// Whether it is somewhere in the text.
    bool In(std::string_view text) const { return Find(text).has_value(); }
    /// The texts point into the one that was searched.
    std::optional<Match> Find(std::string_view text, size_t from = 0) const;
    std::vector<Match> FindAll(std::string_view text) const;
    std::string Replace(std::string_view text, const std::function<std::string(const Match&)>& with) const;
    std::string Replace(std::string_view text, std::string_view with) const;

private:
    std::shared_ptr<void> code_;
};

}
