#include "servers/greeting.h"

#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/heroes/rows.h"
#include "data/shop/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

// Requests for drawing cards: chests, draws for tickets, and the free draw.

namespace {

using server::Player;

constexpr int64_t never = 2'000'000'000; // a time in the far future, because draws of equipment are never free
/// The first two awards in the first chest of a new player: the hero for the tutorial, and a potion that she drinks there.
constexpr std::string_view firstAwards = "p_1029:1,i_1002:1,";

/// Returns one of the settings for draws, which the client gets, too: "box_maxlimit" is the highest number of free draws, and
/// "box_recoverytime" the seconds until another one.
int64_t Setting(const Player& player, std::string_view name)
{
    return std::max<int64_t>(1, values::LongIn(player.Record("baseInit"), name));
}

/// Returns a price among these settings, such as "i_1219:1".
std::string PriceOf(const Player& player, std::string_view name) { return values::TextForm(player.Record("baseInit").at(name)); }

/// Returns the player's record of free draws. Another one comes after some time, up to the highest number.
json::object& FreeDraws(Player& player)
{
    const int64_t recovery = Setting(player, "box_recoverytime"), most = Setting(player, "box_maxlimit");
    json::object& box = player.Record("user_box_free");
    if (!box.contains("num"))
        box = { { "id", 1 }, { "uid", player.Uid() }, { "num", player.HasHeadStart() ? 1 : 0 }, { "st", player.Now() } };
    const int64_t since = box["st"].as_int64(), back = (player.Now() - since) / recovery;
    if (back > 0) {
        box["num"] = std::min<int64_t>(most, box["num"].as_int64() + back);
        box["st"] = since + back * recovery;
    }
    return box;
}

/// Creates the records of draws for a new player.
const server::Share draws("draws", [](Player& player) {
    player.Record("user_box") = { { "id", 1 }, { "uid", player.Uid() }, { "oneET", player.Now() }, { "isGetFirstPrize", false },
        { "num", 0 }, { "equipOneET", never }, { "equipNum", 0 }, { "pokedexET", player.Now() } };
    player.Record("base_box") = { { "onepetstar_get", "i_1022:1" }, { "tenpetstar_get", "i_1022:12" }, { "oneequip_get", "i_1012:2" },
        { "tenequip_get", "i_1012:24" } };
    if (!player.HasHeadStart())
        player.Give("i_719001:1"); // the key for the first chest
});

/// Repairs the records of versions before 2026-12-27, which contained a free draw of equipment, so that its red dot never disappeared.
const server::Greeting noFreeEquipment([](Player& player, json::object& reply) {
    player.Record("user_box")["equipOneET"] = never;
    reply["user_box"] = player.Record("user_box");
});

/// Draws an award from a chest. The probabilities are those of the preview that the player sees.
std::string FromChest(Player& player, const Base_box_treasure& chest)
{
    const std::vector<std::string> parts = values::SplitAll(chest.preview_ratio, '|'); // awards, an unused part, and chances
    const std::vector<std::string> awards = values::Split(parts.at(0)), chances = values::Split(parts.at(2));
    int64_t roll = player.Chance().Between(0, 999); // the chances are counted in thousandths
    for (size_t i = 0; i < awards.size(); ++i) {
        roll -= std::llround(values::ParseFloat(chances.at(i)) * 1000);
        if (roll < 0)
            return awards[i];
    }
    return awards[0];
}

/// Draws `count` awards, and returns them as a list with commas.
std::string Several(const std::function<std::string()>& one, int64_t count)
{
    std::string awards;
    for (int64_t i = 0; i < count; ++i)
        awards += (i == 0 ? "" : ",") + one();
    return awards;
}

/// Opens a chest, for its key if the player has one, otherwise for pearls. A new player's first chest also contains what the tutorial
/// needs.
json::object OpenChest(Player& player, int64_t type)
{
    const auto chest = DBH().SelectFirstDB<Base_box_treasure>("base_box_treasure", "type = ?", {}, { type });
    if (!chest)
        throw server::Refusal({ "There is no such chest.", "没有这个宝箱" });
    const std::string key = chest->cost_item.substr(0, chest->cost_item.find(':'));
    player.Take(!key.empty() && player.Has(key) > 0 ? chest->cost_item : chest->cost);
    json::object& notes = player.Notes("draws");
    const bool isFirst = !notes.contains("first") && !player.HasHeadStart();
    // Together, that is always ten awards.
    const std::string awards
        = std::string(isFirst ? firstAwards : "") + Several([&] { return FromChest(player, *chest); }, isFirst ? 8 : 10);
    notes["first"] = true;
    player.Give(awards);
    player.Did("open chest");
    return { { "award", awards } };
}

/// Adds to the score that the player gets for draws, which can be spent in a shop.
void AddScore(Player& player, int64_t draws)
{
    json::value& score = player.Record("user")["pumpScore"];
    score = (score.is_number() ? score.to_number<int64_t>() : 0) + draws;
}

/// Uses up a free draw, which brings three awards.
json::object OpenFree(Player& player, const json::object&)
{
    json::object& box = FreeDraws(player);
    const int64_t held = box["num"].as_int64();
    if (held == 0)
        throw server::Refusal({ "The next free draw isn't ready yet.", "还没到下次免费召唤的时间" });
    box["num"] = held - 1;
    if (held == Setting(player, "box_maxlimit"))
        box["st"] = player.Now(); // the time until another free draw only starts now, since the player had the highest number
    const auto chest = DBH().SelectFirstDB<Base_box_treasure>("base_box_treasure", "type = 12"); // the second chest
    const std::string awards = Several([&] { return FromChest(player, *chest); }, 3);
    player.Give(awards);
    AddScore(player, 1);
    return { { "awards", awards } };
}

/// Draws a row of a table at random. The higher a quality, the rarer it is.
template <class Row>
int32_t ByQuality(Player& player, const std::string& table, const std::string& where)
{
    std::map<int32_t, std::vector<int32_t>> rows;
    for (const auto& row : DBH().SelectDB<Row>(table, where, "id"))
        rows[row->quality].push_back(row->id);
    const int64_t roll = player.Chance().Between(0, 99);
    const size_t rarity = roll < 50 ? 0 : roll < 82 ? 1 : roll < 95 ? 2 : roll < 99 ? 3 : 4; // 50 %, 32 %, 13 %, 4 % and 1 %
    const std::vector<int32_t>& ids = std::next(rows.begin(), std::ptrdiff_t(std::min(rarity, rows.size() - 1)))->second;
    return ids.at(player.Chance().Below(ids.size()));
}

/// Draws equipment or star parts for tickets.
json::object DrawForTickets(Player& player, int64_t type, int64_t count)
{
    constexpr int64_t equipment = 1;
    if (count != 1 && count != 10)
        throw server::Refusal({ "You can draw once or ten times.", "只能召唤一次或十次" });
    const bool isEquip = type == equipment;
    player.Take(PriceOf(player, fmt::format("card{}{}", count == 1 ? "One" : "Ten", isEquip ? "Equip" : "Hero")));
    const std::string awards = Several(
        [&] {
            return isEquip ? fmt::format("e_{}:1", ByQuality<Base_equip>(player, "base_equip", "isshow = 1"))
                           : fmt::format("si_{}:1", ByQuality<Base_pet_star_item>(player, "base_pet_star_item", "1 = 1"));
        },
        count);
    if (player.Give(awards) != awards) // if the bag is full, Give() gives the price of the items instead
        throw server::Refusal(isEquip
                ? server::Words { "Your bag is full. Sell some equipment or take it apart first.", "背包已满，请先出售或分解部分装备" }
                : server::Words { "You have too many star parts. Take some apart first.", "将星部件过多，请先分解一部分" });
    const json::object& extra = player.Record("base_box");
    player.Give(extra.at(fmt::format("{}{}_get", count == 1 ? "one" : "ten", isEquip ? "equip" : "petstar")).as_string());
    json::object& record = player.Record("user_box");
    json::value& drawn = record[isEquip ? "equipNum" : "num"];
    drawn = drawn.to_number<int64_t>() + count;
    player.Did(isEquip ? "draw equipment" : "draw star part", count);
    return { { "award", awards } };
}

// ---- Draws for the collection ----

/// Draws an award, and returns it. If the player already has the drawn hero, costume or mount, he gets pearls instead, and the second value
/// names what was drawn.
std::pair<std::string, std::string> FromCollection(Player& player)
{
    constexpr const char* consolation = "spar:30";
    const auto rows = DBH().SelectDB<Base_box_pokedex>("base_box_pokedex", {}, "id");
    int64_t all = 0;
    for (const auto& row : rows)
        all += values::ParseInt(row->ratio);
    int64_t roll = player.Chance().Between(0, static_cast<int32_t>(all) - 1);
    const auto drawn = std::ranges::find_if(rows, [&](const auto& row) { return (roll -= values::ParseInt(row->ratio)) < 0; });
    const std::string award = (*drawn)->award, head = award.substr(0, award.find(':'));
    const bool isUnique = head.starts_with("p_") || head.starts_with("d_") || head.starts_with("r_");
    if (!isUnique || player.Has(head) == 0)
        return { player.Give(award), "0" };
    return { player.Give(consolation), award };
}

/// Draws cards of the collection, for pearls or for friendship ("love"). One draw a day is free.
json::object DrawCollection(Player& player, const json::object& params)
{
    const bool isSpar = params.at("type").to_number<int64_t>() == 1, isTen = params.contains("ten");
    json::object& record = player.Record("user_box");
    const bool isFree = isSpar && !isTen && record["pokedexET"].to_number<int64_t>() <= player.Now();
    if (!isFree && params.contains("free"))
        throw server::Refusal({ "The next free draw isn't ready yet.", "还没到下次免费召唤的时间" });
    if (isFree)
        record["pokedexET"] = player.Now() + 86'400;
    else
        player.Take(isSpar && isTen ? PriceOf(player, "pokeSpar10")
                : isSpar            ? fmt::format("spar:{}", Setting(player, "pokeSpar"))
                                    : fmt::format("love:{}", Setting(player, "pokeLove") * (isTen ? 10 : 1)));
    std::string all, same;
    for (int i = 0; i < (isTen ? 10 : 1); ++i) {
        const auto [got, converted] = FromCollection(player);
        all += (i == 0 ? "" : ",") + got;
        same += (i == 0 ? "" : ",") + converted;
    }
    AddScore(player, isTen ? 10 : 1);
    return { { "allAward", all }, { "sameAward", same } };
}

// ---- The shop that takes the score of draws ----

/// Writes all goods of the shop into the player's record, as a list of heroes' ids.
json::object OpenScoreShop(Player& player, const json::object&)
{
    std::string ids;
    for (const auto& row : DBH().SelectDB<Base_box_score_shop>("base_box_score_shop", {}, "id"))
        ids += (ids.empty() ? "" : ",") + row->award.substr(row->award.find('_') + 1);
    player.Record("user_box_points_shop")
        = { { "id", 1 }, { "uid", player.Uid() }, { "otime", "" }, { "rtime", "" }, { "opid", "" }, { "rpid", ids } };
    json::object& bought = player.Record("user_box_points");
    if (!bought.contains("rpid"))
        bought = { { "id", 1 }, { "uid", player.Uid() }, { "opid", "" }, { "rpid", "" } };
    return {};
}

/// Sells an article for the score. The record stores the number of purchases as "row:count", because the price rises.
json::object BuyForScore(Player& player, const json::object& params)
{
    const auto id = static_cast<int32_t>(params.at("id").to_number<int64_t>());
    const auto row = DBH().GetBaseData<Base_box_score_shop>(id);
    if (!row)
        throw server::Refusal({ "That isn't for sale.", "该物品不出售" });
    json::object& record = player.Record("user_box_points");
    std::string left;
    int32_t before = 0;
    for (const std::string& entry : values::Split(record["rpid"].as_string())) {
        if (entry.starts_with(fmt::format("{}:", id)))
            before = values::ParseInt(entry.substr(entry.find(':') + 1));
        else
            left += entry + ",";
    }
    const auto [count, price] = row->numOrScore(before + 1);
    if (player.Has("pumpScore") < price)
        throw server::Refusal({ "Your score is too low.", "积分不足" });
    record["rpid"] = fmt::format("{}{}:{}", left, id, before + 1);
    player.Record("user")["pumpScore"] = player.Has("pumpScore") - price;
    return { { "addWards", player.Give(fmt::format("{}:{}", row->award, count)) } };
}

const server::Answers answers {
    { "Box.pokedexCard", "type 0-1, ten? number, free? number", DrawCollection },
    { "BoxPump.openShop", "", OpenScoreShop },
    { "BoxPump.exchange", "id number", BuyForScore },
    { "Box.pump", "type number, num? number",
        [](Player& player, const json::object& params) -> json::object {
            const auto type = params.at("type").to_number<int64_t>();
            const bool isChest = type > 10; // the types 1 and 2 are draws for tickets
            const int64_t count = isChest ? 10 : params.at("num").to_number<int64_t>();
            json::object reply = isChest ? OpenChest(player, type) : DrawForTickets(player, type, count);
            AddScore(player, count);
            return reply;
        } },
    { "BoxFree.init", "", [](Player& player, const json::object&) -> json::object { return { { "user_box_free", FreeDraws(player) } }; } },
    { "BoxFree.open", "", OpenFree },
};

}
