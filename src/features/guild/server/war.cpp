#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/guild/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/residents.h"
#include "servers/roomguests.h"
#include "servers/speaker.h"

#include <set>

// The guild war. Each evening the guilds fight for one city, in the order of the map. After the last city a new round ("bout") begins.

namespace {

using guilds::Guild;
using server::Player;

constexpr int64_t day = 86'400, hour = 3600;

/// One evening of the war: its city, and when the fights begin and end.
struct Evening {
    explicit Evening(int64_t dayZero)
        : dayZero(dayZero)
        , number(dayZero / day)
    {
        const auto& cities = Rows<Base_guild_fight, "openSort">().All();
        place = size_t(number) % cities.size();
        bout = number / int64_t(cities.size());
        city = cities[place];
        begins = dayZero + city->open_time * hour;
        ends = begins + hour;
    }

    json::object Period() const
    {
        return { { "id", number }, { "fight_stime", begins }, { "fight_etime", ends }, { "prize_time", ends + city->clearing_time },
            { "status", 0 }, { "city", city->id }, { "bout", bout } };
    }

    int64_t dayZero, number, bout, begins, ends;
    size_t place; // index of the city on the map
    Ptr<Base_guild_fight> city;
};

/// Deletes the points of evenings for which no prizes are sent any more. Otherwise this data, which is loaded and saved as a whole, would
/// grow without end.
void Forget(json::object& war, int64_t evening)
{
    constexpr int64_t kept = 60;
    const auto isOld = [evening](const auto& points) { return values::ParseLong(values::Entry(points.key(), 0, '/')) + kept < evening; };
    if (war.empty() || !isOld(*war.begin()))
        return;
    json::object left;
    for (const auto& points : war)
        if (!isOld(points))
            left[points.key()] = points.value();
    war = std::move(left);
}

/// Returns the points of a guild's residents, who are played by the server. They grow during the evening; only residents who were members
/// at its beginning count. The final number is stored, since members may change later. A guild that was founded after the beginning has no
/// such points.
int64_t PointsOfResidents(Player& anybody, const Guild& guild, const Evening& evening)
{
    json::object& war = anybody.Shared("guildwar");
    const std::string place = fmt::format("{}/{}/residents", evening.number, guild.Id());
    if (war.contains(place))
        return values::LongIn(war, place);
    const std::vector<int32_t> members = guild.MemberIds();
    const auto residents = std::ranges::count_if(members, [&](int32_t uid) {
        return server::IsResident(uid) && values::LongIn(guilds::OwnRow(anybody.Other(uid)), "timeJoin") <= evening.begins;
    });
    const int64_t luck = guild.Founded() > evening.begins ? 0 : (guild.Id() * 31 + evening.number * 17) % 9;
    const double passed = std::clamp(double(anybody.Now() - evening.begins) / double(evening.ends - evening.begins), 0., 1.);
    const int64_t points = int64_t(double(luck * residents) * passed) * 5;
    if (passed == 1 && points > 0) {
        Forget(war, evening.number);
        war[place] = points;
    }
    return points;
}

/// Returns the points that a guild has won on an evening.
int64_t Points(Player& anybody, const Guild& guild, const Evening& evening)
{
    const int64_t residents = PointsOfResidents(anybody, guild, evening);
    return values::LongIn(anybody.Shared("guildwar"), fmt::format("{}/{}", evening.number, guild.Id())) + residents;
}

/// Returns a guild's row in the ranking of an evening's city.
json::object CityRow(Player& anybody, const Guild& guild, const Evening& evening)
{
    const int64_t points = Points(anybody, guild, evening);
    json::object row { { "id", evening.number * 1000 + guild.Id() }, { "gid", guild.Id() }, { "city", evening.city->id },
        // victories and battles aren't counted, so their numbers are estimated from the points
        { "period", evening.number }, { "point", points }, { "win", points / 10 }, { "total", points / 6 } };
    for (const char* field : { "name", "iconid", "border", "bg" })
        row[field] = guild.Record().at(field);
    return row;
}

void SortByPoints(json::array& rows)
{
    std::ranges::stable_sort(rows, std::greater(), [](const json::value& row) { return row.at("point").to_number<int64_t>(); });
}

/// Returns the guilds with points in the city of an evening, the best first.
json::array OfCity(Player& anybody, const std::vector<Guild>& guilds, const Evening& evening)
{
    json::array rows;
    for (const Guild& guild : guilds)
        if (Points(anybody, guild, evening) > 0)
            rows.push_back(CityRow(anybody, guild, evening));
    SortByPoints(rows);
    return rows;
}

/// Returns the evenings of the current round up to this one.
std::vector<Evening> Bout(const Evening& last)
{
    std::vector<Evening> evenings;
    for (auto ago = int64_t(last.place); ago >= 0; --ago)
        evenings.emplace_back(last.dayZero - ago * day);
    return evenings;
}

/// Returns the additional points that each guild has for the cities that it has taken.
std::map<int64_t, int64_t> Seized(Player& anybody, const std::vector<Guild>& guilds, const std::vector<Evening>& bout)
{
    std::map<int64_t, int64_t> points;
    for (const Evening& evening : bout) {
        const json::array rows = anybody.Now() < evening.ends ? json::array() : OfCity(anybody, guilds, evening);
        if (!rows.empty())
            points[rows.front().at("gid").to_number<int64_t>()] += evening.city->seize;
    }
    return points;
}

/// Returns the player's guild and all guilds that may have points. The others are left out for speed: there may be hundreds.
std::vector<Guild> Fighting(Player& player)
{
    std::set<int64_t> withPoints;
    for (const auto& points : std::as_const(player.Shared("guildwar")))
        withPoints.insert(values::ParseLong(values::Entry(points.key(), 1, '/')));
    std::vector<Guild> guilds = Guild::All(player);
    std::erase_if(guilds, [&](const Guild& guild) {
        return guild.Id() != player.Has("gid") && !withPoints.contains(guild.Id())
            && std::ranges::none_of(guild.MemberIds(), server::IsResident);
    });
    return guilds;
}

/// Returns the ranking of a round, the best guild first. Guilds without points have the rank 0.
json::array Ranking(Player& anybody, const std::vector<Guild>& guilds, const Evening& last)
{
    const std::vector<Evening> bout = Bout(last);
    std::map<int64_t, int64_t> seized = Seized(anybody, guilds, bout);
    json::array rows;
    for (const Guild& guild : guilds) {
        json::object row = CityRow(anybody, guild, last);
        int64_t points = seized[guild.Id()];
        for (const Evening& evening : bout)
            points += Points(anybody, guild, evening);
        row["point"] = points;
        rows.push_back(std::move(row));
    }
    SortByPoints(rows);
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i].get_object()["rank"] = rows[i].at("point").to_number<int64_t>() > 0 ? int64_t(i) + 1 : 0;
    return rows;
}

