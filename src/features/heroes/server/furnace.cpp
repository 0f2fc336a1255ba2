#include "servers/game.h"
#include "servers/levels.h"

#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "data/player/rows.h"
#include "features/heroes/model/fusion.h"
#include "platform/values/lists.h"

// Requests for the fusion furnace, which turns several cards of heroes into a better one.

namespace {

using server::Player;

/// Returns how often the player may still choose the resulting hero today.
int64_t ChoicesLeft(const Player& player)
{
    const auto vip = server::RightsOf(player);
    return (vip ? vip->melting_num : 0) - player.Has("ChoFurnNum");
}

const server::Daily choices("heroes", [](Player& player) { player.Record("user")["ChoFurnNum"] = 0; });

/// Gives `count` cards of the hero that the player has chosen (`wished`), or of random ones. Heroes whose cards were used up are only
/// possible if there are no others.
std::string Fused(Player& player, int32_t quality, int32_t wished, int64_t count, const std::vector<int32_t>& burnt = {})
{
    const auto others = fusion::Candidates(quality, burnt), heroes = others.empty() ? fusion::Candidates(quality) : others;
    if (wished != 0 && std::ranges::none_of(heroes, [wished](const auto& row) { return row->id == wished; }))
        throw server::Refusal({ "That hero can't come out of the card furnace.", "该武将无法由融合熔炉获得" });
    if (wished == 0 && heroes.empty())
        throw server::Refusal({ "No hero could come out of the card furnace.", "无法融合出武将" });
    if (wished != 0 && count > ChoicesLeft(player))
        throw server::Refusal({ "You can choose no more heroes today.", "今日指定融合次数已用完" });
    if (wished != 0)
        player.Record("user")["ChoFurnNum"] = player.Has("ChoFurnNum") + count;
    std::string awards;
    for (int64_t i = 0; i < (wished != 0 ? 1 : count); ++i)
        awards += fmt::format("{}pf_{}:{}", awards.empty() ? "" : ",",
            wished != 0 ? wished : heroes[player.Chance().Below(heroes.size())]->id, wished != 0 ? count : 1);
    return player.Give(awards);
}

/// Fuses the listed cards "num" times. "assignation" is the hero that the player has chosen, or 0 for a random one.
json::object FuseSome(Player& player, const json::object& params)
{
    const auto times = params.at("num").to_number<int64_t>();
    const auto wished = params.at("assignation").to_number<int32_t>();
    std::vector<int32_t> cards;
    for (const std::string& each : values::Split(params.at("cardlist").as_string()))
        cards.push_back(values::Numbers(each, ':').at(0));
    int32_t quality = fusion::best;
    for (const int32_t pid : cards)
        quality = std::min(quality, DBH().GetBaseData<Base_pet>(pid)->quality);
    const int64_t fee = fusion::Fee(quality, int32_t(cards.size()), wished != 0);
    if (times < 1 || fee == 0)
        throw server::Refusal({ "The card furnace takes two, three, four or six cards.", "融合熔炉需要两张、三张、四张或六张卡" });
    std::string costs = fmt::format("gold:{}", fee * times);
    for (const int32_t pid : cards)
        costs += fmt::format(",pf_{}:{}", pid, times);
    player.Take(costs);
    return { { "addWards", Fused(player, fusion::QualityAfter(quality, int32_t(cards.size())), wished, times, cards) } };
}

/// Fuses the cards of the listed heroes in groups of six. "assignation" is the hero that the player has chosen, or 0 for random ones.
json::object FuseAll(Player& player, const json::object& params)
{
    const auto wished = params.at("assignation").to_number<int32_t>();
    std::vector<int32_t> heroes = values::Numbers(params.at("cardlist").as_string());
    // Cards of heroes that aren't summoned yet are used last, because the player needs them for summoning.
    std::ranges::stable_partition(heroes, [&](int32_t pid) { return player.Has(fmt::format("p_{}", pid)) > 0; });
    int64_t cards = 0;
    int32_t quality = 0;
    for (const int32_t pid : heroes) {
        const auto row = DBH().GetBaseData<Base_pet>(pid);
        if (!row || (quality != 0 && row->quality != quality))
            throw server::Refusal({ "The card furnace takes cards of one quality.", "融合熔炉只能融合同一品质的武将卡" });
        cards += player.Has(fmt::format("pf_{}", pid));
        quality = row->quality;
    }
    int64_t made = quality < fusion::best ? cards / 6 : 0;
    if (wished != 0)
        made = std::min(made, std::max<int64_t>(1, ChoicesLeft(player))); // the remaining cards aren't used up
    if (made < 1)
        throw server::Refusal({ "You need six cards to fuse them.", "需要六张卡才能融合" });
    std::string costs = fmt::format("gold:{}", made * fusion::Fee(quality, /*cards=*/6, wished != 0));
    int64_t left = made * 6;
    for (const int32_t pid : heroes) {
        const int64_t used = std::min(left, player.Has(fmt::format("pf_{}", pid)));
        left -= used;
        if (used > 0)
            costs += fmt::format(",pf_{}:{}", pid, used);
    }
    player.Take(costs);
    return { { "addWards", Fused(player, quality + 1, wished, made) } };
}

const server::Answers answers {
    { "FurnaceNew.ordinaryFuse", "cardlist text 300, num 1-999, assignation number", FuseSome },
    { "FurnaceNew.fastFuse", "cardlist ids, assignation number", FuseAll },
};

}
