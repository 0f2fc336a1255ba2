#include "features/guild/server/guilds.h"

#include "data/base/rows.h"
#include "data/tables/dbhandle.h"
#include "data/tables/guild.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/residents.h"
#include "servers/roomguests.h"
#include "servers/speaker.h"

#include <set>

// The war of the guilds. Each evening one city is fought for, in the order of the map; when all have had their turn, a new bout begins.

namespace {

using guilds::Guild;
using server::Player;

constexpr int64_t day = 86'400, hour = 3600;

/// One evening of the war.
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
    size_t place; // of the city, among all
    Ptr<Base_guild_fight> city;
};

/// Forgets evenings for which nobody is paid any more. All that is kept here is read and written together.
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

/// What the residents of a guild win, who fight while the hour passes: those who belonged to it when the evening began. It is kept when the
/// evening ends, as the guild changes later, unless it is nothing. A guild that didn't exist yet has won nothing.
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

/// What a guild has won on an evening.
int64_t Points(Player& anybody, const Guild& guild, const Evening& evening)
{
    const int64_t residents = PointsOfResidents(anybody, guild, evening);
    return values::LongIn(anybody.Shared("guildwar"), fmt::format("{}/{}", evening.number, guild.Id())) + residents;
}

json::object CityRow(Player& anybody, const Guild& guild, const Evening& evening)
{
    const int64_t points = Points(anybody, guild, evening);
    json::object row { { "id", evening.number * 1000 + guild.Id() }, { "gid", guild.Id() }, { "city", evening.city->id },
        { "period", evening.number }, { "point", points }, { "win", points / 10 }, { "total", points / 6 } };
    for (const char* field : { "name", "iconid", "border", "bg" })
        row[field] = guild.Record().at(field);
    return row;
}

void SortByPoints(json::array& rows)
{
    std::ranges::stable_sort(rows, std::greater(), [](const json::value& row) { return row.at("point").to_number<int64_t>(); });
}

/// The guilds that have points in the city of that evening, the best first.
json::array OfCity(Player& anybody, const std::vector<Guild>& guilds, const Evening& evening)
{
    json::array rows;
    for (const Guild& guild : guilds)
        if (Points(anybody, guild, evening) > 0)
            rows.push_back(CityRow(anybody, guild, evening));
    SortByPoints(rows);
    return rows;
}

/// The evenings of a bout until now.
std::vector<Evening> Bout(const Evening& last)
{
    std::vector<Evening> evenings;
    for (auto ago = int64_t(last.place); ago >= 0; --ago)
        evenings.emplace_back(last.dayZero - ago * day);
    return evenings;
}

/// What the guilds have for the cities that they hold.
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

/// The player's own guild, and those that may have points. There may be hundreds, and hardly any of them fights.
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

/// All guilds of the bout, the best first. Those without points have no rank.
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

json::array Own(Player& player, const json::array& ranking)
{
    json::array own;
    std::ranges::copy_if(ranking, std::back_inserter(own), [&](const json::value& row) { return row.at("gid") == player.Has("gid"); });
    return own;
}

json::object Init(Player& player, const json::object&)
{
    Guild::Of(player);
    const Evening today(player.DayZero());
    const std::vector<Guild> guilds = Fighting(player);
    json::array cities;
    for (const Evening& evening : Bout(today))
        for (json::value& row : OfCity(player, guilds, evening))
            cities.push_back(std::move(row));
    return { { "user_guild_fight_period", today.Period() }, { "user_guild_fight_ranking", Own(player, Ranking(player, guilds, today)) },
        { "user_guild_fight_city", std::move(cities) } };
}

json::object Rank(Player& player, const json::object&)
{
    json::array ranking = Ranking(player, Fighting(player), Evening(player.DayZero()));
    json::array own = Own(player, ranking);
    ranking.erase(
        std::remove_if(ranking.begin(), ranking.end(), [](const json::value& row) { return row.at("rank") == 0; }), ranking.end());
    return { { "user_guild_fight_ranking", std::move(own) }, { "user_guild_fight_ranking_list", std::move(ranking) } };
}

/// Who holds the city, what the own guild has by now, and who may be called into a room there: players before residents.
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

json::object Invite(Player& player, const json::object& params)
{
    Player& member = player.Other(params.at("invite_uid"));
    if (player.Has("gid") < 1 || member.Has("gid") != player.Has("gid"))
        throw server::Refusal("Only members of the guild can be called.");
    server::RefuseFlood(player);
    server::GoToRoom(member, player,
        { { .room = values::TextForm(params.at("room_id")), .lobby = server::LobbyOfGuild(player.Has("gid")), .hesitation = 3 } });
    if (server::MayAsk(player, member)) // nobody learns that they are on a black list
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

/// A battle in a room tells what it was worth to the guild for which the player set out: `player.Did("guild war", points, guild)`.
const server::Watch battles("guild war", [](Player& player, const server::Deed& deed) {
    const std::string place = fmt::format("{}/{}", Evening(player.DayZero()).number, deed.id);
    json::object& points = player.Shared("guildwar");
    points[place] = values::LongIn(points, place) + deed.count;
    player.PushToOthers("sig_boUser", { { "sigType", "GuildFight" } }); // whoever looks at the map asks for the points
});

/// Called before somebody joins or leaves a guild, so that the evenings that are over keep their points.
const server::Watch changes("guild changes", [](Player& player, const server::Deed&) {
    const std::vector<Guild> guilds = Fighting(player);
    for (const Evening& evening : Bout(Evening(player.DayZero())))
        for (const Guild& guild : guilds)
            if (player.Now() >= evening.ends)
                PointsOfResidents(player, guild, evening);
});

/// What an evening has brought: who took its city and, at the end of a bout, the places of the guilds. All members of all guilds are paid
/// by it, so it is found once.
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

void Pay(Player& player, int64_t dayZero)
{
    const Evening evening(dayZero);
    if (values::LongIn(guilds::OwnRow(player), "timeJoin") >= evening.ends)
        return;
    const json::object outcome = Outcome(player, evening);
    if (outcome.at("holder") == player.Has("gid"))
        player.Mail(
            { "The guild war", "公会战" }, { "Your guild has taken {}.", "你的公会占领了{}。" }, evening.city->awards, evening.city->name);
    const int64_t place = values::LongIn(outcome.at("places").as_object(), std::to_string(player.Has("gid")));
    if (const auto band
        = DBH().SelectFirstDB<Base_guild_fight_award>("base_guild_fight_award", fmt::format("minlv<={0} and maxlv>={0}", place)))
        player.Mail({ "The guild war", "公会战" },
            { "The war is over, and your guild has reached place {}.", "公会战已结束，你的公会位列第{}名。" }, band->award, place);
}

/// Whoever has to leave the guild late in the evening has fought for it. Before that, battles may still go on.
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
