#pragma once

#include "platform/data.h"

struct User_pet;

/// An opponent whom the arena offers.
class LadderPlayerChallengeVo {
public:
    void SetData(const json::value& row);
    /// The mark of weak opponents, who could be swept, stays off whatever the server or the client thinks of them.
    void SetData(const json::value& row, bool isLowChallenge);

    bool isSelect = false;
    std::string uid, name;
    int32_t level = 0, rank = 0, fight = 0;
    std::vector<Ptr<User_pet>> pets;
    bool isLowChallenge = false;
    std::string dressid;
};
