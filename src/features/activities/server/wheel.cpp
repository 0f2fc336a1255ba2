#include "features/activities/server/plans.h"
#include "servers/game.h"
#include "servers/residents.h"

#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

/// The lucky wheel. A part of each payment goes into a pot, and two of the prizes are shares of it. Valuable prizes are announced to all
/// players who have the wheel open. Meanwhile residents, who are played by the server, win something from time to time.
namespace {

using server::Player;

/// The price of one spin or of ten, in pearls, and the part of it that goes into the pot.
struct Price {
    int32_t cost, intoPot;
};
constexpr Price one { 20, 6 }, ten { 180, 60 };
constexpr int32_t freeSpins = 2; // for each day, as the explanation 718038 tells players; ten spins at once are never free

struct Prize {
    const char* award;
    int32_t chance; // in thousandths
    int32_t grade; // prizes of the grades 2 and 3 are announced to all players at the wheel
    server::Words name;

    bool IsNotable() const { return grade >= 2; }
};
constexpr Prize prizes[] { { "gold:10000", 160, 0, { "10,000 gold", "一万金币" } },
    { "i_1000:10", 130, 0, { "ten Drops of Insight", "顿悟之滴×10" } }, { "i_1218:1", 80, 1, { "a Harbour Ticket", "港口召唤券" } },
    { "i_1301:1", 110, 0, { "a Moon Cake", "月饼" } }, { "pool:20", 12, 2, { "a fifth of the pot", "奖池五分之一" } },
    { "i_1012:10", 130, 0, { "ten heaps of Forge Dust", "锻造粉×10" } }, { "i_1302:1", 90, 1, { "a Sailor's Soup", "水手浓汤" } },
    { "spar:30", 80, 1, { "30 pearls", "30明珠" } }, { "i_1219:1", 30, 2, { "a Moonlit Ticket", "月光召唤券" } },
    { "i_1001:5", 100, 0, { "five Sips of Insight", "顿悟之盏×5" } }, { "i_1303:2", 40, 1, { "two Small Purses", "小钱袋×2" } },
    { "pool:100", 3, 3, { "the whole pot", "全部奖池" } }, { "pf_1008:10", 20, 2, { "ten cards of Selka", "塞尔卡的卡牌×10" } },
    { "i_1002:1", 15, 1, { "a Cup of Insight", "顿悟之杯" } } };

/// Returns all prizes as an award text, in the order of the wheel's slots.
std::string Ring()
{
    std::vector<std::string> ring;
    for (const Prize& prize : prizes)
        ring.emplace_back(prize.award);
    return values::Join(ring);
}

/// Returns the state of the wheel that all players share. At first it has some sample winners.
json::object& Wheel(Player& player)
{
    json::object& wheel = player.Shared("wheel");
    if (!wheel.contains("pot")) {
        wheel["pot"] = 3000;
        json::array& log = wheel["log"].emplace_array();
        for (int32_t i = 0; i < 3; ++i)
            log.push_back({ { "id", i + 1 }, { "uid", 200'004 + i }, { "name", server::NameOf(player, 200'004 + i) }, { "type", 2 },
                { "time", player.Now() - 5000 * (i + 1) }, { "prize", i == 1 ? 8 : 4 } }); // indices in `prizes`
        wheel["last"] = 3;
    }
    return wheel;
}

/// Returns a new log entry: this player has won that prize.
json::object Entry(Player& player, const Prize& prize)
{
    json::object& wheel = Wheel(player);
    wheel["last"] = wheel.at("last").to_number<int64_t>() + 1;
    return { { "id", wheel.at("last") }, { "uid", player.Uid() }, { "name", player.Record("user")["name"] }, { "type", prize.grade },
        { "time", player.Now() }, { "prize", &prize - prizes } };
}

/// Returns an entry of a log as it is sent to this player: with the prize's name in his language, and with the event that he has open,
/// since clients list the entries by event.
json::value For(Player& player, json::object entry)
{
    if (const json::value* prize = entry.if_contains("prize")) // entries from versions before 2026-12-27 contain the text itself
        entry["content"] = player.Say(prizes[prize->to_number<size_t>()].name);
    entry["pid"] = player.Session("wheel").contains("pid") ? player.Session("wheel").at("pid") : json::value(0);
    return entry;
}

/// Adds a notable win to the shared log, and sends it to all players who have the wheel open.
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

/// Returns the log of what this player has won.
json::array& Own(Player& player) { return values::AsList(player.Notes("wheel")["log"]); }

/// Adds an entry to the log of what this player has won.
void Remember(Player& player, const json::object& entry)
{
    json::array& log = Own(player);
    log.insert(log.begin(), entry);
    if (log.size() > 30)
        log.pop_back();
}

/// Draws a prize at random, with the chance that each of them has.
const Prize& Turn(Player& player)
{
    auto left = int32_t(player.Chance().Below(1000));
    const Prize* prize = prizes;
    while (left >= prize->chance)
        left -= prize++->chance;
    return *prize;
}

