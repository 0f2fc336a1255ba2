#include "platform/values/numbers.h"
#include "servers/game.h"

#include "core/awards.h"
#include "data/base/baseidset.h"
#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/gems-items/gemrules.h"
#include "data/player/rows.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

// The server's part of gems: the sockets of equipment, composing and fusing.

namespace {

using server::Player;
using server::Refusal;

const server::Goods gems("g", "user_gem", "gid"); // the award "g_40101:1" is a gem, and is counted in "user_gem"

/// The gems with which a player begins.
const server::Share sample("gems", [](Player& player) {
    player.Give("g_40101:3");
    if (player.HasHeadStart())
        player.Give("g_40101:9,g_40102:8,g_40103:8,g_40201:6,g_40202:3,g_40301:6,g_40303:2,g_40402:4,g_40503:3,g_40602:2,g_40108:1");
});

gemrules::Rows AllGems() { return DBH().SelectDB<Base_gem>("base_gem"); }

Ptr<Base_gem> GemOf(int32_t gid)
{
    const auto row = DBH().GetBaseData<Base_gem>(gid);
    return row ? row : throw Refusal({ "There is no such gem.", "没有这颗宝石" });
}

int32_t Number(const json::object& params, std::string_view key) { return values::ParsedInt(params.at(key)); }

// ---- Sockets ----

/// The sockets of a piece of equipment. Each one is a text: "0" if it isn't opened yet, "1" if it is empty, otherwise the id of the gem.
class Sockets {
public:
    Sockets(Player& player, int64_t id)
        : player_(player)
        , id_(id)
        , slots_(values::Split(Piece().at("gem").as_string()))
    {
        slots_.resize(3, "0");
    }

    std::string& At(int32_t index)
    {
        if (index < 0 || index >= std::ssize(slots_))
            throw Refusal({ "There is no such socket.", "没有这个孔位" });
        return slots_[size_t(index)];
    }
    int32_t GemAt(int32_t index)
    {
        return At(index).size() > 1 ? std::stoi(At(index)) : throw Refusal({ "There is no gem in it.", "该孔位没有宝石" });
    }
    /// Removes the gem from a socket. Returns it as an award text, or an empty text if there was none.
    std::string Clear(int32_t index)
    {
        const std::string gem = At(index).size() > 1 ? std::exchange(At(index), "1") : "";
        return gem.empty() ? "" : fmt::format("g_{}:1", gem);
    }
    int64_t Opened() const { return std::ssize(slots_) - std::ranges::count(slots_, "0"); }
    int32_t Quality() const { return DBH().GetBaseData<Base_equip>(Piece().at("eid").to_number<int32_t>())->quality; }
    void Save() { Piece()["gem"] = values::Join(slots_); }

private:
    json::object& Piece() const { return player_.Row("user_equip", id_); }

