#include "features/guild/screens/war/guildfightsearch.h"

#include "battle/net/roomteam.h"
#include "core/constutility.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/guild/rows.h"
#include "data/rooms/roomplayer.h"
#include "features/guild/screens/war/guildfightmatching.h"
#include "platform/world.h"

using Const = ConstUtility;

GuildFightSearch::GuildFightSearch(Ptr<Base_guild_fight> city, int32_t guild, room::Lobby lobby, Team team)
    : city_(std::move(city))
    , guild_(guild)
    , lobby_(std::move(lobby))
    , team_(std::move(team))
{
}

bool GuildFightSearch::IsOfTeam(const room::Player& player) const
{
    return std::ranges::find(team_.users, player.user) != team_.users.end();
}

bool GuildFightSearch::HasCompany(const Rooms& rooms) const
{
    return std::ranges::any_of(
        rooms.Members(), [this](const Ptr<room::Player>& player) { return !player->isMe && !player->isAway && IsOfTeam(*player); });
}

// More players than fight in a battle may have begun the search together, so one full team (`city_->type` players) is enough.
bool GuildFightSearch::IsTogether(const Rooms& rooms) const
{
    return std::ranges::count_if(team_.users, [&rooms](const std::string& user) { return rooms.Has(user); })
        >= std::min<ptrdiff_t>(city_->type, std::ssize(team_.users));
}

bool GuildFightSearch::IsComplete(const Rooms& rooms) const
{
    const auto fights = [](const Ptr<room::Player>& player) { return !player->isAway && !HasLetDown(*player); };
    const auto isOfOpponents = [&](const Ptr<room::Player>& player) {
        const int32_t guild = RoomTeam::GuildOf(*player);
        return guild > 0 && guild != guild_ && std::ranges::count_if(RoomTeam::Of(*player, rooms.Members()), fights) >= city_->type;
    };
    return IsTogether(rooms) && std::ranges::any_of(rooms.Members(), isOfOpponents);
}

bool GuildFightSearch::IsMisled(const Rooms& rooms) const { return !team_.isOwn && !rooms.Has(std::to_string(team_.owner)); }

room::Wanted GuildFightSearch::Wanted() const
{
    const uint8_t places = uint8_t(2 * city_->type + 2);
    if (!team_.isOwn)
        return { fmt::format("(C0 = {0} OR C1 = {0}) AND C2 = {1}", team_.owner, city_->id), places, {}, lobby_ };
    return { fmt::format("C2 = {} AND C3 != {} AND C1 = 0", city_->id, guild_), places, team_.users, lobby_ };
}

room::Plan GuildFightSearch::NewRoom() const
{
    room::Plan plan;
    plan.options = { .places = uint8_t(2 * city_->type + 2),
        .listed
        = { "C0", "C1", "C2", "C3", Const::NETROOMTYPE, Const::NETROOMPLAYERINFO, Const::NETROOMMASTERUID, Const::NETROOMBATTLESCENE } };
    plan.keys = RoomPlayer::Join(
        { { { "C0", team_.owner }, { "C1", WantsResidents() ? ForResidents : 0 } }, GuildFightMatching::CommonKeys(*city_),
            { { Const::NETROOMOTHERPLAYERS, std::vector<std::string>() }, { Const::NETROOMSCENEDATA, "" },
                { Const::NETROOMBATTLESCENE, city_->scene } } });
    plan.lobby = lobby_;
    plan.expected = team_.users;
    plan.expected.emplace_back(Const::MASTERUID);
    return plan;
}

std::optional<double> GuildFightSearch::NextTry(World& world)
{
    constexpr double longestPause = 8, longestDelay = 3;
    if (team_.isOwn)
        return std::exchange(hasLookedAgain_, true) ? std::nullopt : std::optional(longestDelay * world.random.Share());
    return std::exchange(pause_, std::min(2 * pause_, longestPause));
}

namespace {

constexpr int32_t mostLetDowns = 3; // a player who has left so many battles is refused for a while

struct LetDowns {
    int32_t times = 0;
    double until = 0; // time when `times` is forgotten
};
/// Counts for each user how often the player met this team and no battle came of it. The room server has such a list, too, but the master
/// of a room may be a cheat, so this client relies on what it has seen itself.
std::map<std::string, LetDowns> letDowns;
const bool forgets = DataPort::OfAccount([] { letDowns.clear(); });

int32_t LetDownsOf(const room::Player& player)
{
    const auto known = letDowns.find(player.user);
    return known != letDowns.end() && TheWorld().clock.RealNow() < known->second.until ? known->second.times : 0;
}

}

bool GuildFightSearch::HasLetDown(const room::Player& player) { return LetDownsOf(player) >= mostLetDowns; }

bool GuildFightSearch::IsLetDownByMany()
{
    constexpr ptrdiff_t few = 3; // players of one team
    constexpr double longest = 60; // seconds until a team searches again
    const double now = TheWorld().clock.RealNow();
    return std::ranges::count_if(letDowns, [now](const auto& known) { return now < known.second.until + longest; }) > few;
}

void GuildFightSearch::LetDown(const room::Player& player, bool byServer)
{
    constexpr double each = 60;
    const int32_t times = LetDownsOf(player) + (byServer ? mostLetDowns : 1);
    letDowns[player.user] = { times, TheWorld().clock.RealNow() + each * times };
}
