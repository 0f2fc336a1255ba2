#include "features/activities/server/plans.h"

#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/game.h"

// The two shops that are open for a limited time: one in the activity hall, one as a plan. Their goods change every eight hours.

namespace {

using server::Player;

constexpr int64_t reTime = 8 * 3600; // seconds until new goods arrive

struct Goods {
    server::Words title;
    const char* awards;
    int32_t before, price, max, vip;
};

/// The goods on sale: three lists, which take turns.
const std::array<std::vector<Goods>, 3> deliveries { std::vector<Goods> {
                                                         { { "Lantern oil", "灯油" }, "i_1001:20,i_1002:10", 23, 15, 3, 0 },
                                                         { { "A ticket and some luck", "好运召唤券" }, "i_1218:2,i_1012:5", 45, 30, 5, 0 },
                                                         { { "For the anvil", "打铁材料" }, "i_1012:40,i_1013:20", 50, 30, 5, 0 },
                                                         { { "Captain's orders", "船长之令" }, "i_1219:3,gold:50000", 290, 210, 2, 1 },
                                                     },
    std::vector<Goods> {
        { { "A hero's breakfast", "武将早餐" }, "i_1002:10,i_1003:5", 45, 30, 5, 0 },
        { { "Feathers for the road", "赶路的羽毛" }, "i_1045:20", 90, 63, 3, 0 },
        { { "A Moonlit Ticket", "月光召唤券" }, "i_1219:1", 80, 48, 5, 0 },
        { { "Gold for the journey", "旅途盘缠" }, "gold:200000", 120, 60, 2, 2 },
    },
    std::vector<Goods> {
        { { "Night lights", "夜灯" }, "i_1218:3", 60, 42, 3, 0 },
        { { "What the tide left", "潮汐遗物" }, "i_1022:20,i_1003:4", 48, 30, 5, 0 },
        { { "Tools and nails", "工具与钉子" }, "i_1012:20,i_1014:10", 50, 32, 3, 0 },
        { { "The harbour master's chest", "港务长宝箱" }, "i_1219:5,i_1045:20", 500, 400, 1, 3 },
    } };

/// Returns the number of the current list of goods, counted since 1970. It is part of the goods' ids, so that purchases from earlier lists
/// don't count for the limits.
int64_t Delivery(const Player& player) { return (player.Now() - player.DayZero()) / reTime + player.DayZero() / 86'400 * 3; }

/// Returns the id of an article. It contains the number of the delivery, so that articles of different deliveries have different ids.
int64_t IdOf(int64_t delivery, size_t index) { return delivery % 1000 * 10 + int64_t(index) + 1; }

/// Returns the goods on sale as clients read them. Their type is 2, as each player has a limit of their own.
json::array Rows(Player& player)
{
    const int64_t delivery = Delivery(player);
    const std::vector<Goods>& goods = deliveries[size_t(delivery % 3)];
    json::array rows;
    for (size_t i = 0; i < goods.size(); ++i)
        rows.push_back({ { "id", IdOf(delivery, i) }, { "content", server::Say(goods[i].title) }, { "type", 2 }, { "step", 1 },
            { "cur", 0 }, { "max", goods[i].max }, { "awards", goods[i].awards }, { "originalPrice", goods[i].before },
            { "curPrice", goods[i].price }, { "vip", goods[i].vip } });
    return rows;
}

/// A shop's plan (0 for the activity hall), and the reply keys for its goods and for the player's purchases.
struct Shop {
    int64_t pid;
    const char *goods, *record;
};

/// Returns the shop of the plan that the request names, or else that of the activity hall.
Shop ShopOf(Player& player, const json::object& params)
{
    if (!params.contains("pid"))
        return { 0, "base_activity_shop", "user_activity_shop" };
    return { server::RunningPlan(player, params, PlanType::P5_LimitShop).at("id").to_number<int64_t>(), "base_plan_shop",
        "user_plan_shop" };
}

/// Returns the record of how often the player has bought an article.
json::object& Bought(Player& player, const Shop& shop, int64_t aid)
{
    const int64_t id = shop.pid * 100'000 + aid; // IdOf returns less than 10'000, so the shops don't share ids
    if (!player.HasRow(shop.record, id))
        player.Add(shop.record, { { "id", id }, { "pid", shop.pid }, { "aid", aid }, { "cur", 0 } });
    return player.Row(shop.record, id);
}

/// Deletes purchases from earlier lists of goods. Otherwise they would count again when the ids repeat after a year.
void Forget(Player& player, const Shop& shop)
{
    const auto isOld
        = [now = Delivery(player)](const json::value& record) { return record.at("aid").to_number<int64_t>() / 10 != IdOf(now, 0) / 10; };
    values::EraseIf(player.Rows(shop.record), isOld);
}

/// Returns the goods on sale, and how many of each the player has bought.
json::object Open(Player& player, const json::object& params)
{
    const Shop shop = ShopOf(player, params);
    Forget(player, shop);
    json::array rows = Rows(player), bought;
    for (const json::value& row : rows)
        bought.push_back(Bought(player, shop, row.at("id").to_number<int64_t>()));
    return { { shop.goods, std::move(rows) }, { shop.record, std::move(bought) } };
}

/// Sells one piece of an article.
json::object Buy(Player& player, const json::object& params)
{
    const Shop shop = ShopOf(player, params);
    const int64_t aid = params.at("aid").to_number<int64_t>();
    const json::array rows = Rows(player);
    const auto* goods = std::ranges::find(rows, aid, [](const json::value& row) { return row.at("id").to_number<int64_t>(); });
    if (goods == rows.end())
        throw server::Refusal({ "This isn't on sale any more.", "该商品已下架" });
    if (player.Record("user")["vip"].to_number<int64_t>() < goods->at("vip").to_number<int64_t>())
        throw server::Refusal({ "Your VIP level is too low.", "VIP等级不足" });
    json::object& record = Bought(player, shop, aid);
    const int64_t count = record["cur"].to_number<int64_t>();
    if (count >= goods->at("max").to_number<int64_t>())
        throw server::Refusal({ "You can't buy any more of this.", "已达购买上限" });
    record["cur"] = count + 1;
    const json::object changed = record;
    player.Take(fmt::format("spar:{}", goods->at("curPrice").to_number<int64_t>()));
    return { { "addWards", player.Give(goods->at("awards").as_string()) }, { shop.record, changed } };
}

const server::Answers answers { { "Activity_shop.getData", "pid? number", Open }, { "Activity_shop.buy", "pid? number, aid number", Buy },
    { "Plan.getShopData", "pid? number", Open }, { "Plan.buyShop", "pid? number, aid number", Buy } };

const server::PlanKind kind { PlanType::P5_LimitShop,
    { .name = { "Flash sale", "限时抢购" },
        .begin = [](Player&, json::object& plan, json::object&) { plan["property"] = fmt::format(R"({{"reTime":{}}})", reTime); } } };

}
