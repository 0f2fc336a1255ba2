#include "features/guild/model/guildboss.h"

#include "battle/flow/ingamemanager.h"
#include "battle/hud/results/fightend.h"
#include "core/above/battles.h"
#include "core/above/notices.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/fights/fightstart.h"
#include "data/fights/rows.h"
#include "data/guild/guildjump.h"
#include "data/guild/port.h"
#include "data/guild/records.h"
#include "data/guild/rows.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

const std::vector<Ptr<Base_guild_boss>>& GuildBoss::Chain() { return Rows<Base_guild_boss>().All(); }

float GuildBoss::LifeLeft(size_t place)
{
    const auto& guild = DataPort::guild->userGuild;
    const std::string_view left = guild ? values::EntryOfAll(guild->bossblood, place) : "";
    return left.empty() ? 100 : values::ParseFloat(left);
}

bool GuildBoss::IsOpen(size_t place) { return place == 0 || LifeLeft(place - 1) <= 0; }

namespace {

/// Requests the current boss from the server, because the boss that the client knows is already dead.
void AskForNext()
{
    SocketController::api(
        "GuildBoss.config", {},
        [](const json::object& reply) {
            if (const json::value* config = reply.if_contains("config"))
                DataPort::guild->LoadGuildBossPrize(*config);
        },
        {}, Curtain::Hide);
}

/// Starts the battle against a guild boss, with the life that the guild's earlier fights have left it.
void Enter(const Ptr<Base_guild_boss>& boss)
{
    const auto& guild = DataPort::guild->userGuild;
    const auto start = New<FightStartBossGuild>();
    if (const Ptr<Base_enemy> enemy = Rows<Base_enemy>().Find(values::ParseInt(boss->pid)))
        start->name = start->pauseTitle = enemy->name;
    start->conditionInfo = boss->conditionInfo;
    start->battleData = boss->battleData;
    start->battleLv = DataPort::user->Lv();
    start->time = boss->passTime;
    start->bossLifeMax = boss->hp;
    start->bossLifeStr = guild ? std::string(values::EntryOfAll(guild->bosshp, size_t(boss->sort))) : "";
    if (start->bossLifeStr.empty())
        start->bossLifeStr = std::to_string(boss->hp); // the guild hasn't attacked this boss yet
    start->data = boss;
    above::battles->Start(start);
}

const M::Battle::FightEndRequest guildBoss(FightStartTypeEnum::BossGuild, [](M::Battle::FightEnd& end) {
    end.damage = M::Battle::InGameManager::IsValid() ? M::Battle::InGameManager::I()->bossLifeLost : 0;
    end.request = "GuildBoss.fightEnd";
    end.parameters = { { "num", end.damage }, { "atkMax", 0 } };
});

}

void GuildBoss::Fight(const Ptr<Base_guild_boss>& boss)
{
    SocketController::api(
        "GuildBoss.fightBegin", { { "id", boss->id } }, [boss](const json::object&) { Enter(boss); },
        [](const json::object&, const std::string&) { AskForNext(); });
}

int32_t GuildBoss::Today() { return Func::GetTime(Singleton::Instance()->curServerTime()).day; }

bool GuildBoss::TellClosed()
{
    const bool isClosed = IsClosed(Singleton::Instance()->curServerTime());
    if (isClosed)
        above::notices->Say(M::Language::DebugGet(23058)); // "The boss rests from 23:45 to midnight."
    return isClosed;
}

void GuildBoss::FightPresent()
{
    if (TellClosed())
        return;
    const Port_Guild& port = *DataPort::guild;
    if (!port.userGuildBoss || port.userGuildBoss->num < 1)
        return above::notices->Say(M::Language::DebugGet(23078)); // "No fights left today."
    if (!port.guildBossPrizeData)
        return above::notices->Say(M::Language::DebugGet("guild/bossunknown")); // the server hasn't sent which boss is the current one
    const auto boss = port.guildBossPrizeData ? Rows<Base_guild_boss>().Find(port.guildBossPrizeData->id) : nullptr;
    if (boss && LifeLeft(size_t(boss->sort)) <= 0) {
        AskForNext();
        return above::notices->Say(M::Language::DebugGet(18415)); // "It has been beaten already."
    }
    if (boss)
        Fight(boss);
}

int32_t GuildBoss::PlaceIn(const json::object& reply, std::string_view name)
{
    return values::FindNumber<int32_t>(values::TextIn(reply, name)).value_or(0);
}

bool GuildBoss::IsClosed(int32_t serverTime)
{
    constexpr int32_t start = 85'500; // 23:45, in seconds since midnight
    const DateTime now = Func::GetTime(serverTime);
    return now.hour * 3600 + now.minute * 60 + now.second >= start;
}
