#include "servers/greeting.h"
#include "servers/levels.h"

#include "data/guild/records.h"
#include "data/shop/marketgoods.h"
#include "data/unlocks/btnfunccelltype.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <span>

namespace {

using server::Player;

// ---- Shops whose goods never change ----

struct Goods {
    enum Kind : int64_t { Ordinary = 1, Costume = 2, Mount = 3 };

    int64_t id;
    Kind kind;
    std::string_view award;
    int64_t price;
    bool isHot = false;
};
constexpr std::array<Goods, 21> market { Goods { 1, Goods::Ordinary, "i_1002", 2, true }, { 2, Goods::Ordinary, "i_1303", 5, true },
    { 3, Goods::Costume, "d_101", 60, true }, { 4, Goods::Costume, "d_102", 60 }, { 5, Goods::Ordinary, "i_1045", 10, true },
    { 6, Goods::Ordinary, "i_1044", 100 }, { 7, Goods::Ordinary, "i_1218", 20, true }, { 8, Goods::Ordinary, "i_1219", 80, true },
    { 9, Goods::Ordinary, "i_2191", 12 }, { 10, Goods::Ordinary, "i_1220", 15 }, { 11, Goods::Ordinary, "i_719001", 170 },
    { 12, Goods::Ordinary, "i_719002", 450 }, { 13, Goods::Ordinary, "i_719003", 900 }, { 14, Goods::Mount, "r_31", 200, true },
    { 15, Goods::Mount, "r_41", 400 }, { 16, Goods::Mount, "r_51", 900 }, { 17, Goods::Costume, "d_111", 120 },
    { 18, Goods::Costume, "d_112", 120 }, { 19, Goods::Costume, "d_201", 120 }, { 20, Goods::Costume, "d_202", 120 },
    { 43, Goods::Ordinary, "i_1043", 20 } };
constexpr std::array<Goods, 7> ranking { Goods { 1, Goods::Ordinary, "i_1219", 60, true }, { 2, Goods::Ordinary, "pf_1008", 20, true },
    { 3, Goods::Ordinary, "pf_1013", 20 }, { 4, Goods::Ordinary, "i_1062", 40 }, { 5, Goods::Ordinary, "i_1004", 25 },
    { 6, Goods::Ordinary, "i_1305", 40 }, { 7, Goods::Ordinary, "i_719003", 700 } };

json::array RowsOf(std::span<const Goods> all, std::string_view payType)
{
    json::array rows;
    for (const Goods& goods : all)
        rows.push_back({ { "id", goods.id }, { "type", int64_t(goods.kind) }, { "award", goods.award }, { "price", goods.price },
            { "payType", payType }, { "buylv", 1 }, { "hot", goods.isHot ? 1 : 0 }, { "isShow", 1 } });
    return rows;
}

const Goods& Find(std::span<const Goods> all, const json::value& id)
{
    const auto found = std::ranges::find(all, id.to_number<int64_t>(), &Goods::id);
    if (found == all.end())
        throw server::Refusal({ "That isn't for sale.", "该物品不出售" });
    return *found;
}

/// Checks whether the player has the level for costumes or mounts. When he reaches it he gets the first one as a gift, so he can't buy any
/// before.
void CheckLevel(const Player& player, const Goods& goods)
{
    if ((goods.kind == Goods::Costume && !server::HasUnlocked(player, z主角时装))
        || (goods.kind == Goods::Mount && !server::HasUnlocked(player, z坐骑)))
        throw server::Refusal({ "Your level is too low.", "等级不足" });
}

/// Sends the goods of the shops that never change, and the times at which other shops get new ones.
const server::Greeting goods([](Player&, json::object& reply) {
    reply["way_shop"] = RowsOf(market, "spar");
    reply["way_matching_shop"] = RowsOf(ranking, "rankingIcon");
    for (const char* key : { "shop_SilverRefresh", "shop_LadderRefresh", "shop_GuildRefresh" })
        reply[key] = { "09:00", "12:00", "15:00", "18:00", "21:00" };
});

/// Sells one or several pieces of an article in the common shop.
json::object Buy(Player& player, const json::object& params)
{
    const Goods& goods = Find(market, params.at("iid"));
    const int64_t count = params.at("num").to_number<int64_t>();
    if (count < 1 || count > MostToBuy)
        throw server::Refusal({ "You can buy 1 to {} at once.", "单次可购买1至{}个" }, "err1", MostToBuy);
    player.Take(fmt::format("spar:{}", goods.price * count));
    return { { "addWards", player.Give(fmt::format("{}:{}", goods.award, count)) } };
}

// ---- Shops whose goods change ----

/// Goods are written as "award,currency,price of one,last field". The last field is a discount in the silver shop, and a group in the
/// arena's shop. Group 1 are the first ten places of the arena, group 2 the next ten, and so on; all players belong to the group
/// `everybody`.
constexpr int64_t groupSize = 10, everybody = 6;
struct Shelf {
    std::string_view name;
    int64_t type; // the value of ExchangeCellType
    std::vector<std::string> goods;
};
const std::vector<Shelf> shelves {
    { "silver", 1,
        { "i_1001:5,gold,400,0", "i_1002:3,gold,1500,0.9", "i_1003:1,gold,6000,0", "i_1022:5,gold,1200,0", "i_1012:5,gold,500,0.8",
            "i_1013:3,gold,1500,0", "i_1014:2,gold,4000,0", "i_1121:5,gold,300,0", "i_1211:5,gold,270,0.9", "i_1218:1,spar,16,0.8",
            "i_1219:1,spar,72,0.9", "i_2191:3,spar,10,0", "i_1301:2,gold,2500,0", "i_1230:1,spar,30,0", "i_1231:3,gold,2000,0",
            "i_1221:10,gold,200,0", "i_1043:2,spar,18,0.9", "f_102:4,gold,1500,0", "f_122:4,gold,1200,0.8", "f_142:4,gold,1500,0",
            "pf_1003:2,gold,8000,0", "pf_1006:2,gold,12000,0" } },
    { "ladder", 2,
        { "pf_1007:3,badge,40,6", "pf_1010:3,badge,40,6", "pf_1011:3,badge,40,2", "pf_1008:2,badge,90,1", "pf_1029:3,badge,30,6",
            "i_1010:2,badge,40,6", "i_1014:2,badge,25,6", "i_1015:1,badge,60,2", "i_1061:2,badge,60,6", "i_1062:2,badge,60,6",
            "i_1063:2,badge,60,6", "i_1003:2,badge,30,6", "i_1218:2,badge,30,6", "i_1219:1,badge,110,1", "i_719002:1,badge,600,2",
            "pf_1002:3,badge,30,6", "pf_1005:3,badge,25,6", "pf_1014:3,badge,25,6", "pf_1015:3,badge,30,6", "i_1402:5,badge,30,6",
            "i_1220:2,badge,35,6", "i_1022:10,badge,25,6", "i_1045:10,badge,40,6", "i_1302:1,badge,30,6", "i_1013:5,badge,30,6" } },
    { "guild", 3,
        { "pf_1004:3,consCoin,45,0", "pf_1009:3,consCoin,30,0", "pf_1012:2,consCoin,90,0", "i_1053:3,consCoin,30,0",
            "i_1054:3,consCoin,30,0", "i_1055:3,consCoin,40,0", "i_1071:1,consCoin,120,0", "i_1220:2,consCoin,25,0",
            "i_1010:2,consCoin,20,0", "i_1011:5,consCoin,15,0", "i_1302:1,consCoin,30,0", "i_1219:1,consCoin,120,0",
            "i_719001:1,consCoin,250,0", "i_1044:1,consCoin,150,0", "pf_1003:3,consCoin,25,0", "pf_1006:3,consCoin,30,0",
            "pf_1002:3,consCoin,30,0", "pf_1013:2,consCoin,90,0", "i_1003:2,consCoin,30,0", "i_1402:5,consCoin,30,0",
            "i_1014:2,consCoin,25,0", "i_1045:10,consCoin,40,0", "i_1022:10,consCoin,25,0", "i_1301:2,consCoin,25,0" } },
};
/// Sends the goods of all shops at the login, so that the client can show where an item is sold.
const server::Greeting ways([](Player&, json::object& reply) {
    for (const Shelf& shelf : shelves) {
        json::array rows;
        for (const std::string& good : shelf.goods)
            rows.push_back({ { "id", int64_t(rows.size()) + 1 }, { "award", values::Entry(good, 0) } });
        reply[fmt::format("way_{}", shelf.name)] = std::move(rows);
    }
});

constexpr int64_t refreshPrice = 20;
constexpr size_t onShelf = 10;

const Shelf& ShelfOf(auto Shelf::* column, const auto& value)
{
    const auto found = std::ranges::find(shelves, value, column);
    if (found == shelves.end())
        throw server::Refusal({ "There is no such shop.", "没有这个商店" });
    return *found;
}

/// Returns what is stored about a shop for the player: its present goods, when they change, and how often the player has paid for new ones
/// today.
json::object& NotesOf(Player& player, const Shelf& shelf) { return player.Notes("exchange." + std::string(shelf.name)); }

/// Returns when the goods change next. They change every three hours from 9:00 to 21:00.
int64_t NextGoods(const Player& player)
{
    constexpr int64_t hour = 3600, day = 24 * hour;
    for (int64_t at = 9 * hour; at <= 21 * hour; at += 3 * hour)
        if (player.DayZero() + at > player.Now())
            return player.DayZero() + at;
    return player.DayZero() + day + 9 * hour;
}

constexpr int32_t firstHero = 1029, firstCards = 4; // the hero from the first draw, and the cards that her next star costs

/// Returns whether the hero from the first draw has too few cards for her next star. The silver shop then offers them first, because the
/// tutorial lets new players buy them there.
bool LacksFirstCards(const Player& player)
{
    return player.HasRow("user_pet", firstHero, "pid") && player.Row("user_pet", firstHero, "pid").at("grow") == 1
        && player.Has(fmt::format("pf_{}", firstHero)) < firstCards;
}

/// Fills a shop with random goods.
void FillShelf(Player& player, const Shelf& shelf)
{
    std::vector<std::string> goods = shelf.goods;
    json::array entries;
    if (shelf.name == "silver" && LacksFirstCards(player))
        entries.push_back({ { "award", fmt::format("pf_{}:{}", firstHero, firstCards) }, { "currency", "gold" }, { "price", 1000 },
            { "last", "0" }, { "bought", 0 } });
    while (entries.size() < onShelf) {
        const size_t taken = player.Chance().Below(goods.size());
        const std::vector<std::string> fields = values::SplitAll(goods[taken]);
        entries.push_back({ { "award", fields[0] }, { "currency", fields[1] }, { "price", values::ParseLong(fields[2]) },
            { "last", fields[3] }, { "bought", 0 } });
        goods.erase(goods.begin() + std::ptrdiff_t(taken));
    }
    json::object& notes = NotesOf(player, shelf);
    notes["goods"] = std::move(entries);
    notes["next"] = NextGoods(player);
}

/// Returns the goods of a shop. They are renewed at fixed times, or at once for pearls.
json::object OpenShop(Player& player, const json::object& params)
{
    const Shelf& shelf = ShelfOf(&Shelf::name, std::string_view(params.at("type").as_string()));
    json::object& notes = NotesOf(player, shelf);
    if (!notes.contains("count"))
        notes["count"] = 0;
    if (params.at("refresh").as_string() == "1") {
        if (player.Has("spar") < refreshPrice)
            return { { "noSpar", 1 } };
        player.Take(fmt::format("spar:{}", refreshPrice));
        notes["count"] = notes["count"].as_int64() + 1;
        FillShelf(player, shelf);
    } else if (!notes.contains("goods") || notes["next"].as_int64() <= player.Now()) {
        FillShelf(player, shelf);
    }
    std::string prices;
    int64_t id = 0;
    for (const json::value& entry : notes["goods"].as_array())
        prices += fmt::format("{},{},{},{},{},{}|", ++id, std::string_view(entry.at("award").as_string()),
            std::string_view(entry.at("currency").as_string()), entry.at("price").as_int64(), entry.at("bought").to_number<int64_t>(),
            std::string_view(entry.at("last").as_string()));
    const int64_t next = notes["next"].as_int64();
    return { { "prices", prices }, { "timeString", fmt::format("{:02}:00", (next - player.DayZero()) / 3600 % 24) },
        { "timeRefresh", next - player.Now() }, { "SilverRefreshMoney", refreshPrice }, { "LadderRefreshMoney", refreshPrice },
        { "GuildRefreshMoney", refreshPrice }, { "silverRefreshCount", notes["count"] }, { "ladderRefreshCount", notes["count"] },
        { "guildRefreshCount", notes["count"] } };
}

/// Returns the price in the guild's shop, which the guild's research reduces.
int64_t GuildPrice(const Player& player, int64_t price)
{
    if (player.Has("gid") < 1)
        throw server::Refusal({ "Join a guild first.", "请先加入公会" });
    User_guild guild;
    guild.SetData(player.Record("user_guild"));
    return guild.ShopPrice(price);
}

/// Returns the refusal for players whose place in the arena is too low for an article, or an empty reply if they can buy it.
json::object RefuseGroup(const Player& player, const Shelf& shelf, const json::object& entry)
{
    const int64_t group = shelf.name == "ladder" ? values::ParseLong(entry.at("last").as_string()) : everybody;
    if (group >= everybody)
        return {};
    if (!player.Notes("arena").contains("record"))
        return { { "noLadder", 1 } };
    const int64_t place = player.Record("user_ladder").at("rank").to_number<int64_t>();
    return place > group * groupSize ? json::object { { "noGroup", 1 } } : json::object();
}

/// Sells an article: of the shop for pearls (type 0), whose goods never change, or of one with random goods.
json::object BuyFromShop(Player& player, const json::object& params)
{
    if (params.at("type").to_number<int64_t>() == 0) {
        const Goods& goods = Find(market, params.at("id"));
        CheckLevel(player, goods);
        const bool isOnce = goods.kind != Goods::Ordinary;
        if (isOnce && player.Has(goods.award) > 0)
            return { { "bought", 1 } };
        const int64_t count = isOnce ? 1 : std::clamp<int64_t>(params.at("num").to_number<int64_t>(), 1, MostToBuy);
        player.Take(fmt::format("spar:{}", goods.price * count));
        player.Give(fmt::format("{}:{}", goods.award, count));
        player.Did("buy goods");
        return {};
    }
    const Shelf& shelf = ShelfOf(&Shelf::type, params.at("type").to_number<int64_t>());
    json::object& notes = NotesOf(player, shelf);
    const auto index = static_cast<size_t>(params.at("index").to_number<int64_t>());
    if (!notes.contains("goods") || index >= notes["goods"].as_array().size())
        return { { "noPrice", 1 } };
    json::object& entry = notes["goods"].as_array()[index].as_object();
    if (entry["bought"] != 0)
        return { { "bought", 1 } };
    if (json::object refusal = RefuseGroup(player, shelf, entry); !refusal.empty())
        return refusal;
    const std::string award(entry["award"].as_string()), currency(entry["currency"].as_string());
    int64_t price = entry["price"].as_int64() * std::max(1, values::ParseInt(award.substr(award.find(':') + 1)));
    if (shelf.name == "guild")
        price = GuildPrice(player, price);
    if (player.Has(currency) < price)
        return { { "noMoney", 1 } };
    entry["bought"] = 1;
    player.Take(fmt::format("{}:{}", currency, price));
    player.Give(award);
    player.Did("buy goods"); // counted only here, because players who can't buy the article also get a reply
    return {};
}

/// Sells an article for the points that ranked matches bring.
json::object BuyRanked(Player& player, const json::object& params)
{
    const Goods& goods = Find(ranking, params.at("id"));
    const int64_t count = std::clamp<int64_t>(params.at("num").to_number<int64_t>(), 1, MostToBuy);
    const int64_t price = goods.price * count;
    if (player.Has("rankingIcon") < price)
        return { { "noMoney", 1 } };
    player.Take(fmt::format("rankingIcon:{}", price));
    return { { "addWards", player.Give(fmt::format("{}:{}", goods.award, count)) } };
}

/// Runs each day: resets how often the player has paid for new goods.
const server::Daily refreshes("shop", [](Player& player) {
    for (const Shelf& shelf : shelves)
        NotesOf(player, shelf)["count"] = 0;
});

const server::Answers answers {
    { "Exchange.GetInitData", "type text, refresh text", OpenShop },
    { "Exchange.Buy", "type number, id? number, index? -1-99, num? number", BuyFromShop },
    { "Matching.BuyFromShop", "id number, num number", BuyRanked },
    { "Item.BuyItem", "iid number, num number", Buy },
    { "Item.BuyExpItem", "iid number, num number", Buy },
};

}
