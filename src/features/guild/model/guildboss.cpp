#include "features/guild/model/guildboss.h"

#include "battle/flow/gameinfo.h"
#include "data/base/rows.h"
#include "data/ports/dataport.h"
#include "data/ports/guild.h"
#include "data/ports/user.h"
#include "data/records/guild.h"
#include "data/tables/guild.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

const std::vector<Ptr<Base_guild_boss>>& GuildBoss::Chain() { return Rows<Base_guild_boss>().All(); }

float GuildBoss::LifeLeft(size_t place)
{
    const auto& guild = DataPort::guild->userGuild;
    const std::string_view left = guild ? values::EntryOfAll(guild->bossblood, place) : "";
    return left.empty() ? 100 : values::ParseFloat(left);
}

bool GuildBoss::IsOpen(size_t place) { return place == 0 || LifeLeft(place - 1) <= 0; }

void GuildBoss::Fight(const Ptr<Base_guild_boss>& boss, Ptr<Base_guild_boss> data)
{
    const auto& guild = DataPort::guild->userGuild;
    const auto start = New<FightStartBossGuild>();
    start->conditionInfo = boss->conditionInfo;
    start->battleData = boss->battleData;
    start->battleLv = DataPort::user->Lv();
    start->time = boss->passTime;
    start->bossLifeMax = boss->hp;
    start->bossLifeStr = guild ? std::string(values::EntryOfAll(guild->bosshp, size_t(boss->sort))) : "";
    if (start->bossLifeStr.empty())
        start->bossLifeStr = std::to_string(boss->hp); // nobody has hurt it yet
    if (data)
        start->data = data;
    M::Battle::GameInfo::LoadBattleScene(start);
}
