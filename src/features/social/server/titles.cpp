#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/heroes/rows.h"
#include "data/social/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/people.h"
#include "servers/present.h"

// Titles: which ones a player has earned, and which one the player wears.

namespace {

using server::Player;

enum Genre : int32_t { Rare = 1000, Level, Vip, Friends, Flowers, Heroes, Social };

/// Returns the player's progress towards the titles of this genre.
int64_t CountOf(Player& player, int32_t genre)
{
    switch (genre) {
    case Level: return player.Has("lv");
    case Vip: return player.Has("vip");
    case Friends: return std::ssize(social::FriendsOf(player));
    case Flowers: return player.Has("flower");
    case Heroes: // main heroes aren't counted
        return std::ranges::count_if(player.Rows("user_pet"), [](const json::value& hero) {
            const auto row = Rows<Base_pet>().Find(hero.at("pid").to_number<int32_t>());
            return hero.at("lv") != 0 && row && row->lead == 0;
        });
    case Social: return player.Has("social");
    default: return 0; // other titles are given only to the best players, by Crown
    }
}

/// Returns the player's record of a title. If there is none yet, creates it for a title that hasn't been earned.
json::object& TitleOf(Player& player, int32_t tid)
{
    if (!player.HasRow("user_title", tid, "tid"))
        player.Add("user_title", { { "tid", tid }, { "timeType", 0 }, { "progress", 0 }, { "status", 0 }, { "ET", 0 }, { "isGet", 1 } });
    return player.Row("user_title", tid, "tid");
}

/// Marks a title as earned. "isGet" stays 0 until the client has shown the title.
void Earn(json::object& record)
{
    if (record["status"] == 1)
        return;
    record["status"] = 1;
    record["isGet"] = 0;
}

/// Removes titles that have expired. If the player was wearing one, stores that for Crown.
void EndTitles(Player& player)
{
    for (json::value& row : player.Rows("user_title")) {
        json::object& record = row.as_object();
        const int64_t end = record["ET"].to_number<int64_t>();
        if (end == 0 || end > player.Now() || record["status"] != 1)
            continue;
        record["status"] = 0;
        if (player.Has("tid") != record["tid"].to_number<int64_t>())
            continue;
        player.Record("user")["tid"] = 0;
        player.Notes("titles") = { { "takenOff", record["tid"] }, { "day", player.DayZero() } };
    }
}

/// Gives the champion's title for a day to the player who holds the arena's first place at midnight.
void CrownChampion(Player& player)
{
    constexpr int32_t champion = 61;
    const json::value* places = player.Shared("arena").if_contains("places");
    for (const json::value& uid : places ? places->as_array() : json::array())
        for (const Player& first : server::Present(player, { uid.to_number<int32_t>() })) {
            if (&first == &player)
                social::Crown(player, champion, player.DayZero() + 86'400);
            return;
        }
}

/// Returns whether a title is the first of its chain, or follows an earned one. Only such titles have a record.
bool IsWithinReach(Player& player, const Base_title& title)
{
    return title.prevId == 0
        || (player.HasRow("user_title", title.prevId, "tid") && player.Row("user_title", title.prevId, "tid")["status"] == 1);
}

/// Updates the player's titles. Most titles are kept once they are earned.
void Renew(Player& player)
{
    for (const auto& title : DBH().SelectDB<Base_title>("base_title", {}, "id")) {
        const int64_t count = CountOf(player, title->genre), target = title->num >= 2 ? title->num : title->condition;
        if (title->genre == Rare)
            continue;
        if (!IsWithinReach(player, *title)) {
            if (player.HasRow("user_title", title->id, "tid"))
                player.Remove("user_title", title->id, "tid"); // Versions before 2026-12-28 stored records of all titles.
            continue;
        }
        json::object& record = TitleOf(player, title->id);
        record["progress"] = count;
        if (count >= target)
            Earn(record);
    }
}

/// Updates the titles if one of the values that they depend on has changed. Called after each request, as titles can be earned in many
/// ways, even by other players' actions.
void Look(Player& player)
{
    std::array<int64_t, 6> counts {};
    for (int32_t genre = Level; genre <= Social; ++genre)
        counts[size_t(genre - Level)] = CountOf(player, genre);
    const json::value now(values::Join(counts));
    json::value& before = player.Session("titles")["counts"];
    if (before == now)
        return;
    before = now;
    Renew(player);
}

/// Puts on a special title that the player has earned, or takes it off if `equip` isn't 1.
json::object Wear(Player& player, const json::object& params)
{
    constexpr int32_t special = 1;
    Renew(player);
    EndTitles(player);
    const int64_t tid = values::ParsedLong(params.at("tid"));
    const auto title = DBH().GetBaseData<Base_title>(int32_t(tid));
    if (!title || title->type != special || player.Row("user_title", tid, "tid")["status"] != 1)
        throw server::Refusal({ "You haven't earned this title.", "尚未获得该称号" });
    player.Record("user")["tid"] = values::ParsedInt(params.at("equip")) == 1 ? tid : 0;
    return {};
}

const server::Answers answers { { "Title.EquipTitle", "tid number, equip 0-1", Wear },
    { "Title.UpdateGetStatus", "tid user_title.tid", [](Player& player, const json::object& params) -> json::object {
         player.Row("user_title", values::ParsedLong(params.at("tid")), "tid")["isGet"] = 1;
         return {};
     } } };

/// Gives a new player the titles that are earned already. From VIP 3 on, the player also wears one.
const server::Share share("social.titles", server::After { "heroes", "social.flowers" }, [](Player& player) {
    Renew(player);
    for (json::value& title : player.Rows("user_title"))
        title.as_object()["isGet"] = 1; // Titles that the player has from the beginning aren't shown as new.
    player.Record("user")["tid"] = player.Has("vip") >= 3 ? 201 : 0;
});
/// Runs each day: updates the titles, gives the arena's champion a title, and removes expired ones.
const server::Daily morning("social.titles", server::After { "residents" }, [](Player& player) { // residents may gain a level
    Renew(player);
    // CrownChampion comes before EndTitles. Otherwise a champion who keeps the title would lose it for a moment and no longer wear it.
    CrownChampion(player);
    EndTitles(player);
});
const server::Watch deeds("", [](Player& player, const server::Deed& deed) {
    if (deed.request && !player.IsResident())
        Look(player);
});

}

/// Gives a player a title that only the best players have. It expires at `until`.
void social::Crown(Player& player, int32_t tid, int64_t until)
{
    json::object& record = TitleOf(player, tid);
    Earn(record);
    record["ET"] = until;
    // If the player was wearing the same title until it expired today, it is put on again.
    json::object& notes = player.Notes("titles");
    if (player.Has("tid") == 0 && values::LongIn(notes, "takenOff") == tid && values::LongIn(notes, "day") == player.DayZero()) {
        player.Record("user")["tid"] = tid;
        record["isGet"] = 1;
        notes.clear();
    }
}
