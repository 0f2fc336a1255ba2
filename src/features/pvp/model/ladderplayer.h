#pragma once

#include "platform/data.h"

struct User_pet;

/// An opponent whom the arena offers.
class LadderPlayerChallengeVo {
public:
    void SetData(const json::value& row);
    /// An opponent whom the server finds weak can be swept, if the player may do so. It shows with the player's own level.
    void SetData(const json::value& row, bool mayBeSwept);

    bool isSelect = false;
    std::string uid, name;
    int32_t level = 0, rank = 0, fight = 0;
    std::vector<Ptr<User_pet>> pets;
    bool isLowChallenge = false;
    std::string dressid;
};
