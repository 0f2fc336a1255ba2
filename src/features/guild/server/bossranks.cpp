#include "features/guild/server/bossranks.h"

#include "data/base/dbhandle.h"
#include "data/dress/rows.h"
#include "data/guild/rows.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/present.h"

namespace guilds {

namespace {

using Ranking = std::vector<std::pair<int64_t, int64_t>>; // pairs of damage and the id of a member or guild, the highest damage first

Ranking Sorted(Ranking ranking)
{
    std::ranges::stable_sort(ranking, std::greater(), &std::pair<int64_t, int64_t>::first);
    return ranking;
}

/// Returns a player's damage to all bosses together.
int64_t Total(const json::object& hurts, int64_t uid)
{
    int64_t total = 0;
    if (const json::value* own = hurts.if_contains(std::to_string(uid)))
        for (const auto& [boss, hurt] : own->as_object())
            total += hurt.to_number<int64_t>();
    return total;
}

/// Returns the ranking of a guild's members.
Ranking OfMembers(const Guild& guild, const json::object& hurts)
{
    Ranking ranking;
    for (const int32_t member : guild.MemberIds())
        ranking.emplace_back(Total(hurts, member), member);
    return Sorted(std::move(ranking));
}

constexpr std::string_view damage = "bossDamage"; // the guild's notes with the damage of all members, also of those who have left since

/// Returns the damage that all members of a guild have done together.
int64_t TotalOf(const Guild& guild, const json::object& hurts)
{
    int64_t total = 0;
    for (const int32_t member : guild.MemberIds())
        total += Total(hurts, member);
    const json::value* noted = guild.Noted(damage);
    return std::max(total, noted ? values::LongIn(noted->as_object(), "total") : 0); // versions before 2026-12-31 noted nothing
}

/// Returns the ranking of all guilds.
Ranking OfGuilds(const std::vector<Guild>& guilds, const json::object& hurts)
{
    Ranking ranking;
    for (const Guild& guild : guilds)
        ranking.emplace_back(TotalOf(guild, hurts), guild.Id());
    return Sorted(std::move(ranking));
}

/// Returns the place in a ranking, counted from 1, or 0 without any damage.
int64_t PlaceOf(const Ranking& ranking, int64_t who)
{
    const auto found = std::ranges::find(ranking, who, &std::pair<int64_t, int64_t>::second);
    return found == ranking.end() || found->first == 0 ? 0 : found - ranking.begin() + 1;
}

/// Returns a row of a ranking as clients read it, with a member and the guild.
json::object Row(Player& member, Guild& guild, int64_t count, int64_t place)
{
    const json::object& user = member.All().at("user").as_object();
    json::object row { { "gid", guild.Id() }, { "uid", member.Uid() }, { "count", count }, { "rank", place },
        { "gname", guild.Record().at("name") } };
    for (const char* field : { "name", "lv", "fight", "vip", "roleId" })
        if (const json::value* value = user.if_contains(field))
            row[field] = *value;
    for (const char* field : { "iconid", "border", "bg" })
        row[field] = guild.Record().at(field);
    const auto coat = DBH().GetBaseData<Base_dress>(member.Coat());
    row["dressid"] = coat ? values::ParseInt(coat->head) : 0; // the client expects the number of the portrait, not the costume's id
    return row;
}

/// Returns the rows of the ranking of members.
json::array MemberRows(Player& player, const Ranking& ranking)
{
    Guild guild = Guild::Of(player);
    json::array rows;
    for (const auto& [count, uid] : ranking)
        for (Player& member : server::Present(player, { int32_t(uid) })) {
            rows.push_back(Row(member, guild, count, PlaceOf(ranking, uid)));
            if (count == 0) // whether the member has been reminded already
                rows.back().get_object()["hitBoss"] = member.Has("hitBoss");
        }
    return rows;
}

/// Returns the rows of the ranking of guilds. Each guild is represented by its leader, or by its first member if it has none.
json::array GuildRows(Player& player, const Ranking& ranking)
{
    json::array rows;
    for (const auto& [count, id] : ranking) {
        Guild guild = Guild::ById(player, id);
        const auto isLeader = [&](int32_t uid) {
            const server::Players member = server::Present(player, { uid });
            return !member.empty() && guilds::DutyOf(member.front()) == guilds::Leader;
        };
        const std::vector<int32_t> members = guild.MemberIds();
        if (count == 0)
            continue;
        const auto leader = std::ranges::find_if(members, isLeader); // usually the first member, so the search is short
        for (Player& shown : server::Present(player, { leader == members.end() ? members.front() : *leader }))
            rows.push_back(Row(shown, guild, count, PlaceOf(ranking, id)));
    }
    return rows;
}

/// Sends a member the prizes for the own place and for that of the guild.
void PayPrize(Player& member, int64_t own, int64_t ofGuild)
{
    const auto pay = [&](int64_t place, int32_t type, const server::Words& text) {
        const auto band
            = DBH().SelectFirstDB<Base_prize_rank>("base_prize_rank", fmt::format("s<={0} and e>={0} and type={1}", place, type));
        if (place > 0 && band)
            member.Mail({ "The guild bosses", "公会首领" }, text, band->award, place);
    };
    // The types of rows in base_prize_rank are 1 for places of guilds, and 2 for places of members.
    pay(own, 2, { "Your damage earned you rank {} in the guild.", "你的伤害在公会中位列第{}名。" });
    pay(ofGuild, 1, { "Your guild has reached rank {}.", "你的公会位列第{}名。" });
}

}

json::object& HurtsOfToday(Player& anybody) { return values::AsObject(anybody.Shared("guildboss")["today"]); }

int64_t TotalOfToday(Player& member) { return Total(HurtsOfToday(member), member.Uid()); }

void CountHurt(Player& member, Guild& guild, int32_t boss, int64_t hurt)
{
    json::object& own = values::AsObject(HurtsOfToday(member)[std::to_string(member.Uid())]);
    const std::string id = std::to_string(boss);
    own[id] = values::LongIn(own, id) + hurt;
    json::object& notes = guild.Notes(damage);
    notes["total"] = values::LongIn(notes, "total") + hurt;
}

void ForgetHurt(Guild& guild) { guild.Notes(damage)["total"] = 0; }

int64_t PlaceInGuild(Player& member, const Guild& guild) { return PlaceOf(OfMembers(guild, HurtsOfToday(member)), member.Uid()); }

json::object Ranks(Player& player, Ranked who)
{
    const json::object hurts = HurtsOfToday(player);
    Guild guild = Guild::Of(player);
    const Ranking members = OfMembers(guild, hurts), all = OfGuilds(Guild::All(player), hurts);
    const auto text = [](int64_t place) { return place > 0 ? std::to_string(place) : server::Say({ "Unranked", "未上榜" }); };
    return { { "rank1", text(PlaceOf(members, player.Uid())) }, { "rank2", text(PlaceOf(all, guild.Id())) },
        { "guildHurt", TotalOf(guild, hurts) },
        { "guildbosslist", who == Ranked::Guilds ? GuildRows(player, all) : MemberRows(player, members) } };
}

json::array BestAgainst(Player& player, std::string_view boss)
{
    const json::object hurts = HurtsOfToday(player);
    Ranking ranking;
    for (const auto& [uid, own] : hurts)
        if (const int64_t hurt = values::LongIn(own.as_object(), boss); hurt > 0)
            ranking.emplace_back(hurt, values::ParseLong(uid));
    json::array rows;
    for (const auto& [hurt, uid] : Sorted(std::move(ranking))) {
        if (rows.size() == 3)
            break;
        for (Player& member : server::Present(player, { int32_t(uid) }))
            if (member.Has("gid") > 0) { // members who have left their guild since are left out
                Guild guild = Guild::Of(member);
                rows.push_back(Row(member, guild, hurt, int64_t(rows.size()) + 1));
            }
    }
    return rows;
}

void PayPrizes(Player& anybody, const json::object& hurts, int64_t day)
{
    std::vector<Guild> all = Guild::All(anybody);
    const Ranking ranking = OfGuilds(all, hurts);
    for (Guild& guild : all) {
        const Ranking members = OfMembers(guild, hurts);
        for (Player& member : guild.Members())
            if (IsPaidFor(member, day))
                PayPrize(member, PlaceOf(members, member.Uid()), PlaceOf(ranking, guild.Id()));
    }
}

void PayPrizeEarly(Player& member, Guild& guild)
{
    const json::object hurts = HurtsOfToday(member);
    if (Total(hurts, member.Uid()) > 0)
        PayPrize(member, PlaceInGuild(member, guild), PlaceOf(OfGuilds(Guild::All(member), hurts), guild.Id()));
}

}
