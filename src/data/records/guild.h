#pragma once

#include "data/base/row.h"
#include "data/base/record.h"

struct Base_guild_science;

/// The research that screens ask for by name. -1 is none.
enum class GuildScienceType : int32_t { MEMBER = -1, ATTEND = 1, GUESS = -1, PRICE = 2, COURAGE = 3 };

/// One field of a guild's research.
struct User_guild_science {
    Ptr<Base_guild_science> BaseGuildScience() const;
    /// What it gives at its level.
    int32_t Count() const;
    bool IsLvTop() const;

    int32_t sid = 0, lv = 0, exp = 0;
};

/// The player's guild, or one of the guild list.
struct User_guild : Record<User_guild> {
    const std::vector<Ptr<User_guild_science>>& ListGuildScience();
    Ptr<User_guild_science> GetUserGuildScience(int32_t sid);
    Ptr<User_guild_science> GetUserGuildScience(GuildScienceType type) { return GetUserGuildScience(static_cast<int32_t>(type)); }
    /// Level and experience at a place of the lists.
    std::pair<int32_t, int32_t> GetScienceData(GuildScienceType type) const;
    /// Forgets the research, so that it is read again.
    void UpdateData() { listGuildScience_.reset(); }
    /// Whether a prize for wounding that boss waits for the player.
    bool GetAwardInfo(int32_t id) const;
    /// Whether that member has cheered the others on against the boss.
    bool HasEmbraved(int32_t uid) const;

    int32_t id = 0;
    std::string name;
    int32_t createuid = 0, lv = 0, exp = 0, todayExp = 0;
    int32_t iconid = 0, border = 0, bg = 0; // the emblem
    int32_t funds = 0;
    std::string note;
    int32_t num = 0; // members
    bool isAuto = false; // takes everybody who applies
    int32_t lvclaim = 0, fightclaim = 0;
    std::string slv, sexp; // research: levels and experience, the first being science 1
    int32_t carpsUid = 0, carpsAward = 0, signNum = 0;
    int32_t manitoTime = 0; // end of the worship period
    std::string embrave;
    int32_t hurt = 0, enemy = 0;
    bool enemytype = false;
    int32_t win = 0, fail = 0, allwin = 0, fightrank = 0;
    std::string sname;
    bool newicon = false;
    std::string leadername;
    std::string bossblood, bosshp; // by boss: what it has left, in percent and in points

private:
    std::optional<std::vector<Ptr<User_guild_science>>> listGuildScience_;
};

struct User_guild_member : Record<User_guild_member> {
    double scoreShow() const;
    /// Whole days since the last login.
    int32_t LoginDay() const;

    int32_t id = 0, gid = 0, uid = 0;
    std::string name;
    int32_t lv = 0, duty = 0, devote = 0, todayDevote = 0, timeLogin = 0, exitTime = 0, signTime = 0, timeJoin = 0;
    std::string signAward; // by box: "0" while it waits
    std::vector<std::string> active; // today's sign-ins, research, guesses, worships, boss fights
    int32_t num = 0;
    std::string thumbs, score;
    int32_t fight = 0, devotenum = 0;
    int32_t roleId = 0, dressid = 0; // the face, if the server tells
};

struct User_guild_apply : Record<User_guild_apply> {
    int32_t gid = 0, uid = 0, time = 0;
};

struct User_guild_log : Record<User_guild_log> {
    int32_t id = 0, zoneid = 0, gid = 0;
    std::string info;
    int32_t time = 0, type = 0;
};

/// The player's fights against the guild bosses, or a line of their ranking.
struct User_guild_boss : Record<User_guild_boss> {
    void Update(const json::object& row);

    int32_t gid = 0, uid = 0;
    std::string name;
    int32_t lv = 0, fight = 0, vip = 0;
    int64_t count = 0; // damage
    int32_t num = 0, rank = 0;
    std::string challenge; // heroes with a bonus
    int32_t hitBoss = 0; // a member without damage: -1 can't be reminded, 0 can, above 0 was
    std::string gname;
    std::string bossaward; // states by boss "|" and stage ","
    int32_t iconid = 0, bg = 0, border = 0, roleId = 0, dressid = 0;
};
