#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/dungeons/challengerows.h"

struct User_rewardorder;

/// The bounties: orders to defeat certain enemies.
class Port_RewardOrder : public Port {
public:
    void Load(const json::value& value);

    /// The player's orders. Each load replaces this object.
    Ptr<User_rewardorder> user_Rewardorder;

    CachedTable<Base_rewardorder_enemy> BaseRewardorderEnemies { "base_rewardorder_enemy" };
    CachedTable<Base_rewardorder_fight> BaseRewardorderFights { "base_rewardorder_fight" };
    CachedTable<Base_rewardorder> BaseRewardorder { "base_rewardorder" };
};
