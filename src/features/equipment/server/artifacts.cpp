#include "servers/game.h"
#include "servers/greeting.h"
#include "servers/levels.h"

#include "core/awards.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/rows.h"
#include "data/equipment/artifactrows.h"
#include "data/player/rows.h"
#include "features/equipment/model/souldust.h"
#include "features/equipment/model/wishes.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"

namespace {

using server::Player;
using server::Refusal;

constexpr std::string_view Ready = "1", Active = "2"; // the states of a slot; "0": its condition isn't met yet

// ---- Artifacts ----

json::object& ArtifactOf(Player& player, const json::object& params)
{
    return player.Row("user_artifact", values::ParsedLong(params.at("aid")), "aid");
}
std::vector<std::string> SlotsOf(const json::object& artifact) { return values::Split(artifact.at("spec").as_string()); }

/// Returns the number that a slot's condition refers to, such as that of the beaten monsters. `tipType` is the kind of condition.
int64_t CountOf(Player& player, int32_t tipType)
{
    constexpr std::string_view names[] { "monster", "maid", "ride", "copy" };
    return tipType >= 1 && tipType <= 4 ? values::LongIn(player.Record("user_mission_addup"), names[tipType - 1]) : 0;
}

/// Updates the player's artifacts: adds those for which he has reached the level, and marks the slots whose condition is met.
void Refresh(Player& player)
{
    for (const auto& row : DBH().SelectDB<Base_artifact>("base_artifact", {}, "id"))
        if (player.Has("lv") >= std::stoi(row->param) && !player.HasRow("user_artifact", row->id, "aid"))
            player.Add("user_artifact",
                { { "aid", row->id }, { "lv", 1 }, { "spec", "0,0,0,0,0,0,0,0" }, { "soul", 0 }, { "slv", 0 }, { "luck", 0 } });
    for (json::value& each : player.Rows("user_artifact")) {
        json::object& artifact = each.as_object();
        std::vector<std::string> slots = SlotsOf(artifact);
        const auto row = DBH().GetBaseData<Base_artifact>(static_cast<int32_t>(values::LongIn(artifact, "aid")));
        const std::vector<int32_t> conditions
            = row && values::LongIn(artifact, "lv") == 1 ? values::Numbers(row->spec) : std::vector<int32_t>();
        for (size_t i = 0; i < std::min(slots.size(), conditions.size()); ++i) {
            const auto condition = DBH().GetBaseData<Base_artifact_spec>(conditions[i]);
            if (slots[i] == "0" && condition && CountOf(player, condition->tipType) >= std::stoll(condition->param))
                slots[i] = Ready;
        }
        artifact["spec"] = values::Join(slots);
    }
}

/// Returns how many enemies a stage has.
int64_t MonstersOf(int64_t stage)
{
    int64_t sum = 0;
    const auto row = DBH().GetBaseData<Base_copy>(static_cast<int32_t>(stage));
    for (const auto& [name, wave] : row ? json::parse(row->enemyData).as_object() : json::object())
        for (const json::value& monsters : wave.is_array() ? wave.as_array() : json::array())
            sum += values::LongIn(monsters.as_object(), "amount");
    return sum;
}

/// Counts the stages that the player has won, and the enemies in them. Some slots of artifacts require a number of these.
const server::Watch stages("clear user_copy", [](Player& player, const server::Deed& deed) {
    json::object& sums = player.Record("user_mission_addup");
    sums["copy"] = values::LongIn(sums, "copy") + deed.count;
    sums["monster"] = values::LongIn(sums, "monster") + deed.count * MonstersOf(deed.id);
    Refresh(player);
});

/// Adds the souls that the player has got over time. Those beyond the limit are saved for a while.
void Recover(Player& player)
{
    json::object& user = player.Record("user");
    const int64_t interval = std::max<int64_t>(1, values::LongIn(player.All().at("baseInit").as_object(), "gainSoulSpeed"));
    const int64_t intervals = std::max<int64_t>(0, (player.Now() - values::LongIn(user, "soulTime")) / interval);
    if (intervals == 0) // the usual case, which must be fast
        return;
    const auto limits = server::RightsOf(player);
    if (!limits)
        return;
    int64_t soul = values::LongIn(user, "soul"), saved = values::LongIn(user, "saveSoul");
    for (int64_t i = 0; i < std::min<int64_t>(intervals, 1000); ++i)
        (soul < limits->soulMax ? soul : saved) += limits->soulSP;
    user["soul"] = soul;
    user["saveSoul"] = std::min<int64_t>(saved, 2 * limits->soulMax);
    user["soulTime"] = values::LongIn(user, "soulTime") + intervals * interval;
}
const server::InTime souls(Recover); // called before and after each request

/// The souls, wishes and artifacts with which a player begins. "free" contains the free wishes: three numbers for each artifact.
const server::Share artifacts("equipmentartifacts", [](Player& player) {
    json::object& user = player.Record("user");
    user["soul"] = player.HasHeadStart() ? 100 : 20;
    user["saveSoul"] = player.HasHeadStart() ? 48 : 0;
    user["soulTime"] = player.Now();
    player.Record("user_artifact_wish") = { { "id", 1 }, { "uid", player.Uid() }, { "lv", 1 }, { "free", "1,0,0,1,0,0,1,0,0,1,0,0" },
        { "time", player.HasHeadStart() ? 2 : 0 } };
    player.Record("user_mission_addup")
        = { { "id", 1 }, { "uid", player.Uid() }, { "maid", player.HasHeadStart() ? 2 : 0 }, { "ride", player.HasHeadStart() ? 2 : 0 },
              { "monster", player.HasHeadStart() ? 1240 : 0 }, { "copy", player.HasHeadStart() ? 31 : 0 } };
    if (!player.HasHeadStart())
        return;
    player.Add("user_artifact", { { "aid", 1 }, { "lv", 2 }, { "spec", "2,2,0,0,0,0,0,0" }, { "soul", 15 }, { "slv", 1 }, { "luck", 0 } });
    player.Add("user_artifact", { { "aid", 2 }, { "lv", 1 }, { "spec", "2,2,1,0,0,0,0,0" }, { "soul", 0 }, { "slv", 0 }, { "luck", 0 } });
});

/// On a new day, the first wish of each artifact is free again.
const server::Daily freeWishes(
    "equipmentartifacts", [](Player& player) { player.Record("user_artifact_wish")["free"] = "1,0,0,1,0,0,1,0,0,1,0,0"; });

/// Returns the part of the player's record that is about souls.
json::object Souls(Player& player)
{
    const json::object& user = player.Record("user");
    return { { "soul", user.at("soul") }, { "soulTime", user.at("soulTime") }, { "saveSoul", user.at("saveSoul") } };
}

/// Returns all data about artifacts and souls, even if it hasn't changed, because the client may have calculated other numbers in advance.
json::object Everything(Player& player) { return { { "user_artifact", player.Rows("user_artifact") }, { "updateUser", Souls(player) } }; }

/// Called when the player opens the screen of the artifacts. Updates them, and returns all data about them.
json::object Init(Player& player, const json::object&)
{
    Refresh(player);
    return Everything(player);
}

/// Activates a slot whose condition is met.
json::object Activate(Player& player, const json::object& params)
{
    json::object& artifact = ArtifactOf(player, params);
    std::vector<std::string> slots = SlotsOf(artifact);
    const auto slot = static_cast<size_t>(params.at("num").to_number<int64_t>());
    if (slot >= slots.size() || slots[slot] != Ready || artifact["lv"] != 1)
        throw Refusal({ "This can't be activated yet.", "尚无法激活" });
    slots[slot] = Active;
    artifact["spec"] = values::Join(slots);
    return {};
}

// ---- Slots and stars ----

/// Tries to light the next star. Each failure raises the chance of the next attempt.
json::object LightStar(Player& player, const json::object& params)
{
    const auto aid = static_cast<int32_t>(values::LongIn(ArtifactOf(player, params), "aid"));
    const std::vector<std::string> slots = SlotsOf(ArtifactOf(player, params));
    const auto lit = static_cast<size_t>(std::ranges::count(slots, Active));
    const auto row = DBH().SelectFirstDB<Base_artifact_star_upgrade>("base_artifact_star_upgrade", "aid = ? and lv = ? and sort = ?", {},
        { aid, static_cast<int32_t>(values::LongIn(ArtifactOf(player, params), "lv")), static_cast<int32_t>(lit) + 1 });
    if (!row || lit >= slots.size())
        throw Refusal({ "All stars of this grade shine.", "本阶星级已满" });
    player.Take(row->cost);
    json::object& artifact = ArtifactOf(player, params);
    const bool isLit = player.Chance().Between(1, 100) <= row->per + values::LongIn(artifact, "luck");
    if (isLit) {
        std::vector<std::string> next = slots;
        next[lit] = Active;
        artifact["spec"] = values::Join(next);
    }
    artifact["luck"] = isLit ? 0 : values::LongIn(artifact, "luck") + row->luck;
    return { { "isSuccess", isLit ? 1 : 0 } };
}

/// Raises an artifact to the next grade when all its stars are lit. The new grade begins without any.
json::object RaiseGrade(Player& player, const json::object& params)
{
    const int64_t lv = values::LongIn(ArtifactOf(player, params), "lv");
    const std::vector<std::string> slots = SlotsOf(ArtifactOf(player, params));
    const auto row = DBH().SelectFirstDB<Base_artifact_upgrade>("base_artifact_upgrade", "lv = ?", {}, { static_cast<int32_t>(lv) + 1 });
    if (!row || std::ranges::count(slots, Active) != std::ssize(slots))
        throw Refusal({ "It can't rise yet.", "尚无法升级" });
    player.Take(row->cost);
    json::object& artifact = ArtifactOf(player, params);
    artifact["lv"] = lv + 1;
    artifact["spec"] = values::Zeros(slots.size());
    artifact["luck"] = 0;
    return {};
}

// ---- Souls ----

/// Feeds the artifact up to "number" times, as long as the player has souls. Enough of them raise its level.
json::object FeedSoul(Player& player, const json::object& params)
{
    json::object& artifact = ArtifactOf(player, params);
    json::object& user = player.Record("user");
    int64_t soul = values::LongIn(user, "soul"), fed = values::LongIn(artifact, "soul"), lv = values::LongIn(artifact, "slv");
    const auto levels = DBH().SelectDB<Base_artifact_soul>(
        "base_artifact_soul", "aid = ?", "lv", { static_cast<int32_t>(values::LongIn(artifact, "aid")) });
    for (int64_t i = std::clamp<int64_t>(params.at("number").to_number<int64_t>(), 0, 1000); i > 0 && soul > 0; --i) {
        if (lv + 1 >= std::ssize(levels))
            break;
        const int64_t spent = std::min<int64_t>(levels[size_t(lv)]->cost, soul);
        soul -= spent;
        fed += spent;
        if (fed >= levels[size_t(lv)]->soul)
            fed -= levels[size_t(lv++)]->soul;
    }
    user["soul"] = soul;
    artifact["soul"] = fed;
    artifact["slv"] = lv;
    return Everything(player);
}

/// Sells the saved souls. Only the number that the player has seen is sold; souls that were added since then are calculated afterwards.
json::object BuyBack(Player& player, const json::object&)
{
    const int64_t saved = values::LongIn(player.Record("user"), "saveSoul");
    if (saved < 1)
        throw Refusal({ "No soul dust is kept for you.", "没有可领取的魂尘" });
    player.Take(fmt::format("spar:{}", SoulDustPrice(saved)));
    json::object& user = player.Record("user");
    user["soul"] = values::LongIn(user, "soul") + saved;
    user["saveSoul"] = 0;
    Recover(player);
    return {};
}

// ---- Wishes ----

/// Returns whether the awards of a wish haven't been claimed yet.
bool IsOpen(const json::value& log) { return log.at("isGet") == 0; }

/// Begins a wish. It costs nothing as long as the player has free wishes of this kind.
json::object Wish(Player& player, const json::object& params)
{
    const auto id = static_cast<int32_t>(values::ParsedLong(params.at("aid")));
    const auto row = DBH().GetBaseData<Base_artifact_wish>(id);
    if (!row || values::LongIn(player.Row("user_artifact", row->aid, "aid"), "lv") < row->open)
        throw Refusal({ "This wish isn't open yet.", "该愿望尚未开启" });
    if (std::ranges::any_of(player.Rows("user_artifact_wish_log"), IsOpen))
        throw Refusal({ "Another wish must come true and be collected first.", "需等上一个愿望实现并领取收获" });
    std::vector<std::string> free = values::SplitAll(player.Record("user_artifact_wish")["free"].as_string());
    const auto place = static_cast<size_t>((row->aid - 1) * 3 + row->sort); // each artifact has three wishes
    free.resize(std::max(free.size(), place + 1), "0");
    if (row->free > 0 && free[place] != "0")
        free[place] = std::to_string(std::stoi(free[place]) - 1);
    else
        player.Take(row->cost);
    player.Record("user_artifact_wish")["free"] = values::Join(free);
    if (!player.HasRow("user_artifact_wish_log", id, "aid"))
        player.Add("user_artifact_wish_log", { { "aid", id } });
    json::object& log = player.Row("user_artifact_wish_log", id, "aid");
    log["endTime"] = player.Now() + row->time * 3600;
    log["isGet"] = 0;
    return {};
}

/// Multiplies the count of each award. The rest after rounding down is the probability of one more.
std::string Raised(Player& player, const std::string& awards, float factor)
{
    std::string more;
    for (Award each : ReadAwards(awards, "base_artifact_wish.mustOP")) {
        const int64_t hundredths = each.count * std::lround(100 * factor);
        each.count = hundredths / 100 + (player.Chance().Between(1, 100) <= hundredths % 100);
        more += (more.empty() ? "" : ",") + each.Write();
    }
    return more;
}

/// Gives the awards of a wish that has come true. The more wishes the player has made, the higher are the awards of later ones.
json::object Collect(Player& player, const json::object& params)
{
    const int64_t id = values::ParsedLong(params.at("aid"));
    json::object& log = player.Row("user_artifact_wish_log", id, "aid");
    if (log["isGet"] != 0 || values::LongIn(log, "endTime") > player.Now())
        throw Refusal({ "This wish hasn't come true yet.", "愿望尚未实现" });
    log["isGet"] = 1;
    const auto row = DBH().GetBaseData<Base_artifact_wish>(static_cast<int32_t>(id));
    const std::vector<std::string> chances = values::Split(row->rateOP, '|');
    json::object& record = player.Record("user_artifact_wish");
    const auto reached
        = DBH().SelectFirstDB<Base_artifact_wish_upgrade>("base_artifact_wish_upgrade", "lv = ?", {}, { values::LongIn(record, "lv") });
    const json::object& artifact = player.Row("user_artifact", row->aid, "aid");
    const float factor = WishFactor(row->aid, static_cast<int32_t>(values::LongIn(artifact, "lv")),
        static_cast<int32_t>(std::ranges::count(SlotsOf(artifact), Active)), static_cast<int32_t>(values::LongIn(artifact, "slv")));
    const std::string awards = Raised(player, row->mustOP, factor * (1 + (reached ? reached->up : 0)))
        + (chances.empty() ? "" : "," + chances[player.Chance().Below(chances.size())]);
    const int64_t made = values::LongIn(record, "time") + 1;
    record["time"] = made;
    for (const auto& level : DBH().SelectDB<Base_artifact_wish_upgrade>("base_artifact_wish_upgrade", {}, "lv"))
        if (made >= level->time)
            record["lv"] = level->lv;
    return { { "addWards", player.Give(awards) } };
}

const server::Answers answers { { "Artifact.init", "", Init }, { "Artifact.add_artifact_spec", "aid user_artifact.aid, num 0-7", Activate },
    { "Artifact.artifact_star_lvup", "aid user_artifact.aid", LightStar },
    { "Artifact.artifact_star_upgrade", "aid user_artifact.aid", RaiseGrade },
    { "Artifact.update_soul", "aid user_artifact.aid, number number", FeedSoul }, { "Artifact.buyback_soul", "", BuyBack },
    { "Artifact.artifact_wish", "aid number", Wish }, { "Artifact.artifact_wish_award", "aid user_artifact_wish_log.aid", Collect } };

}
