#include "data/guild/rows.h"

#include "data/base/derive.h"
#include "data/base/table.h"
#include "platform/values/lists.h"

using namespace tables;

TABLE("base_guild", Base_guild, lv, exp, max, elders, open, todayExp)

TABLE("base_guild_icon", Base_guildIcon, id, quality, type, lv, info, urlPic, border, bg, icon_type)

TABLE("base_guild_active", Base_guild_active, id, name, type, sort, num)

TABLE("base_guild_activity", Base_guild_activity, id, viewName, title, info, img, isshow)

TABLE("base_guild_boss", Base_guild_boss, id, conditionInfo, pid, hp, fid, sort, battleData, passTime, count, award, cost, blood,
    bloodaward, info)

TABLE("base_guild_craps", Base_guild_craps, type, value, info)

TABLE("base_guild_devote", Base_guild_devote, id, num, cost, award)

TABLE("base_guild_fight", Base_guild_fight, id, openSort, awards, name, open_time, day_time, readytime, readytime_tip, clearing_time,
    gameTime, type, room, seize, win, lose, scene)

const std::string& Base_guild_fight::nameVertical() const
{
    return nameVertical_([this] { return Vertical(name); });
}

TABLE("base_guild_fight_award", Base_guild_fight_award, minlv, maxlv, award)

TABLE("base_guild_manito", Base_guild_manito, type, value)

TABLE("base_guild_science", Base_guild_science, id, name, type, info, nextInfo, urlPic, sort, cost, exp, guildLv, count, quality)

const std::vector<std::string>& Base_guild_science::ListGuildLv() const
{
    return guildLvs_([this] { return values::Split(guildLv); });
}
const std::vector<std::string>& Base_guild_science::ListExp() const
{
    return exps_([this] { return values::Split(exp); });
}
const std::vector<std::string>& Base_guild_science::ListCount() const
{
    return counts_([this] { return values::Split(count); });
}
const std::vector<std::string>& Base_guild_science::ListQuility() const
{
    return qualities_([this] { return values::Split(quality); });
}

TABLE("base_guild_science_list", Base_guild_science_list, id, name, type, info, urlPic)

TABLE("base_guild_sign", Base_guild_sign, id, cost, signAward, signNum, award)

TABLE("base_science_person", Base_science_person, id, name, type, sort, target, info, urlPic)

TABLE("base_science_person_lv", Base_science_person_lv, id, lv, guildLv, cost, property, property2)

std::string Base_science_person_lv::propertyData(int32_t sort, int32_t index) const
{
    return std::string(values::Entry(index == 1 ? property2 : property, size_t(sort), '|'));
}

TABLE("base_embrave", Base_embrave, id, buff, cost)

TABLE("base_prize_rank", Base_prize_rank, id, o, s, e, name, type, award, info, isShow)
