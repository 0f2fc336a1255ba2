#include "servers/game.h"

#include "data/base/rows.h"
#include "data/missions/rows.h"
#include "data/mounts/rows.h"
#include "features/missions/server/awards.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"

// The main story, side missions and achievements. The `property` in a mission's table row contains its goal: {"cid":101} to clear a stage,
// {"lv":10} to reach a level, {"heroes":1} to have that many heroes, or {"deed":"Gem.Mosaic|Gem.Composite"} for a request or another deed.
// With "hatched" in addition, a mount that has hatched before counts as well, as there are only a few eggs. {"advance":"gold:100"} is given
// to the player at the beginning, to pay for the new feature of the game.

namespace {

using server::Player;
using namespace server::missions;

constexpr int32_t Doing = 0, Complete = 1;

Ptr<Base_mission> RowOf(int64_t mid) { return Rows<Base_mission, "id">().Find(int32_t(mid)); }

/// Returns whether a mission is finished. For players who begin in the middle of the game, the earlier missions of the story are.
bool IsDone(Player& player, const Base_mission& row)
{
    const json::object& notes = player.Notes("missions");
    const json::value* done = notes.if_contains("done");
    return (row.isMain == Base_mission::Story && row.id < values::LongIn(notes, "from"))
        || (done && std::ranges::find(done->as_array(), json::value(row.id)) != done->as_array().end());
}

/// Returns whether the player has a mount that has hatched from an egg.
bool HasHatched(const Player& player)
{
    return std::ranges::any_of(player.Rows("user_ride"), [](const json::value& mount) {
        const auto row = Rows<Base_ride>().Find(mount.at("rid").to_number<int32_t>());
        return row && row->isHatch == 1 && mount.at("lv") != 0;
    });
}

/// Returns whether the player has reached the mission's goal before getting the mission, by clearing a stage, reaching a level or hatching
/// an egg.
bool IsFulfilled(Player& player, const Base_mission& row)
{
    const json::object& property = row.idictProperty();
    if (property.contains("hatched") && HasHatched(player))
        return true;
    const int64_t cid = values::LongIn(property, "cid"), lv = values::LongIn(property, "lv");
    return (cid > 0 && player.HasRow("user_copy", cid, "copyID") && player.Row("user_copy", cid, "copyID")["isPass"] == 1)
        || (lv > 0 && player.Has("lv") >= lv);
}

/// Stores the current mission of the story and its state in the player's record, since it unlocks some features of the game.
void Mark(Player& player, const Base_mission& row, int32_t status)
{
    if (row.isMain == Base_mission::Story)
        player.Record("user")["mid"] = fmt::format("{}|{}", status, row.id);
}

/// Adds to the progress of a mission that the player has accepted, and completes it when it reaches its goal.
void Advance(Player& player, json::object& mission, const Base_mission& row, int64_t count)
{
    if (mission["status"] != Doing || !mission["isReceive"].as_bool())
        return;
    const int64_t progress = std::min<int64_t>(row.C_Num(), mission["progress"].to_number<int64_t>() + count);
    mission["progress"] = progress;
    if (progress < row.C_Num())
        return;
    mission["status"] = Complete;
    Mark(player, row, Complete);
}

/// Updates the missions whose goal is a number of heroes. All heroes count, even if they joined before the mission.
void CountHeroes(Player& player)
{
    const int64_t heroes = std::ranges::count_if(player.Rows("user_pet"), [](const json::value& hero) { return hero.at("lv") != 0; });
    for (json::value& each : player.Rows("user_mission")) {
        json::object& mission = each.as_object();
        const auto row = RowOf(mission["mid"].to_number<int64_t>());
        if (row && row->idictProperty().contains("heroes"))
            Advance(player, mission, *row, heroes - mission["progress"].to_number<int64_t>());
    }
}

/// Lets the player accept a mission. It is finished at once if its goal has been reached already.
void Take(Player& player, const Base_mission& row)
{
    json::object& mission = player.Row("user_mission", row.id, "mid");
    mission["isReceive"] = true;
    if (row.c_id == Base_mission::Talk || IsFulfilled(player, row))
        Advance(player, mission, row, row.C_Num());
    else if (row.idictProperty().contains("heroes"))
        CountHeroes(player);
}

/// Adds a mission to the player's list. Returns what the player gets in advance for it, such as "gold:100".
std::string Offer(Player& player, const Base_mission& row)
{
    player.Add("user_mission", { { "mid", row.id }, { "progress", 0 }, { "status", Doing }, { "isReceive", false } });
    Mark(player, row, Doing);
    if (row.npc == 0) // no NPC gives this mission, so it begins at once
        Take(player, row);
    return values::TextIn(row.idictProperty(), "advance");
}

/// Returns whether the mission isn't finished yet, and the server answers the requests for it.
bool CanBeOffered(Player& player, const Base_mission& row)
{
    const std::string deeds = values::TextIn(row.idictProperty(), "deed"), needs = values::TextIn(row.idictProperty(), "needs");
    return row.isShow == 1 && !IsDone(player, row) && (deeds.empty() || IsPossible(deeds)) && (needs.empty() || IsPossible(needs));
}

/// Offers the first unfinished mission of the story, and the other missions that the player's level allows, each after the one before it.
/// Returns what the player gets in advance for the new ones.
std::string OfferAll(Player& player)
{
    std::string advances;
    bool hasStory = false;
    for (const auto& row : Rows<Base_mission, "id">().All()) {
        const bool isThere = player.HasRow("user_mission", row->id, "mid");
        if (row->isMain == Base_mission::Story && (hasStory || isThere)) {
            hasStory = true;
            continue;
        }
        const auto before = RowOf(row->pre_mission);
        if (isThere || !CanBeOffered(player, *row)
            || (row->isMain != Base_mission::Story && (player.Has("lv") < row->lv || (before && !IsDone(player, *before)))))
            continue;
        hasStory |= row->isMain == Base_mission::Story;
        Append(advances, Offer(player, *row));
    }
    return advances;
}

/// Offers the first missions. For players who begin in the middle of the game, the story begins at their level.
const server::Share story("story", server::After { "dungeons", "heroes" }, [](Player& player) {
    if (player.IsResident())
        return;
    int32_t from = 0;
    for (const auto& row : Rows<Base_mission, "id">().All())
        if (row->isMain == Base_mission::Story && row->lv <= player.Has("lv") && player.FirstLevel() > 1)
            from = row->id;
    player.Notes("missions") = { { "from", from }, { "done", json::array() } };
    player.Rows("user_mission").clear(); // deletes the missions of versions before 2026-12-27
    OfferAll(player);
});

/// Advances all missions that ask for what the player has just done.
void Count(Player& player, const server::Deed& deed)
{
    std::vector<int64_t> missions;
    for (const json::value& mission : player.All().at("user_mission").as_array())
        if (mission.at("status") == Doing)
            missions.push_back(mission.at("mid").to_number<int64_t>());
    for (const int64_t mid : missions) {
        const auto row = RowOf(mid);
        if (!row)
            continue;
        const json::object& property = row->idictProperty();
        const bool isStage = deed.name == "clear user_copy" && values::LongIn(property, "cid") == deed.id;
        const bool isLevel = deed.name == "level" && values::LongIn(property, "lv") > 0 && IsFulfilled(player, *row);
        if (isStage || isLevel || IsOneOf(values::TextIn(property, "deed"), deed.name))
            Advance(player, player.Row("user_mission", mid, "mid"), *row, isLevel ? row->C_Num() : deed.count);
    }
}

/// The deeds that lead from each step of the forced tutorial to the next one.
constexpr std::array<std::string_view, 17> tutorial { "clear user_copy", "Mission.GetMissionAward", "Mission.ReceiveMission",
    "Mission.GetMissionAward", "Mission.ReceiveMission", "clear user_copy", "Mission.GetMissionAward", "Mission.ReceiveMission",
    "Mission.GetMissionAward", "Box.pump", "Pet.UpPetLv", "Copy.goFight", "clear user_copy", "Mission.GetMissionAward", "Rune.EquipRune",
    "Rune.RiseRune", "Mission.ReceiveMission" };

/// Returns whether the player can do a step of the tutorial now. Some steps need the hero who comes with the first draw, and some are about
/// missions that the player may have accepted or finished already.
bool CanLearn(Player& player, int64_t step)
{
    constexpr int64_t linnet = 1029, nets = 1050, stones = 1060, lamp = 1070;
    constexpr std::array<int64_t, 5> withHer { 10, 11, 14, 15, 16 };
    const bool isWithHer = std::ranges::find(withHer, step) != withHer.end();
    if (!IsPossible(tutorial[size_t(step)]) || (isWithHer && !player.HasRow("user_pet", linnet, "pid")))
        return false;
    const auto is = [&player](int64_t mid, std::string_view member, const json::value& value) {
        return player.HasRow("user_mission", mid, "mid") && player.Row("user_mission", mid, "mid")[member] == value;
    };
    switch (step) {
    case 11:
    case 12: return is(nets, "status", Doing); // the fight that this mission asks for
    case 13: return player.HasRow("user_mission", nets, "mid"); // its award
    case 14: return !is(stones, "status", Complete) && !IsDone(player, *RowOf(stones));
    // A tier can be raised when no place for runes is empty.
    case 15: return std::ranges::count(values::Split(player.Row("user_pet", linnet, "pid")["rune"].as_string()), "0") == 0;
    case 16: return !is(lamp, "isReceive", true) && !IsDone(player, *RowOf(lamp));
    default: return true;
    }
}

/// Continues the tutorial if this deed ends the current step. Steps that the player can't do are skipped.
void Teach(Player& player, std::string_view deed)
{
    int64_t step = player.Has("teachID");
    if (step < 0 || step >= std::ssize(tutorial) || deed != tutorial[size_t(step)])
        return;
    do
        ++step;
    while (step < std::ssize(tutorial) && !CanLearn(player, step));
    player.Record("user")["teachID"] = step;
}

/// Counts whatever the player does for the missions and the tutorial.
const server::Watch progress("", [](Player& player, const server::Deed& deed) {
    if (player.IsResident() || !player.All().contains("user_mission"))
        return;
    Count(player, deed);
    // New missions for a level are offered only when the request that has raised the level is finished.
    json::value& hasRisen = player.Session("missions")["hasRisen"];
    if (deed.name == "level")
        hasRisen = true;
    else if (hasRisen == true && IsRequest(deed.name)) {
        hasRisen = false;
        if (const std::string advance = Pay(player, OfferAll(player)); !advance.empty()) {
            std::string untold = values::TextIn(player.Notes("missions"), "untold");
            Append(untold, advance);
            player.Notes("missions")["untold"] = untold; // the client asks for it when it shows the new level
        }
    }
    Teach(player, deed.name);
});

/// Counts a new hero for the missions whose goal is a number of heroes.
const server::Watch heroes("hero joins", [](Player& player, const server::Deed&) {
    if (!player.IsResident() && player.All().contains("user_mission"))
        CountHeroes(player);
});

/// Gives the player the award of a mission. If there are several groups of awards, the player has chosen one.
json::object Claim(Player& player, const json::object& params)
{
    const auto mid = params.at("mid").to_number<int64_t>();
    const auto row = RowOf(mid);
    if (player.Row("user_mission", mid, "mid")["status"] != Complete || !row)
        throw server::Refusal({ "This mission isn't done yet.", "该任务尚未完成" });
    const int64_t group = std::max<int64_t>(0, values::LongIn(params, "index"));
    player.Remove("user_mission", mid, "mid");
    player.Notes("missions")["done"].as_array().emplace_back(mid);
    std::string awards = Pay(player, row->award, size_t(group));
    Append(awards, Pay(player, OfferAll(player)));
    player.Did(row->isMain == Base_mission::Side || row->isMain == Base_mission::Story ? "mission" : "achievement");
    return { { "delectMissions", mid }, { "addWards", awards } };
}

/// Runs each day. Offers the missions for features that are new in this version.
const server::Daily again("story", [](Player& player) {
    if (player.IsResident())
        return;
    CountHeroes(player);
    // Versions before 2026-12-29 may have offered a mission whose goal was reached already.
    for (json::value& mission : player.Rows("user_mission"))
        if (const auto row = RowOf(mission.at("mid").to_number<int64_t>()); row && IsFulfilled(player, *row))
            Advance(player, mission.as_object(), *row, row->C_Num());
    Pay(player, OfferAll(player));
});

const server::Answers answers {
    { "Mission.ReceiveMission", "mid user_mission.mid",
        [](Player& player, const json::object& params) -> json::object {
            const auto mid = params.at("mid").to_number<int64_t>();
            player.Row("user_mission", mid, "mid");
            Take(player, *RowOf(mid));
            return {};
        } },
    { "Mission.GetMissionAward", "mid user_mission.mid, index? -1-99", Claim },
    // The client sends this request when an egg has hatched.
    { "Mission.updateEggMiss", "",
        [](Player& player, const json::object&) -> json::object {
            player.Did("hatch");
            return {};
        } },
};

}