/// Returns the row of the player's guild, in a list as clients expect it.
json::array Own(Player& player, const json::array& ranking)
{
    json::array own;
    std::ranges::copy_if(ranking, std::back_inserter(own), [&](const json::value& row) { return row.at("gid") == player.Has("gid"); });
    return own;
}

/// Returns the times of today's war, and how the guilds stand in its cities.
json::object Init(Player& player, const json::object&)
{
    Guild::Of(player); // throws if the player has no guild
    const Evening today(player.DayZero());
    const std::vector<Guild> guilds = Fighting(player);
    json::array cities;
    for (const Evening& evening : Bout(today))
        for (json::value& row : OfCity(player, guilds, evening))
            cities.push_back(std::move(row));
    return { { "user_guild_fight_period", today.Period() }, { "user_guild_fight_ranking", Own(player, Ranking(player, guilds, today)) },
        { "user_guild_fight_city", std::move(cities) } };
}

/// Returns the ranking of the current round, and the row of the player's guild.
json::object Rank(Player& player, const json::object&)
{
    json::array ranking = Ranking(player, Fighting(player), Evening(player.DayZero()));
    json::array own = Own(player, ranking);
    values::EraseIf(ranking, [](const json::value& row) { return row.at("rank") == 0; });
    return { { "user_guild_fight_ranking", std::move(own) }, { "user_guild_fight_ranking_list", std::move(ranking) } };
}

/// Returns the data for a city's window: the leading guild, the points of the player's guild, and the members who can be invited into a
/// room, players before residents.
json::object Ready(Player& player, const json::object&)
{
    server::Players all = Guild::Of(player).Members();
    std::stable_partition(all.begin(), all.end(), [](const Player& member) { return !member.IsResident(); });
    json::array members;
    for (const Player& member : all) {
        const json::object& user = member.All().at("user").as_object();
        if (member.Uid() != player.Uid())
            members.push_back({ { "uid", member.Uid() }, { "status", member.IsHere() || member.IsResident() ? 1 : 0 },
                { "lv", user.at("lv") }, { "name", user.at("name") }, { "dressid", member.Coat() }, { "roleId", user.at("roleId") },
                { "fight", user.at("fight") } });
    }
    const Evening today(player.DayZero());
    const std::vector<Guild> guilds = Fighting(player);
    return { { "user_guild_fight_city_list", OfCity(player, guilds, today) },
        { "user_guild_fight_ranking", Own(player, Ranking(player, guilds, today)) },
        { "user_guild_fight_guild_list", std::move(members) } };
}

/// Calls a member of the guild into the player's room.
json::object Invite(Player& player, const json::object& params)
{
    Player& member = player.Other(params.at("invite_uid"));
    if (player.Has("gid") < 1 || member.Has("gid") != player.Has("gid"))
        throw server::Refusal({ "Only members of the guild can be invited.", "只能召集公会成员" });
    server::RefuseFlood(player);
    server::GoToRoom(member, player, // only residents come by themselves; all others are asked below
        { { .room = values::TextForm(params.at("room_id")), .lobby = server::LobbyOfGuild(player.Has("gid")), .hesitation = 3 } });
    if (server::MayAsk(player, member)) // a refusal isn't reported, so that players don't learn that a member has blocked them
        member.Push("sig_boUser",
            { { "sigType", "inviteGuildFight" }, { "uid", player.Uid() }, { "city", params.at("city") },
                { "name", player.Record("user")["name"] }, { "invite_uid", member.Uid() }, { "room_id", params.at("room_id") } });
    return {};
}

