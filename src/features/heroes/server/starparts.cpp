#include "servers/game.h"

#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "platform/values/lists.h"

// Requests for star parts: wearing, refining and breaking them down.

namespace {

using server::Player;

/// Returns the values that all parts of the same quality have in common.
Ptr<Base_pet_basis> BasisOf(const Base_pet_star_item& part)
{
    return DBH().SelectFirstDB<Base_pet_basis>("base_pet_basis", fmt::format("quality = {}", part.quality));
}

/// Removes star parts, and returns their ids as text for the client.
std::string RemoveParts(Player& player, const std::vector<int64_t>& ids)
{
    for (const int64_t id : ids)
        player.Remove("user_pet_star_item", id);
    return values::Join(ids);
}

/// The award "si". Each star part has a record of its own, since every part can be refined separately.
const server::Goods starParts(
    "si",
    [](const Player& player, int32_t sid) -> int64_t {
        return std::ranges::count_if(
            player.Rows("user_pet_star_item"), [sid](const json::value& part) { return part.at("sid") == sid && part.at("pos") == 0; });
    },
    [](Player& player, int32_t sid, int64_t change) {
        for (; change > 0; --change)
            player.Add("user_pet_star_item", { { "sid", sid }, { "pos", 0 }, { "refine_lv", 0 }, { "add_success", 0 }, { "isNew", true } });
        std::vector<int64_t> gone;
        for (const json::value& part : player.Rows("user_pet_star_item"))
            if (std::ssize(gone) < -change && part.at("sid") == sid && part.at("pos") == 0)
                gone.push_back(part.at("id").to_number<int64_t>());
        RemoveParts(player, gone);
    },
    // A player with 3000 parts gets souls instead of further ones, because long lists would slow down the server for everybody.
    [](const Player& player, int32_t sid, int64_t count) -> std::string {
        constexpr size_t most = 3'000;
        const bool isFull = std::as_const(player).Rows("user_pet_star_item").size() >= most;
        const auto row = isFull ? DBH().GetBaseData<Base_pet_star_item>(sid) : nullptr;
        const auto basis = row ? BasisOf(*row) : nullptr;
        return basis ? fmt::format("soul:{}", count * basis->decomposition) : "";
    });

/// Takes a part off if "type" is 0. Otherwise puts it on, in place of the one that was worn there.
json::object WearPart(Player& player, const json::object& params)
{
    json::object& part = player.Row("user_pet_star_item", params.at("id").to_number<int64_t>());
    const auto row = DBH().GetBaseData<Base_pet_star_item>(part["sid"].to_number<int32_t>());
    if (params.at("type") == 0) {
        part["pos"] = 0;
        return {};
    }
    for (json::value& other : player.Rows("user_pet_star_item"))
        if (other.at("pos") == row->pos)
            other.as_object()["pos"] = 0;
    part["pos"] = row->pos;
    part["isNew"] = false;
    return {};
}

/// Tries to raise a part's level. A failure can cost a level, but makes success more likely the next time.
json::object RefinePart(Player& player, const json::object& params)
{
    enum Outcome : int32_t { Risen = 200, Kept, Fallen };
    const auto id = params.at("tid").to_number<int64_t>();
    const json::object part = player.Row("user_pet_star_item", id);
    const int64_t lv = part.at("refine_lv").to_number<int64_t>();
    const auto rule = DBH().SelectFirstDB<Base_pet_refine>("base_pet_refine", fmt::format("refine_lv = {}", lv));
    const auto row = DBH().GetBaseData<Base_pet_star_item>(part.at("sid").to_number<int32_t>());
    const auto basis = BasisOf(*row);
    if (!rule || !basis || lv >= basis->max_lv)
        throw server::Refusal({ "This part can't be improved any further.", "该部件已达上限" });
    std::vector<int64_t> used;
    for (const json::value& each : player.Rows("user_pet_star_item"))
        if (int32_t(used.size()) < rule->sid_num && each.at("sid") == part.at("sid") && each.at("id") != id && each.at("pos") == 0
            && each.at("refine_lv") == 0)
            used.push_back(each.at("id").to_number<int64_t>());
    if (int32_t(used.size()) < rule->sid_num)
        throw server::Refusal({ "You need more parts of this kind.", "部件数量不足" });
    const auto lucky = std::max<int64_t>(0, params.at("lucky_stone").to_number<int64_t>());
    const int64_t keeping = params.contains("fixed_stone") ? rule->fixed_stone : 0;
    player.Take(fmt::format("gold:{},soul:{}{}{}", rule->gold_num, rule->soul_num, lucky > 0 ? fmt::format(",i_1231:{}", lucky) : "",
        keeping > 0 ? fmt::format(",i_1230:{}", keeping) : ""));
    const std::string gone = RemoveParts(player, used);
    const double more = part.at("add_success").to_number<double>(), rate = rule->success_rate + more + double(lucky) * rule->lucky_stone;
    const bool isRisen = player.Chance().Share() * 100 < rate, isKept = keeping > 0 || lv <= 2; // the first levels are never lost
    json::object& now = player.Row("user_pet_star_item", id);
    now["refine_lv"] = isRisen ? lv + 1 : isKept ? lv : lv - 1;
    now["add_success"] = isRisen ? 0 : more + rule->add_success_rate;
    return { { "deleteSid", gone }, { "state", int32_t(isRisen ? Risen : isKept ? Kept : Fallen) } };
}

/// Turns parts into souls.
json::object BreakDown(Player& player, const json::object& params)
{
    const std::vector<int32_t> chosen = values::Numbers(params.at("tid").as_string());
    int64_t souls = 0;
    std::vector<int64_t> ids;
    for (const int32_t id : std::set(chosen.begin(), chosen.end())) { // no part counts twice
        const json::object& part = player.Row("user_pet_star_item", id);
        if (part.at("pos") != 0)
            throw server::Refusal({ "Take it off first.", "请先卸下" });
        const auto row = DBH().GetBaseData<Base_pet_star_item>(part.at("sid").to_number<int32_t>());
        const auto refine = DBH().SelectFirstDB<Base_pet_refine>(
            "base_pet_refine", fmt::format("refine_lv = {}", part.at("refine_lv").to_number<int64_t>()));
        const auto basis = BasisOf(*row);
        souls += (refine ? refine->add_decomposition : 0) + (basis ? basis->decomposition : 0);
        ids.push_back(id);
    }
    return { { "deleteSid", RemoveParts(player, ids) }, { "addWards", player.Give(fmt::format("soul:{}", souls)) }, { "state", 200 } };
}

const server::Answers answers {
    { "PetSatr.equip", "id user_pet_star_item, type 0-1", WearPart },
    { "RedsNew.closePetStar", "sid user_pet_star_item",
        [](Player& player, const json::object& params) -> json::object {
            player.Row("user_pet_star_item", params.at("sid").to_number<int64_t>())["isNew"] = false;
            return {};
        } },
    { "PetSatrRefine.refine", "tid user_pet_star_item, lucky_stone number, fixed_stone? number", RefinePart },
    { "PetSatrRefine.resolve", "tid text 33000", BreakDown }, // room for 3000 ids
};

}
