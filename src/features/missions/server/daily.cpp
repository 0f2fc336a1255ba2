#include "servers/game.h"

#include "data/activities/rows.h"
#include "data/base/rows.h"
#include "data/missions/rows.h"
#include "data/mounts/rows.h"
#include "features/missions/model/buybackprice.h"
#include "features/missions/server/awards.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/levels.h"
#include "servers/unclaimed.h"

// The daily missions, the boxes that activity points open, and the missed awards that players can buy afterwards.

namespace {

using server::Player;
using namespace server::missions;

constexpr int32_t Doing = 0, Complete = 1, Paid = 2;
constexpr int32_t ofCards = 116; // the condition (`c_id`) of missions for players with a monthly or permanent card
constexpr int32_t ofMounts = 108, ofHeroes = 114; // the conditions of missions for feeding a mount or a hero

/// Returns the deeds that count for a daily mission, by the type of its condition.
std::string_view DeedsOf(int32_t condition)
{
    static const std::map<int32_t, std::string_view> deeds { { 12, "Raids.StartRaids|CopyActivityCombat.outCcastSwept" },
        { 22, "Rune.EquipRune" }, { 101, "clear user_copy|clear user_copyactivity_outcast" },
        { 103, "Skill.UpdateSkillLv|Skill.UpdateWeapenSkillLv" }, { 104, "Equip.UpdateLv" }, { 105, "Ladder.fightEnd" },
        { 106, "Guild.donation|Guild.devote" }, { 107, "Artifact.artifact_wish" }, { 108, "Ride.LvUp|Ride.cLvUp" },
        { 109, "Box.pump|BoxFree.open|Box.pokedexCard" }, { 110, "GoldPointing.SparExchangeGold" }, { 111, "Social.giveAction" },
        { 114, "Pet.UpPetLv" }, { 115, "Item.UseOne|Item.UseMax|Item.oneClick|Pet.UpPetLv" }, { ofCards, "Recharge.GetCardAwards" } };
    const auto found = deeds.find(condition);
    return found == deeds.end() ? "" : found->second;
}

/// Returns whether the server answers the requests that a mission with this condition asks for.
bool CanBeDone(int32_t condition)
{
    // A mission for the arena also needs the request that opens the arena, since the player chooses an opponent there.
    constexpr int32_t arena = 105;
    return IsPossible(DeedsOf(condition)) && (condition != arena || IsPossible("Ladder.InitLadder"));
}

/// Returns whether all mounts of the player have the highest level, so that none can be fed.
bool HasFullMounts(const Player& player)
{
    const json::array& mounts = player.Rows("user_ride");
    return !mounts.empty() && std::ranges::all_of(mounts, [&player](const json::value& mount) {
        const auto row = Rows<Base_ride>().Find(mount.at("rid").to_number<int32_t>());
        return row && mount.at("lv").to_number<int32_t>() >= row->lvMax
            && (row->nextId == 0 || player.HasRow("user_ride", row->nextId, "rid"));
    });
}

/// Returns whether the player owns a monthly card, or the one that never ends (`isBuyExtreme`).
bool HasCard(const Player& player)
{
    const json::object& card = player.Record("user_charge_card");
    return !card.empty() && (card.at("daysNum") != 0 || card.at("isBuyExtreme") == true);
}

json::object Mission(const Player& player, int32_t id, const Base_mission_daily& row)
{
    return { { "id", id }, { "uid", player.Uid() }, { "mid", row.id }, { "progress", 0 }, { "status", Doing } };
}

const std::vector<Ptr<Base_mission_lively>>& Boxes() { return Rows<Base_mission_lively, "sort">().All(); }

/// Returns whether the player gets this mission. Some need a card, or a mount or hero that can still be fed.
bool IsFor(Player& player, const Base_mission_daily& row)
{
    return CanBeDone(row.c_id) && (row.c_id != ofCards || HasCard(player)) && (row.c_id != ofMounts || !HasFullMounts(player))
        && (row.c_id != ofHeroes || !server::HasRaisedAllHeroes(player));
}

/// Gives the player the missions of a new day, and resets the points and the boxes that they earn.
void BeginDay(Player& player)
{
    json::array missions;
    int32_t id = 0;
    for (const auto& row : Rows<Base_mission_daily, "sort">().All())
        if (IsFor(player, *row)) {
            missions.push_back(Mission(player, ++id, *row));
        } else if (player.HasRow("user_mission_daily", row->id, "mid")) {
            // The client doesn't delete missions, so this one is marked as finished.
            missions.push_back(Mission(player, ++id, *row));
            missions.back().as_object()["status"] = Paid;
        }
    player.Rows("user_mission_daily") = std::move(missions);
    player.Rows("user_mission_box")
        = { json::object { { "id", 1 }, { "uid", player.Uid() }, { "status", values::Zeros(Boxes().size()) } } };
    player.Record("user")["lively"] = 0;
}

/// Returns whether the player has enough activity points for a box that hasn't been opened.
bool IsOpen(Player& player, const Base_mission_lively& box, std::string_view status)
{
    return status != "1" && player.Has("lively") >= box.lively;
}

/// Returns the unclaimed awards of finished missions, without activity points: these are added to those of the day, and can open boxes.
std::string AwardsOfMissions(Player& player)
{
    std::string awards;
    for (const json::value& mission : player.Rows("user_mission_daily")) {
        const auto row = Rows<Base_mission_daily>().Find(mission.at("mid").to_number<int32_t>());
        for (const std::string& award : values::Split(row && mission.at("status") == Complete ? ForCareer(player, row->award) : ""))
            if (award.starts_with("lively:"))
                player.Give(award);
            else
                Append(awards, award);
    }
    return awards;
}

/// Returns the awards of the boxes that the player could have opened today, but hasn't.
std::string AwardsOfBoxes(Player& player)
{
    std::string awards;
    const std::vector<std::string> boxes = values::Split(player.Rows("user_mission_box").at(0).at("status").as_string());
    for (size_t i = 0; i < std::min(boxes.size(), Boxes().size()); ++i)
        if (IsOpen(player, *Boxes()[i], boxes[i]))
            Append(awards, ForCareer(player, Boxes()[i]->award));
    return awards;
}

/// Offers the awards that the player has missed yesterday. Each offer lasts three days.
void OfferMissed(Player& player)
{
    constexpr int64_t days = 3 * 86'400;
    constexpr int32_t ofEquipment = 104; // the condition of missions for strengthening equipment
    const auto isOver = [&player](const json::value& offer) { return offer.at("etime").to_number<int64_t>() <= player.Now(); };
    values::EraseIf(player.Rows("user_buyback"), isOver);
    for (const auto& row : Rows<Base_buyback, "id">().All()) {
        const json::array& missions = player.Rows("user_mission_daily");
        const bool isMissed = std::ranges::any_of(missions, [&](const json::value& mission) {
            const auto daily = Rows<Base_mission_daily>().Find(mission.at("mid").to_number<int32_t>());
            return mission.at("status") == Doing && daily && daily->c_id == row->type && daily->lv <= player.Has("lv");
        });
        const int32_t purchases = row->type == ofEquipment ? 3 : 1;
        if (isMissed)
            player.Add("user_buyback",
                { { "bid", row->id }, { "isGet", "0" }, { "stime", player.DayZero() }, { "etime", player.DayZero() + days },
                    { "num", purchases }, { "max", purchases } });
    }
}

/// Gives new players their first daily missions. Residents, whom the server plays, have none.
const server::Share share("daily missions", [](Player& player) {
    if (!player.IsResident())
        BeginDay(player);
});
/// Some missions are only for owners of a monthly card, so "recharge" ends those that have run out first.
const server::Daily reset("daily missions", server::After { "recharge" }, [](Player& player) {
    if (player.IsResident())
        return;
    std::string unclaimed = AwardsOfMissions(player);
    Append(unclaimed, AwardsOfBoxes(player));
    server::SendUnclaimed(player, { "Daily missions", "日常任务" }, unclaimed);
    OfferMissed(player);
    BeginDay(player);
});

/// Adds the missions for owners of a card as soon as the player has bought one. If such a mission is finished without any progress, it
/// remained from an earlier card and begins again.
const server::Watch cards("recharge", [](Player& player, const server::Deed&) {
    for (const auto& row : Rows<Base_mission_daily, "sort">().All()) {
        if (row->c_id != ofCards || !HasCard(player))
            continue;
        if (!player.HasRow("user_mission_daily", row->id, "mid"))
            player.Add("user_mission_daily", Mission(player, int32_t(player.Rows("user_mission_daily").size()) + 1, *row));
        json::object& mission = player.Row("user_mission_daily", row->id, "mid");
        if (mission["progress"] == 0)
            mission["status"] = Doing;
    }
});

/// Advances the missions that ask for what the player has just done.
const server::Watch progress("", [](Player& player, const server::Deed& deed) {
    if (player.IsResident() || !player.All().contains("user_mission_daily"))
        return;
    for (size_t i = 0; i < player.All().at("user_mission_daily").as_array().size(); ++i) {
        const json::value& mission = player.All().at("user_mission_daily").as_array()[i];
        const auto row = Rows<Base_mission_daily>().Find(mission.at("mid").to_number<int32_t>());
        if (!row || mission.at("status") != Doing || row->lv > player.Has("lv") || !IsOneOf(DeedsOf(row->c_id), deed.name))
            continue;
        json::object& changed = player.Rows("user_mission_daily")[i].as_object();
        const int64_t count = std::min<int64_t>(row->num, changed["progress"].to_number<int64_t>() + deed.count);
        changed["progress"] = count;
        changed["status"] = count < row->num ? Doing : Complete;
    }
});

const server::Answers answers {
    { "Mission.GetMissionDailyAward", "mid user_mission_daily.mid",
        [](Player& player, const json::object& params) -> json::object {
            const auto mid = params.at("mid").to_number<int32_t>();
            json::value& status = player.Row("user_mission_daily", mid, "mid")["status"];
            if (status != Complete)
                throw server::Refusal({ "This mission isn't done yet.", "该任务尚未完成" });
            status = Paid;
            return { { "addWards", Pay(player, Rows<Base_mission_daily>().Find(mid)->award) } };
        } },
    { "Mission.GetLivelyAward", "sort number",
        [](Player& player, const json::object& params) -> json::object {
            json::value& opened = player.Rows("user_mission_box").at(0).as_object()["status"];
            std::vector<std::string> boxes = values::Split(opened.as_string());
            for (size_t i = 0; i < std::min(boxes.size(), Boxes().size()); ++i) {
                const Base_mission_lively& box = *Boxes()[i];
                if (box.sort != params.at("sort").to_number<int64_t>() || !IsOpen(player, box, boxes[i]))
                    continue;
                boxes[i] = "1";
                opened = values::Join(boxes);
                return { { "addWards", Pay(player, box.award) } };
            }
            throw server::Refusal({ "This chest can't be opened now.", "该宝箱现在无法开启" });
        } },
    { "BuyBack.update_buyback", "id user_buyback",
        [](Player& player, const json::object& params) -> json::object {
            json::object& offer = player.Row("user_buyback", params.at("id").to_number<int64_t>());
            const auto row = Rows<Base_buyback>().Find(offer["bid"].to_number<int32_t>());
            if (offer["isGet"] == "1" || offer["etime"].to_number<int64_t>() <= player.Now() || !row)
                throw server::Refusal({ "This offer is over.", "该优惠已结束" });
            const int32_t price = BuyBackPrice(*row, offer["num"].to_number<int32_t>(), offer["max"].to_number<int32_t>());
            player.Take(fmt::format("{}:{}", row->moneyType(), price));
            // read again, as Take may have moved the data
            json::object& bought = player.Row("user_buyback", params.at("id").to_number<int64_t>());
            bought["num"] = bought["num"].to_number<int64_t>() - 1;
            bought["isGet"] = bought["num"] == 0 ? "1" : "0";
            return { { "addWards", Pay(player, row->award) } };
        } },
};

}
