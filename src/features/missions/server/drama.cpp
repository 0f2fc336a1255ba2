#include "servers/game.h"
#include "servers/levels.h"

#include "data/base/rows.h"
#include "data/missions/rows.h"
#include "data/player/rows.h"
#include "features/missions/server/awards.h"
#include "platform/values/members.h"

// The town's side stories. One is offered at a time, and each one once a day. The VIP level determines how many refusals a day are free.
// After any other refusal, the player has to wait half an hour for the next story.

namespace {

using server::Player;
using namespace server::missions;

constexpr int32_t Offered = 0, Taken = 1, Complete = 2;

/// How much NPCs like the player. An NPC who likes the player appears in town.
const server::Goods favour("n", "user_npc", "nid", "exp", [](int32_t) { return json::object { { "isshow", 1 } }; });
/// Repairs records of versions before 2026-12-29, so that these NPCs appear in town.
const server::Repair shown(2, [](Player& player) {
    for (json::value& grateful : player.Rows("user_npc"))
        grateful.as_object()["isshow"] = 1;
});

/// Offers a side story to the player, from the time `from` on.
void Tell(Player& player, const Base_mission_drama& row, int64_t from)
{
    if (!player.HasRow("user_mission_drama", row.id, "mid"))
        player.Add(
            "user_mission_drama", { { "mid", row.id }, { "type", row.type }, { "progress", 0 }, { "prizes", false }, { "num", row.num } });
    json::object& story = player.Row("user_mission_drama", row.id, "mid");
    story["status"] = Offered;
    story["isShow"] = true;
    story["ET"] = from;
}

/// Returns whether the player has refused this story for good. Some stories are offered only once.
bool IsRefused(const Player& player, const Base_mission_drama& row)
{
    const json::value* refused = player.Notes("stories").if_contains("refused");
    return refused && std::ranges::find(refused->as_array(), json::value(row.id)) != refused->as_array().end();
}

/// Returns the first story with an id between `last` and `end` that can be offered to the player, or null.
Ptr<Base_mission_drama> Between(Player& player, int64_t last, int64_t end)
{
    for (const auto& row : Rows<Base_mission_drama, "id">().All())
        if (row->id > last && row->id < end && row->isShow == 1 && player.Has("lv") >= row->minlv && player.Has("lv") <= row->maxlv
            && !IsRefused(player, *row))
            return row;
    return nullptr;
}

/// Hides the last story and offers the next one, which begins at the time `from`. The old record isn't deleted, as clients can't delete it.
/// Each story is offered only once a day, since its award is worth more than the fight costs. So a day begins with the story that was open
/// at midnight, and ends before that story.
void TellNext(Player& player, int64_t last, int64_t from)
{
    for (json::value& story : player.Rows("user_mission_drama"))
        story.as_object()["isShow"] = false;
    constexpr int64_t none = std::numeric_limits<int64_t>::max();
    const int64_t first = values::LongIn(player.Notes("stories"), "first");
    Ptr<Base_mission_drama> next = Between(player, last, last < first ? first : none);
    if (!next && last >= first)
        next = Between(player, 0, first);
    if (next)
        Tell(player, *next, from);
}

/// Completes the side story whose goal is to clear this stage.
void Cleared(Player& player, int64_t stage)
{
    for (json::value& story : player.Rows("user_mission_drama")) {
        const auto row = Rows<Base_mission_drama>().Find(story.at("mid").to_number<int32_t>());
        if (row && story.at("isShow") == true && story.at("status") == Taken && json::parse(row->property).at("cid") == stage)
            story.as_object()["status"] = Complete;
    }
}

/// Offers the first side story to a new player. Residents, whom the server plays, have none.
const server::Share share("drama missions", [](Player& player) {
    if (!player.IsResident())
        TellNext(player, /*last=*/0, /*from=*/0);
});
/// Renews the free refusals. The story that is open at midnight becomes the first one of the new day.
const server::Daily newDay("drama missions", [](Player& player) {
    if (player.IsResident())
        return;
    if (player.Has("dramaNum") > 0)
        player.Record("user")["dramaNum"] = 0;
    const json::array& stories = player.Rows("user_mission_drama");
    const auto open = std::ranges::find_if(stories, [](const json::value& story) { return story.at("isShow") == true; });
    player.Notes("stories")["first"] = open == stories.end() ? json::value(0) : open->at("mid");
    if (open == stories.end())
        TellNext(player, /*last=*/0, /*from=*/0);
});
/// A cleared stage can complete a side story.
const server::Watch stages("clear user_copy", [](Player& player, const server::Deed& deed) { Cleared(player, deed.id); });
/// Offers the first story as soon as the player's level is high enough for one.
const server::Watch levels("level", [](Player& player, const server::Deed&) {
    if (!player.IsResident() && player.Rows("user_mission_drama").empty())
        TellNext(player, /*last=*/0, /*from=*/0);
});

/// Returns the player's side story if it is open and has this state. Otherwise refuses the request.
json::object& StoryOf(Player& player, const json::object& params, int32_t status)
{
    json::object& story = player.Row("user_mission_drama", params.at("mid").to_number<int64_t>(), "mid");
    if (story["isShow"] != true || story["status"] != status || story["ET"].to_number<int64_t>() > player.Now())
        throw server::Refusal({ "This story isn't open yet.", "该支线任务尚未开启" });
    return story;
}

const server::Answers answers {
    { "Mission.ReceiveMissionDrama", "mid user_mission_drama.mid",
        [](Player& player, const json::object& params) -> json::object {
            StoryOf(player, params, Offered)["status"] = Taken;
            return {};
        } },
    { "Mission.getMissionDramaAward", "mid user_mission_drama.mid, index number",
        [](Player& player, const json::object& params) -> json::object {
            const auto mid = params.at("mid").to_number<int32_t>();
            StoryOf(player, params, Complete);
            const auto row = Rows<Base_mission_drama>().Find(mid);
            std::string awards = Pay(player, row->award, size_t(std::max<int64_t>(0, params.at("index").to_number<int64_t>())));
            Append(awards, Pay(player, row->subaward)); // the NPC likes the player more
            TellNext(player, mid, /*from=*/0);
            player.Did("mission");
            return { { "addWards", awards } };
        } },
    { "Mission.refuseDramaMission", "mid user_mission_drama.mid",
        [](Player& player, const json::object& params) -> json::object {
            constexpr int64_t halfHour = 1800;
            const auto mid = params.at("mid").to_number<int64_t>();
            const auto rights = server::RightsOf(player);
            const bool isFree = rights && player.Has("dramaNum") < rights->dramaMisNum;
            const json::object& story = player.Row("user_mission_drama", mid, "mid");
            if (story.at("isShow") != true) // Otherwise the player could refuse an earlier story and get those after it again.
                throw server::Refusal({ "This story isn't open yet.", "该支线任务尚未开启" });
            const bool isUnique = story.at("type") != 0;
            if (isUnique && !isFree)
                values::AsList(player.Notes("stories")["refused"]).emplace_back(mid);
            player.Record("user")["dramaNum"] = player.Has("dramaNum") + 1;
            TellNext(player, mid, isFree || isUnique ? 0 : player.Now() + halfHour);
            return {};
        } },
};
}
