#pragma once

#include "data/tables/fwd.h"

#include <cstdint>
#include <string>

struct User_experience_dig;

/// One of the 16 cells of a dig map, as the server tells it.
struct DigCell {
    /// What the server allows with a cell.
    enum class State : uint8_t { Covered, Found, Free, Cleared };
    enum class Content : uint8_t { Nothing, Monster, Boss, Award };

    /// A missing record or entry gives a covered cell.
    DigCell(const User_experience_dig* user, int32_t index);
    /// Returns how many shovels the next action on it costs.
    int32_t Cost(const Base_experience_dig& level) const;

    State state = State::Covered;
    Content content = Content::Nothing;
    int32_t enemy = 0;
    std::string award;

    static constexpr int32_t Cells = 16;
};

/// Returns how often the player can pay to enter a level.
int64_t DigEntries(const Base_experience_dig& level);
