#include "servers/greeting.h"

// The notices of running activities, the rankings of buyers and spenders, and the shop for points.

namespace {

using server::Player;

// ---- Notices ----

const server::Answers notices {
    { "NoticeAct.initNoticeAct",
        [](Player& player, const json::object&) -> json::object {
            const std::array<std::pair<const char*, const char*>, 6> posters { std::pair("NewHappy", "lantern"),
                std::pair("Lucky", "wheel"), std::pair("LimitShop", "market"), std::pair("OneYuan", "spar"), std::pair("TurnDisc", "star"),
                std::pair("Charge", "captainchest") };
            json::array list;
            for (const auto& [func, pic] : posters)
                list.push_back({ { "id", int64_t(list.size()) + 1 }, { "pic", pic }, { "openlv", 1 }, { "func", func } });
            return { { "NoticeActList", std::move(list) }, { "user_noticeAct", player.Record("user_noticeAct") } };
        } },
    { "NoticeAct.updateNoticeAct",
        [](Player& player, const json::object& params) -> json::object {
            player.Record("user_noticeAct")["isAuto"] = params.at("isAuto");
            player.Record("user_noticeAct")["datetime"] = player.Now();
            return {};
        } },
};

const server::Share noticeRecord(
    "notices", [](Player& player) { player.Record("user_noticeAct") = { { "uid", player.Uid() }, { "isAuto", 0 }, { "datetime", 0 } }; });

// ---- Rankings ----

constexpr int64_t week = 7 * 86'400;

/// A week begins on Monday. Wherever the server is, its midnight and twelve hours more are on the same day in Greenwich.
int64_t WeekStart(const Player& player)
{
    constexpr int64_t day = 86'400, thursday = 3; // 1970 began on a Thursday
    const int64_t number = (player.DayZero() + day / 2) / day;
    return player.DayZero() - (number + thursday) % 7 * day;
}

/// What this player bought or spent this week.
json::object& Totals(Player& player)
{
    json::object& totals = player.Notes("weeklyPearls");
    const int64_t start = WeekStart(player);
    if (!totals.contains("start") || totals.at("start") != start)
        totals = { { "start", start }, { "recharge", 0 }, { "spend", 0 } };
    return totals;
}

/// Residents have theirs from their numbers, and more each day.
int64_t TotalOf(Player& player, const char* kind)
{
    if (!player.IsResident())
        return Totals(player).at(kind).to_number<int64_t>();
    const int64_t days = (player.Now() - WeekStart(player)) / 86'400 + 1;
    return player.Uid() * 7919 % 97 * days * 3;
}

json::object Ranking(Player& player, const json::object& params)
{
    const char* kind = params.at("ranktype").to_number<int64_t>() == 0 ? "recharge" : "spend";
    server::Players players = player.Everybody();
    std::ranges::stable_sort(players, std::greater(), [kind](Player& each) { return TotalOf(each, kind); });
    json::array list;
    for (Player& each : players)
        if (const int64_t total = TotalOf(each, kind); total > 0 && list.size() < 20)
            list.push_back({ { "name", each.Record("user")["name"] }, { "total", total } });
    const auto prize = [](int32_t from, int32_t to, const char* award) {
        return json::object { { "minrank", from }, { "maxrank", to }, { "award", award } };
    };
    return { { "st", WeekStart(player) }, { "et", WeekStart(player) + week }, { "ranklist", std::move(list) },
        { "user_plan_rank", { { "name", player.Record("user")["name"] }, { "total", TotalOf(player, kind) } } },
        { "base_plan_rank_award",
            { prize(1, 1, "i_1219:10,i_1045:80,gold:500000"), prize(2, 2, "i_1219:6,i_1045:50,gold:300000"),
                prize(3, 3, "i_1219:4,i_1045:30,gold:200000"), prize(4, 10, "i_1219:2,gold:100000"),
                prize(11, 20, "i_1218:3,gold:50000") } } };
}

const server::Greeting buttons([](Player&, json::object& reply) {
    reply["showRBt"] = true;
    reply["showCBt"] = true;
});
const server::Answers rankings { { "PlanRank.open", Ranking } };
const server::Watch bought("recharge", [](Player& player, const server::Deed& deed) {
    json::value& total = Totals(player)["recharge"];
    total = total.to_number<int64_t>() + deed.count;
});
const server::Watch spent("spend spar", [](Player& player, const server::Deed& deed) {
    json::value& total = Totals(player)["spend"];
    total = total.to_number<int64_t>() + deed.count;
});

// ---- Points ----

json::object PointGoods(int32_t id, const char* award, int32_t price, int32_t hot)
{
    return { { "id", id }, { "award", award }, { "payType", 1 }, { "price", price }, { "hot", hot }, { "isShow", 1 } };
}

const server::Share pointShop("pointShop", [](Player& player) {
    player.Rows("way_point_shop") = { PointGoods(1, "i_1218:1", 20, 1), PointGoods(2, "i_1219:1", 80, 1), PointGoods(3, "i_1045:5", 30, 0),
        PointGoods(4, "pf_1006:1", 40, 0), PointGoods(5, "pf_1010:1", 60, 0), PointGoods(6, "i_1012", 10, 0), PointGoods(7, "i_1022", 5, 0),
        PointGoods(8, "i_1003", 25, 0) };
    if (player.IsKnown())
        player.Record("user")["point"] = 120;
});

const server::Answers points { { "Point.BuyGoods", [](Player& player, const json::object& params) -> json::object {
                                    const json::object goods = player.Row("way_point_shop", params.at("gid").to_number<int64_t>());
                                    const int64_t count = params.at("num").to_number<int64_t>();
                                    if (count < 1 || count > 99)
                                        throw server::Refusal("One can buy 1 to 99 at once.");
                                    player.Take(fmt::format("point:{}", goods.at("price").to_number<int64_t>() * count));
                                    std::string award(goods.at("award").as_string());
                                    award = award.substr(0, award.find(':'));
                                    return { { "addWards", player.Give(fmt::format("{}:{}", award, count)) } };
                                } } };

}
