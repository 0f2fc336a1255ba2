#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/items.h"
#include "platform/values/convert.h"

#include <fmt/format.h>

// What players do with things from their tips.

namespace {

using server::Player;

int64_t PriceOf(int32_t iid)
{
    const Ptr<Base_item> row = DBH().GetBaseData<Base_item>(iid);
    return row && !row->price.empty() && row->price.find(':') == std::string::npos ? std::stoll(row->price) : 100;
}

/// "i_1001:4"
json::object Sell(Player& player, const json::object& wish)
{
    const std::string goods = json::value_to<std::string>(wish.at("ids"));
    player.Take(goods);
    const size_t line = goods.find('_'), colon = goods.find(':');
    const int64_t price = goods.starts_with("i_") ? PriceOf(std::stoi(goods.substr(line + 1))) : 500;
    return { { "addWards", player.Give(fmt::format("gold:{}", price * std::stoll(goods.substr(colon + 1)))) } };
}

json::object Open(Player& player, int64_t iid, int64_t count)
{
    player.Take(fmt::format("i_{}:{}", iid, count));
    return { { "addWards", player.Give(fmt::format("gold:{},i_1000:{}", 200 * count, 2 * count)) } };
}

json::object Use(Player& player, const json::object& wish, bool all)
{
    const json::object& row = player.Row("user_item", wish.at("id").to_number<int64_t>());
    return Open(player, row.at("iid").as_int64(), all ? row.at("num").as_int64() : 1);
}

/// Tells the client that the goods of the shops come along: it looks there for where things can be got.
const server::Share sources("ways", [](Player& player) { player.Record("getWays"); });

const server::Answers things {
    { "Item.sell", Sell },
    { "Item.UseOne", [](Player& player, const json::object& wish) { return Use(player, wish, false); } },
    { "Item.UseMax", [](Player& player, const json::object& wish) { return Use(player, wish, true); } },
    { "Item.oneClick",
        [](Player& player, const json::object& wish) {
            return Open(player, wish.at("iid").to_number<int64_t>(), wish.at("num").to_number<int64_t>());
        } },
    { "PK.getPlayersData",
        [](Player& player, const json::object& wish) -> json::object {
            const json::value* hero = wish.if_contains("pid");
            return { { "player", player.Other(wish.at("fid")).Card(hero ? values::ParsedLong(*hero) : 0) } };
        } },
};

}
