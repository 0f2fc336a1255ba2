#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/player/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/fights.h"
#include "servers/levels.h"

// Requests for bounty orders. There are three lists with five orders each. Fulfilled orders stay in the lists until the player gets new
// ones.

namespace {

using server::Player;

constexpr int32_t lists = 3, orders = 5;

/// Returns the recommended power for an order, which depends on the player's level.
std::string PowerOf(const Player& player, const Base_rewardorder_enemy& order)
{
    const int64_t lv = player.Has("lv");
    Ptr<Base_rewardorder_fight> nearest;
    // read from the cached table, because this is called for all players at midnight
    for (const auto& row : Rows<Base_rewardorder_fight>().All())
        if (row->quality == order.quality && row->lv <= lv && (!nearest || row->lv > nearest->lv))
            nearest = row;
    return std::to_string(nearest ? nearest->fight : 0);
}

/// Creates new orders for the player's level.
void Offer(Player& player)
{
    const auto& enemies = Rows<Base_rewardorder_enemy>().All();
    std::vector<std::string> fights, powers, awards, states;
    for (int32_t list = 0; list < lists; ++list) {
        std::vector<std::string> ids, power, award;
        for (int32_t i = 0; i < orders; ++i) {
            const auto& enemy = enemies[player.Chance().Below(enemies.size())];
            ids.push_back(std::to_string(enemy->id));
            power.push_back(PowerOf(player, *enemy));
            award.push_back(fmt::format("wh:{}", enemy->quality)); // "wh": fuel for the soul of a hero
        }
        fights.push_back(values::Join(ids));
        powers.push_back(values::Join(power));
        awards.push_back(values::Join(award));
        states.emplace_back("1,1,1,1,1"); // 1: not fulfilled yet, 2: fulfilled
    }
    json::object& record = player.Record("user_rewardorder");
    const auto set = [&](const char* key, const std::vector<std::string>& columns) { record[key] = values::Join(columns, "|"); };
    set("fightData", fights);
    set("comdatData", powers);
    set("awardData", awards);
    set("statusData", states);
}

/// The orders with which a player begins.
const server::Share bounties("bounties", [](Player& player) {
    player.Record("user_rewardorder") = { { "id", 1 }, { "uid", player.Uid() }, { "formation", "" }, { "resetNum", 0 } };
    Offer(player);
});

const server::Daily newDay("bounties", [](Player& player) {
    player.Record("user_rewardorder")["resetNum"] = 0;
    Offer(player);
});

/// The recommended powers of the orders rise with the player's level.
const server::Watch levels("level", [](Player& player, const server::Deed&) {
    json::object& record = player.Record("user_rewardorder");
    if (!record.contains("fightData"))
        return;
    std::vector<std::string> columns;
    for (const std::string& column : values::Split(record["fightData"].as_string(), '|')) {
        std::vector<std::string> powers;
        for (const int32_t id : values::Numbers(column))
            if (const auto order = Rows<Base_rewardorder_enemy>().Find(id))
                powers.push_back(PowerOf(player, *order));
        columns.push_back(values::Join(powers));
    }
    record["comdatData"] = values::Join(columns, "|");
});

/// Returns a setting of the bounty orders, or an empty text.
std::string Setting(std::string_view type)
{
    const auto row = DBH().SelectFirstDB<Base_rewardorder>("base_rewardorder", "type = ?", "", { std::string(type) });
    return row ? row->val : "";
}

/// Replaces the offered orders. Some times a day are free, the others cost pearls.
json::object Reset(Player& player, const json::object&)
{
    const auto resets = player.Record("user_rewardorder")["resetNum"].to_number<int32_t>();
    server::RequireRight(player, &Base_vip::wanted_num, resets, { "No new bounties today.", "今日刷新次数已用完" });
    if (const int32_t free = values::ParseInt(Setting("FreeTimes")); resets >= free)
        server::PayNext(player, Base_cost_get::Bounties, resets - free);
    player.Record("user_rewardorder")["resetNum"] = resets + 1;
    Offer(player);
    return {};
}

/// Ends a battle. "formation" contains the indices of the orders, and "isWin" the result of each. If the battle began before midnight, the
/// awards are those of the old orders, and the new ones aren't changed.
json::object EndFight(Player& player, const json::object& params)
{
    const auto fight = fights::Take(player, "bounties");
    if (!fight)
        throw server::Refusal({ "There was no battle.", "没有进行中的战斗" });
    // the awards and states of the orders; versions before 2027-01-03 stored the day in front of them
    const json::array& begun = fight->what.as_array();
    const auto results = values::Split(std::string(params.at("isWin").as_string()));
    const json::value* fought = params.if_contains("formation");
    const auto indexes = fought ? values::Numbers(std::string(fought->as_string())) : std::vector<int32_t>();
    json::object& record = player.Record("user_rewardorder");
    std::vector<std::string> states = values::Split((fight->isOfToday ? record["statusData"] : begun.back()).as_string(), '|');
    const auto awards = values::Split(begun.at(begun.size() - 2).as_string(), '|');
    int32_t sum = 0;
    for (size_t i = 0; i < std::min(results.size(), indexes.size()); ++i) {
        const auto list = size_t(indexes[i] / orders), place = size_t(indexes[i] % orders);
        if (results[i] != "1" || list >= states.size())
            continue;
        std::vector<std::string> row = values::Split(states[list]);
        if (row.at(place) == "2")
            continue; // the award for this order was paid before
        row[place] = "2";
        states[list] = values::Join(row);
        sum += values::ParseInt(values::Entry(values::Split(awards.at(list)).at(place), 1, ':'));
    }
    if (fight->isOfToday)
        record["statusData"] = values::Join(states, "|");
    if (sum == 0)
        return { { "ok", 1 } };
    player.Did("bounty");
    const auto heroes = values::Split(player.Record("user")["rewardFormation"].as_string());
    const std::string hero = heroes.empty() || heroes[0] == "0" ? std::to_string(player.Has("roleId")) : heroes[0];
    return { { "ok", 1 }, { "addWards", player.Give(fmt::format("wh_{}:{}", hero, sum)) } };
}

const server::Answers answers {
    { "RewardOrder.init", "", [](Player&, const json::object&) -> json::object { return {}; } },
    { "RewardOrder.resetData", "", Reset },
    { "RewardOrder.startFight", "",
        [](Player& player, const json::object&) -> json::object {
            const json::object& record = player.Record("user_rewardorder");
            fights::Begin(player, "bounties", json::array { record.at("awardData"), record.at("statusData") });
            return { { "FT", 1 + int32_t(player.Chance().Below(1000)) } }; // "FT": the fight's number, which the client sends back
        } },
    { "RewardOrder.endFight", "isWin numbers, formation? numbers", EndFight },
};

}
