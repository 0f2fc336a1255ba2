#pragma once

#include "data/base/row.h"

/// One guild level.
struct Base_guild {
    int32_t lv = 0, exp = 0, max = 0, elders = 0, open = 0, todayExp = 0;
};

/// One part of a guild emblem.
struct Base_guildIcon {
    int32_t id = 0, quality = 0, type = 0, lv = 0;
    std::string info, urlPic;
    int32_t border = 0, bg = 0, icon_type = 0;
};

/// One way in which members are active for the guild. The game doesn't use this table: how often members may do this stands in
/// Base_guild_boss::count, Base_guild_craps, Base_guild_devote and, for the worship, Base_vip::manitoNum.
struct Base_guild_active {
    int32_t id = 0;
    std::string name, type;
    int32_t sort = 0, num = 0;
};

/// One entry of the guild's activity list.
struct Base_guild_activity {
    int32_t id = 0;
    std::string viewName, title, info, img;
    int32_t isshow = 0;
};

/// One guild boss. `count` is how many fights a member has each day; that of the first boss counts, and the text 713008 says it, too.
struct Base_guild_boss {
    int32_t id = 0;
    std::string conditionInfo, pid;
    int32_t hp = 0, fid = 0, sort = 0;
    std::string battleData;
    int32_t passTime = 0, count = 0;
    std::string award;
    int32_t cost = 0;
    std::string blood, bloodaward, info;
};

/// One setting of the guild dice game, by type.
struct Base_guild_craps {
    std::string type, value, info;
};

/// One donation option of the guild donation screen.
struct Base_guild_devote {
    int32_t id = 0, num = 0;
    std::string cost, award;
};

/// One city of the guild war. Each evening has the next one in the order of `openSort`; nothing reads `day_time`. A battle brings `win` or
/// `lose` points. The server makes up the points of residents (features/guild/server/war.cpp), which have to fit these.
struct Base_guild_fight {
    int32_t id = 0, openSort = 0;
    std::string awards, name;
    int32_t open_time = 0, day_time = 0, readytime = 0, readytime_tip = 0, clearing_time = 0, gameTime = 0, type = 0;
    int32_t room = 0, seize = 0, win = 0, lose = 0;
    std::string scene;

    /// Returns the name in lines for a vertical sign.
    const std::string& nameVertical() const;

private:
    Kept<std::string> nameVertical_;
};

/// The reward of the guild war's ranking for the ranks from minlv to maxlv, both included.
struct Base_guild_fight_award {
    int32_t minlv = 0, maxlv = 0;
    std::string award;
};

/// One named setting of the guild worship.
struct Base_guild_manito {
    std::string type, value;
};

/// A field of the guild's research, such as lower prices in the guild shop.
struct Base_guild_science {
    int32_t id = 0;
    std::string name, type, info, nextInfo, urlPic;
    int32_t sort = 0;
    std::string cost, exp, guildLv, count, quality;

    // Lists with one entry for each level of the research.
    const std::vector<std::string>& ListGuildLv() const;
    const std::vector<std::string>& ListExp() const;
    const std::vector<std::string>& ListCount() const;
    const std::vector<std::string>& ListQuility() const;

private:
    Kept<std::vector<std::string>> guildLvs_, exps_, counts_, qualities_;
};

/// A kind of guild research, with name, description and picture. The game doesn't use this table.
struct Base_guild_science_list {
    int32_t id = 0;
    std::string name;
    int32_t type = 0;
    std::string info, urlPic;
};

/// The cost of signing in at the guild. The table has one row.
struct Base_guild_sign {
    int32_t id = 0;
    std::string cost, signAward, signNum, award;
};

/// A field of the members' own research: an upgrade that members pay for, and that strengthens their own heroes.
struct Base_science_person {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, sort = 0;
    std::string target, info, urlPic;
};

/// A level of the player's own research: its price, and what it adds in each field. All fields have the same levels.
struct Base_science_person_lv {
    int32_t id = 0, lv = 0, guildLv = 0;
    std::string cost, property, property2;

    /// Returns the attributes that this level adds in the field `sort`, or with `index` 1 the percentages by which it raises them. Empty
    /// for an unknown field.
    std::string propertyData(int32_t sort, int32_t index = 0) const;
};

/// One step of the inspiration that guild members buy during the guild boss fight. How many of them they can buy stands in
/// features/guild/server/boss.cpp (`mostCheers`).
struct Base_embrave {
    int32_t id = 0;
    std::string buff;
    int32_t cost = 0;
};

/// A prize of the guild boss's ranking, for the places from `s` to `e` of guilds (`type` 1) or of members (2). Players see them in
/// `name`.
struct Base_prize_rank {
    int32_t id = 0, o = 0, s = 0, e = 0;
    std::string name;
    int32_t type = 0;
    std::string award, info;
    int32_t isShow = 0;
};
