#include "servers/game.h"

#include "data/base/rows.h"
#include "data/dungeons/rows.h"

// Requests for the challenges by famous heroes. Each day another hero can be challenged, and after the last one it starts again.

namespace {

using server::Player;

constexpr int64_t day = 86400; // in seconds

/// Returns the challenges of the calendar.
std::vector<Ptr<Base_copyactivity_famous>> Heroes()
{
    std::vector<Ptr<Base_copyactivity_famous>> heroes;
    for (const auto& row : Rows<Base_copyactivity_famous>().All())
        if (row->isshow)
            heroes.push_back(row);
    return heroes;
}

/// Returns the player's record of a challenge, which is created if it doesn't exist.
json::object& Challenge(Player& player, int32_t cid)
{
    return player.HasRow("user_copyactivity_famous", cid, "cid")
        ? player.Row("user_copyactivity_famous", cid, "cid")
        : player.Add("user_copyactivity_famous", { { "cid", cid }, { "num", 0 }, { "met", 0 } });
}

/// Returns the calendar. When it starts again, the player's records are reset.
json::object Enter(Player& player, const json::object&)
{
    const auto heroes = Heroes();
    const auto length = int64_t(heroes.size()), today = player.DayZero() / day;
    json::object& notes = player.Notes("famous");
    const int64_t round = today / length;
    const bool isNew = !notes.contains("round") || notes["round"] != json::value(round);
    notes["round"] = round;
    json::array calendar;
    for (int64_t i = 0; i < length; ++i) {
        json::object& record = Challenge(player, heroes[size_t(i)]->id);
        if (isNew)
            record["num"] = record["met"] = 0;
        calendar.push_back({ { "id", i + 1 }, { "zoneid", 1 }, { "days", i + 1 }, { "nowday", today % length + 1 },
            { "cid", heroes[size_t(i)]->id }, { "st", player.DayZero() }, { "et", player.DayZero() + day } });
    }
    return { { "user_copyactivity_famous_show", calendar }, { "user_copyactivity_famous", player.Rows("user_copyactivity_famous") } };
}

/// Returns the id of today's challenge.
int32_t Today(Player& player)
{
    const auto heroes = Heroes();
    return heroes[size_t(player.DayZero() / day) % heroes.size()]->id;
}

/// Called when a fight begins. The hero counts as met, even if the player loses.
const server::Watch met("meet famous hero", [](Player& player, const server::Deed& deed) {
    if (deed.id != Today(player))
        throw server::Refusal({ "This hero isn't here today.", "今天不是该武将登场的日子" });
    Challenge(player, int32_t(deed.id))["met"] = 1;
});

/// Called when the player has won the fight, which uses up one of his attempts.
const server::Watch fought("famous hero", [](Player& player, const server::Deed& deed) {
    json::object& record = Challenge(player, int32_t(deed.id));
    record["num"] = record["num"].to_number<int64_t>() + 1;
});

/// When the player buys another attempt, one of the used ones no longer counts.
const server::Watch bought("attempt HeroContents", [](Player& player, const server::Deed&) {
    json::object& record = Challenge(player, Today(player));
    record["num"] = record["num"].to_number<int64_t>() - 1;
});

const server::Answers answers { { "CopyActivityCombat.init", "", Enter } };

}
