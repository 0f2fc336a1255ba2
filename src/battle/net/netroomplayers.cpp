#include "battle/net/netroomplayers.h"

#include "battle/flow/gameinfo.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/theworld.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "platform/describe.h"
#include "platform/room/rooms.h"

DESCRIBE(M::Network::NetRoomPlayerInfo::ViewInfo, name, viewId)
DESCRIBE(M::Network::NetRoomPlayerInfo::Player, uid, actorNumber, viewId, name, views)
DESCRIBE(M::Network::NetRoomPlayerInfo, actorNumber, uid, camp, position, players)
DESCRIBE(M::Network::NetRoomPlayers, players)

namespace M::Network {

namespace {

constexpr int32_t HighestView = 9999, ViewsPerHero = 20;
constexpr size_t MostHeroes = 3; // Heroes per player. With more, the numbers of their `RoomView`s could overlap those of other objects.

/// Returns the model names of a player's heroes. They are taken from the game server's data where possible, as players can write anything
/// into their keys. On a battle server the number of heroes comes from there, too: nobody can keep a hero out of the fight by not naming
/// its model.
std::vector<std::string> ModelsOf(const Ptr<room::Player>& player)
{
    auto models = M_Utility::GetNetPlayerProperties<std::vector<std::string>>(player, ConstUtility::NETPLAYERPLAYERS);
    const auto team = Battle::GameInfo::netUserPet.find(player->number);
    if (M_Utility::IsOwnServer() && team != Battle::GameInfo::netUserPet.end())
        models.resize(team->second.size());
    models.resize(std::min(models.size(), MostHeroes));
    for (size_t i = 0; team != Battle::GameInfo::netUserPet.end() && i < std::min(models.size(), team->second.size()); ++i) {
        if (const Ptr<Base_pet> row = team->second[i] ? team->second[i]->BasePet() : nullptr)
            models[i] = row->urlSwf;
    }
    return models;
}

}

NetRoomPlayers NetRoomPlayers::OfRoom()
{
    NetRoomPlayers roster;
    int32_t viewId = HighestView;
    for (const Ptr<room::Player>& player : TheWorld().Get<Rooms>().Members()) {
        if (player->user == room::BattleServerUser)
            continue;
        const auto info = roster.players.emplace_back(New<NetRoomPlayerInfo>());
        info->actorNumber = player->number;
        info->uid = player->user;
        info->camp = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERCAMP, 0);
        info->position = M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERPOSITION, 0);
        for (const std::string& name : ModelsOf(player))
            info->players.push_back(
                New<NetRoomPlayerInfo::Player>(NetRoomPlayerInfo::Player { player->user, player->number, viewId -= ViewsPerHero, name }));
    }
    return roster;
}

NetRoomPlayers NetRoomPlayers::FromText(std::string_view text)
{
    NetRoomPlayers roster;
    FromJson(roster, json::parse(text));
    return roster;
}

std::string NetRoomPlayers::ToText() const { return json::serialize(ToJson(*this)); }

std::string NetRoomPlayers::GetAllPlayerUIDList(std::string_view ignoreId) const
{
    std::vector<std::string> all;
    for (const auto& info : players) {
        if (info->uid != ignoreId && info->uid != room::BattleServerUser)
            all.push_back(info->uid);
    }
    return values::Join(all);
}

Ptr<NetRoomPlayerInfo> NetRoomPlayers::GetPlayerInfo(int32_t playerId) const
{
    const auto found = std::ranges::find(players, playerId, [](const auto& info) { return info->actorNumber; });
    return found == players.end() ? nullptr : *found;
}

Ptr<NetRoomPlayerInfo::Player> NetRoomPlayers::GetPlayer(int32_t viewId) const
{
    for (const auto& info : players) {
        const auto found = std::ranges::find(info->players, viewId, [](const auto& hero) { return hero->viewId; });
        if (found != info->players.end())
            return *found;
    }
    return nullptr;
}

int32_t NetRoomPlayers::GetPlayerCamp(int32_t playerId) const
{
    const auto info = GetPlayerInfo(playerId);
    return info ? info->camp : -1;
}

int32_t NetRoomPlayers::GetPlayerPosition(int32_t playerId) const
{
    const auto info = GetPlayerInfo(playerId);
    return info ? info->position : -1;
}

}
