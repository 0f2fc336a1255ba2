#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "servers/game.h"

// The notices of running activities, and the shop for points.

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
                                        throw server::Refusal(server::Say({ "One can buy 1 to 99 at once.", "单次可购买1至99个。" }));
                                    player.Take(fmt::format("point:{}", goods.at("price").to_number<int64_t>() * count));
                                    const std::string award(goods.at("award").as_string());
                                    const int64_t each = std::max<int64_t>(1, values::ParseLong(values::Entry(award, 1, ':')));
                                    return { { "addWards",
                                        player.Give(fmt::format("{}:{}", values::Entry(award, 0, ':'), each * count)) } };
                                } } };

}
