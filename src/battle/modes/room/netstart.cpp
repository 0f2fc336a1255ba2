#include "battle/flow/gamebattleinfo.h"
#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "battle/net/networkmanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/pvp/rows.h"
#include "data/texts/language.h"
#include "net/socketcontroller.h"
#include "platform/room/rooms.h"
#include "platform/values/members.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uicache.h"

/// The part of GameInfo that starts battles in rooms and leaves them.
namespace M::Battle {

namespace {

/// Returns the duration of a match in seconds, or of each of its rounds. The table's first row defines it for all.
template <class Row>
int32_t FirstTime()
{
    const auto rows = Rows<Row>().All();
    return rows.empty() ? 0 : rows.front()->fightTime;
}

/// Creates the data of a battle of this duration. The room determines its scene.
template <class Start>
Ptr<FightStartPvp> Timed(int32_t seconds)
{
    const auto start = New<Start>();
    start->time = seconds;
    start->scene = M_Utility::GetNetRoomProperties<std::string>(ConstUtility::NETROOMBATTLESCENE);
    return start;
}

/// Creates the data of a battle against this boss, or null without one.
Ptr<FightStartPvp> AgainstBoss(const Ptr<Base_teamboss>& row)
{
    if (!row)
        return nullptr;
    const auto start = New<FightStartTeamBoss>(row);
    start->time = row->passTime;
    start->bossBuffs = row->buffs;
    start->dropMode = row->dropMode;
    start->jsonData = row->enemyData;
    start->battleData = row->battleData;
    // in a team with robots, the enemies have the player's own level
    start->battleLv = row->battleLv > 0 ? row->battleLv : DataPort::user->Lv();
    start->battleDataSetting = row->battleDataSetting;
    start->killTip = row->killTip;
    return start;
}

/// The request to the game server before a battle of this kind, the name of the battle's report, and the battle's data.
struct Beginning {
    std::string request, report;
    json::object parameters;
    Ptr<FightStartPvp> start;
};

/// Chooses the request, the report's title and the rules for this type of battle.
Beginning Of(const RoomBattleKind& kind, const Ptr<Base_teamboss>& boss, json::object city)
{
    constexpr int32_t guildFight = 600; // seconds
    switch (kind.type) {
    case NetBattleType::PVP1_3P:
        return { "LadderHigh.battleBegin", kind.text, {}, Timed<FightStartLadder>(FirstTime<Base_ladder_high_add>()) };
    case NetBattleType::PVP3:
    case NetBattleType::PVP5: {
        const std::string report = "军团城池" + values::TextIn(city, "city");
        city["type"] = "3v3";
        return { "GuildFight.startFight", report, std::move(city), Timed<FightStartGuild>(guildFight) };
    }
    case NetBattleType::PVE:
        return { "PK.startPVE", "组队BOSS" + (boss ? boss->name : ""), { { "cid", boss ? boss->id : 0 } }, AgainstBoss(boss) };
    default: return { "Matching.beginFight", kind.text, {}, Timed<FightStartRank>(FirstTime<Base_matching_add>()) };
    }
}

}

void GameInfo::LoadNetBattleScene(Ptr<Base_teamboss> boss, json::object city)
{
    const Rooms& rooms = TheWorld().Get<Rooms>();
    if (isLoadFight())
        return;
    NetInGameManager::GetCurrentNetBattleType();
    const Beginning beginning = Of(NetInGameManager::Kind(), boss, std::move(city));
    if (!rooms.IsInRoom() || !beginning.start) {
        spdlog::error("a battle in a room can't begin: {}", rooms.IsInRoom() ? "there is no boss" : "there is no room");
        return TipPort::ViewSys(Language::DebugGet(22012)); // "The connection to the other players was lost."
    }
    const Ptr<FightStartPvp> start = beginning.start;
    start->manager = "NetInGameManager";
    start->ui_Battle = "InGameUI_Net";
    start->pets = netUserPet[rooms.Me()->number];
    std::erase(start->pets, nullptr);
    M_Utility::isNetGame = true;
    Begin(start); // called before the request, so that no other battle can start meanwhile
    M::Common::NetworkManager::BeginLoading();
    const Ptr<User_pet> leader = start->pets.empty() ? nullptr : start->pets.front();
    if (rooms.IsOffline() && leader)
        gameBattleInfo = New<GameBattleInfo>(beginning.report, leader->uid, leader->UserName());
    if (M_Utility::IsOwnServer()) {
        start->ft = -99999; // no id from the game server
        LoadRoomFighters();
        return NetInGameManager::LoadBattleScene();
    }
    const auto isWaiting = [start] { return fightSType && fightSType->fightStartType == start; };
    json::object parameters = beginning.parameters;
    if (!rooms.IsOffline())
        parameters["unique_code"] = rooms.Current()->name; // by which the game server finds the battle
    SocketController::api(
        beginning.request, parameters,
        [start, isWaiting](const json::object& reply) {
            if (!isWaiting())
                return;
            start->ft = values::IntIn(reply, "FT", -9999); // -9999: the game server has sent no id
            LoadRoomFighters();
            UICache::ClearCache();
            NetInGameManager::LoadBattleScene();
        },
        [isWaiting](const json::object&, const std::string&) {
            if (isWaiting())
                CloseBattleScene(/*isReFight=*/true); // the player stays in town
        });
}

/// Creates the data of all heroes in `netUserPet`. Empty places and unknown heroes are left out.
void GameInfo::LoadRoomFighters()
{
    netFightRoleVo.clear();
    for (const auto& [actor, heroes] : netUserPet)
        AddRole(heroes, netFightRoleVo[actor], "Role");
    listRole = netFightRoleVo[TheWorld().Get<Rooms>().Me()->number];
}

void GameInfo::NetCloseBattleScene(bool isToTown)
{
    const bool isGuildFight = NetInGameManager::netBattleType == NetBattleType::PVP3;
    if (fightReturnVo.viewName.empty() && !isToTown)
        fightReturnVo.viewName = isGuildFight ? "GuildFight" : "NetBattleEntrance";
    CloseBattleScene(/*isReFight=*/false);
}

}