    Player& player_;
    int64_t id_;
    std::vector<std::string> slots_;
};

/// Tries to open a socket. The price is also taken if that fails.
json::object Punch(Player& player, const json::object& params)
{
    Sockets sockets(player, Number(params, "id"));
    std::string& socket = sockets.At(Number(params, "pos"));
    if (socket != "0")
        throw Refusal({ "This socket is open already.", "该孔位已开启" });
    const auto row = DBH().SelectFirstDB<Base_gem_punching>(
        "base_gem_punching", "quality = ? and pos = ?", {}, { sockets.Quality(), static_cast<int32_t>(sockets.Opened()) });
    player.Take(row ? row->cost : "gold:50");
    const bool isOpen = row && player.Chance().Share() < row->rate;
    if (isOpen)
        socket = "1";
    sockets.Save();
    return { { "success", int32_t(isOpen) } };
}

/// Puts a gem into a socket. If there was another one, it returns to the bag.
json::object Inlay(Player& player, const json::object& params)
{
    const int32_t gid = GemOf(Number(params, "gid"))->id, index = Number(params, "index");
    player.Take(fmt::format("g_{}:1", gid));
    Sockets sockets(player, Number(params, "equipid"));
    if (sockets.At(index) == "0")
        throw Refusal({ "Drill this socket first.", "请先打孔" });
    player.Give(sockets.Clear(index));
    sockets.At(index) = std::to_string(gid);
    sockets.Save();
    player.Did("inlay gem");
    return {};
}

/// Takes one gem out of a piece of equipment, or all of them with "type" 1.
json::object TakeOut(Player& player, const json::object& params)
{
    Sockets sockets(player, Number(params, "id"));
    const bool isAll = Number(params, "type") == 1;
    for (int32_t index = 0; index < 3; ++index)
        if (isAll || index == Number(params, "index"))
            player.Give(sockets.Clear(index));
    sockets.Save();
    return {};
}

// ---- Composing and fusing ----

/// Returns the chance, from 0 to 1, that composing this number of gems succeeds.
float ChanceOf(int64_t count)
{
    const auto row = DBH().SelectFirstDB<Base_game_data>("base_game_data", "name = ?", {}, { "rateEquipStoneCompose" });
    const std::string_view chance = row ? values::Entry(row->data, size_t(count - 1)) : "";
    return chance.empty() ? 0 : values::ParseFloat(chance);
}

/// Returns the greatest number of gems that can be composed into one.
int64_t ChanceCount()
{
    const auto row = DBH().SelectFirstDB<Base_game_data>("base_game_data", "name = ?", {}, { "rateEquipStoneCompose" });
    return row ? std::ssize(values::Split(row->data)) : 0;
}

/// Gives the player the dust that remains after composing has failed.
std::string DustOf(Player& player, const Base_gem& gem, int64_t count)
{
    return player.Give(fmt::format("i_{}:{}", int32_t(BaseIDSet::ITEM_STONE_DUST), count * gem.lv * 2));
}

/// Combines equal gems into one of the next level. With more gems, the chance is higher. A failure leaves only dust.
json::object Compose(Player& player, int32_t gid, int64_t count)
{
    const auto gem = GemOf(gid), next = gemrules::NextOf(AllGems(), gid);
    if (!next || count < 2 || count > ChanceCount())
        throw Refusal({ "These gems can't be combined.", "这些宝石无法合成" });
    player.Take(fmt::format("g_{}:{}", gid, count));
    if (player.Chance().Share() >= ChanceOf(count))
        return { { "success", 0 }, { "addAwards", DustOf(player, *gem, count) } };
    player.Give(fmt::format("g_{}:1", next->id));
    player.Did("compose gem", 1, next->id);
    return { { "success", 1 } };
}

/// Composes all gems of which the player has enough to be sure of success, beginning with the lowest level.
json::object ComposeAll(Player& player)
{
    const auto rows = AllGems();
    const int64_t each = ChanceCount();
    std::map<int32_t, int64_t> had;
    for (const auto& row : rows)
        had[row->id] = player.Has(fmt::format("g_{}", row->id));
    for (const auto& row : rows) {
        const int64_t times = row->nextStoneID && each > 0 ? player.Has(fmt::format("g_{}", row->id)) / each : 0;
        if (times < 1)
            continue;
        player.Take(fmt::format("g_{}:{}", row->id, times * each));
        player.Give(fmt::format("g_{}:{}", row->nextStoneID, times));
        player.Did("compose gem", times, row->nextStoneID);
    }
    std::vector<std::string> awards; // contains only gems that weren't used up for better ones
    for (const auto& [id, count] : had)
        if (const int64_t more = player.Has(fmt::format("g_{}", id)) - count; more > 0)
            awards.push_back(fmt::format("g_{}:{}", id, more));
    if (awards.empty())
        throw Refusal({ "You don't have enough gems of the same kind and level.", "相同的宝石数量不足" });
    return { { "addWards", values::Join(awards, ",") } };
}

/// Improves a gem in a socket of equipment. With "num", composes it with that number of equal gems from the bag; otherwise replaces it by
/// the best one of its type.
json::object Raise(Player& player, const json::object& params)
{
    if (!params.contains("equipid"))
        throw Refusal({ "This gem can't be raised.", "该宝石无法升级" });
    Sockets sockets(player, Number(params, "equipid"));
    const int32_t index = Number(params, "index"), gid = sockets.GemAt(index);
    const auto rows = AllGems();
    const auto gem = GemOf(gid), next = gemrules::NextOf(rows, gid);
    if (!next)
        throw Refusal({ "This gem has reached its highest level.", "该宝石已满级" });
    if (const json::value* num = params.if_contains("num")) {
        const int64_t count = values::ParsedLong(*num);
        if (count < 1 || count >= ChanceCount())
            throw Refusal({ "These gems can't be combined.", "这些宝石无法合成" });
        player.Take(fmt::format("g_{}:{}", gid, count));
        if (player.Chance().Share() >= ChanceOf(count + 1))
            return { { "success", 0 }, { "addAwards", DustOf(player, *gem, count) } };
        sockets.At(index) = std::to_string(next->id);
        sockets.Save();
        player.Did("raise gem");
        return { { "success", 1 } };
    }
    Ptr<Base_gem> best;
    for (const auto& row : rows)
        if (row->type == gem->type && row->lv > (best ? best->lv : gem->lv) && player.Has(fmt::format("g_{}", row->id)) > 0)
            best = row;
    if (!best)
        throw Refusal({ "You have no better gem of this kind.", "没有更好的同类宝石" });
    player.Take(fmt::format("g_{}:1", best->id));
    player.Give(sockets.Clear(index));
    sockets.At(index) = std::to_string(best->id);
    sockets.Save();
    player.Did("raise gem");
    return { { "success", 1 } };
}

/// Fuses two gems, whose ids "gid" contains: "40101,40201".
json::object Fuse(Player& player, const json::object& params)
{
    const std::vector<int32_t> ids = values::Numbers(params.at("gid").as_string());
    if (ids.size() != 2)
        throw Refusal({ "Choose two gems.", "请选择两颗宝石" });
    const auto [result, lv]
        = gemrules::Fuse(AllGems(), DBH().SelectDB<Base_gem_compose>("base_gem_compose"), *GemOf(ids[0]), *GemOf(ids[1]));
    const auto price = DBH().SelectFirstDB<Base_gem_change>("base_gem_change", "lv = ?", {}, { lv });
    if (!result || !price)
        throw Refusal({ "These two gems can't be fused.", "这两颗宝石无法融合" });
    player.Take(fmt::format("g_{}:1,g_{}:1,{}", ids[0], ids[1], price->cost));
    return { { "award", player.Give(fmt::format("g_{}:1", result->id)) } };
}

const server::Answers answers {
    { "Equip.Punch", "id user_equip, pos 0-2", Punch },
    { "Gem.Mosaic", "equipid user_equip, gid number, index 0-2", Inlay },
    { "Gem.TakeOff", "id user_equip, type 0-1, index? -1-2", TakeOut },
    { "Gem.Lvup", "equipid? user_equip, index? 0-2, num? number", Raise },
    { "Gem.Composite", "type 0-1, gid? number, num? number",
        [](Player& player, const json::object& params) {
            return Number(params, "type") == 1 ? ComposeAll(player) : Compose(player, Number(params, "gid"), Number(params, "num"));
        } },
    { "Gem.Fusion", "gid numbers", Fuse },
};

}
