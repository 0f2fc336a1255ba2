#include "battle/net/roomteam.h"

#include "core/constutility.h"

#include <algorithm>

namespace {

/// Whether a player has named the other one as a member of his team. Everybody counts as a member of his own.
bool Names(const room::Player& player, const room::Player& other)
{
    const room::Value* team = player.keys.Find(RoomTeam::Key);
    const auto users = team ? team->As(std::vector<std::string>()) : std::vector<std::string>();
    return player.number == other.number || std::ranges::find(users, other.user) != users.end();
}

}

std::vector<Ptr<room::Player>> RoomTeam::Of(const room::Player& player, const std::vector<Ptr<room::Player>>& members)
{
    std::vector<Ptr<room::Player>> team;
    std::ranges::copy_if(members, std::back_inserter(team), [&player](const Ptr<room::Player>& other) {
        return GuildOf(*other) == GuildOf(player) && Names(player, *other) && Names(*other, player);
    });
    return team;
}

int32_t RoomTeam::GuildOf(const room::Player& player)
{
    const room::Value* guild = player.keys.Find(ConstUtility::NETPLAYERGUILDID);
    return guild ? guild->As(0) : 0;
}
