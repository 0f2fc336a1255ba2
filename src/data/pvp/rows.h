#pragma once

#include "data/base/row.h"

/// The arena ladder's settings.
struct Base_ladder {
    int32_t id = 0, passTime = 0;
};

/// The awards for the places from `limitUp` to `limitDown` in the arena ladder.
struct Base_ladder_awards {
    int32_t limitUp = 0, limitDown = 0;
    std::string pk, count, day;
};

/// One tier of the ranked high ladder.
struct Base_ladder_high {
    int32_t level = 0;
    std::string messagetime, title, CRange;
    int32_t WinRewardTerm = 0;
    std::string WinReward;
    int32_t GameRewardTerm = 0;
    std::string GameReward, SeasonReward, battleData, ScenePic, WinRewardPic, GameRewardPic;
};

/// The high ladder's settings. Nothing reads the table's columns `MaxChallengesNumber`, `BubbleTxt`, `GameResetTime`, `SeasonResetTime` and
/// `SeasonRewardTerm`. How often players can fight in a day stands in dungeons/fightsofaday.h.
struct Base_ladder_high_add {
    int32_t id = 0, fightTime = 0, MaxChallengesNumber = 0;
    std::string BubbleTxt;
    int32_t SeasonReset = 0; // in the table, the days of a season; in the server's reply, the time at which it ends
    int32_t GameResetTime = 0, SeasonResetTime = 0, SeasonRewardTerm = 0;

    /// Takes the settings from the server's reply for the high ladder.
    void SetData(const json::object& reply);
};

/// One level of the ranked match. `showCount` is how many points lead to the next level; the game doesn't read `realCount`.
struct Base_matching {
    std::string LvName;
    int32_t Lv = 0, showCount = 0;
    std::string winReward, lossReward;
    int32_t IsProtect = 0, winGetCount = 0, lossCutCount = 0;
    std::string winTimesReward, seasonReward;
    int32_t realCount = 0, lvId = 0;
    std::string iconURL;
};

/// Settings of the ranked match. The table has one row. Nothing reads `seasonResetTime`.
struct Base_matching_add {
    int32_t winCount = 0, fightTime = 0;
    int32_t seasonReset = 0; // the days of a season
    int32_t seasonResetTime = 0;
};

/// A bonus for a series of consecutive victories.
struct Base_matching_consVitory {
    int32_t cons = 0, addCount = 0;
};

/// A level of experience with a career, which players gain in matches.
struct Base_pk_match_exp {
    int32_t lv = 0, exp = 0;
    std::string pic;
};

/// One arena room of the player-against-player battles.
struct Base_compete_room {
    int32_t id = 0, type = 0;
    std::string name, scene, preview_img, map_img, sort, price;
    int32_t open_lv = 0;
    std::string conditions;
    int32_t expTeam = 0;
    std::string expHero, gold;
};

/// One line of the award list of a ranking.
struct Base_newrank_award {
    int32_t id = 0, type = 0, index = 0;
    std::string awards;
};
