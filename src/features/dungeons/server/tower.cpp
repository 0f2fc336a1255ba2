#include "servers/fights.h"
#include "servers/levels.h"
#include "servers/present.h"
#include "servers/unclaimed.h"

#include "data/base/dbhandle.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"
#include "data/player/rows.h"
#include "features/dungeons/model/rankingplaces.h"
#include "features/dungeons/model/towerrules.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"

// Requests for the tower: fights, healing, sweeping, and a ranking with weekly awards.

namespace {

using server::Player;

constexpr int64_t day = 86400, week = 7 * day;
constexpr int32_t sweepsOfADay = 2;

TowerRules::Floors Floors() { return DBH().SelectDB<Base_copyActivityTower>("base_copyactivity_tower", {}, "layer"); }

/// Returns the player's record of the tower. New players have won no floor. Residents, who are played by the server, have won as many as
/// their level suggests, and accounts that begin with some progress have won ten.
json::object& TowerOf(Player& player)
{
    if (!player.Rows("user_tower").empty())
        return player.Rows("user_tower").front().as_object();
    const json::object& user = player.Record("user");
    const int64_t layer = player.IsResident() ? player.FirstLevel() * 3 / 10 : player.HasHeadStart() ? 10 : 0;
    return player.Add("user_tower",
        { { "name", user.at("name") }, { "lv", user.at("lv") }, { "fight", user.at("fight") }, { "rank", 0 }, { "part", 1 },
            { "layer", layer }, { "max_layer", layer }, { "num", sweepsOfADay }, { "box", 0 }, { "isget", false }, { "passlayer", layer },
            { "ispass", false }, { "oldpart", 1 }, { "passtime", 84 }, { "fightpro", "" } });
}

/// Creates the player's record of the tower, and one for each floor that he has won already.
const server::Share tower("tower", [](Player& player) {
    const int64_t layer = TowerOf(player)["layer"].to_number<int64_t>();
    for (int64_t each = 1; each <= layer && !player.IsResident(); ++each)
        player.Add("user_copyActivity_tower", { { "towerid", each }, { "layer", each }, { "isPass", true }, { "fightPro", "" } });
});

struct Climber {
    int64_t layer, fight;
    int32_t uid;
};

/// Returns all players who have won a floor. Those on the highest floors come first, and on the same floor the stronger ones.
std::vector<Climber> Ranking(Player& player)
{
    std::vector<Climber> all;
    for (const Player& each : player.Everybody()) {
        const json::array& rows = each.Rows("user_tower");
        if (const int64_t layer = rows.empty() ? 0 : values::LongIn(rows.front().as_object(), "max_layer"); layer > 0)
            all.push_back({ layer, each.Has("fight"), each.Uid() });
    }
    std::ranges::sort(all, std::greater(), [](const Climber& each) { return std::tuple(each.layer, each.fight, -each.uid); });
    return all;
}

/// Returns the row with the boxes that the player has won in the last weekly ranking, or null.
Ptr<Base_towerRanking> BoxesOf(Player& player)
{
    return DBH().SelectFirstDB<Base_towerRanking>("base_tower_ranking", "id = ?", "", { TowerOf(player)["box"].to_number<int32_t>() });
}

/// Gives the player the boxes for his place this week. If he hasn't opened those of the last week, they are sent by letter.
void PayWeek(Player& player)
{
    if (const auto before = BoxesOf(player); before && TowerOf(player)["isget"] == false)
        server::SendUnclaimed(player, { "Drowned Tower", "封魔塔" }, before->award);
    json::object& mine = TowerOf(player);
    const auto rank = mine["rank"].to_number<int32_t>();
    const auto band = DBH().SelectFirstDB<Base_towerRanking>("base_tower_ranking", "minRank <= ? and maxRank >= ?", "", { rank, rank });
    mine["box"] = band ? band->id : 0;
    mine["isget"] = false;
}

/// Calculates the ranking, and gives the weekly awards if they are due.
std::vector<Climber> Settle(Player& player)
{
    const std::vector<Climber> ranking = Ranking(player);
    const auto own = std::ranges::find(ranking, player.Uid(), &Climber::uid);
    json::object& mine = TowerOf(player);
    mine["rank"] = own == ranking.end() ? 0 : own - ranking.begin() + 1;
    mine["fight"] = player.Record("user")["fight"];
    json::object& notes = player.Notes("tower");
    if (!notes.contains("awardTime"))
        notes["awardTime"] = player.DayZero() + week;
    constexpr int64_t most = 4; // the number of weeks that are paid after an absence
    const int64_t due = notes["awardTime"].to_number<int64_t>();
    const auto weeks = [due](int64_t until) { return until < due ? 0 : 1 + (until - due) / week; };
    notes["awardTime"] = due + weeks(player.Now()) * week;
    for (int64_t i = weeks(std::min(player.Now(), server::LastVisit(player) + most * week)); i > 0; --i)
        PayWeek(player);
    return ranking;
}

/// On a new day all heroes have their full life again, the player gets new sweeps, and each hero and mount can be revived again. Once a
/// week the awards for the ranking are due.
const server::Daily newDay("tower", [](Player& player) {
    TowerOf(player)["num"] = sweepsOfADay;
    for (json::value& hero : player.Rows("user_pet")) {
        hero.as_object()["blood"] = 100; // percent
        for (const char* used : { "addBloodNum", "revival" })
            if (hero.as_object().contains(used))
                hero.as_object()[used] = 0;
    }
    for (json::value& mount : player.Rows("user_ride"))
        mount.as_object()["revival"] = 1; // can be ridden once more
    // checked here first, because Settle() needs the data of all players
    if (!player.IsResident() && values::LongIn(player.Notes("tower"), "awardTime") <= player.Now())
        Settle(player);
});

/// Returns when the ranking is renewed, when the weekly awards are due, and when the day ends.
json::object Times(Player& player)
{
    constexpr int64_t hour = 3600;
    return { { "refreshTime", (player.Now() / hour + 1) * hour }, { "awardTime", player.Notes("tower")["awardTime"] },
        { "day_rest_time", player.DayZero() + day } };
}

/// Called when the player opens the tower. Updates the ranking, and gives the weekly awards if they are due.
json::object Open(Player& player, const json::object&)
{
    Settle(player);
    return Times(player);
}

/// Returns the first places of the ranking.
json::object ShowRanking(Player& player, const json::object&)
{
    auto ranking = Settle(player);
    ranking.resize(std::min(ranking.size(), PlacesInRankings));
    json::array list;
    for (const Climber& each : ranking) {
        const json::object& user = player.Other(each.uid).All().at("user").as_object();
        list.push_back({ { "rank", list.size() + 1 }, { "max_layer", each.layer }, { "fight", each.fight }, { "name", user.at("name") },
            { "lv", user.at("lv") }, { "roleId", user.at("roleId") } });
    }
    json::object reply = Times(player);
    reply["towerlist"] = std::move(list);
    return reply;
}

/// Opens the chests that the player has won in the last weekly ranking.
json::object GetBoxes(Player& player, const json::object&)
{
    json::object& mine = TowerOf(player);
    const auto band = BoxesOf(player);
    if (!band || mine["isget"] != false)
        throw server::Refusal({ "No chest is waiting for you.", "没有可开启的宝箱" });
    mine["isget"] = true;
    return { { "boxaward", player.Give(band->award) } };
}

/// Gives the player the gold of all floors up to the last part that is cleared.
json::object Sweep(Player& player, const json::object&)
{
    json::object& mine = TowerOf(player);
    const auto floors = Floors();
    const int32_t target = TowerRules::SweepTarget(floors, mine["layer"].to_number<int32_t>());
    const auto left = mine["num"].to_number<int64_t>();
    if (target < 1 || left < 1)
        throw server::Refusal({ "There is nothing to sweep.", "没有可扫荡的关卡" });
    mine["num"] = left - 1;
    int64_t gold = 0;
    for (const auto& floor : floors)
        if (floor->layer <= target && floor->sweep.starts_with("gold:"))
            gold += std::stoll(floor->sweep.substr(5));
    player.Did("tower sweep");
    return { { "boxaward", player.Give(fmt::format("gold:{}", gold)) } };
}

/// Returns whether a hero in the tower's line-up has any life left.
bool HasSomebodyAlive(const Player& player)
{
    const json::value* lineUp = player.Record("user").if_contains("towerFormation");
    return std::ranges::any_of(values::Numbers(lineUp ? values::Text(*lineUp) : ""), [&](int32_t pid) {
        const json::object* hero = pid != 0 && player.HasRow("user_pet", pid, "pid") ? &player.Row("user_pet", pid, "pid") : nullptr;
        return hero && (!hero->contains("blood") || hero->at("blood").to_number<int64_t>() > 0);
    });
}

/// Ends a fight. The heroes keep their remaining life until midnight. After a victory the player gets to the next floor, and a box if there
/// was a boss.
json::object EndFight(Player& player, const json::object& params)
{
    const bool isOfToday = fights::End(player, "tower");
    for (int32_t i = 1; isOfToday && params.contains(fmt::format("pid{}", i)); ++i) {
        const auto pid = params.at(fmt::format("pid{}", i)).to_number<int64_t>();
        const auto life = params.at(fmt::format("blood{}", i)).to_number<double>();
        if (player.HasRow("user_pet", pid, "pid"))
            player.Row("user_pet", pid, "pid")["blood"] = int64_t(std::ceil(100 * std::clamp(life, 0., 1.)));
    }
    json::object& mine = TowerOf(player);
    const bool isWon = params.at("isWin").as_bool();
    mine["fightpro"] = isWon ? "" : params.at("fightpro").as_string();
    if (!isWon)
        return { { "ok", 1 } };
    const int64_t layer = mine["layer"].to_number<int64_t>() + 1;
    const auto floor = DBH().SelectFirstDB<Base_copyActivityTower>("base_copyactivity_tower", "layer = ?", "", { layer });
    if (!floor)
        throw server::Refusal({ "There are no more floors.", "已到塔顶" });
    mine["layer"] = layer;
    mine["passlayer"] = layer;
    mine["max_layer"] = std::max(layer, mine["max_layer"].to_number<int64_t>());
    mine["part"] = floor->part;
    player.Add("user_copyActivity_tower", { { "towerid", floor->id }, { "layer", layer }, { "isPass", true }, { "fightPro", "" } });
    player.Did("clear user_tower", 1, layer);
    // each floor can be won only once, so these include the awards for the first victory
    std::vector<std::string> awards { floor->award, floor->first_award, floor->intervalAward, floor->openRide };
    std::erase(awards, "");
    return { { "ok", 1 }, { "addWards", player.Give(values::Join(awards)) } };
}

/// Heals or revives a hero for pearls. `row` is the id of the price in base_tower. The VIP level limits how often this is possible.
json::object Cure(Player& player, const json::object& params, int32_t row, const char* counter, int32_t Base_vip::* allowed)
{
    const auto hero = [&]() -> json::object& { return player.Row("user_pet", params.at("pid").to_number<int64_t>(), "pid"); };
    const auto offer = DBH().GetBaseData<Base_tower>(row);
    const auto vip = server::RightsOf(player);
    const int64_t count = values::LongIn(hero(), counter);
    if (!offer || !vip || count >= (*vip).*allowed)
        throw server::Refusal({ "You can't do this again today.", "今日次数已用完" });
    if (values::LongIn(hero(), "blood") >= 100)
        throw server::Refusal({ "That hero needs no healing.", "该武将无需治疗" });
    player.Take(fmt::format("spar:{}", offer->price));
    hero()["blood"] = 100; // percent
    hero()[counter] = count + 1;
    return {};
}

const server::Answers answers {
    { "Tower.Open", "", Open },
    { "Tower.Reset", "", Open },
    { "Tower.RefreshRank", "", ShowRanking },
    { "Tower.GetAward", "", GetBoxes },
    { "Tower.Raids", "", Sweep },
    { "Tower.StartFight", "",
        [](Player& player, const json::object&) -> json::object {
            if (!HasSomebodyAlive(player))
                throw server::Refusal({ "These heroes can't go on. Revive them, choose others, or wait until midnight.",
                    "阵容中的武将均已阵亡，请更换或复活武将，午夜时全员恢复" });
            fights::Begin(player, "tower");
            return { { "FT", 1 } }; // "FT": the fight's number
        } },
    { "Tower.EndFight",
        "isWin flag, fightpro? text 500, pid1? number, blood1? share, pid2? number, blood2? share, pid3? number, blood3? share, pid4? number, blood4? share",
        EndFight },
    { "Tower.AddPetBlood", "pid user_pet.pid",
        [](Player& player, const json::object& params) {
            return Cure(player, params, Base_tower::ID_SPAR, "addBloodNum", &Base_vip::tower_hpnum);
        } },
    { "Tower.RivivalPet", "pid user_pet.pid",
        [](Player& player, const json::object& params) {
            return Cure(player, params, Base_tower::ID_REVIVE, "revival", &Base_vip::tower_revivalnum);
        } },
    { "Tower.RivivalRide", "rid user_ride.rid",
        [](Player& player, const json::object& params) -> json::object {
            const auto rid = params.at("rid").to_number<int64_t>();
            const auto offer = DBH().GetBaseData<Base_tower>(Base_tower::ID_RIDE);
            if (!offer || player.Row("user_ride", rid, "rid")["isUsed"] != true
                || values::LongIn(player.Row("user_ride", rid, "rid"), "revival") < 1)
                throw server::Refusal({ "This mount needs a rest.", "坐骑需要休息" });
            player.Take(fmt::format("spar:{}", offer->price));
            json::object& ride = player.Row("user_ride", rid, "rid");
            ride["isUsed"] = false;
            ride["revival"] = ride["revival"].to_number<int64_t>() - 1;
            return {};
        } },
};

}
