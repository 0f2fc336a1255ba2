#include "features/guild/server/figures.h"
#include "features/guild/server/guilds.h"

#include "data/base/dbhandle.h"
#include "data/dots/redtype.h"
#include "data/guild/rows.h"
#include "data/player/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/levels.h"
#include "servers/present.h"
#include "servers/reds.h"

// The worship: each day the five strongest members of a guild can be worshipped by the others. The next morning they get prizes for their
// places.

namespace {

using guilds::Guild;
using server::Player;

constexpr size_t places = 5;
constexpr int64_t day = 86'400;

/// Returns a setting of the worship, such as "GOLD_COST", or an empty text if it doesn't exist.
std::string Setting(std::string_view type)
{
    const auto row = DBH().SelectFirstDB<Base_guild_manito>("base_guild_manito", "type = ?", {}, { std::string(type) });
    return row ? row->value : "";
}

/// Returns a member as clients show them in the worship.
json::object Row(Player& member)
{
    json::object row = guilds::FigureOf(member);
    const json::object& user = member.All().at("user").as_object();
    row["gid"] = member.Has("gid");
    row["uid"] = member.Uid();
    row["name"] = user.at("name");
    row["fight"] = user.at("fight");
    row["fight_show"] = user.at("fight");
    return row;
}

/// Chooses the members with the highest power, whom the others can worship today.
void Choose(Guild& guild, int64_t today)
{
    server::Players members = guild.Members();
    std::ranges::stable_sort(members, std::greater(), [](const Player& each) { return each.Has("fight"); });
    json::array uids;
    for (size_t i = 0; i < std::min(places, members.size()); ++i)
        uids.push_back(members[i].get().Uid());
    guild.Notes("worship") = { { "day", today }, { "places", std::move(uids) }, { "first", 0 } };
    guild.Record()["manitoTime"] = (today + day) * 1000; // the end of the day, in milliseconds
}

/// Sends the prizes of the day that began at `dayZero` to those of `members` who were among the five that could be worshipped. Each gets
/// them once a day, since a removed member may be called back.
void Pay(Guild& guild, const server::Players& members, int64_t dayZero)
{
    const json::value* held = guild.Notes("worship").if_contains("places");
    if (!held)
        return;
    const auto uids = json::value_to<std::vector<int32_t>>(*held);
    const std::vector<std::string> prizes = values::Split(Setting("RANK_AWARD"), '|');
    for (Player& member : members)
        if (const auto place = size_t(std::ranges::find(uids, member.Uid()) - uids.begin());
            place < std::min(uids.size(), prizes.size()) && std::exchange(member.Notes("worship")["paid"], dayZero) != dayZero)
            member.Mail({ "The worship", "膜拜" },
                { "You held rank {} among your guild's strongest. This is your reward.", "你在公会膜拜中位列第{}名，这是你的奖励。" },
                prizes[place], place + 1);
}

/// A member who leaves the guild gets the prize for his place at once.
const server::Watch removed("guild day ends early", [](Player& player, const server::Deed&) {
    Guild guild = Guild::Of(player);
    if (values::LongIn(guild.Notes("worship"), "day") == player.DayZero())
        Pay(guild, { player }, player.DayZero());
});

/// When a day begins, sends the prizes for the last one, and chooses the members who can be worshipped today.
const guilds::EachDay morning([](Guild& guild) {
    const server::Players members = guild.Members();
    if (members.empty()) // the guild is being founded
        return;
    // If no member has come for some days, the same members are paid for each of these days.
    constexpr int64_t most = 14;
    const int64_t today = members.front().get().DayZero(), last = values::LongIn(guild.Notes("worship"), "day");
    for (int64_t held = last; held < std::min(today, last + most * day); held += day) {
        server::Players paid = members;
        std::erase_if(paid, [held](const Player& member) { return !guilds::IsPaidFor(member, held); });
        Pay(guild, paid, held);
    }
    Choose(guild, today);
});

/// Returns the members who can be worshipped today. The list doesn't change until midnight.
std::vector<int32_t> Chosen(Player& player)
{
    Guild guild = Guild::Of(player);
    if (values::LongIn(guild.Notes("worship"), "day") != player.DayZero()) {
        Choose(guild, player.DayZero());
        guild.Tell();
    }
    return json::value_to<std::vector<int32_t>>(Guild::Of(player).Notes("worship").at("places"));
}

/// Returns the player's record, which is created again each day. "manitoRole" tells for each of the five members how
/// the player has worshipped them today, or 0.
json::object& Own(Player& player)
{
    json::object& notes = player.Notes("worship");
    if (values::LongIn(notes, "day") != player.DayZero()) {
        notes["day"] = player.DayZero();
        json::object row = Row(player);
        row["num"] = 0;
        row["manitoRole"] = "0,0,0,0,0";
        player.Record("user_guild_manito") = std::move(row);
    }
    return player.Record("user_guild_manito");
}

/// Sends the members who can be worshipped today, the player's own record, and who was the first to worship.
json::object Init(Player& player, const json::object&)
{
    json::array list;
    for (Player& member : server::Present(player, Chosen(player)))
        list.push_back(Row(member));
    json::object reply { { "manitoList", std::move(list) }, { "user_guild_manito", Own(player) },
        { "user_guild", Guild::Of(player).Shown(player) } };
    for (Player& first : server::Present(player, { int32_t(values::LongIn(Guild::Of(player).Notes("worship"), "first")) }))
        reply["first_manito"] = Row(first);
    return reply;
}

/// Worships one of the chosen members, for pearls if "type" is 1, otherwise for gold. Every fifth worship, on average, is lucky and brings
/// more gold.
json::object Worship(Player& player, const json::object& params)
{
    const std::vector<int32_t> chosen = Chosen(player);
    const int64_t place = values::ParsedLong(params.at("pos"));
    const bool isDear = values::ParsedInt(params.at("type")) == 1;
    if (place < 0 || size_t(place) >= chosen.size() || chosen[size_t(place)] != values::ParsedLong(params.at("manito")))
        throw server::Refusal({ "The ranking has just changed.", "排名已变化，请重新选择" });
    const int64_t done = values::LongIn(Own(player), "num");
    server::RequireRight(player, &Base_vip::manitoNum, done, { "You can't worship again today.", "今日膜拜次数已用完" });
    const std::string cost = isDear ? "spar:" + Setting("SPAR_COST") : "gold:" + Setting("GOLD_COST");
    player.Take(cost);
    const bool isLucky = player.Chance().Below(5) == 0;
    std::string award = Setting(isDear ? "SPAR_AWARD" : "GOLD_AWARD");
    if (isLucky)
        award += ",gold:5000";
    award = guilds::Give(player, award, guilds::LimitFor(cost));
    guilds::Count(player, guilds::Activity::Worship);
    json::object& own = Own(player);
    own["num"] = done + 1;
    std::vector<std::string> marks = values::Split(values::TextForm(own["manitoRole"]));
    marks.at(size_t(place)) = isDear ? "1" : "2";
    own["manitoRole"] = values::Join(marks);
    json::object reply { { "award", award }, { "islucky", isLucky ? 1 : 0 } };
    Guild guild = Guild::Of(player);
    if (json::object& notes = guild.Notes("worship"); values::LongIn(notes, "first") == 0) {
        notes["first"] = player.Uid();
        reply["isfirst"] = 1;
    }
    return reply;
}

/// The red dot of the worship is shown until the player has worshipped somebody today.
const server::Red due(RedMessage::RedType::GuildWorship, [](const Player& player) {
    const bool hasLooked = values::LongIn(player.Notes("worship"), "day") == player.DayZero();
    return player.Has("gid") > 0 && (!hasLooked || values::LongIn(player.Record("user_guild_manito"), "num") == 0);
});

const server::Answers answers {
    { "Guild_manito.init", "", Init },
    { "Guild_manito.manitoGod", "manito number, pos number, type number", Worship },
};

}
