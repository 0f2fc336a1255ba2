#pragma once

#include "platform/room/value.h"

namespace room {

/// A condition on the keys of a room, such as "(C0 = 7 OR C1 = 7) AND C2 != 'x'". AND binds closer than OR. A missing key isn't equal to
/// any value.
class Filter {
public:
    /// Throws if the text isn't a valid condition. An empty text fits every room.
    explicit Filter(std::string_view text);
    bool Fits(const Keys& keys) const { return !root_ || root_(keys); }

private:
    using Test = std::function<bool(const Keys&)>;

    Test Either();
    Test Both();
    Test Single();
    Test Comparison(std::string key);
    std::string Next();
    bool Skip(std::string_view word);
    [[noreturn]] void Throw(std::string_view wanted) const;

    static constexpr int MostNesting = 8;

    std::string_view left_;
    int nesting_ = 0;
    Test root_;
};

}