/// Returns the award text for a prize. If the prize is a share of the pot, it is taken out of the pot and paid in pearls.
std::string Paid(Player& player, const Prize& prize)
{
    const std::string award = prize.award;
    if (!award.starts_with("pool:"))
        return award;
    int64_t pot = Wheel(player).at("pot").to_number<int64_t>();
    const int64_t share = pot * values::ParseInt(award.substr(5)) / 100;
    Wheel(player)["pot"] = std::max<int64_t>(1000, pot - share); // there is always something to win
    return fmt::format("spar:{}", share);
}

/// Lets a resident win a valuable prize, which is announced to all players at the wheel. While a player is there, the next time is
/// scheduled.
json::object ResidentWins(Player& resident)
{
    constexpr size_t notable[] { 8, 4, 12 }; // indices in `prizes`
    // Stands for the spins of residents that win nothing valuable. With 200, players gained pearls by waiting for a large pot.
    constexpr int64_t spent = 100;
    Wheel(resident)["pot"] = Wheel(resident).at("pot").to_number<int64_t>() + spent;
    const Prize& prize = prizes[notable[resident.Chance().Below(3)]];
    Paid(resident, prize);
    Tell(resident, Entry(resident, prize));
    for (Player& other : resident.Everybody())
        if (!other.IsResident() && other.IsHere() && other.Session("wheel").contains("pid")) {
            resident.Later(40 + int64_t(resident.Chance().Below(60)), "Plan.getWheelPrize");
            break;
        }
    return {};
}

/// Uses up a free spin if there is one, or takes the price, of which a part goes into the pot.
void Pay(Player& player, json::object& record, bool isTen)
{
    const int64_t used = record.at("sum").to_number<int64_t>();
    if (!isTen && used < freeSpins) {
        record["sum"] = used + 1;
        return;
    }
    const Price& price = isTen ? ten : one;
    player.Take(fmt::format("spar:{}", price.cost));
    Wheel(player)["pot"] = Wheel(player).at("pot").to_number<int64_t>() + price.intoPot;
}

/// The prizes of one or ten spins. The lists have an entry for each spin, as the client expects them.
struct Winnings {
    std::vector<std::string> slots, awards, types;
    json::array own, notable;
};

/// Gives the player a prize, and adds it to the logs and to the reply.
void Win(Player& player, const Prize& prize, Winnings& all)
{
    all.slots.push_back(std::to_string(&prize - prizes));
    all.awards.push_back(Paid(player, prize));
    all.types.push_back(std::to_string(prize.grade));
    player.Give(all.awards.back());
    const json::object entry = Entry(player, prize);
    Remember(player, entry);
    (prize.IsNotable() ? all.notable : all.own).push_back(For(player, entry));
    if (prize.IsNotable())
        Tell(player, entry);
}

/// Spins once, or ten times if "type" is 1. For a resident, who sends this request without a plan, see ResidentWins().
json::object Spin(Player& player, const json::object& params)
{
    if (player.IsResident())
        return ResidentWins(player);
    const int64_t pid = server::RunningPlan(player, params, PlanType::P8_LuckySpin).at("id").to_number<int64_t>();
    player.Session("wheel")["pid"] = pid; // set again here, because it is lost when the connection breaks
    const bool isTen = values::ParsedInt(params.at("type")) == 1;
    Pay(player, server::PlanRecord(player, pid), isTen);
    Winnings all;
    for (int32_t turn = 0; turn < (isTen ? 10 : 1); ++turn)
        Win(player, Turn(player), all);
    return { { "nums", values::Join(all.slots) }, { "wheelAwards", values::Join(all.awards) }, { "types", values::Join(all.types) },
        { "total", Wheel(player).at("pot") }, { "myLog", std::move(all.own) }, { "luckLog", std::move(all.notable) },
        { "user_plan", server::PlanRecord(player, pid) } };
}

/// Soon after a player has opened the wheel, the resident Wren wins something.
void CallWren(Player& player)
{
    constexpr int32_t Wren = 200'002;
    json::object& wheel = Wheel(player);
    const int64_t next = wheel.contains("wren") ? wheel.at("wren").to_number<int64_t>() : 0;
    if (player.Now() < next)
        return;
    wheel["wren"] = player.Now() + 30; // not for each of several players who come at once
    for (Player& other : player.Everybody())
        if (other.Uid() == Wren && !other.HasPutOff("Plan.getWheelPrize"))
            other.Later(10, "Plan.getWheelPrize");
}

/// Returns what the client needs to open the wheel. The player's own entries in the common log aren't sent a second time, because the
/// client adds them to both logs.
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
                plan["property"] = fmt::format("wheel#{}#0#{}#spar:{}#spar:{}", Ring(), freeSpins, one.cost, ten.cost);
                record["property"] = fmt::format("wheel###{}#spar:{}#spar:{}", freeSpins, one.cost, ten.cost);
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
