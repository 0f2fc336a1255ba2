#pragma once

#include "data/base/fwdrows.h"

#include <cstdint>
#include <string>

struct User_experience_dig;

/// One of the 16 cells of a map in the gem digging game, read from the player's record.
struct DigCell {
    /// Found: uncovered, and empty or with an enemy. Free: with a prize that costs nothing to take. Cleared: nothing is left.
    enum class State : uint8_t { Covered, Found, Free, Cleared };
    enum class Content : uint8_t { Nothing, Monster, Boss, Award };

    /// If `user` is null or has no entry for the cell, the cell is covered.
    DigCell(const User_experience_dig* user, int32_t index);
    /// Returns how many shovels the next action on this cell costs.
    int32_t Cost(const Base_experience_dig& level) const;

    State state = State::Covered;
    Content content = Content::Nothing;
    int32_t enemy = 0;
    std::string award;

    static constexpr int32_t Cells = 16;
};

/// Returns how often the player's items suffice to pay the entry of a level.
int64_t DigEntries(const Base_experience_dig& level);
