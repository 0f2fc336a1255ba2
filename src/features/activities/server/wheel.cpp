#include "features/activities/server/plans.h"
#include "servers/game.h"

#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

/// The lucky wheel. Part of what is paid goes into a pot, which two of its prizes share out. Notable prizes are told to everybody who is at
/// the wheel, and while somebody is, residents come and spin, too.
namespace {

using server::Player;

constexpr int32_t costOne = 20, costTen = 180, freeSpins = 2;

struct Prize {
    const char* award;
    int32_t chance; // of 1000
    int32_t grade; // 2 and 3 are notable
    server::Words name;
};
constexpr Prize prizes[] { { "gold:10000", 160, 0, { "10,000 gold", "一万金币" } },
    { "i_1000:10", 130, 0, { "ten Drops of Insight", "顿悟之滴×10" } }, { "i_1218:1", 80, 1, { "a Harbour Ticket", "港口召唤券" } },
    { "i_1301:1", 110, 0, { "a Moon Cake", "月饼" } }, { "pool:20", 12, 2, { "a fifth of the pot", "奖池的五分之一" } },
    { "i_1012:10", 130, 0, { "ten heaps of Refining Dust", "精炼粉×10" } }, { "i_1302:1", 90, 1, { "a Sailor's Soup", "水手浓汤" } },
    { "spar:30", 80, 1, { "30 pearls", "30明珠" } }, { "i_1219:1", 30, 2, { "a Moonlit Ticket", "月光召唤券" } },
    { "i_1001:5", 100, 0, { "five Sips of Insight", "顿悟之啜×5" } }, { "i_1303:2", 40, 1, { "two Small Purses", "小钱袋×2" } },
    { "pool:100", 3, 3, { "the whole pot", "全部奖池" } }, { "pf_1008:10", 20, 2, { "ten cards of Selka", "塞尔卡卡牌×10" } },
    { "i_1002:1", 15, 1, { "a Cup of Insight", "顿悟之杯" } } };

std::string Ring()
{
    std::vector<std::string> ring;
    for (const Prize& prize : prizes)
        ring.emplace_back(prize.award);
    return values::Join(ring);
}

json::object& Wheel(Player& player)
{
    json::object& wheel = player.Shared("wheel");
    if (!wheel.contains("pot")) {
        wheel["pot"] = 3000;
        wheel["log"] = json::array();
        const char* names[] { "Isolde", "Brannoch", "Linnet" };
        for (int64_t i = 0; i < 3; ++i)
            wheel["log"].as_array().push_back({ { "id", i + 1 }, { "uid", 200'004 + i }, { "name", names[i] }, { "type", 2 },
                { "time", player.Now() - 5000 * (i + 1) }, { "prize", i == 1 ? 8 : 4 } });
        wheel["last"] = 3;
    }
    return wheel;
}

json::object Entry(Player& player, const Prize& prize)
{
    json::object& wheel = Wheel(player);
    wheel["last"] = wheel.at("last").to_number<int64_t>() + 1;
    return { { "id", wheel.at("last") }, { "uid", player.Uid() }, { "name", player.Record("user")["name"] }, { "type", prize.grade },
        { "time", player.Now() }, { "prize", &prize - prizes } };
}

/// An entry of a log, as it is sent to a player.
json::value For(Player& player, json::object entry)
{
    if (const json::value* prize = entry.if_contains("prize")) // old entries have a text
        entry["content"] = server::Say(prizes[prize->to_number<size_t>()].name);
    entry["pid"] = player.Session("wheel").contains("pid") ? player.Session("wheel").at("pid") : json::value(0);
    return entry;
}

void Tell(Player& winner, const json::object& entry)
{
    json::array& log = Wheel(winner).at("log").as_array();
    log.insert(log.begin(), entry);
    if (log.size() > 20)
        log.pop_back();
    for (Player& other : winner.Everybody())
        if (other.Uid() != winner.Uid() && other.IsHere() && other.Session("wheel").contains("pid"))
            other.Push("sig_boUser", { { "sigType", "Wheel" }, { "wheel_log", json::array { For(other, entry) } } });
}

/// Everybody has a list of what they won.
json::array& Own(Player& player)
{
    json::value& log = player.Notes("wheel")["log"];
    return log.is_array() ? log.get_array() : log.emplace_array();
}

void Remember(Player& player, const json::object& entry)
{
    json::array& log = Own(player);
    log.insert(log.begin(), entry);
    if (log.size() > 30)
        log.pop_back();
}

size_t Turn(Player& player)
{
    auto left = int32_t(player.Chance().Below(1000));
    size_t slot = 0;
    while (left >= prizes[slot].chance)
        left -= prizes[slot++].chance;
    return slot;
}

/// A share of the pot is paid in pearls.
std::string Paid(Player& player, const Prize& prize)
{
    const std::string award = prize.award;
    if (!award.starts_with("pool:"))
        return award;
    int64_t pot = Wheel(player).at("pot").to_number<int64_t>();
    const int64_t share = pot * values::ParseInt(award.substr(5)) / 100;
    Wheel(player)["pot"] = std::max<int64_t>(1000, pot - share);
    return fmt::format("spar:{}", share);
}

/// A resident only ever tells of something notable, and comes again while somebody is at the wheel.
json::object ResidentWins(Player& resident)
{
    constexpr size_t notable[] { 8, 4, 12 };
    const Prize& prize = prizes[notable[resident.Chance().Below(3)]];
    Tell(resident, Entry(resident, prize));
    for (Player& other : resident.Everybody())
        if (!other.IsResident() && other.IsHere() && other.Session("wheel").contains("pid")) {
            resident.Later(40 + int64_t(resident.Chance().Below(60)), "Plan.getWheelPrize");
            break;
        }
    return {};
}

json::object Spin(Player& player, const json::object& params)
{
    if (player.IsResident())
        return ResidentWins(player);
    const json::object& plan = server::RunningPlan(player, params, PlanType::P8_LuckySpin);
    const int64_t pid = plan.at("id").to_number<int64_t>();
    const bool isTen = values::ParsedInt(params.at("type")) == 1;
    const int64_t used = server::PlanRecord(player, pid).at("sum").to_number<int64_t>();
    if (!isTen && used < freeSpins)
        server::PlanRecord(player, pid)["sum"] = used + 1;
    else {
        player.Take(fmt::format("spar:{}", isTen ? costTen : costOne));
        Wheel(player)["pot"] = Wheel(player).at("pot").to_number<int64_t>() + (isTen ? 60 : 6);
    }
    std::vector<std::string> slots, awards, types;
    json::array own, notable;
    for (int32_t i = 0; i < (isTen ? 10 : 1); ++i) {
        const size_t slot = Turn(player);
        const Prize& prize = prizes[slot];
        const std::string award = Paid(player, prize);
        player.Give(award);
        slots.push_back(std::to_string(slot));
        awards.push_back(award);
        types.push_back(std::to_string(prize.grade));
        const json::object entry = Entry(player, prize);
        (prize.grade >= 2 ? notable : own).push_back(For(player, entry));
        Remember(player, entry);
        if (prize.grade >= 2)
            Tell(player, entry);
    }
    return { { "nums", values::Join(slots) }, { "wheelAwards", values::Join(awards) }, { "types", values::Join(types) },
        { "total", Wheel(player).at("pot") }, { "myLog", std::move(own) }, { "luckLog", std::move(notable) },
        { "user_plan", server::PlanRecord(player, pid) } };
}

/// Wren comes by soon after somebody has sat down.
void CallWren(Player& player)
{
    json::object& wheel = Wheel(player);
    const int64_t next = wheel.contains("wren") ? wheel.at("wren").to_number<int64_t>() : 0;
    if (player.Now() < next)
        return;
    wheel["wren"] = player.Now() + 30;
    for (Player& other : player.Everybody())
        if (other.IsResident() && other.Record("user")["name"] == "Wren")
            other.Later(10, "Plan.getWheelPrize");
}

/// The client puts the player's entries of the common log into the own one as well, so they aren't sent twice.
json::object Open(Player& player, int32_t pid)
{
    player.Session("wheel")["pid"] = pid;
    CallWren(player);
    json::array mine, all;
    std::set<int64_t> sent;
    for (const json::value& entry : Wheel(player).at("log").as_array()) {
        sent.insert(entry.at("id").to_number<int64_t>());
        all.push_back(For(player, entry.as_object()));
    }
    for (const json::value& entry : Own(player))
        if (!sent.contains(entry.at("id").to_number<int64_t>()))
            mine.push_back(For(player, entry.as_object()));
    return { { "total", Wheel(player).at("pot") }, { "myLog", std::move(mine) }, { "luckLog", std::move(all) } };
}

const server::Daily freeAgain("wheel", [](Player& player) {
    if (json::object* record = server::RunningRecord(player, PlanType::P8_LuckySpin))
        (*record)["sum"] = 0;
});

const server::PlanKind kind { PlanType::P8_LuckySpin,
    { .name = { "Lucky Wheel", "幸运转盘" },
        .begin =
            [](Player&, json::object& plan, json::object& record) {
                plan["property"] = fmt::format("wheel#{}#0#{}#spar:{}#spar:{}", Ring(), freeSpins, costOne, costTen);
                record["property"] = fmt::format("wheel###{}#spar:{}#spar:{}", freeSpins, costOne, costTen);
            },
        .update = [](Player&, json::object& plan,
                      json::object& record) { plan["status"] = record.at("sum").to_number<int64_t>() < freeSpins ? 1 : 0; },
        .get = Open } };

const server::Answers answers {
    { "Plan.getWheelPrize", "pid? number, type? 0-1", Spin },
    { "Plan.quitWheel", "",
        [](Player& player, const json::object&) -> json::object {
            player.Session("wheel").clear();
            return {};
        } },
};

}
