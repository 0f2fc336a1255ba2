#include "battle/modes/room/results.h"

#include "battle/flow/gameinfo.h"
#include "battle/hud/results/fightend.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/dungeons/challengerows.h"
#include "data/guild/warport.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/room/rooms.h"
#include "platform/values/numbers.h"

using Const = ConstUtility;

namespace M::Battle {

namespace {

using Info = NetInGameManager::Info;

/// Returns the records of the player's own camp, in the order in which they joined.
std::vector<Info> OwnSide()
{
    const NetInGameManager& battle = *NetInGameManager::I();
    std::vector<Info> side;
    const int32_t camp = battle.netRoomPlayers.GetPlayerCamp(NetInGameManager::MyNumber());
    for (const Info& info : battle.netPlayerInfo)
        if (info->m_camp == camp)
            side.push_back(info);
    return side;
}

FightEndVo_Boss::PlayerInfo LineOf(const Info& info, std::string value)
{
    return { info->playerName, info->heroURL.empty() ? "" : info->heroURL.front(), std::move(value), false };
}

/// Returns the id of this kind of room, which is found by its scene.
int32_t RoomKind()
{
    for (const auto& row : DataPort::pet->BaseCompeteRoom.All())
        if (row->scene == GameInfo::Started().scene)
            return row->id;
    return 0;
}

// Battles against a boss

const FightEndRequest teamBoss(FightStartTypeEnum::TeamBoss, [](FightEnd& end) {
    if (!NetInGameManager::IsValid())
        return;
    enum RankType : int32_t { ByDamage, ByKills };
    const NetInGameManager& battle = *NetInGameManager::I();
    const int32_t me = NetInGameManager::MyNumber();
    const Base_teamboss& boss = *end.mode->fightStartTeamBoss()->base_Teamboss;
    std::vector<Info> side = OwnSide();
    std::ranges::stable_sort(side, {}, [](const Info& info) { return info->m_station; });
    const bool hasBest = battle.netPlayerInfo.size() >= 2 && (boss.rankType == ByDamage || boss.rankType == ByKills);
    const int32_t best = !hasBest  ? -1
        : boss.rankType == ByKills ? battle.GetMaxKiller(/*ofOpponents=*/false)
                                   : battle.GetMVP(/*ofOpponents=*/false);
    const std::string others = battle.netRoomPlayers.GetAllPlayerUIDList(TheWorld().Get<Rooms>().Me()->user);
    const Ptr<User_pet> leader = GameInfo::LeaderOf(me);
    const auto heroes = battle.HeroesOf(me);
    const bool hasFallen = !heroes.empty() && std::ranges::all_of(heroes, [](const Ref<Player>& hero) { return hero && hero->IsDied(); });
    end.request = "PK.endPVE";
    end.parameters = { { "id", 0 }, { "FT", end.mode->fightStartType->ft }, { "cid", boss.id }, { "UidList", others },
        { "pid", leader ? leader->pid : 0 }, { "mvp", best == me ? 1 : 0 }, { "win", end.isWin ? 1 : 0 },
        { "lasthit", me > 0 && battle.lastKillerID == me ? 1 : 0 }, { "fell", hasFallen ? 1 : 0 } };
    end.team = New<FightEndVo_Boss>();
    end.team->funIcon = "flame";
    end.team->valueNazme = boss.rankTip;
    for (const Info& info : side) {
        auto line = LineOf(info,
            boss.rankType == ByKills        ? std::to_string(info->killTimes)
                : boss.rankType == ByDamage ? std::to_string(::values::ToWhole(info->hurt))
                                            : "");
        if (info->actorNumber == me)
            line.name += Language::DebugGet(22011); // " (you)"
        line.isMPV = info->actorNumber == best;
        end.team->playerList.push_back(std::move(line));
    }
});

// Battles between guilds

const FightEndRequest guildFight(FightStartTypeEnum::Guild, [](FightEnd& end) {
    if (!NetInGameManager::IsValid())
        return;
    end.team = New<FightEndVo_Guild>();
    end.team->valueNazme = Language::DebugGet("battle/damage");
    const std::vector<Info> side = OwnSide();
    const int32_t best = side.size() < 2 ? -1 : NetInGameManager::I()->GetMVP(/*ofOpponents=*/false);
    for (const Info& info : side) {
        auto line = LineOf(info, std::to_string(::values::ToWhole(std::ceil(info->hurt))));
        line.isMPV = info->actorNumber == best;
        end.team->playerList.push_back(std::move(line));
    }
    // The room in which the team gathered isn't needed any more.
    if (const std::string room = std::exchange(DataPort::guildFight->teamRoom, ""); !room.empty())
        SocketController::api("GuildFight.delRoom", { { "room_id", room } }, {}, {}, Curtain::Hide);
    end.request = "GuildFight.endFight";
    end.parameters
        = { { "FT", end.mode->fightStartType->ft }, { "unique_code", NetInGameManager::I()->roomName }, { "win", end.isWin ? 1 : 2 } };
});

}

// Duels

int64_t PowerOfTeam(int32_t number)
{
    int64_t power = 0;
    if (const auto team = GameInfo::netUserPet.find(number); team != GameInfo::netUserPet.end())
        for (const Ptr<User_pet>& hero : team->second)
            power += hero ? hero->FightPower() : 0;
    return power;
}

void FillRoomLadder(FightEnd& end)
{
    int32_t opponent = -1;
    for (const auto& player : NetInGameManager::I()->netRoomPlayers.players)
        if (opponent < 0 && player->actorNumber != NetInGameManager::MyNumber() && player->uid != room::BattleServerUser)
            opponent = player->actorNumber;
    const auto player = NetInGameManager::I()->netRoomPlayers.GetPlayerInfo(opponent);
    end.request = "LadderHigh.endBattle";
    end.parameters = { { "id", RoomKind() }, { "FT", end.mode->fightStartType->ft }, { "EnemyUID", player ? player->uid : "" },
        { "EnemyFight", PowerOfTeam(opponent) }, { "OwnFight", PowerOfTeam(NetInGameManager::MyNumber()) }, { "win", end.isWin ? 1 : 0 } };
}

void Reports::Send(json::object result) const
{
    if (result.at("enemyPower") == 0)
        result["enemyPower"] = result.at("power");
    ++*unconfirmed_;
    SocketController::api(
        "PK.fightOver", std::move(result), [open = unconfirmed_](const json::object&) { --*open; },
        [open = unconfirmed_](const json::object&, const std::string& why) {
            spdlog::error("the game server doesn't take the result: {}", why);
            --*open;
        });
}

namespace {

/// Fills in the request for the end of a ranked match in a room.
void FillRoomMatch(FightEnd& end)
{
    const NetInGameManager& battle = *NetInGameManager::I();
    const int32_t me = NetInGameManager::MyNumber();
    const Info own = battle.myNetPlayerInfo();
    const Ptr<User_pet> hero = own && !own->heroName.empty() ? DataPort::pet->GetUserPetName(own->heroName.front()) : nullptr;
    const Ptr<User_pet> leader = GameInfo::LeaderOf(me);
    const auto type = NetInGameManager::netBattleType;
    end.request = "Matching.endFight";
    end.parameters = { { "id", RoomKind() }, { "FT", end.mode->fightStartType->ft },
        { "pid",
            hero         ? hero->pid
                : leader ? leader->pid
                         : 0 },
        { "win", end.isWin ? 1 : 0 }, { "kill", own ? own->killTimes : 0 }, { "helpatk", own ? own->helpTimes : 0 },
        { "pktype",
            type == NetBattleType::PVP1       ? 1
                : type == NetBattleType::PVP3 ? 2
                                              : 3 },
        { "roompk", me == battle.masterClient ? 1 : 0 }, { "winpk", 1 }, { "winpkA", 1 },
        { "MVP", me == battle.GetMVP(/*ofOpponents=*/false) || me == battle.GetMVP(/*ofOpponents=*/true) ? 1 : 0 } };
}

/// For a match against a computer-controlled hero, the result has fixed statistics: nobody to help, and the player is always the best.
const FightEndRequest ranked(FightStartTypeEnum::Rank, [](FightEnd& end) {
    if (NetInGameManager::IsValid())
        return FillRoomMatch(end);
    const auto& pets = end.mode->fightStartType->pets;
    end.request = "Matching.endFight";
    end.parameters = { { "id", 0 }, { "FT", end.mode->fightStartType->ft }, { "pid", pets.empty() ? 0 : pets.front()->pid },
        { "win", end.isWin ? 1 : 0 }, { "kill", end.isWin ? 1 : 0 }, { "helpatk", 0 }, { "pktype", 1 }, { "roompk", 1 }, { "winpk", 1 },
        { "winpkA", 1 }, { "MVP", 1 } };
});

}

}
