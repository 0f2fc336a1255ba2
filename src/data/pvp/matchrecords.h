#pragma once

#include "data/base/record.h"
#include "data/heroes/expinfo.h"

struct Base_pk_match_exp;

/// A player's experience with each career, gained in matches. The texts contain pairs "career:count".
struct User_pk_match : Record<User_pk_match> {
    void Update(const json::object& row);

    int32_t GetWin(int32_t career) const;
    int32_t GetTotalNum(int32_t career) const;
    int32_t GetExp(int32_t career) const;
    /// Returns the row of the level that the player has reached with a career, or null if the table is empty.
    Ptr<Base_pk_match_exp> CurrBaseByCareer(int32_t career) const;
    /// Returns the level for this experience, the total that the next level needs, and what was gained since the level was reached.
    static ExpInfo GetExpInfo(int32_t cur);
    /// Returns all levels, the lowest first.
    static std::vector<Ptr<Base_pk_match_exp>> listBase();

    int32_t id = 0, uid = 0;
    std::string win, totalnum, exp;
    std::vector<std::string> arrWin, arrTotalNum, arrExp;
};
