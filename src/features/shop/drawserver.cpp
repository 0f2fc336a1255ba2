#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/equipment.h"
#include "data/tables/heroes.h"
#include "data/tables/shop.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

// Draws: the chests, tickets, and the free one that comes back every hour.

namespace {

using server::Player;

constexpr int32_t recovery = 3600, most = 2; // of free draws
constexpr const char* tutorialHero = "p_1029:1";

/// A free draw comes back every hour.
json::object& FreeDraws(Player& player)
{
    json::object& box = player.Record("user_box_free");
    if (!box.contains("num"))
        box = { { "id", 1 }, { "uid", player.Uid() }, { "num", player.IsKnown() ? 1 : 0 }, { "st", player.Now() } };
    const int64_t back = (player.Now() - box["st"].as_int64()) / recovery;
    if (back > 0) {
        box["num"] = std::min<int64_t>(most, box["num"].as_int64() + back);
        box["st"] = player.Now();
    }
    return box;
}

const server::Share draws("draws", [](Player& player) {
    player.Record("user_box") = { { "id", 1 }, { "uid", player.Uid() }, { "oneET", player.Now() }, { "isGetFirstPrize", false },
        { "num", 0 }, { "equipOneET", player.Now() + recovery }, { "equipNum", 0 }, { "pokedexET", player.Now() } };
    player.Record("base_box") = { { "onepetstar_get", "i_1022:1" }, { "tenpetstar_get", "i_1022:12" }, { "oneequip_get", "i_1012:2" },
        { "tenequip_get", "i_1012:24" } };
    if (!player.IsKnown())
        player.Give("i_719001:1"); // for the first chest
});

/// What a chest gives, as often as its preview says.
std::string FromChest(Player& player, const Base_box_treasure& chest)
{
    const std::vector<std::string> parts = values::SplitAll(chest.preview_ratio, '|');
    const std::vector<std::string> awards = values::Split(parts.at(0)), chances = values::Split(parts.at(2));
    int64_t roll = player.Chance().Between(0, 999);
    for (size_t i = 0; i < awards.size(); ++i) {
        roll -= std::llround(values::ParseFloat(chances.at(i)) * 1000);
        if (roll < 0)
            return awards[i];
    }
    return awards[0];
}

std::string Several(const std::function<std::string()>& one, int64_t count)
{
    std::string awards;
    for (int64_t i = 0; i < count; ++i)
        awards += (i == 0 ? "" : ",") + one();
    return awards;
}

json::object OpenChest(Player& player, int64_t type)
{
    const auto chest = DBH().SelectFirstDB<Base_box_treasure>("base_box_treasure", "type = ?", {}, { type });
    if (!chest)
        throw server::Refusal("There is no such chest.");
    const std::string key = chest->cost_item.substr(0, chest->cost_item.find(':'));
    player.Take(!key.empty() && player.Has(key) > 0 ? chest->cost_item : chest->cost);
    std::string awards = Several([&] { return FromChest(player, *chest); }, 10);
    json::object& notes = player.Notes("draws");
    if (!notes.contains("first") && !player.IsKnown())
        awards = tutorialHero + awards.substr(awards.find(','));
    notes["first"] = true;
    player.Did("open chest");
    player.Give(awards);
    return { { "award", awards } };
}

/// One row of a table; fine ones are rare.
template <class Row>
int32_t ByQuality(Player& player, const std::string& table, const std::string& where)
{
    const int64_t roll = player.Chance().Between(0, 99);
    const int64_t quality = roll < 50 ? 1 : roll < 82 ? 2 : roll < 95 ? 3 : roll < 99 ? 4 : 5;
    auto rows = DBH().SelectDB<Row>(table, where + " and quality = ?", "id", { quality });
    if (rows.empty())
        rows = DBH().SelectDB<Row>(table, where, "quality, id");
    return rows.at(player.Chance().Below(rows.size()))->id;
}

json::object DrawForTickets(Player& player, int64_t type, int64_t count)
{
    constexpr int64_t equipment = 1;
    if (count != 1 && count != 10)
        throw server::Refusal("One can draw once or ten times.");
    const bool isEquip = type == equipment;
    player.Take(fmt::format("{}:{}", isEquip ? "i_1218" : "i_1219", count));
    const std::string awards = Several(
        [&] {
            return isEquip ? fmt::format("e_{}:1", ByQuality<Base_equip>(player, "base_equip", "isshow = 1"))
                           : fmt::format("si_{}:1", ByQuality<Base_pet_star_item>(player, "base_pet_star_item", "1 = 1"));
        },
        count);
    player.Give(awards);
    const json::object& extra = player.Record("base_box");
    player.Give(extra.at(fmt::format("{}{}_get", count == 1 ? "one" : "ten", isEquip ? "equip" : "petstar")).as_string());
    json::object& record = player.Record("user_box");
    json::value& drawn = record[isEquip ? "equipNum" : "num"];
    drawn = drawn.to_number<int64_t>() + count;
    player.Did(isEquip ? "draw equipment" : "draw star part", count);
    return { { "award", awards } };
}

const server::Answers answers {
    { "Box.pump",
        [](Player& player, const json::object& wish) -> json::object {
            const auto type = wish.at("type").to_number<int64_t>();
            return type > 10 ? OpenChest(player, type) : DrawForTickets(player, type, wish.at("num").to_number<int64_t>());
        } },
    { "BoxFree.init", [](Player& player, const json::object&) -> json::object { return { { "user_box_free", FreeDraws(player) } }; } },
    { "BoxFree.open",
        [](Player& player, const json::object&) -> json::object {
            json::object& box = FreeDraws(player);
            if (box["num"] == 0)
                throw server::Refusal("The next free draw isn't ready yet.");
            box["num"] = box["num"].as_int64() - 1;
            const auto chest = DBH().SelectFirstDB<Base_box_treasure>("base_box_treasure", "type = 12");
            const std::string awards = Several([&] { return FromChest(player, *chest); }, 3);
            player.Give(awards);
            return { { "awards", awards } };
        } },
};

}
