#pragma once

#include "data/base/record.h"

#include <glm/glm.hpp>
#include <span>

struct Base_chest;

/// The player's score in the hunt for chests in the town.
struct User_chest : Record<User_chest> {
    int32_t id = 0, uid = 0, integral = 0, oldIntegral = 0, num = 0; // num: chests opened today
    static constexpr int32_t mostADay = 50; // the explanation 718005 tells players
};

/// A chest that stands in the town. The server sends it as a text such as "12|3|10.5|0|-4.25|0|0".
struct User_chest_common {
    User_chest_common() = default;
    explicit User_chest_common(std::span<const std::string> fields) { SetData(fields); }
    /// Reads the fields that the town server sends: id, kind, position, fight and state. Throws if one is missing.
    void SetData(std::span<const std::string> fields);
    Ptr<Base_chest> baseData() const;

    int32_t id = 0, cid = 0;
    std::string award;
    int32_t fightid = 0;
    glm::vec3 zone { 0 };
    int32_t status = 0; // 0 nobody fights for it, 1 another player fights for it, 2 gone
};

struct User_gold_pointing : Record<User_gold_pointing> {
    int32_t id = 0, uid = 0, spar = 0, gold = 0, multiple = 0, timeStamp = 0;
};

/// A board of the gem-digging game. The texts have one entry for each cell: its state, and what it contains.
struct User_experience_dig : Record<User_experience_dig> {
    int32_t id = 0, uid = 0, edid = 0, shovel = 0;
    std::string status, content, content2;
    bool isopen = false;
};

/// The player's map in the challenge of masks. The texts have one entry for each stage.
struct User_flourish : Record<User_flourish> {
    int32_t id = 0, uid = 0;
    std::string fight, recommend, mask, cost, status, pos, poindex;
    int32_t reset = 0;
};

/// The attributes that the player has gained from masks.
struct User_flourish_mask : Record<User_flourish_mask> {
    int32_t id = 0, uid = 0, hp = 0, pAtk = 0, pDef = 0, mAtk = 0, mDef = 0, crit = 0, tenacity = 0;
};

/// The shop in the challenge of masks. The texts have one entry for each offer.
struct User_flourish_shop : Record<User_flourish_shop> {
    int32_t id = 0, uid = 0;
    std::string goods, cost, status;
};

struct User_golddigging {
    std::string uid;
    int32_t pid = 0, dignum = 0, click = 0, goldcount = 0, golddiggingtime = 0;
};

struct User_pointGold {
    std::string uid;
    int32_t goldlv = 0, count = 0, getgoldtimeLogin = 0, movespar = 0, totalcount = 0;
};
