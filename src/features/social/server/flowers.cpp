#include "data/base/dbhandle.h"
#include "data/dots/redtype.h"
#include "data/social/ranktype.h"
#include "data/social/rows.h"
#include "platform/ui/richtext.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/people.h"
#include "servers/present.h"
#include "servers/reds.h"
#include "servers/speaker.h"
#include "servers/unclaimed.h"

// Flowers that players send each other, and the weekly ranking of players by received flowers.

namespace {

using server::Player;

constexpr int64_t week = 7 * 86'400;
constexpr size_t logLength = 50;

json::array& List(Player& player, std::string_view name) { return values::AsList(player.Notes("social")[name]); }
const json::array& List(const Player& player, std::string_view name) { return values::RowsIn(player.Notes("social"), name); }

/// Adds an entry to one of the player's lists of flowers. When the list is full, entries older than a week are deleted first, then the
/// oldest ones from strangers. Otherwise a cheat with a hundred accounts could push out all others.
void Note(Player& player, std::string_view list, const Player& other, int64_t kind)
{
    const int64_t last = values::LongIn(player.Notes("social"), "last") + 1;
    player.Notes("social")["last"] = last;
    json::array& lines = List(player, list);
    lines.push_back({ { "id", last }, { "uid", player.Uid() }, { "fid", other.Uid() }, { "flowerid", kind }, { "time", player.Now() },
        { "near", int64_t(server::NearnessOf(player, other)) } });
    const auto worth = [since = player.Now() - week](const json::value& line) {
        const json::object& row = line.as_object();
        return values::LongIn(row, "time") < since ? -1 : values::LongIn(row, "near");
    };
    while (lines.size() > logLength)
        lines.erase(std::ranges::min_element(lines.begin(), lines.end() - 1, {}, worth));
}

/// Returns all players who have received flowers, those with the most first.
server::Players Ranking(Player& player)
{
    server::Players ranked = player.Everybody();
    std::erase_if(ranked, [](const Player& each) { return each.Has("flower") == 0; });
    server::SortByMost(ranked, [](const Player& each) { return std::pair(each.Has("flower"), each.Has("fight")); });
    return ranked;
}

/// Stores the player's place in the player's record. The other players' places are updated when they open the ranking, as a few flowers may
/// change many places.
server::Players Rank(Player& player)
{
    server::Players ranked = Ranking(player);
    const auto place = std::ranges::find(ranked, &player, [](const Player& each) { return &each; }) - ranked.begin() + 1;
    player.Record("user")["flowerRank"] = player.Has("flower") > 0 && place <= RankedPlaces ? place : 0;
    return ranked;
}

/// Takes the price of flowers from the player. Flowers of kind 1 are free, for a few friends a day. Of kinds 3 and 4, the first of each day
/// is free.
void Pay(Player& player, const Base_flower& flower, int32_t fid)
{
    json::object& social = player.Record("user_social");
    const std::string sent = json::value_to<std::string>(social["sendflowerfids"]);
    if (player.Has("vip") < flower.openVip)
        throw server::Refusal({ "These flowers are for a higher VIP level.", "VIP等级不足，无法赠送该鲜花" });
    if (flower.id == 1) { // the free flower, which each friend can get once a day
        if (social["send_flower"].to_number<int64_t>() < 1 || values::NamesId(sent, fid))
            throw server::Refusal({ "One a day for each friend.", "每位好友每天一次" });
        social["send_flower"] = social["send_flower"].to_number<int64_t>() - 1;
        social["sendflowerfids"] = sent.empty() ? std::to_string(fid) : fmt::format("{},{}", sent, fid);
        return;
    }
    // the flowers of these kinds that were sent today
    const char* counter = flower.id == 3 ? "flowerNum" : flower.id == 4 ? "flowerNum9" : nullptr;
    const bool isFree = counter && social[counter].to_number<int64_t>() == 0;
    if (!isFree)
        player.Take(fmt::format("spar:{}", flower.price));
    if (counter)
        social[counter] = social[counter].to_number<int64_t>() + 1;
}

/// Gives flowers to another player: takes the price, rewards both players and announces the largest bouquet to everybody.
json::object Give(Player& player, const json::object& params)
{
    Player& other = player.Other(params.at("fid"));
    const auto flower = DBH().GetBaseData<Base_flower>(int32_t(values::ParsedLong(params.at("id"))));
    if (!flower || &other == &player || server::HasBlocked(other, player.Uid()))
        throw server::Refusal({ "These flowers can't be sent.", "无法赠送该鲜花" });
    const bool isNews = flower->id == 4; // everybody in the world hears of the largest bouquet
    server::RefuseFlood(player, isNews ? server::everybody : server::ReaderOf(player, other.Uid()));
    Pay(player, *flower, other.Uid());
    const std::string awards = player.Give(flower->gain);
    other.Give(flower->give);
    Note(other, "flowers", player, flower->id);
    Note(player, "flowerlog", other, flower->id);
    Rank(player);
    if (isNews) {
        const std::string giver = values::TextForm(player.Record("user")["name"]),
                          receiver = values::TextForm(other.Record("user")["name"]);
        for (Player& each : player.Everybody())
            if (each.IsHere() && !server::HasBlocked(each, player.Uid())) {
                const std::string news = each.Say({ "{}: 999 flowers for {}!", "{}向{}赠送了999朵鲜花！" });
                each.Push("sig_boUser",
                    { { "sigType", "flower999" }, { "giveName", giver }, { "acceptName", receiver },
                        { "activeCodeInfo", fmt::format(fmt::runtime(news), Escaped(giver), Escaped(receiver)) } });
            }
    }
    // Residents, who are played by the server, send a single flower back.
    if (other.IsResident() && !player.IsResident())
        other.Later(6, "Social.giveFlower", { { "fid", player.Uid() }, { "id", 1 } });
    return { { "num", other.Has("flower") }, { "addWards", awards }, { "user_social", player.Record("user_social") } };
}

/// Returns whether the player has received flowers of the kinds `first` to `last` since looking at them. The note `seen` contains the
/// number of the last entry that the player has seen.
bool HasNew(const Player& player, const char* seen, int32_t first, int32_t last)
{
    const int64_t known = values::LongIn(player.Notes("social"), seen);
    return std::ranges::any_of(List(player, "flowers"), [&](const json::value& line) {
        const auto kind = line.at("flowerid").to_number<int64_t>();
        return kind >= first && kind <= last && line.at("id").to_number<int64_t>() > known;
    });
}

/// Marks all flowers that the player has received so far as seen.
void SetSeen(Player& player, const char* seen) { player.Notes("social")[seen] = values::LongIn(player.Notes("social"), "last"); }

/// The red dots for new flowers: one for small numbers of them (kinds 1 and 2), one for large numbers.
const server::Red small(RedMessage::RedType::Flower1, [](const Player& player) { return HasNew(player, "smallSeen", 1, 2); });
const server::Red large(RedMessage::RedType::Flower99, [](const Player& player) { return HasNew(player, "largeSeen", 3, 4); });

/// Returns the lists of flowers. Small numbers of flowers count as seen now, since the window shows them first. For the large ones, the
/// client sends a separate request.
json::object Log(Player& player, const json::object&)
{
    Rank(player);
    SetSeen(player, "smallSeen");
    const auto block = [&](std::string_view list, const char* key) -> json::object {
        std::vector<int32_t> uids;
        for (const json::value& line : List(player, list))
            uids.push_back(line.at("fid").to_number<int32_t>());
        std::ranges::sort(uids);
        uids.erase(std::unique(uids.begin(), uids.end()), uids.end());
        return { { key, List(player, list) }, { "noticeInfo", social::Briefs(player, uids) } };
    };
    return { { "user_social_flower", block("flowers", "flowerlist") }, { "user_social_flower_log", block("flowerlog", "loglist") } };
}

// ---- The weekly ranking ----

/// Sends the prize of the last week by mail if the player hasn't claimed it.
void SendLastPrize(Player& player)
{
    const json::object& social = player.Record("user_social");
    const auto tier = DBH().GetBaseData<Base_flower_ranking>(int32_t(social.at("rankid").to_number<int64_t>()));
    if (tier && social.at("isGet") != true && !player.IsResident())
        server::SendUnclaimed(player, { "The flowers of last week", "上周鲜花榜" }, tier->award);
}

/// Ends a week: all players in the ranking can claim a prize, and the first three get a title until the next week has ended.
void BeginWeek(Player& player)
{
    constexpr int32_t firstTitle = 62, titles = 3;
    json::object& shared = player.Shared("flowers");
    const int64_t end = social::FlowerWeekEnd(player);
    // Versions before 2026-12-28 stored a later hour of the same day.
    const bool hasEnded = shared.contains("end") && values::LongIn(shared, "end") + 86'400 < end;
    shared["end"] = end;
    if (!hasEnded)
        return;
    for (Player& each : player.Everybody()) {
        SendLastPrize(each);
        each.Record("user_social")["rankid"] = 0;
        each.Record("user_social")["isGet"] = false;
    }
    int32_t place = 0;
    for (Player& each : Ranking(player)) {
        ++place;
        if (const auto tier
            = DBH().SelectFirstDB<Base_flower_ranking>("base_flower_ranking", "min <= ? and max >= ?", {}, { place, place }))
            each.Record("user_social")["rankid"] = tier->id;
        if (place <= titles)
            social::Crown(each, firstTitle + place - 1, end);
    }
}

/// Runs each day. The function does nothing until the week is over.
const server::Daily morning("social.flowers", BeginWeek);

/// Returns the first places of the ranking for the client.
json::array Board(const server::Players& ranked)
{
    json::array board;
    for (const Player& each : std::span(ranked).first(std::min<size_t>(ranked.size(), RankedPlaces)))
        board.push_back({ { "flowerRank", int64_t(board.size()) + 1 }, { "flower", each.Has("flower") },
            { "name", each.All().at("user").at("name") } });
    return board;
}

/// Returns the ranking, the player's own place, and when the week ends.
json::object Open(Player& player, const json::object&)
{
    const server::Players ranked = Rank(player);
    return { { "awardTime", social::FlowerWeekEnd(player) },
        { "myRank",
            { { "flowerRank", player.Has("flowerRank") }, { "flower", player.Has("flower") }, { "name", player.Record("user")["name"] } } },
        { "refreshTime", player.Now() + 300 }, { "flowerList", Board(ranked) } };
}

/// Gives the player the prize of the last week.
json::object TakeAward(Player& player, const json::object&)
{
    json::object& social = player.Record("user_social");
    const auto tier = DBH().GetBaseData<Base_flower_ranking>(int32_t(social["rankid"].to_number<int64_t>()));
    if (!tier || social["isGet"] == true)
        throw server::Refusal({ "There is nothing to claim.", "没有可领取的奖励" });
    social["isGet"] = true;
    return { { "boxaward", player.Give(tier->award) }, { "user_social", social } };
}

const server::Answers answers { { "Social.giveFlower", "fid player, id number", Give }, { "Social.getUserFlower", "", Log },
    { "Social.flowerRead", "",
        [](Player& player, const json::object&) {
            SetSeen(player, "largeSeen");
            return json::object();
        } },
    { "Social.Open", "", Open },
    { "Social.RefreshRank", "",
        [](Player& player, const json::object&) -> json::object {
            return { { "flowerList", Board(Rank(player)) }, { "refreshTime", player.Now() + 300 } }; // the client asks again then
        } },
    { "Social.ResetAward", "",
        [](Player& player, const json::object&) -> json::object { return { { "awardTime", social::FlowerWeekEnd(player) } }; } },
    { "Social.GetAward", "", TakeAward },
    { "Chat.openFlower", "fid player", [](Player& player, const json::object& params) -> json::object {
         return { { "friendinfo", social::Brief(player.Other(params.at("fid"))) } };
     } } };

}

/// Returns the next midnight at which a Thursday begins. The weekday is calculated for noon by the server's clock, since the date in
/// Greenwich is the same then.
int64_t social::FlowerWeekEnd(const Player& anybody)
{
    constexpr int64_t day = 86'400;
    return anybody.DayZero() + week - (anybody.DayZero() + day / 2) / day % 7 * day;
}

namespace {

/// Initial values: residents (simulated players) have received flowers already, and players who begin with some progress can claim a prize.
const server::Share share("social.flowers", server::After { "social" }, [](Player& player) {
    player.Record("user")["flower"] = player.IsResident() ? (player.Uid() % 11) * 7 : player.HasHeadStart() ? 12 : 0;
    player.Record("user")["social"] = player.HasHeadStart() ? 130 : 0;
    player.Record("user")["flowerRank"] = 0;
    BeginWeek(player);
    if (player.IsResident() || !player.HasHeadStart())
        return;
    player.Record("user_social")["rankid"] = 4;
    for (const int32_t kind : { 1, 2 })
        Note(player, "flowers", player.Other(200'000 + kind), kind); // from the first two residents
});

}
