#include "data/shop/marketgoods.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/greeting.h"

// The server's part of the notices that advertise running activities, and of the shop that takes points.

namespace {

using server::Player;

// ---- Notices ----

const server::Answers notices {
    { "NoticeAct.initNoticeAct", "",
        [](Player& player, const json::object&) -> json::object {
            // the activity that each notice opens, and its picture
            const std::array<std::pair<const char*, const char*>, 6> posters { std::pair("NewHappy", "lantern"),
                std::pair("Lucky", "turndisc"), std::pair("LimitShop", "market"), std::pair("OneYuan", "spar"),
                std::pair("TurnDisc", "bulblit"), std::pair("Charge", "captainchest") };
            json::array list;
            for (const auto& [func, pic] : posters)
                list.push_back({ { "id", int64_t(list.size()) + 1 }, { "pic", pic }, { "openlv", 1 }, { "func", func } });
            return { { "NoticeActList", std::move(list) }, { "user_noticeAct", player.Record("user_noticeAct") } };
        } },
    { "NoticeAct.updateNoticeAct", "isAuto 0-1",
        [](Player& player, const json::object& params) -> json::object {
            player.Record("user_noticeAct")["isAuto"] = params.at("isAuto");
            player.Record("user_noticeAct")["datetime"] = player.Now();
            return {};
        } },
};

const server::Share noticeRecord(
    "notices", [](Player& player) { player.Record("user_noticeAct") = { { "uid", player.Uid() }, { "isAuto", 0 }, { "datetime", 0 } }; });

// ---- The shop that takes points ----

struct PointGoods {
    int64_t id;
    const char* award;
    int64_t price;
    bool isHot = false;
};
constexpr std::array<PointGoods, 8> forPoints { PointGoods { 1, "i_1218:1", 20, true }, { 2, "i_1219:1", 80, true }, { 3, "i_1045:5", 30 },
    { 4, "pf_1006:1", 40 }, { 5, "pf_1010:1", 60 }, { 6, "i_1012:20", 10 }, { 7, "i_1022:5", 5 }, { 8, "i_1003:5", 25 } };

const server::Greeting pointShop([](Player&, json::object& reply) {
    json::array rows;
    for (const auto& [id, award, price, isHot] : forPoints)
        rows.push_back(
            { { "id", id }, { "award", award }, { "payType", 1 }, { "price", price }, { "hot", isHot ? 1 : 0 }, { "isShow", 1 } });
    reply["way_point_shop"] = std::move(rows);
});

const server::Share somePoints("pointShop", [](Player& player) {
    if (player.HasHeadStart())
        player.Record("user")["point"] = 120; // to try out the point shop
});

/// Sells goods of the point shop.
json::object BuyForPoints(Player& player, const json::object& params)
{
    const auto goods = std::ranges::find(forPoints, params.at("gid").to_number<int64_t>(), &PointGoods::id);
    const int64_t count = params.at("num").to_number<int64_t>();
    if (goods == forPoints.end() || count < 1 || count > MostToBuy)
        throw server::Refusal({ "You can buy 1 to {} at once.", "单次可购买1至{}个" }, "err1", MostToBuy);
    player.Take(fmt::format("point:{}", goods->price * count));
    const int64_t each = values::ParseLong(values::Entry(goods->award, 1, ':'));
    return { { "addWards", player.Give(fmt::format("{}:{}", values::Entry(goods->award, 0, ':'), each * count)) } };
}

const server::Answers points { { "Point.BuyGoods", "gid number, num number", BuyForPoints } };

}
