#include "servers/game.h"

namespace {

using server::Player;

json::object Goods(int32_t id, int32_t type, const char* award, int32_t price, const char* payType, int32_t hot)
{
    return { { "id", id }, { "type", type }, { "award", award }, { "price", price }, { "payType", payType }, { "buylv", 1 }, { "hot", hot },
        { "isShow", 1 } };
}

const server::Share shop("shop", [](Player& player) {
    player.Rows("way_shop") = { Goods(1, 1, "i_1000", 10, "spar", 1), Goods(2, 1, "i_1303", 40, "spar", 0),
        Goods(3, 2, "d_101", 60, "spar", 1), Goods(4, 2, "d_102", 60, "spar", 0), Goods(5, 1, "i_1045", 5, "spar", 0),
        Goods(6, 1, "i_1044", 100, "spar", 0), Goods(7, 1, "i_1218", 20, "spar", 0), Goods(8, 1, "i_1219", 80, "spar", 0),
        Goods(9, 1, "i_2191", 12, "spar", 0), Goods(10, 1, "i_1220", 15, "spar", 0) };
    if (player.IsKnown())
        player.Rows("user_charge_gift") = { json::object { { "uid", player.Uid() }, { "title", "Moonlit gift" }, { "name", "Moonlit gift" },
            { "statue", 0 }, { "sort", 1 }, { "price", 2.99 }, { "priceOrg", 9.99 }, { "timeEnd", player.Now() + 86'400 },
            { "awards", "spar:200,i_1001:20" }, { "gid", 1 }, { "pic", "" }, { "spar", 200 }, { "ggid", 31 }, { "symbol", "$" },
            { "type", 1 }, { "giftProperty", "" }, { "property", "" }, { "fpid", "gift.moon" }, { "cost", "" } } };
});

/// So many of one row of the general shop.
json::object Buy(Player& player, const json::object& wish)
{
    const json::object& goods = player.Row("way_shop", wish.at("iid").to_number<int64_t>());
    const int64_t count = wish.at("num").to_number<int64_t>();
    if (count < 1 || count > 99)
        throw server::Refusal("One can buy 1 to 99 at once.");
    const std::string award(goods.at("award").as_string()), currency(goods.at("payType").as_string());
    player.Take(fmt::format("{}:{}", currency, goods.at("price").to_number<int64_t>() * count));
    return { { "addWards", player.Give(fmt::format("{}:{}", award, count)) } };
}

/// The goods of a fetched shop: "id,award,currency,price,bought,last".
const server::Answers answers {
    { "Exchange.GetInitData",
        [](Player& player, const json::object& wish) -> json::object {
            const std::string shop(wish.at("type").as_string()), refresh(wish.at("refresh").as_string());
            json::object& notes = player.Notes("exchange." + shop);
            const int64_t count = notes["count"].is_int64() ? notes["count"].as_int64() : 0;
            if (refresh == "1") {
                if (player.Has("spar") < 20)
                    return { { "noSpar", 1 } };
                player.Take("spar:20");
                notes["count"] = count + 1;
            }
            const std::string currency = shop == "silver" ? "gold" : shop == "guild" ? "consCoin" : "honor";
            std::string prices;
            for (int32_t i = 0; i < 6; ++i)
                prices += fmt::format("{},i_{}:{},{},{},0,{}|", i + 1, 1000 + player.Chance().Between(0, 3), i + 1, currency, 200 * (i + 1),
                    shop == "silver" ? 0 : i);
            const int64_t refreshes = refresh == "1" ? count + 1 : count;
            return { { "prices", prices }, { "timeString", "21:00" }, { "timeRefresh", 3600 }, { "SilverRefreshMoney", 20 },
                { "LadderRefreshMoney", 20 }, { "GuildRefreshMoney", 20 }, { "silverRefreshCount", refreshes },
                { "ladderRefreshCount", refreshes }, { "guildRefreshCount", refreshes } };
        } },
    { "Item.BuyItem", Buy },
    { "Item.BuyExpItem", Buy },
};

}
