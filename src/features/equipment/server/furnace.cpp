#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/gems-items/rows.h"
#include "data/heroes/rows.h"
#include "features/equipment/model/melting.h"
#include "features/equipment/server/piecegems.h"
#include "platform/values/lists.h"

namespace {

using server::Player;
using server::Refusal;

// The luck that materials add: for each quality of an item, and for each quality and each level of equipment.
constexpr int64_t itemLuck = 5, qualityLuck = 10, levelLuck = 2;

/// Returns the numbers from which the client calculates the luck of the chosen materials.
json::object Weights(Player&, const json::object&) { return { { "C_Q", itemLuck }, { "E_Q", qualityLuck }, { "E_L", levelLuck } }; }

/// Breaks down materials such as "ue_17:1,i_1121:1". Equipment gives chips and dust; items for strengthening give dust. The luck adds more
/// dust.
json::object TakeApart(Player& player, const json::object& params)
{
    int64_t chips = 0, dust = 0, luck = 0;
    std::string gems;
    for (const std::string& entry : values::Split(params.at("sub").as_string())) {
        if (entry.starts_with("i_")) {
            const auto item = DBH().GetBaseData<Base_item>(std::stoi(entry.substr(2)));
            if (!item || !Melts(*item))
                throw Refusal({ "This can't be taken apart.", "该物品无法分解" });
            player.Take(fmt::format("i_{}:1", item->id));
            dust += item->quality;
            luck += itemLuck * item->quality;
            continue;
        }
        if (!entry.starts_with("ue_"))
            throw Refusal({ "This can't be taken apart.", "该物品无法分解" });
        json::object& piece = player.Row("user_equip", std::stoll(entry.substr(3)));
        const auto row = DBH().GetBaseData<Base_equip>(piece.at("eid").to_number<int32_t>());
        if (!row || piece["position"] != 0 || piece.contains("remove"))
            throw Refusal({ "This piece can't be taken apart.", "该装备无法分解" });
        chips += 2 * row->quality + piece["lv"].to_number<int64_t>() / 5;
        dust += 5 * row->quality;
        luck += qualityLuck * row->quality + levelLuck * piece["lv"].to_number<int64_t>();
        if (const std::string own = TakeGems(piece); !own.empty())
            gems += "," + own;
        piece["remove"] = 1;
    }
    if (dust < 1)
        throw Refusal({ "Nothing was put in.", "没有放入任何物品" });
    const std::string gained = chips > 0 ? fmt::format("i_1401:{},", chips) : "";
    return { { "reason", 1 }, { "addWards", player.Give(fmt::format("{}i_1221:{}{}", gained, dust + luck / 10, gems)) } };
}

/// Combines cards of heroes with the same quality into cards of another hero, which may have a higher quality.
json::object PutTogether(Player& player, const json::object& params)
{
    const std::vector<std::string> heroes = values::Split(params.at("sub").as_string());
    if (params.at("type") != "0" || heroes.empty())
        throw Refusal({ "Only hero cards can be combined.", "只能合成武将卡" });
    int32_t quality = -1;
    std::string costs;
    std::set<int32_t> burnt;
    for (const std::string& id : heroes) {
        const auto pid = player.Row("user_pet", std::stoll(id)).at("pid").to_number<int32_t>();
        const auto row = DBH().GetBaseData<Base_pet>(pid);
        if (!row || (quality != -1 && row->quality != quality))
            throw Refusal({ "The cards must have the same quality.", "武将卡的品质必须相同" });
        quality = row->quality;
        costs += fmt::format("pf_{}:1,", pid);
        burnt.insert(pid);
    }
    const auto rule = DBH().SelectFirstDB<Base_composite>("base_composite", "type = 0 and need_q = ?", {}, { quality });
    if (!rule || std::ssize(heroes) != rule->materialNum)
        throw Refusal({ "The smelter needs more cards.", "武将卡数量不足" });
    player.Take(costs + fmt::format("gold:{}", rule->need_gold));
    const std::vector<int32_t> qualities = values::Numbers(rule->generate_q);
    const bool isBetter = player.Chance().Between(1, 100) <= rule->rate;
    std::vector<Ptr<Base_pet>> results = DBH().SelectDB<Base_pet>(
        "base_pet", "lead = 0 and isShow = 1 and quality = ?", "id", { isBetter ? qualities.back() : qualities.front() });
    const auto last = std::ranges::stable_partition(results, [&](const auto& hero) { return !burnt.contains(hero->id); });
    if (last.begin() != results.begin()) // excludes the heroes whose cards were used, unless no others are left
        results.erase(last.begin(), results.end());
    if (results.empty())
        return { { "reason", 1 }, { "addWards", player.Give(rule->randprize) } };
    return { { "reason", 1 }, { "addWards", player.Give(fmt::format("pf_{}:1", results[player.Chance().Below(results.size())]->id)) } };
}

const server::Answers answers { { "Composite.GetBase", "", Weights }, { "Composite.Decomposite", "sub text 5000", TakeApart },
    { "Composite.Composite", "type text, sub text 300", PutTogether } };

}
