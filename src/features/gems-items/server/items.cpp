#include "servers/game.h"

#include "core/awards.h"
#include "data/base/dbhandle.h"
#include "data/gems-items/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

// The server's part of the bag: using and selling items.

namespace {

using server::Player;
using server::Refusal;

const server::Goods runes("f", "user_rune", "runeId"); // the award "f_101:1" is a rune, and is counted in "user_rune"

/// The items and runes with which a player begins.
const server::Share bag("items", [](Player& player) {
    player.Give("i_1000:10,i_1303:2");
    if (!player.HasHeadStart())
        return;
    player.Give(
        "i_1001:120,i_1002:60,i_1003:25,i_1010:80,i_1012:300,i_1013:140,i_1014:40,i_1022:18,i_1045:50,i_1218:6,i_1221:900,i_1304:3,i_1401:24,i_1402:6,i_1301:4,i_1305:1,i_706001:12,i_706002:7,i_706004:7,i_1220:30,i_2191:12");
    for (const int32_t rune : { 101, 102, 103 })
        player.Add("user_rune", { { "runeId", rune }, { "num", 20 } });
});

/// Adds up awards, so that the player sees each kind only once.
class Sum {
public:
    void Add(const std::string& awards, int64_t times)
    {
        for (const Award& award : ReadAwards(awards))
            if (times > 0)
                counts_[award.Head()] += award.count * times;
    }
    std::string Write() const
    {
        std::vector<std::string> entries;
        for (const auto& [head, count] : counts_)
            entries.push_back(fmt::format("{}:{}", head, count));
        return values::Join(entries);
    }

private:
    std::map<std::string, int64_t> counts_;
};

/// Adds the contents of `times` chests. Each chest contains two random entries of its list.
void AddChests(Player& player, Sum& sum, const std::vector<std::string>& things, int64_t times)
{
    std::vector<int64_t> drawn(things.size());
    for (int64_t i = 0; i < times; ++i) {
        std::vector<size_t> left(things.size());
        std::iota(left.begin(), left.end(), size_t(0));
        while (left.size() > 2)
            left.erase(left.begin() + ptrdiff_t(player.Chance().Below(left.size())));
        for (const size_t thing : left)
            ++drawn[thing];
    }
    for (size_t thing = 0; thing < things.size(); ++thing)
        sum.Add(things[thing], drawn[thing]);
}

/// Returns the contents of `times` items as an award text.
std::string ContentOf(Player& player, const json::object& property, int64_t times)
{
    Sum sum;
    for (const char* currency : { "gold", "action" })
        if (const json::value* amount = property.if_contains(currency)) {
            sum.Add(fmt::format("{}:{}", currency, values::TextForm(*amount)), times);
            return sum.Write();
        }
    if (const json::value* award = property.if_contains("award"))
        sum.Add(values::TextForm(*award), times);
    else if (property.contains("box"))
        AddChests(player, sum, values::Split(values::TextForm(property.at("box")), '|'), times);
    else
        throw Refusal({ "This can't be used here.", "该物品无法在此使用" });
    return sum.Write();
}

/// Opens as many boxes as the `count` items suffice for, since some kinds need several items for one.
json::object Open(Player& player, int32_t iid, int64_t count)
{
    const auto row = DBH().GetBaseData<Base_item>(iid);
    const json::object& property = row ? row->propertyData() : throw Refusal({ "That isn't there any more.", "该内容已不存在" });
    constexpr int64_t most = 9'999; // the limit for one request, as the server can't answer other players meanwhile
    const int64_t each = property.contains("neednum") ? values::ParsedLong(property.at("neednum")) : 1,
                  times = std::min(most, count / each);
    if (times < 1)
        throw Refusal({ "You don't have enough of these.", "数量不足" });
    player.Take(fmt::format("i_{}:{}", iid, times * each));
    return { { "addWards", player.Give(ContentOf(player, property, times)) } };
}

/// Uses one item, or the whole stack with `isAll`. Some items can only be used in a certain number together.
json::object Use(Player& player, const json::object& params, bool isAll)
{
    const json::object& stack = player.Row("user_item", params.at("id").to_number<int64_t>());
    const auto iid = stack.at("iid").to_number<int32_t>();
    const auto row = DBH().GetBaseData<Base_item>(iid);
    const bool isPiece = row && row->propertyData().contains("neednum");
    return Open(player, iid,
        isAll         ? stack.at("num").to_number<int64_t>()
            : isPiece ? values::ParsedLong(row->propertyData().at("neednum"))
                      : 1);
}

template <class Row>
std::string PriceIn(int32_t id)
{
    const auto row = DBH().GetBaseData<Row>(id);
    return row ? row->price : "";
}

/// Sells items or runes of one kind. "ids" contains the code and the number: "i_1001:4".
json::object Sell(Player& player, const json::object& params)
{
    const std::vector<Award> goods = ReadAwards(json::value_to<std::string>(params.at("ids")));
    if (goods.size() != 1 || goods[0].count < 1)
        throw Refusal({ "Nothing was sold.", "没有出售任何物品" });
    const Award& sold = goods[0];
    const std::string price = sold.code == "i" ? PriceIn<Base_item>(sold.id)
        : sold.code == "f"                     ? PriceIn<Base_rune>(sold.id)
                                               : ""; // equipment is sold by another request
    if (price.empty() || price == "0")
        throw Refusal({ "This can't be sold.", "该物品无法出售" });
    player.Take(sold.Write());
    const size_t colon = price.find(':');
    const std::string currency = colon == price.npos ? "gold" : price.substr(0, colon);
    const int64_t each = std::stoll(price.substr(colon == price.npos ? 0 : colon + 1));
    return { { "addWards", player.Give(fmt::format("{}:{}", currency, each * sold.count)) } };
}

const server::Answers answers {
    { "Item.sell", "ids text", Sell },
    { "Item.UseOne", "id user_item", [](Player& player, const json::object& params) { return Use(player, params, /*isAll=*/false); } },
    { "Item.UseMax", "id user_item", [](Player& player, const json::object& params) { return Use(player, params, /*isAll=*/true); } },
    { "Item.oneClick", "iid number, num number",
        [](Player& player, const json::object& params) {
            return Open(player, params.at("iid").to_number<int32_t>(), params.at("num").to_number<int64_t>());
        } },
};

}
