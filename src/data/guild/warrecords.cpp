#include "data/guild/warrecords.h"

#include "data/base/keys.h"
#include "data/base/rows.h"
#include "data/guild/rows.h"
#include "game/singleton.h"

RECORD(User_guild_fight_period) { KEYS(ParsedInt, id, fight_stime, fight_etime, prize_time, status, city, bout); }

RECORD(User_guild_fight_city)
{
    KEYS(ParsedInt, id);
    KEYS(TextForm, name);
    KEYS(ParsedInt, gid, city, period, point, win, total);
    KEY("iconid", ParsedInt, iconID);
    KEY("border", ParsedInt, iconBorder);
    KEY("bg", ParsedInt, iconBG);
}

RECORD(User_guild_fight_ranking)
{
    KEYS(ParsedInt, id, gid);
    KEYS(TextForm, name);
    KEYS(ParsedInt, rank, period, point, win, total);
}

RECORD(User_guild_fight_room)
{
    KEYS(ParsedInt, id);
    KEYS(TextForm, room_id);
    KEYS(ParsedInt, gid, city, datetime, status);
    KEYS(List, uids, roleids, icons, lvs, names, fights);
}

RECORD(User_guild_fight) { KEYS(ParsedInt, id, uid, gid, period, point, win, total); }

RECORD(User_guild_fight_record) { KEYS(ParsedInt, id, period, type, gid1, uid1, gid2, uid2, win, datetime); }

void User_guild_fight_period::Update(const json::object& row)
{
    Fill(row);
    if (!currGuildFight || currGuildFight->id != city)
        currGuildFight = Rows<Base_guild_fight>().Find(city);
}

// If the table has no row for the city, the usual 10 and 5 minutes count.

int32_t User_guild_fight_period::readyTime() const { return fight_stime - (currGuildFight ? currGuildFight->readytime : 600); }

int32_t User_guild_fight_period::readyTimeTip() const { return fight_stime - (currGuildFight ? currGuildFight->readytime_tip : 300); }

User_guild_fight_period::Phase User_guild_fight_period::statusTime() const
{
    const int32_t now = Singleton::Instance()->curServerTime();
    return now < readyTime() ? Waiting : now < fight_stime ? Ready : now < fight_etime ? Fighting : now < prize_time ? Counting : Over;
}
