#pragma once

#include "platform/data.h"

struct User_pet;

/// An opponent whom the player can challenge in the arena.
class LadderPlayerChallengeVo {
public:
    /// Reads an opponent. Fields that `row` doesn't contain keep their values.
    void SetData(const json::value& row);
    /// Reads an opponent. If `mayBeSwept` is true and the server has marked the opponent as weak, the player may win without a fight, and
    /// the opponent is shown with the player's own level.
    void SetData(const json::value& row, bool mayBeSwept);

    bool isSelect = false;
    std::string uid, name;
    int32_t level = 0, rank = 0, fight = 0;
    std::vector<Ptr<User_pet>> pets;
    bool isLowChallenge = false;
    std::string dressid;
};
