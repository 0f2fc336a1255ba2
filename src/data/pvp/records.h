#pragma once

#include "data/base/record.h"

class LadderPlayerChallengeVo;

/// The player's rank and attempts in the arena.
struct User_ladder : Record<User_ladder> {
    static constexpr int32_t MAX_PLAYER = 4;

    void Update(const json::object& row);
    /// Loads the opponents that the player can choose from, which are an array.
    void handlerLadderPlayer(const json::value& players);
    /// Returns whether the opponent at this index is weaker than the others. Only players with a VIP level get one, at the last place.
    bool isLowPowerPlayer(int32_t index) const;
    /// Returns false at the first call in a run of the program, then true.
    static bool hasEnteranceLadder();
    void remove() { listLadderPlayerInfoVo.clear(); }

    int32_t rank = 0, count = 0, addCount = 0, buyCount = 0, addCountPrice = 0;
    std::vector<Ptr<LadderPlayerChallengeVo>> listLadderPlayerInfoVo;
    int32_t oldMaxRank = 0;
};

/// The player's season in the high ladder. Texts with rewards are empty unless there is a prize to collect.
struct User_ladder_high : Record<User_ladder_high> {
    int32_t zoneid = 0, zoneid2 = 0, challengesNumber = 0, uid = 0, lv = 0, vip = 0;
    std::string name;
    int32_t highCount = 0, gametimes = 0;
    std::string winReward;
    std::string battlelog; // fights separated by "|", each with level, icon, name, power, time, change and result
    std::string gameReward;
    int32_t highLv = 0, wintimes = 0, allWins = 0, battleBreak = 0, rank = 0;
    std::string seasonReward; // "SeasonReceive" after the player has collected the prize
    int32_t winReward_num = 0, seasonReward_num = 0, gameReward_num = 0;
};

/// A row in the ranking of the high ladder.
struct User_ladder_high_rank : Record<User_ladder_high_rank> {
    int32_t ranking = 0, uid = 0;
    std::string name;
    int32_t zoneid = 0, lv = 0, roleId = 0; // `roleId` is the player's main role, whose picture is shown
    double fight = 0;
    int32_t highLv = 0;
    double highCount = 0;
};

/// The player's season of ranked matches.
struct User_matching : Record<User_matching> {
    int32_t uid = 0, zoneid = 0, consVictory = 0, history_victory = 0, victoryTimes = 0;
    std::string seasonReward, seasonWinReward;
    int32_t showScore = 0, matchLv = 0, battleBreak = 0, seasonReset = 0, seasontime = 0, IsProtect = 0, numL = 0;
};

struct User_competition {
    std::string uid, challenge;
    int32_t count = 0, score = 0, rank = 0, time = 0, winCount = 0, failCount = 0, lastRank = 0;
    std::string missionPrizeFlag;
    int32_t addCount = 0, isNew = 0;
};
