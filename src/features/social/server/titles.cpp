#include "data/tables/dbhandle.h"
#include "data/tables/social.h"
#include "features/social/server/people.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "servers/game.h"

// Titles: who has earned which, and which one is worn.

namespace {

using server::Player;

enum Genre : int32_t { Rare = 1000, Level, Vip, Friends, Flowers, Heroes, Social };

int64_t CountOf(Player& player, int32_t genre)
{
    switch (genre) {
    case Level: return player.Has("lv");
    case Vip: return player.Has("vip");
    case Friends: return std::ssize(values::Numbers(json::value_to<std::string>(player.Record("user_social")["fids"])));
    case Flowers: return player.Has("flower");
    case Heroes: return std::ranges::count_if(player.Rows("user_pet"), [](const json::value& hero) { return hero.at("lv") != 0; }) - 1;
    case Social: return player.Has("social");
    default: return 0; // the winners of a week get these
    }
}

/// Once earned, a title stays.
void Renew(Player& player)
{
    for (const auto& title : DBH().SelectDB<Base_title>("base_title", {}, "id")) {
        const int64_t count = CountOf(player, title->genre), target = title->num >= 2 ? title->num : title->condition;
        if (title->genre == Rare)
            continue;
        if (!player.HasRow("user_title", title->id, "tid"))
            player.Add("user_title",
                { { "tid", title->id }, { "timeType", 0 }, { "progress", count }, { "status", 0 }, { "ET", 0 }, { "isGet", 1 } });
        json::object& record = player.Row("user_title", title->id, "tid");
        record["progress"] = count;
        if (count >= target)
            record["status"] = 1;
    }
}

json::object Wear(Player& player, const json::object& wish)
{
    constexpr int32_t special = 1;
    const int64_t tid = values::ParsedLong(wish.at("tid"));
    const auto title = DBH().GetBaseData<Base_title>(int32_t(tid));
    if (!title || title->type != special || player.Row("user_title", tid, "tid")["status"] != 1)
        throw server::Refusal("You haven't earned this title.");
    player.Record("user")["tid"] = values::ParsedInt(wish.at("equip")) == 1 ? tid : 0;
    return {};
}

const server::Answers answers { { "Title.EquipTitle", Wear },
    { "Title.UpdateGetStatus", [](Player& player, const json::object& wish) -> json::object {
         player.Row("user_title", values::ParsedLong(wish.at("tid")), "tid")["isGet"] = 1;
         return {};
     } } };

const server::Share share("social.titles", [](Player& player) {
    Renew(player);
    player.Record("user")["tid"] = player.Has("vip") >= 3 ? 201 : 0;
});
const server::Daily morning("social.titles", Renew);
const server::Watch levels("level", [](Player& player, const server::Deed&) { Renew(player); });
const server::Watch flowers("Social.giveFlower", [](Player& player, const server::Deed&) { Renew(player); });
const server::Watch friends("Social.AskForPass", [](Player& player, const server::Deed&) { Renew(player); });

}
