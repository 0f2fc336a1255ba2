#include "servers/game.h"

#include "data/base/rows.h"
#include "data/unlocks/rows.h"
#include "platform/values/members.h"

namespace {

/// Returns the guides to newly unlocked features of the game that the player hasn't followed yet, the oldest first.
json::array& WaitingGuides(server::Player& player) { return values::AsList(player.Record("guides")["waiting"]); }

/// Stores the guides to the features that the player's new levels have unlocked.
const server::Watch opened("level", [](server::Player& player, const server::Deed& deed) {
    if (player.IsResident())
        return;
    const int64_t lv = player.Has("lv");
    for (const auto& row : Rows<Base_openFunc, "id">().All()) {
        if (row->openType == Base_openFunc::ByLevel && row->weakTip() == 1 && row->lv > lv - deed.count && row->lv <= lv)
            WaitingGuides(player).emplace_back(row->typeID);
    }
});

/// Returns what the new levels' missions have brought the player in advance, if no reply has told it yet.
json::object Untold(server::Player& player)
{
    json::object& missions = player.Notes("missions");
    const std::string advance = values::TextIn(missions, "untold");
    if (advance.empty())
        return {};
    missions.erase("untold");
    return { { "addWards", advance } };
}

/// The client's message that it has shown the new level. It also contains the guide that begins now, or the one that the player has
/// followed.
const server::Answers levels {
    { "Main.UpOldLv", "weakID -1-99999, followed? number",
        [](server::Player& player, const json::object& params) -> json::object {
            json::object& user = player.Record("user");
            json::array& waiting = WaitingGuides(player);
            const json::value* followed = params.if_contains("followed");
            if (!followed) // The player may follow a guide before the client has shown the new level.
                user["oldLv"] = json::value(user["lv"]);
            user["weakID"] = params.at("weakID");
            if (const auto done = followed ? std::ranges::find(waiting, *followed) : waiting.end(); done != waiting.end())
                waiting.erase(done);
            return followed ? json::object() : Untold(player);
        } },
};

}
