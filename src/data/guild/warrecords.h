#pragma once

#include "data/base/record.h"

struct Base_guild_fight;

/// The guild war of the day and its times.
struct User_guild_fight_period : Record<User_guild_fight_period> {
    enum Phase : int32_t { Over = 0, Waiting = 2, Ready = 3, Fighting = 4, Counting = 5 };

    void Update(const json::object& row);
    /// Returns the present phase, by the server's clock.
    Phase statusTime() const;
    /// Return when the preparation begins, and when the entrance shows a countdown to the fight.
    int32_t readyTime() const;
    int32_t readyTimeTip() const;

    int32_t id = 0, fight_stime = 0, fight_etime = 0, prize_time = 0, status = 0, city = 0, bout = 0;
    Ptr<Base_guild_fight> currGuildFight; // the table row for the city, or null
};

/// A guild that fights for a city, and its points.
struct User_guild_fight_city : Record<User_guild_fight_city> {
    int32_t id = 0;
    std::string name;
    int32_t period = 0, gid = 0, city = 0, point = 0, win = 0, total = 0, iconID = 0, iconBorder = 0, iconBG = 0;
    int32_t bout = 0; // the round in which the row was loaded; the port sets it
};

/// The points of a guild in one war.
struct User_guild_fight_ranking : Record<User_guild_fight_ranking> {
    int32_t id = 0, gid = 0;
    std::string name;
    int32_t rank = 0, period = 0, point = 0, win = 0, total = 0;
};

/// A room that waits for players. The lists have one entry for each player.
struct User_guild_fight_room : Record<User_guild_fight_room> {
    int32_t id = 0;
    std::string room_id;
    int32_t gid = 0, city = 0, datetime = 0, status = 0; // `status` 1 means that the room is closed
    std::vector<std::string> uids, roleids, icons, lvs, names, fights;
};

struct User_guild_fight : Record<User_guild_fight> {
    int32_t id = 0, uid = 0, gid = 0, period = 0, point = 0, win = 0, total = 0;
};

struct User_guild_fight_record : Record<User_guild_fight_record> {
    int32_t id = 0, period = 0, type = 0, uid1 = 0, gid1 = 0, uid2 = 0, gid2 = 0, win = 0, datetime = 0;
};
