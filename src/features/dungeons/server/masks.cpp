#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/player/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "servers/fights.h"
#include "servers/levels.h"

// Requests for the contest of masks: a map with eight enemies, each of whom sells something after being beaten.

namespace {

using server::Player;

constexpr int32_t merchant = 0; // the type of mask that stands for a merchant
constexpr auto places = "-470,-110|-330,60|-190,-90|-50,70|90,-110|230,50|370,-80|490,90"; // positions on the map

std::vector<std::string> Column(Player& player, std::string_view name)
{
    return values::Split(player.Record("user_flourish")[name].as_string());
}

void SetColumn(Player& player, std::string_view name, const std::vector<std::string>& cells)
{
    player.Record("user_flourish")[name] = values::Join(cells);
}

/// Returns how many masks a player had bought before the server counted them. This is calculated from the sum of the masks' attributes.
int64_t BoughtBefore(const Player& player)
{
    if (player.Rows("user_flourish_mask").empty())
        return 0;
    const json::object& sum = player.Rows("user_flourish_mask").front().as_object();
    int64_t count = 0;
    for (const auto& mask : Rows<Base_flourish_mask>().All()) {
        const json::value property = json::parse(mask->property);
        for (const auto& [name, value] : property.as_object())
            if (const json::value* all = sum.if_contains(name))
                count += all->to_number<int64_t>() / value.to_number<int64_t>();
    }
    return count;
}

/// Returns a reference to the stored number of masks that the player has bought.
json::value& Bought(Player& player)
{
    json::value& count = player.Notes("masks")["bought"];
    if (!count.is_number())
        count = BoughtBefore(player);
    return count;
}

/// Returns how many masks a new map offers: half of those that the player may still buy at his level. The number is limited, because masks
/// improve the main role permanently.
size_t MasksLeft(Player& player)
{
    constexpr int64_t firstLevel = 38; // at which the contest opens (base_openfunc)
    constexpr int64_t atFirst = 6, eachLevel = 2;
    const int64_t due = atFirst + eachLevel * std::max<int64_t>(0, player.Has("lv") - firstLevel);
    return size_t(std::max<int64_t>(0, due - Bought(player).to_number<int64_t>() + 1) / 2);
}

/// Returns whether the player has beaten the enemy at a place but not bought the mask yet. Such masks are kept when the map changes.
bool IsWaiting(const std::string& state, const std::string& mask)
{
    return state == "1" && DBH().GetBaseData<Base_flourish_mask>(values::ParseInt(mask))->type != merchant;
}

/// Returns how many masks can be given to enemies that aren't beaten yet.
size_t MasksToDraw(Player& player)
{
    const auto states = Column(player, "status"), masks = Column(player, "mask");
    size_t most = MasksLeft(player);
    for (size_t i = 0; i < masks.size(); ++i)
        if (IsWaiting(states.at(i), masks[i]))
            most -= std::min<size_t>(most, 1);
    return most;
}

/// Gives a new mask to each enemy that isn't beaten yet, or makes the enemy a merchant.
void DrawMasks(Player& player)
{
    const auto& all = Rows<Base_flourish_mask>().All();
    const auto trader = std::ranges::find(all, merchant, &Base_flourish_mask::type);
    const auto states = Column(player, "status");
    auto masks = Column(player, "mask");
    size_t most = MasksToDraw(player);
    for (size_t i = 0; i < masks.size(); ++i) {
        if (states.at(i) != "0") // the enemy is beaten
            continue;
        auto mask = all[player.Chance().Below(all.size())];
        if (mask->type != merchant && most == 0)
            mask = *trader;
        most -= mask->type != merchant;
        masks[i] = std::to_string(mask->id);
    }
    SetColumn(player, "mask", masks);
}

/// Returns the recommended power for each place, which depends on the player's level.
std::string Powers(const Player& player, size_t count)
{
    const auto level = DBH().SelectFirstDB<Base_flourish_fight>("base_flourish_fight", "lv <= ?", "lv desc", { player.Has("lv") });
    std::vector<std::string> powers;
    for (size_t i = 0; i < count; ++i)
        // the first place recommends the power for the player's level, and each further one 5% of it more
        powers.push_back(std::to_string((level ? level->fight : 0) * int64_t(100 + 5 * i) / 100));
    return values::Join(powers);
}

/// Creates a new map of up to eight enemies. Masks that the player can still buy are kept.
void NewMap(Player& player)
{
    const auto& fights = Rows<Base_flourish>().All();
    std::vector<std::string> ids, indexes;
    for (size_t i = 0; i < std::min<size_t>(8, fights.size()); ++i) {
        ids.push_back(std::to_string(fights[i]->id));
        indexes.push_back(std::to_string(i));
    }
    json::object& map = player.Record("user_flourish");
    std::vector<std::string> masks(ids.size(), "0"), states(ids.size(), "0");
    if (map.contains("mask")) {
        const auto oldMasks = Column(player, "mask"), oldStates = Column(player, "status");
        for (size_t i = 0; i < std::min({ ids.size(), oldMasks.size(), oldStates.size() }); ++i)
            if (IsWaiting(oldStates[i], oldMasks[i])) {
                masks[i] = oldMasks[i];
                states[i] = oldStates[i];
            }
    }
    map["fight"] = values::Join(ids);
    map["recommend"] = Powers(player, ids.size());
    map["poindex"] = values::Join(indexes);
    map["pos"] = places;
    map["cost"] = "";
    map["mask"] = values::Join(masks);
    map["status"] = values::Join(states);
    DrawMasks(player);
    player.Notes("masks")["shops"] = json::object(); // forgets what the merchants of the last map have sold
    player.Notes("masks").erase("visit");
}

/// The map with which a player begins.
const server::Share masks("masks", [](Player& player) {
    player.Record("user_flourish") = { { "id", 1 }, { "uid", player.Uid() }, { "reset", 0 } };
    NewMap(player);
});

const server::Daily newDay("masks", [](Player& player) {
    player.Record("user_flourish")["reset"] = 0;
    NewMap(player);
});

/// The recommended powers rise with the player's level.
const server::Watch levels("level", [](Player& player, const server::Deed&) {
    if (json::object& map = player.Record("user_flourish"); map.contains("fight"))
        map["recommend"] = Powers(player, values::Split(map["fight"].as_string()).size());
});

/// Replaces the map by a new one. The player's VIP level limits how often this is possible in a day.
json::object Reset(Player& player, const json::object&)
{
    const auto resets = player.Record("user_flourish")["reset"].to_number<int64_t>();
    server::RequireRight(player, &Base_vip::compete_num, resets, { "No new map today.", "今日重置次数已用完" });
    server::PayNext(player, Base_cost_get::Masks, resets);
    player.Record("user_flourish")["reset"] = resets + 1;
    NewMap(player);
    return {};
}

/// Gives other masks to the enemies that aren't beaten yet, for the price of the next map.
json::object Refresh(Player& player, const json::object&)
{
    const auto states = Column(player, "status");
    if (std::ranges::find(states, "0") == states.end())
        throw server::Refusal({ "You have beaten everybody on this map.", "本图的对手已全部击败" });
    if (MasksToDraw(player) == 0)
        throw server::Refusal({ "There are no more masks for your level.", "当前等级没有更多面具了" });
    server::PayNext(player, Base_cost_get::Masks, player.Record("user_flourish")["reset"].to_number<int64_t>());
    const auto before = Column(player, "mask");
    do
        DrawMasks(player);
    while (std::ranges::is_permutation(Column(player, "mask"), before)); // the player has paid for other masks
    return {};
}

/// Starts the fight against an enemy on the map, which costs stamina.
json::object Start(Player& player, const json::object& params)
{
    const auto row = DBH().GetBaseData<Base_flourish>(params.at("fid").to_number<int32_t>());
    if (!row)
        throw server::Refusal({ "Nobody stands there.", "该位置没有人" });
    fights::Begin(player, "masks", row->id, fmt::format("action:{}", row->needAction));
    return { { "FT", 1 } }; // "FT": the fight's number, which the client sends back
}

/// Ends a fight. If it began yesterday, the player gets the award, but no enemy on today's map counts as beaten.
json::object End(Player& player, const json::object& params)
{
    const auto index = params.at("idx").to_number<size_t>();
    const auto row = DBH().GetBaseData<Base_flourish>(values::ParseInt(Column(player, "fight").at(index)));
    const bool isOfToday = fights::End(player, "masks", row->id);
    if (params.at("isWin").to_number<int64_t>() != 1)
        return { { "ok", 1 } };
    if (isOfToday) {
        auto states = Column(player, "status");
        if (states.at(index) != "0")
            return { { "ok", 1 } };
        states[index] = "1";
        SetColumn(player, "status", states);
    }
    return { { "ok", 1 }, { "addWards", player.Give(row->awards) } };
}

/// Returns the mask at a place. The enemy there must be beaten, and the mask not be bought yet.
Ptr<Base_flourish_mask> MaskAt(Player& player, size_t index)
{
    if (Column(player, "status").at(index) != "1") // "1": beaten, but the mask isn't bought yet
        throw server::Refusal({ "Beat them first.", "请先击败他们" });
    return DBH().GetBaseData<Base_flourish_mask>(values::ParseInt(Column(player, "mask").at(index)));
}

/// Returns what each merchant on this map has sold, by the index of the place.
json::object& Shops(Player& player) { return values::AsObject(player.Notes("masks")["shops"]); }

/// Sends the goods of a merchant who was beaten. Those that the player has bought before stay sold.
json::object OpenShop(Player& player, const json::object& params)
{
    const auto index = params.at("idx").to_number<size_t>();
    if (MaskAt(player, index)->type != merchant)
        throw server::Refusal({ "This opponent is no merchant, and sells only a mask.", "这名对手不是商人，只出售面具" });
    json::object& shops = Shops(player);
    const std::string place = std::to_string(index);
    if (!shops.contains(place))
        shops[place] = "0,0,0,0"; // none of the four goods is sold
    constexpr std::array heroes { 1002, 1005, 1007, 1006, 1008, 1003, 1014, 1004 }; // each merchant sells cards of another hero
    const json::object goods { { "id", 1 }, { "uid", player.Uid() },
        { "goods", fmt::format("i_1012:5,pf_{}:3,i_1045:5,food:100", heroes.at(index % heroes.size())) },
        { "cost", "gold:2000,spar:30,gold:12000,gold:5000" }, { "status", shops[place] } };
    player.Notes("masks")["visit"] = place;
    if (player.Rows("user_flourish_shop").empty())
        player.Add("user_flourish_shop", goods);
    else
        player.Rows("user_flourish_shop").front().as_object() = goods;
    return {};
}

/// Sells one of the goods of the merchant whom the player has visited last.
json::object BuyGood(Player& player, const json::object& params)
{
    const auto index = params.at("gid").to_number<size_t>();
    json::array& shops = player.Rows("user_flourish_shop");
    if (shops.empty())
        throw server::Refusal({ "There is no merchant.", "没有商人" });
    const json::object shop = shops.front().as_object();
    auto states = values::Split(shop.at("status").as_string());
    if (states.at(index) != "0")
        throw server::Refusal({ "This has been sold already.", "已售出" });
    player.Take(values::Split(shop.at("cost").as_string()).at(index));
    states[index] = "1";
    player.Rows("user_flourish_shop").front().as_object()["status"] = values::Join(states);
    const json::value visit = player.Notes("masks")["visit"];
    if (visit.is_string())
        Shops(player)[visit.as_string()] = values::Join(states);
    return { { "addWards", player.Give(values::Split(shop.at("goods").as_string()).at(index)) } };
}

/// Sells the mask at this place and adds its bonuses to those of the player's earlier masks.
json::object BuyMask(Player& player, const json::object& params)
{
    const auto index = params.at("idx").to_number<size_t>();
    const auto mask = MaskAt(player, index);
    player.Take(mask->cost);
    json::value& bought = Bought(player);
    bought = bought.to_number<int64_t>() + 1;
    if (player.Rows("user_flourish_mask").empty())
        player.Add("user_flourish_mask",
            { { "hp", 0 }, { "pAtk", 0 }, { "pDef", 0 }, { "mAtk", 0 }, { "mDef", 0 }, { "crit", 0 }, { "tenacity", 0 } });
    json::object& sum = player.Rows("user_flourish_mask").front().as_object();
    const json::object property = json::parse(mask->property).as_object();
    for (const auto& [name, value] : property)
        if (sum.contains(name))
            sum[name] = sum[name].to_number<int64_t>() + value.to_number<int64_t>();
    auto states = Column(player, "status");
    states[index] = "2"; // sold
    SetColumn(player, "status", states);
    return {};
}

const server::Answers answers {
    { "Flourish.init", "", [](Player&, const json::object&) -> json::object { return {}; } },
    { "Flourish.reset", "", Reset },
    { "Flourish.refreshData", "", Refresh },
    { "Flourish.startFight", "fid number", Start },
    { "Flourish.endFight", "isWin 0-1, idx number", End },
    { "Flourish.initShop", "idx number", OpenShop },
    { "Flourish.buyShop", "gid number", BuyGood },
    { "Flourish.buyMask", "idx number", BuyMask },
};

}
