#pragma once

#include "data/base/record.h"

/// Settings that the game server sends at the login: limits, times and prices. A setting that is missing in the reply keeps its default.
/// Some are copied to GameConfig and GlobalData.
struct Base_init : Record<Base_init> {
    int32_t actionMax = 0, renewActionTime = 0; // the most stamina that regrows by itself, and the seconds for one point
    int32_t renewSkillTime() const { return renewActionTime; }

    std::string awards, guildCreate, actionPro, sevenAct;
    std::string cardOneHero, cardOneEquip, cardTenHero, cardTenEquip, pokeLove, pokeSpar, pokeSparTen; // prices of card draws
    int32_t skillVip = 0, maxHeroSkill = 0, gainSoulSpeed = 0, refreshMonster = 0, puzzle = 0, rainCost = 0;
    std::string monsterRefPrice, ladderPosAdd, teamPosAdd, addthum, pumpcost, openRoleLv, growthlock, growthcost;
    int32_t activCode = 1, blackNum = 0;
    float gold_equip_coe = 3.5f;
    std::vector<std::string> npcheart;
    int32_t wh_max = 0, cmpntime = 0, box_recoverytime = 0, box_maxlimit = 0, bskOpenLv = 0, furnace_num = 0, cardShareBtn = 0;
    std::string experience_shovel, flour_refresh;
    bool isShowFaceBook = true;
    std::string info_facebook, url_facebook;
    static constexpr int32_t bossMove = 1;

    /// Returns whether the player can pay a price such as "spar:100" or "gold:5000". Works only for these two currencies.
    static bool Ample(std::string_view coin);

    void Update(const json::object& row);
};
