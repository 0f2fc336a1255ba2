#include "features/activities/server/plans.h"

#include "core/awards.h"
#include "data/activities/planrows.h"
#include "data/activities/rows.h"
#include "data/base/dbhandle.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/game.h"
#include "servers/present.h"

// A raffle: players buy shares of prizes, in the activity hall or in a plan, and one share wins. Residents, who are played by the server,
// buy shares too, so that all of them are sold some day.

namespace {

using server::Player;

/// for each prize: its id, the award, the price of a share, the number of shares, and the VIP level that is needed
constexpr const char* planGoods = "1#i_1218:1#1#16#0\n2#i_1045:20#8#10#0\n3#i_1219:2#12#12#0\n4#pf_1007:10#10#10#1\n5#i_1219:10#48#15#3";

struct Goods {
    int64_t id;
    std::string award;
    int32_t price, max, vip;
};

/// The prizes of a plan, or those of the activity hall, for which `pid` is 0.
struct Market {
    int64_t pid;
    std::vector<Goods> goods;

    const char* DrawKey() const { return pid ? "user_plan_snatch" : "user_activity_snatch"; }
    const char* LogKey() const { return pid ? "user_plan_snatch_log" : "user_activity_snatch_log"; }
    const char* MyLogKey() const { return pid ? "my_plan_snatch_log" : "my_activity_snatch_log"; }
    std::string Name() const { return std::to_string(pid); }
};

template <class Row>
Goods GoodsOf(const Row& row)
{
    return { row.id, row.award, row.price, row.max, row.vip };
}

/// Reads the prizes of a plan from its settings.
Market MarketOf(const json::object& plan)
{
    Market market { plan.at("id").to_number<int64_t>(), {} };
    for (const std::string& line : values::Split(std::string_view(plan.at("property").as_string()), '\n'))
        market.goods.push_back(GoodsOf(Base_planSnatch(line)));
    return market;
}

/// Returns the raffle of the plan that a request names, or else that of the activity hall.
Market MarketOf(Player& player, const json::object& params)
{
    if (params.contains("pid"))
        return MarketOf(server::RunningPlan(player, params, PlanType::P4_GetPrize));
    Market hall { 0, {} };
    for (const auto& row : DBH().SelectDB<Base_activitySnatch>("base_activity_snatch", "", "id"))
        hall.goods.push_back(GoodsOf(*row));
    return hall;
}

/// Returns the current draw of a prize. "buyers" contains the ids of players, once for each share.
json::object& Draw(Player& player, const Market& market, const Goods& goods)
{
    json::object& draw = values::AsObject(values::AsObject(player.Shared("snatch")[market.Name()])[std::to_string(goods.id)]);
    if (draw.empty())
        draw = { { "period", 1 }, { "buyers", json::array() } };
    return draw;
}

/// Returns the current draw of a prize as clients read it.
json::object DrawRow(Player& player, const Market& market, const Goods& goods)
{
    const json::object& draw = Draw(player, market, goods);
    json::object row { { "zoneid", 1 }, { "pid", market.pid }, { "snid", goods.id }, { "period", draw.at("period") },
        { "num", std::ssize(draw.at("buyers").as_array()) }, { "buyUids", "" } };
    return row;
}

/// Returns the name of a prize in the language of the current player.
std::string PrizeName(const std::string& goods)
{
    const Award award = ReadAwards(goods, "a prize").at(0);
    if (award.code == "i") {
        const auto item = DBH().GetBaseData<Base_item>(award.id);
        return item ? fmt::format("{} x{}", item->name, award.count) : goods;
    }
    const auto hero = DBH().GetBaseData<Base_pet>(award.id);
    return hero ? fmt::format(fmt::runtime(server::Say({ "{} cards x{}", "{}卡牌 x{}" })), hero->name, award.count) : goods;
}

/// Adds an entry to a log, and keeps the ten latest ones. The client stores as many.
void Write(json::array& log, json::object entry)
{
    log.push_back(std::move(entry));
    if (log.size() > 10)
        log.erase(log.begin());
}

/// Returns a new entry for the logs: this player has a share in that draw.
json::object Entry(Player& player, const Market& market, const Goods& goods, int64_t period)
{
    json::value& last = player.Shared("snatch")["lastId"];
    last = last.is_int64() ? last.get_int64() + 1 : 1;
    return { { "zoneid", 1 }, { "id", last }, { "pid", market.pid }, { "uid", player.Uid() }, { "name", player.Record("user")["name"] },
        { "period", period }, { "snid", goods.id }, { "num", 1 }, { "award", goods.award }, { "isOpen", false }, { "isGet", false } };
}

json::array& MyLog(Player& player, const Market& market) { return values::AsList(player.Notes("snatch")[market.Name()]); }
json::array& AllLog(Player& player, const Market& market) { return values::AsList(player.Shared("snatch")["log" + market.Name()]); }

/// Returns the entry of a draw in the player's own log, or null if there is none.
json::object* FindMine(Player& player, const Market& market, const Goods& goods, int64_t period)
{
    for (json::value& entry : MyLog(player, market))
        if (entry.at("snid") == goods.id && entry.at("period") == period)
            return &entry.as_object();
    return nullptr;
}

/// Adds the player to the buyers of the current draw, and updates the player's log.
void BuyShare(Player& player, const Market& market, const Goods& goods)
{
    json::object& draw = Draw(player, market, goods);
    draw["buyers"].as_array().push_back(player.Uid());
    const int64_t period = draw["period"].to_number<int64_t>(),
                  shares = std::ranges::count(draw["buyers"].as_array(), json::value(player.Uid()));
    if (!FindMine(player, market, goods, period))
        Write(MyLog(player, market), Entry(player, market, goods, period));
    FindMine(player, market, goods, period)->at("num") = shares;
}

/// Draws the winner when all shares are sold. The prize is sent by letter, because the winner may not be online.
void Finish(Player& player, const Market& market, const Goods& goods)
{
    const json::object draw = Draw(player, market, goods);
    const int64_t period = draw.at("period").to_number<int64_t>();
    const server::Players buyers = server::Present(player, json::value_to<std::vector<int32_t>>(draw.at("buyers")));
    Draw(player, market, goods) = { { "period", period + 1 }, { "buyers", json::array() } };
    if (buyers.empty()) // the accounts of all buyers have been deleted
        return;
    Player& lucky = buyers[player.Chance().Below(buyers.size())];
    for (Player& buyer : buyers)
        if (json::object* mine = FindMine(buyer, market, goods, period)) {
            (*mine)["isOpen"] = true;
            (*mine)["isGet"] = &buyer == &lucky;
        }
    lucky.Mail({ "You have won!", "恭喜中奖！" }, { "Your share in draw {} has won.", "你在第{}期的份额中奖了。" }, goods.award, period);
    json::object entry
        = Entry(lucky, market, goods, period); // a variable of its own, since Entry() may invalidate the reference from AllLog()
    Write(AllLog(player, market), std::move(entry));
}

/// Lets residents buy up to `most` shares. The draw takes place as soon as all are taken, whoever bought the last one.
void ResidentsBuy(Player& player, const Market& market, const Goods& goods, size_t most)
{
    const auto taken = [&] { return int32_t(Draw(player, market, goods).at("buyers").as_array().size()); };
    std::vector<int32_t> residents;
    for (Player& each : player.Everybody())
        if (each.IsResident())
            residents.push_back(each.Uid());
    for (size_t i = most; i > 0 && !residents.empty() && taken() < goods.max; --i)
        BuyShare(player.Other(residents[player.Chance().Below(residents.size())]), market, goods);
    if (taken() >= goods.max)
        Finish(player, market, goods);
}

/// Returns how many shares residents buy when a player looks at the raffle or buys a share: up to two.
size_t SomeShares(Player& player) { return player.Chance().Below(3); }

/// Called when the plan ends: residents buy the remaining shares of draws in which the player has a share, so that these are drawn before.
void Close(Player& player, json::object& plan, json::object&)
{
    const Market market = MarketOf(plan);
    for (const Goods& goods : market.goods) {
        const json::array& buyers = Draw(player, market, goods).at("buyers").as_array();
        if (std::ranges::find(buyers, json::value(player.Uid())) != buyers.end())
            ResidentsBuy(player, market, goods, size_t(goods.max));
    }
}

/// Adds the names of the prizes to the entries of a log, which store only the award text. Those from versions before 2026-12-29 contain the
/// name itself.
json::array Named(json::array log)
{
    for (json::value& entry : log)
        if (const json::value* award = entry.as_object().if_contains("award"))
            entry.as_object()["content"] = PrizeName(json::value_to<std::string>(*award));
    return log;
}

json::object Logs(Player& player, const Market& market)
{
    return { { market.LogKey(), Named(AllLog(player, market)) }, { market.MyLogKey(), Named(MyLog(player, market)) } };
}

/// Sends the current draws and the logs.
json::object Open(Player& player, const json::object& params)
{
    const Market market = MarketOf(player, params);
    json::array draws;
    for (const Goods& goods : market.goods) {
        ResidentsBuy(player, market, goods, SomeShares(player));
        draws.push_back(DrawRow(player, market, goods));
    }
    json::object reply = Logs(player, market);
    reply[market.DrawKey()] = std::move(draws);
    reply["user_snatch"] = player.Record("user_snatch");
    return reply;
}

/// Counts the player's shares bought in plans, today and in all. Some of these numbers give points.
void CountShare(Player& player)
{
    json::object& counts = player.Record("user_snatch");
    const std::array<std::pair<int32_t, const char*>, 2> kinds { std::pair(1, "today_times"), std::pair(2, "total_times") };
    for (const auto& [type, key] : kinds) {
        const int64_t times = counts[key].to_number<int64_t>() + 1;
        counts[key] = times;
        for (const auto& row : DBH().SelectDB<Base_point_exchange>("base_point_exchange", "", "id"))
            if (row->type == type && row->num == times)
                player.Give(fmt::format("point:{}", row->exchange));
    }
}

/// Sells the player a share of a prize. Residents may buy some as well. If no share is left then, the winner is drawn.
json::object Buy(Player& player, const json::object& params)
{
    const Market market = MarketOf(player, params);
    const auto goods = std::ranges::find(market.goods, params.at("snid").to_number<int64_t>(), &Goods::id);
    if (goods == market.goods.end())
        throw server::Refusal({ "There is no such prize.", "该奖品不存在" });
    if (player.Record("user")["vip"].to_number<int64_t>() < goods->vip)
        throw server::Refusal({ "Your VIP level is too low.", "VIP等级不足" });
    player.Take(fmt::format("spar:{}", goods->price));
    BuyShare(player, market, *goods);
    ResidentsBuy(player, market, *goods, SomeShares(player));
    if (market.pid != 0)
        CountShare(player);
    json::object reply = Logs(player, market);
    reply[market.DrawKey()] = json::array { DrawRow(player, market, *goods) };
    return reply;
}

const server::Answers answers { { "Activity_snatch.Init", "pid? number", Open }, { "Activity_snatch.Buy", "pid? number, snid number", Buy },
    { "Plan.Init", "pid? number", Open }, { "Plan.Buy", "pid? number, snid number", Buy } };

const server::Share counts("snatch", [](Player& player) {
    player.Record("user_snatch")
        = { { "id", 1 }, { "uid", player.Uid() }, { "zoneid", 1 }, { "today_times", 0 }, { "total_times", 0 }, { "datetime", 0 } };
});
const server::Daily day("snatch", [](Player& player) { player.Record("user_snatch")["today_times"] = 0; });

const server::PlanKind kind { PlanType::P4_GetPrize,
    { .name = { "Lucky Shares", "明珠夺宝" },
        .info = { "Buy a share for a few pearls. When all are taken, one of them wins.", "花费少量明珠购买份额，售罄后抽出一份中奖。" },
        .begin = [](Player&, json::object& plan, json::object&) { plan["property"] = planGoods; },
        .end = Close } };

}
