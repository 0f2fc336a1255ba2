#include "features/activities/model/eggbreak.h"
#include "features/activities/server/plans.h"
#include "servers/game.h"

#include "core/awards.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

/// The egg game. Each egg gives a shell besides its prize; the shells that a player still has when the game ends are bought back.
namespace {

using server::Player;

enum Item : int32_t { RedShell = 1, BlueShell, GoldShell, Hammer };

/// An egg: its best prize, the other prizes, the way to break it without pearls, and the price in pearls. The way is a time to wait
/// ("time:14400"), a number of times a day ("times:3"), or hammers ("ei_4:2").
struct Egg {
    int32_t id, quality;
    const char *best, *prizes, *way, *price;
    int32_t bestChance; // in percent
    Item shell;
};
constexpr Egg eggs[] {
    { 1, 2, "i_1303:5", "gold:5000,i_1000:5,i_1301:1,ei_4:1", "time:14400", "spar:10", 6, RedShell },
    { 2, 3, "i_1218:5", "gold:10000,i_1012:10,i_1302:1,ei_4:1", "times:3", "spar:20", 6, RedShell },
    { 3, 4, "i_1219:3", "i_1218:1,i_1001:5,i_1045:10,gold:20000", "ei_4:2", "spar:40", 8, BlueShell },
    { 4, 5, "pf_1012:20", "i_1219:1,i_1303:5,pf_1006:5,i_1220:3,i_1218:2", "ei_4:5", "spar:100", 8, GoldShell },
};
constexpr int32_t exchangeId = 10;
constexpr const char *exchangeCost = "ei_1:6,ei_2:4,ei_3:1", *exchangeAward = "i_1219:2,spar:80,i_1303:3";

/// What the game pays for one shell. The type is 2 if it pays gold, and 3 if it pays pearls.
struct Rate {
    int32_t id, type;
    Item shell;
    const char *one, *worth;
};
constexpr Rate rates[] { { 11, 2, RedShell, "ei_1:1", "gold:2000" }, { 12, 2, BlueShell, "ei_2:1", "gold:5000" },
    { 13, 3, GoldShell, "ei_3:1", "spar:10" } };

/// Returns the rows of the game as clients read them: the eggs (type 0), the exchange of shells (1) and the rates (2 and 3).
json::array Rows(int64_t pid)
{
    const auto row
        = [pid](int32_t id, int32_t quality, int32_t type, const char* award1, const char* award2, const char* cost1, const char* cost2) {
              return json::object { { "id", id }, { "days", 0 }, { "quality", quality }, { "type", type }, { "award1", award1 },
                  { "award2", award2 }, { "cost1", cost1 }, { "cost2", cost2 }, { "pid", pid } };
          };
    json::array rows;
    for (const Egg& egg : eggs)
        rows.push_back(row(egg.id, egg.quality, 0, egg.best, egg.prizes, egg.way, egg.price));
    rows.push_back(row(exchangeId, 0, 1, exchangeAward, "", exchangeCost, ""));
    for (const Rate& rate : rates)
        rows.push_back(row(rate.id, 0, rate.type, rate.worth, "", rate.one, ""));
    return rows;
}

int64_t PlanId(Player& player)
{
    const json::object* record = server::RunningRecord(player, PlanType::P12_Egg);
    return record ? record->at("pid").to_number<int64_t>() : 0;
}

json::object& Record(Player& player)
{
    if (player.Rows("user_plan_egg").empty())
        player.Add("user_plan_egg", { { "zoneid", 0 }, { "pid", PlanId(player) }, { "days", 0 }, { "ET", 0 }, { "num", 0 } });
    return player.Rows("user_plan_egg").front().as_object();
}

int64_t Owned(const Player& player, int32_t item)
{
    return player.HasRow("user_plan_egg_item", item, "eid") ? player.Row("user_plan_egg_item", item, "eid").at("num").to_number<int64_t>()
                                                            : 0;
}

/// Registers the items of the egg game, which award texts call "ei", so that players can be given them and can pay with them.
const server::Goods items("ei", Owned, [](Player& player, int32_t item, int64_t change) {
    if (!player.HasRow("user_plan_egg_item", item, "eid"))
        player.Add("user_plan_egg_item", { { "zoneid", 0 }, { "pid", PlanId(player) }, { "eid", item }, { "num", 0 } });
    json::object& stack = player.Row("user_plan_egg_item", item, "eid");
    stack["num"] = stack.at("num").to_number<int64_t>() + change;
});

/// Returns how many times the player's shells suffice for the exchange.
int64_t Sets(const Player& player)
{
    int64_t sets = std::numeric_limits<int64_t>::max();
    for (const Rate& rate : rates)
        sets = std::min(sets, Owned(player, rate.shell) / EggItemNeed(exchangeCost, rate.shell));
    return sets;
}

/// Sends the player a letter with the worth of the shells from the last game. As many as possible are exchanged as the player could have
/// done it. Hammers aren't bought, since they can be used in the next game.
void BuyShells(Player& player, json::object&, json::object&)
{
    std::vector<std::string> paid;
    for (int64_t sets = Sets(player); sets > 0; --sets) {
        player.Take(exchangeCost);
        paid.emplace_back(exchangeAward);
    }
    for (const Rate& rate : rates) {
        const std::vector<std::string> worth = values::SplitAll(rate.worth, ':');
        if (const int64_t count = Owned(player, rate.shell); count > 0)
            paid.push_back(fmt::format("{}:{}", worth[0], count * values::ParseInt(worth[1])));
    }
    if (!paid.empty())
        player.Mail({ "Your shells", "你的贝壳" },
            { "The egg game is over. The harbour's potters have bought your shells, and they send what they owe you.",
                "砸金蛋活动已结束。港口陶匠收购了你的贝壳，这是付给你的报酬。" },
            SumAwards(values::Join(paid)));
}

/// Prepares the player for a new event: with at least three hammers, and without items collected in the last one.
void Begin(Player& player, json::object& plan, json::object&)
{
    constexpr int64_t hammers = 3;
    if (const int64_t kept = Owned(player, Hammer); kept < hammers)
        player.Give(fmt::format("ei_{}:{}", int32_t(Hammer), hammers - kept));
    for (json::value& stack : player.Rows("user_plan_egg_item")) {
        stack.as_object()["pid"] = plan.at("id");
        if (stack.at("eid") != int32_t(Hammer))
            stack.as_object()["num"] = 0;
    }
    json::object& record = Record(player);
    record["pid"] = plan.at("id");
    record["ET"] = 0;
    record["num"] = 0;
}

/// Returns whether an egg can be broken free of charge: some eggs after a waiting time, others a number of times a day. One second is
/// tolerated, because the client's clock may be ahead.
bool IsFree(Player& player, const Egg& egg)
{
    constexpr int64_t ahead = 1;
    const json::object& record = Record(player);
    const std::vector<std::string> way = values::SplitAll(egg.way, ':');
    return (way[0] == "time" && record.at("ET").to_number<int64_t>() <= player.Now() + ahead)
        || (way[0] == "times" && record.at("num").to_number<int64_t>() < values::ParseInt(way[1]));
}

/// Uses a free break if there is one, else hammers if the egg can be paid with them, else pearls.
void Pay(Player& player, const Egg& egg)
{
    json::object& record = Record(player);
    const std::vector<std::string> way = values::SplitAll(egg.way, ':');
    const int64_t number = values::ParseInt(way[1]);
    if (IsFree(player, egg) && way[0] == "time")
        record["ET"] = player.Now() + number;
    else if (IsFree(player, egg))
        record["num"] = record.at("num").to_number<int64_t>() + 1;
    else if (way[0].starts_with("ei_") && Owned(player, Hammer) >= number)
        player.Take(egg.way);
    else
        player.Take(egg.price);
}

/// Breaks an egg, which gives one of its prizes and a shell. Clients request the exchange of shells in the same way.
json::object Break(Player& player, const json::object& params)
{
    server::RunningPlan(player, params, PlanType::P12_Egg);
    const int64_t id = params.at("id").to_number<int64_t>();
    if (id == exchangeId) { // not an egg, but the exchange of collected items
        player.Take(exchangeCost);
        return { { "addWards", player.Give(exchangeAward) } };
    }
    const auto egg = std::ranges::find(eggs, id, &Egg::id);
    if (egg == std::end(eggs))
        throw server::Refusal({ "There is no such egg.", "这颗金蛋不存在" });
    Pay(player, *egg);
    const std::vector<std::string> others = values::Split(egg->prizes);
    const bool isBest = int32_t(player.Chance().Below(100)) < egg->bestChance;
    const std::string prize = isBest ? egg->best : others[player.Chance().Below(others.size())];
    return { { "addWards", player.Give(fmt::format("{},ei_{}:1", prize, int32_t(egg->shell))) } };
}

const server::PlanKind kind { PlanType::P12_Egg,
    { .name = { "Lucky Eggs", "砸金蛋" },
        .begin = Begin,
        .update =
            [](Player& player, json::object& plan, json::object&) {
                plan["status"] = std::ranges::any_of(eggs, [&player](const Egg& egg) { return IsFree(player, egg); }) ? 1 : 0;
            },
        .end = BuyShells } };

const server::Answers answers {
    { "Plan.eggInit", "pid number",
        [](Player& player, const json::object& params) -> json::object {
            const json::object& plan = server::RunningPlan(player, params, PlanType::P12_Egg);
            return { { "base_plan_egg", Rows(plan.at("id").to_number<int64_t>()) }, { "user_plan_egg", Record(player) },
                { "user_plan_egg_item", player.Rows("user_plan_egg_item") },
                { "EggFreshTime", std::to_string(player.DayZero() + 86'400) } };
        } },
    { "Plan.breakEgg", "pid number, id number", Break },
};

const server::Daily daily("eggs", [](Player& player) {
    if (!player.Rows("user_plan_egg").empty())
        Record(player)["num"] = 0;
});

}