const server::Answers answers {
    { "GuildFight.init", "", Init },
    { "GuildFight.rank", "", Rank },
    { "GuildFight.readyFight", "", Ready },
    { "GuildFight.inviteFight", "invite_uid player, city number, room_id text", Invite },
};

/// Adds the points of a battle. The room server's part calls `player.Did("guild war", points, guild)`, with the guild to which the player
/// belonged when the battle began.
const server::Watch battles("guild war", [](Player& player, const server::Deed& deed) {
    const std::string place = fmt::format("{}/{}", Evening(player.DayZero()).number, deed.id);
    json::object& points = player.Shared("guildwar");
    points[place] = values::LongIn(points, place) + deed.count;
    player.PushToOthers("sig_boUser", { { "sigType", "GuildFight" } }); // clients that show the map request the points again
});

/// Called before a player joins or leaves a guild: stores the residents' points of past evenings, which are calculated from the members.
const server::Watch changes("guild changes", [](Player& player, const server::Deed&) {
    const std::vector<Guild> guilds = Fighting(player);
    for (const Evening& evening : Bout(Evening(player.DayZero())))
        for (const Guild& guild : guilds)
            if (player.Now() >= evening.ends)
                PointsOfResidents(player, guild, evening);
});

/// Returns the result of an evening: the guild that has taken the city and, at the end of a round, the places of all guilds. It is stored,
/// because the prizes of all players depend on it.
json::object Outcome(Player& anybody, const Evening& evening)
{
    constexpr size_t most = 20;
    const std::string number = std::to_string(evening.number);
    if (const json::value* known = anybody.Shared("guildwar.outcomes").if_contains(number))
        return known->as_object();
    const std::vector<Guild> guilds = Fighting(anybody);
    const json::array holders = OfCity(anybody, guilds, evening);
    json::object places;
    if (Evening(evening.dayZero + day).bout != evening.bout)
        for (const json::value& row : Ranking(anybody, guilds, evening))
            if (row.at("rank") != 0)
                places[values::TextForm(row.at("gid"))] = row.at("rank");
    json::object& outcomes = anybody.Shared("guildwar.outcomes");
    if (outcomes.size() >= most)
        outcomes.stable_erase(outcomes.begin());
    json::object outcome { { "holder", holders.empty() ? json::value(0) : holders.front().at("gid") }, { "places", std::move(places) } };
    outcomes[number] = outcome;
    return outcome;
}

/// Sends the player his prizes for a past war: one if his guild holds the city, and one for its place in the ranking.
void Pay(Player& player, int64_t dayZero)
{
    const Evening evening(dayZero);
    if (values::LongIn(guilds::OwnRow(player), "timeJoin") >= evening.ends) // the player joined the guild after this war
        return;
    const json::object outcome = Outcome(player, evening);
    if (outcome.at("holder") == player.Has("gid"))
        player.Mail(
            { "The guild war", "公会战" }, { "Your guild has taken {}.", "你的公会占领了{}。" }, evening.city->awards, evening.city->name);
    const int64_t place = values::LongIn(outcome.at("places").as_object(), std::to_string(player.Has("gid")));
    if (const auto band
        = DBH().SelectFirstDB<Base_guild_fight_award>("base_guild_fight_award", fmt::format("minlv<={0} and maxlv>={0}", place)))
        player.Mail({ "The guild war", "公会战" },
            { "The war is over, and your guild has reached rank {}.", "公会战已结束，你的公会位列第{}名。" }, band->award, place);
}

/// A player who leaves the guild after the evening's fights gets the prizes at once. There must be an hour in between, as battles may still
/// be going on.
const server::Watch removed("guild day ends early", [](Player& player, const server::Deed&) {
    if (player.Now() < Evening(player.DayZero()).ends + hour)
        return;
    player.Notes("guildwar")["paid"] = player.DayZero();
    Pay(player, player.DayZero());
});

const server::Daily evenings("guild.war", [](Player& player) {
    player.Record("user_guild_fight_period") = Evening(player.DayZero()).Period();
    if (player.IsResident())
        return;
    json::object& notes = player.Notes("guildwar");
    const int64_t last = player.DayZero() - day, paid = notes.contains("paid") ? values::LongIn(notes, "paid") : last - day;
    notes["paid"] = last;
    for (int64_t evening = paid + day; evening <= last && player.Has("gid") > 0 && guilds::IsPaidFor(player, evening); evening += day)
        Pay(player, evening);
});
const server::Share war("guild.war", [](Player& player) {
    player.Record("user_guild_fight_period") = Evening(player.DayZero()).Period();
    player.Notes("guildwar")["paid"] = player.DayZero() - day;
});

}
