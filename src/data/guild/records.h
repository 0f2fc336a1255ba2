#pragma once

#include "data/base/row.h"
#include "data/base/record.h"

struct Base_guild_science;

/// Research that screens refer to by name. The number is its id; -1 means that there is no such research.
enum class GuildScienceType : int32_t { MEMBER = -1, ATTEND = 1, GUESS = -1, PRICE = 2, COURAGE = 3 };

/// The guild's progress in one field of research.
struct User_guild_science {
    Ptr<Base_guild_science> BaseGuildScience() const;
    /// Returns the bonus at its current level.
    int32_t Count() const;
    /// Returns whether the research has its highest level.
    bool IsLvTop() const;

    int32_t sid = 0, lv = 0, exp = 0;
};

/// The player's guild, or one of the guild list.
struct User_guild : Record<User_guild> {
    /// Returns the guild's research in the order of the ids.
    const std::vector<Ptr<User_guild_science>>& ListGuildScience();
    Ptr<User_guild_science> GetUserGuildScience(int32_t sid);
    Ptr<User_guild_science> GetUserGuildScience(GuildScienceType type) { return GetUserGuildScience(static_cast<int32_t>(type)); }
    /// Returns level and experience of a field of research.
    std::pair<int32_t, int32_t> GetScienceData(GuildScienceType type) const;
    /// Returns what a price in the guild's shop comes to: the guild's research reduces it. Fractions are rounded up.
    int64_t ShopPrice(int64_t price);
    /// Clears the cached research, so that it is read from the record again.
    void UpdateData() { listGuildScience_.reset(); }
    /// Returns whether the player can collect a prize for damage to that guild boss.
    bool GetAwardInfo(int32_t id) const;
    /// Returns whether that member has encouraged the others for the fight against the boss.
    bool HasEmbraved(int32_t uid) const;

    int32_t id = 0;
    std::string name;
    int32_t createuid = 0, lv = 0, exp = 0, todayExp = 0;
    int32_t iconid = 0, border = 0, bg = 0; // the emblem
    int32_t funds = 0;
    std::string note;
    int32_t num = 0; // number of members
    bool isAuto = false; // whether everybody who applies is accepted at once
    int32_t lvclaim = 0, fightclaim = 0;
    std::string slv, sexp; // levels and experience of the research, beginning with id 1
    int32_t carpsUid = 0, carpsAward = 0, signNum = 0;
    int32_t manitoTime = 0; // server time at which the members who can be worshipped change
    std::string embrave;
    int32_t hurt = 0, enemy = 0;
    bool enemytype = false;
    int32_t win = 0, fail = 0, allwin = 0, fightrank = 0;
    std::string sname;
    bool newicon = false;
    std::string leadername;
    std::string bossblood, bosshp; // one entry for each boss: its remaining life in percent, and in points

private:
    std::optional<std::vector<Ptr<User_guild_science>>> listGuildScience_;
};

struct User_guild_member : Record<User_guild_member> {
    double scoreShow() const;
    /// Returns the whole days since the member's last login.
    int32_t LoginDay() const;

    int32_t id = 0, gid = 0, uid = 0;
    std::string name;
    // `duty` is the rank in the guild. `exitTime` is when the player may join another guild; in `User`, it is when the player left, or
    // earlier for one who was removed.
    int32_t lv = 0, duty = 0, devote = 0, todayDevote = 0, timeLogin = 0, exitTime = 0, signTime = 0, timeJoin = 0;
    std::string signAward; // one entry for each box; "0" until it is opened
    std::vector<std::string> active; // how often the member did this today: sign-in, research, guesses, worship, boss fights
    int32_t num = 0;
    std::string thumbs, score;
    int32_t fight = 0, devotenum = 0;
    int32_t roleId = 0, dressid = 0; // what the member's picture shows, if the server sends it
};

/// A player's application to a guild.
struct User_guild_apply : Record<User_guild_apply> {
    int32_t gid = 0, uid = 0, time = 0;
};

struct User_guild_log : Record<User_guild_log> {
    int32_t id = 0, zoneid = 0, gid = 0;
    std::string info;
    int32_t time = 0, type = 0;
};

/// The player's fights against the guild bosses, or a row in the ranking for these fights.
struct User_guild_boss : Record<User_guild_boss> {
    void Update(const json::object& row);

    int32_t gid = 0, uid = 0;
    std::string name;
    int32_t lv = 0, fight = 0, vip = 0;
    int64_t count = 0; // damage
    int32_t num = 0, rank = 0;
    std::string challenge; // ids of the heroes that get a bonus
    int32_t hitBoss = 0; // whether a member who hasn't fought can be reminded: -1 no, 0 yes, above 0 already done
    std::string gname;
    std::string bossaward; // states of the prizes: bosses separated by "|", their stages by ","
    int32_t iconid = 0, bg = 0, border = 0, roleId = 0, dressid = 0;
};
