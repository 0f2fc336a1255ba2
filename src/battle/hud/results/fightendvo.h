#pragma once

#include "platform/any.h"

#include <vector>

struct FightRoleVo;
struct User_copy;

/// The data of a battle's result panel. Each mode has its own class. The panel gets it twice: with only victory or defeat at the end of the
/// battle, and complete after the server has answered.
struct FightEndVo {
    virtual ~FightEndVo() = default;

    std::vector<Ptr<FightRoleVo>> listRoleVo; // the fighters of the player's side
    int32_t star = -1;
    std::vector<std::string> starStr; // "1" for each star mission that was passed
    bool win = false;
    bool stands = true; // false: the battle gives rewards although all heroes died, but the panel doesn't celebrate
    int32_t points = 0; // points won or lost in battles between players
    std::string allAwards; // all rewards, as the server has sent them
    std::string award, mvp_award, extra_award;
    // After a battle against a team boss, `award` contains the rewards for the best player, then the extra ones, then the normal ones.
    // These are the numbers of entries up to the end of each group; -1 if the group is empty.
    int32_t awardStartIndex = -1, mvpStartIndex = -1, extraStartIndex = -1;
};

struct FightEndCommonVo : FightEndVo {
    int32_t expRole = 0, expPet = 0; // experience for the player's own role, and for each other hero
    int32_t gold = 0, goldextra = 0;
    std::string awards;
    Ptr<User_copy> ucp; // the player's record of the stage
};

struct FightEndArenaVo : FightEndCommonVo {
    int32_t honor = 0, spar = 0, curRank = -1, bestRank = 0;
    int32_t rankBefore = 0; // rank at the beginning of the battle; 0: none
};
struct FightEndBossWorldVo : FightEndCommonVo {
    int32_t rank = 0, damage = 0;
    bool isOfDay = false; // whether `damage` is that of all fights of the day, including those of helpers
};
struct FightEndBossWorldHelpVo : FightEndBossWorldVo { };
struct FightEndBossGuildVo : FightEndBossWorldVo {
    int32_t integral = 0;
    std::vector<std::string> names;
    std::vector<int32_t> damages;
};
struct FightEndWulinVo : FightEndCommonVo { };
struct FightEndRewardVo : FightEndCommonVo {
    std::string iconUrl;
};
struct FightEndTowerVo : FightEndCommonVo {
    std::vector<std::string> icons; // pictures of the heroes; `values` is the remaining share of their life
    std::vector<float> values;
    bool isBoss = false, allDead = false;
    int32_t food = 0;
};
struct FightEndLadderVo : FightEndCommonVo {
    int32_t totalscore = 0;
};
struct FightEndGaidenVo : FightEndCommonVo {
    std::vector<std::string> tips; // hints after a defeat
};
struct FightEndFamousVo : FightEndCommonVo { };
struct FightEndCampaignVo : FightEndCommonVo {
    int32_t chapter = 0;
};

// Results of battles in rooms.

struct FightEndVo_Rank : FightEndVo {
    int32_t currentScore = 0, data = 0, scoreMax = 0; // data: the player's ranked level
    std::vector<std::string> oldExp;
};
struct FightEndVo_Boss : FightEndVo {
    struct PlayerInfo {
        std::string name, icon, value;
        bool isMPV = false; // the most valuable player
    };
    std::vector<PlayerInfo> playerList;
    int32_t gold = -1, gold2 = -1;
    std::string funIcon, valueNazme; // the mode's picture, and the label for `value`
};
struct FightEndVo_Guild : FightEndVo_Boss { };
struct FightEndVo_3v3 : FightEndVo {
    int32_t integral = 0;
    std::vector<std::string> names;
    std::vector<int32_t> damages;
};
