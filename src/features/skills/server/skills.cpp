#include "features/skills/server/learntskills.h"

#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/heroes/rows.h"
#include "data/player/rows.h"
#include "data/shop/rows.h"
#include "data/skills/opening.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "servers/levels.h"

namespace {

using namespace heroskills;
using server::Player;

constexpr int32_t firstPoints = 3, secondsForPoint = 360;
constexpr int32_t highestByPoints = 20; // in levels; main heroes' skills can be raised further with gold

// ---- Points ----

/// Returns a setting that clients show, too (see data/player/server/settings.cpp).
int32_t Setting(const Player& player, std::string_view name) { return values::IntIn(player.Record("baseInit"), name); }
/// Returns the greatest number of skill points that all ordinary heroes share.
int32_t MostPoints(const Player& player) { return Setting(player, "maxHeroSkill"); }

/// Returns the skill points of the main heroes, who each have their own, in the order in which the player got the heroes.
std::vector<int32_t> AllRolePoints(Player& player)
{
    std::vector<int32_t> points = values::Numbers(values::TextIn(player.Record("user"), "skillNum2"));
    points.resize(RolesOf(player).size());
    return points;
}

/// Returns the skill points of one of the main heroes.
int32_t RolePoints(Player& player, int64_t role)
{
    const std::vector<int32_t> roles = RolesOf(player), points = AllRolePoints(player);
    const size_t place = std::ranges::find(roles, role) - roles.begin();
    return place < points.size() ? points[place] : 0;
}

/// Adds skill points to a main hero, or takes them if `change` is negative.
void ChangeRolePoints(Player& player, int64_t role, int32_t change)
{
    json::object& user = player.Record("user");
    const std::vector<int32_t> roles = RolesOf(player);
    std::vector<int32_t> points = AllRolePoints(player);
    const size_t place = std::ranges::find(roles, role) - roles.begin();
    if (place == roles.size() || points[place] + change < 0)
        throw server::Refusal({ "No skill points left.", "技能点不足" });
    points[place] += change;
    user["skillNum2"] = values::Join(points);
}

/// Takes one of the skill points that all ordinary heroes share. If no new point was on its way, the time until the next one begins.
void TakePoint(Player& player)
{
    json::object& user = player.Record("user");
    if (player.Has("skillCount") < 1)
        throw server::Refusal({ "No skill points left.", "技能点不足" });
    user["skillCount"] = player.Has("skillCount") - 1;
    if (player.Has("skillCountET") == 0)
        user["skillCountET"] = player.Now() + secondsForPoint;
}

/// Adds the skill points that have become due since the last request.
json::object PointComes(Player& player, const json::object&)
{
    json::object& user = player.Record("user");
    const int64_t due = player.Has("skillCountET");
    if (due == 0 || player.Now() < due)
        return {};
    const int64_t come = 1 + (player.Now() - due) / secondsForPoint;
    const int64_t most = MostPoints(player), count = std::min(most, player.Has("skillCount") + come);
    user["skillCount"] = count;
    user["skillCountET"] = count < most ? due + come * secondsForPoint : 0;
    return {};
}

/// Sells skill points: refills those that all ordinary heroes share, and adds the same number to the main hero's own. Refused while the
/// player has points of both kinds.
json::object BuyPoints(Player& player, const json::object&)
{
    const server::Words none { "No more today.", "今日次数已用完" };
    if (player.Has("skillCount") > 0 && RolePoints(player, player.Has("roleId")) > 0)
        throw server::Refusal(none);
    const int64_t bought = player.Has("buySkillTime");
    server::RequireRight(player, &Base_vip::skillTimes, bought, none);
    server::PayNext(player, Base_cost_get::SkillPoints, bought);
    json::object& user = player.Record("user");
    user["buySkillTime"] = bought + 1;
    user["skillCount"] = MostPoints(player);
    user["skillCountET"] = 0;
    ChangeRolePoints(player, player.Has("roleId"), MostPoints(player));
    return {};
}

/// Returns how many points were spent on a skill of a main hero. They are returned when the skills are reset.
json::value& Spent(Player& player, int64_t skill)
{
    json::value& count = player.Notes("skills")[std::to_string(skill)];
    if (!count.is_number())
        count = 0;
    return count;
}

/// Lowers a skill by the points spent on it, and returns their number. The skill stays unlocked. Levels above `highestByPoints` were bought
/// with gold and are lost as well; the gold is returned.
int32_t TakeBack(Player& player, int64_t skill, int32_t& lv)
{
    json::value& count = Spent(player, skill);
    const int32_t points = std::min(count.to_number<int32_t>(), std::max(0, std::min(lv, highestByPoints) - 1));
    count = 0;
    if (points == 0)
        return 0;
    int64_t gold = 0;
    for (; lv > highestByPoints; --lv)
        gold += DBH().GetBaseData<Base_skill>(static_cast<int32_t>(skill))->GoldGet(lv - 1);
    if (gold > 0)
        player.Give(fmt::format("gold:{}", gold));
    lv -= points;
    return points;
}

/// Returns the stored list of materials that were used for an awakening skill. If nothing is stored yet, calculates the list from the
/// skill's levels.
json::value& Fed(Player& player, int32_t pid, int32_t skill, int32_t levels)
{
    json::value& fed = player.Notes("awakening")[std::to_string(skill)];
    if (fed.is_string())
        return fed;
    std::vector<std::string> materials;
    for (int32_t lv = 0; lv < levels; ++lv)
        materials.push_back(DBH().GetBaseData<Base_skill>(skill)->ResourcesGet(lv, pid));
    return fed = values::Join(materials);
}

/// Gives the player experience for a raised skill. Skills of main heroes bring none.
json::object Experience(Player& player, const Base_pet& hero, const Base_skill& skill, int32_t lv)
{
    const int32_t exp = hero.lead ? 0 : skill.ExpGet(lv);
    return exp > 0 ? json::object { { "addWards", player.Give(fmt::format("exp:{}", exp)) } } : json::object();
}

/// Raises a skill by one level for a skill point. For heroes other than the main ones, the player also pays gold.
json::object RaiseByPoint(Player& player, const json::object& params)
{
    const auto skill = params.at("skillid").to_number<int64_t>();
    json::object& hero = HeroOf(player, params.at("pid").to_number<int64_t>());
    const auto pid = hero["pid"].to_number<int32_t>();
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    for (const int32_t kind : { Kind::Normal, Kind::Ultimate, Kind::Awake }) {
        LearntSkills learnt(hero, kind);
        for (LearntSkills::Career& career : learnt.All()) {
            const auto found = std::ranges::find(career.skills, skill);
            if (found == career.skills.end())
                continue;
            const size_t place = found - career.skills.begin();
            const auto known = DBH().GetBaseData<Base_skill>(static_cast<int32_t>(skill));
            int32_t& lv = career.levels[place];
            const int32_t highest = row->lead ? std::min(highestByPoints, known->maxlv) : known->maxlv;
            if (lv < 1 || lv >= std::min<int64_t>(highest, Number(hero, "lv")))
                throw server::Refusal({ "This skill can't be raised now.", "该技能现在无法升级" });
            if (kind == Kind::Awake)
                Fed(player, pid, known->id, lv); // Stores the materials used so far, since this level costs none.
            if (row->lead) {
                ChangeRolePoints(player, pid, -1);
                json::value& count = Spent(player, skill);
                count = count.to_number<int64_t>() + 1;
            } else {
                TakePoint(player);
                player.Take(fmt::format("gold:{}", known->GoldGet(lv)));
            }
            const int32_t before = lv++;
            if (kind == Kind::Awake)
                learnt.Equalize(place, lv);
            learnt.Store();
            return Experience(player, *row, *known, before);
        }
    }
    throw server::Refusal({ "This hero doesn't know that skill.", "该武将没有这个技能" });
}

/// Returns whether one of the hero's awakening skills has been raised. Some heroes have no such skills.
bool HasAwake(Player& player, int64_t pid)
{
    LearntSkills learnt(HeroOf(player, pid), Kind::Awake);
    return std::ranges::any_of(
        learnt.All(), [](const LearntSkills::Career& career) { return std::ranges::any_of(career.levels, std::identity()); });
}

/// Resets the main hero's skills for pearls, and returns the points that were spent on them.
json::object ForgetPoints(Player& player, const json::object&)
{
    const auto rule = DBH().SelectFirstDB<Base_game_data>("base_game_data", "name = 'skillReset'");
    player.Take(fmt::format("spar:{}", rule ? values::Numbers(rule->data).at(0) : 0));
    json::object& role = RoleOf(player);
    int32_t back = 0;
    LearntSkills normal(role, Kind::Normal);
    for (LearntSkills::Career& career : normal.All())
        for (size_t i = 0; i < career.skills.size(); ++i)
            back += TakeBack(player, career.skills[i], career.levels[i]);
    normal.Store();
    if (HasAwake(player, role["pid"].to_number<int64_t>())) {
        LearntSkills learnt(role, Kind::Awake);
        const LearntSkills::Career& shared = learnt.All().front();
        for (size_t i = 0; i < shared.skills.size(); ++i) {
            int32_t lv = shared.levels[i];
            back += TakeBack(player, shared.skills[i], lv);
            learnt.Equalize(i, lv);
        }
        learnt.Store();
    }
    if (back == 0)
        throw server::Refusal({ "There is nothing to reset yet.", "没有可重置的内容" });
    ChangeRolePoints(player, role["pid"].to_number<int64_t>(), back);
    return {};
}

/// Unlocks a skill, and assigns a button to it if one is free, so that it can be used at once. `place` 0 is the normal attack.
void Open(LearntSkills::Career& career, size_t place)
{
    constexpr int32_t buttons = 3;
    career.levels[place] = std::max(1, career.levels[place]);
    for (int32_t button = 1; place > 0 && career.places[place] == 0 && button <= buttons; ++button)
        if (std::ranges::count(career.places, button) == 0)
            career.places[place] = button;
}

/// Unlocks a skill of the main hero, if the hero's level is high enough.
json::object Learn(Player& player, const json::object& params)
{
    const auto sort = params.at("sort").to_number<int64_t>();
    json::object& role = RoleOf(player);
    const auto rule = DBH().SelectFirstDB<Base_skill_open>("base_skill_open", "type = 0 and sort = ?", {}, { sort });
    if (rule && Number(role, "lv") < rule->lv)
        throw server::Refusal({ "Your character's level is too low for that.", "主角等级不足" });
    LearntSkills learnt(role, Kind::Normal);
    for (LearntSkills::Career& career : learnt.All())
        for (size_t i = 0; i < career.skills.size(); ++i)
            if (DBH().GetBaseData<Base_skill>(career.skills[i])->sort == sort && career.levels[i] == 0)
                Open(career, i);
    learnt.Store();
    return {};
}

// ---- Raising skills with gold and materials ----

/// Raises a skill by one level for gold and materials. Requests without a career pay with a skill point instead.
json::object Raise(Player& player, const json::object& params)
{
    const json::value* career = params.if_contains("career");
    if (!career)
        return RaiseByPoint(player, params);
    const auto pid = params.at("pid").to_number<int32_t>(), id = params.at("skillid").to_number<int32_t>();
    const json::value* type = params.if_contains("type");
    const int32_t kind = type ? type->to_number<int32_t>() : Kind::Normal;
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    const auto skill = DBH().GetBaseData<Base_skill>(id);
    if (!row || !skill)
        throw server::Refusal({ "There is no such skill.", "没有这个技能" });
    json::object& hero = HeroOf(player, pid);
    LearntSkills learnt(hero, kind);
    LearntSkills::Career& group = learnt.Of(career->to_number<int64_t>());
    const size_t place = group.PlaceOf(id);
    const int32_t lv = group.levels[place];
    if (kind == Kind::Awake && place > 0 && group.levels[place - 1] < Setting(player, "bskOpenLv"))
        throw server::Refusal({ "Raise the previous skill first.", "请先提升前置技能" });
    if ((lv < 1 && kind != Kind::Awake) || lv >= std::min<int64_t>(skill->maxlv, Number(hero, "lv")))
        throw server::Refusal({ "This skill can't be raised now.", "该技能现在无法升级" });
    const std::string things = skill->ResourcesGet(lv, pid);
    player.Take(fmt::format("gold:{}{}{}", skill->GoldGet(lv), things.empty() ? "" : ",", things));
    ++group.levels[place];
    if (kind == Kind::Awake) {
        json::value& fed = Fed(player, pid, id, lv); // a reset gives these materials back
        fed = values::Join({ std::string(fed.as_string()), things });
        learnt.Equalize(place, group.levels[place]);
        player.Did("awaken skill", 1, id);
    }
    learnt.Store();
    json::object reply = Experience(player, *row, *skill, lv);
    reply["success"] = "1";
    return reply;
}

/// Raises the skill of a weapon by one level, at the price in the table.
json::object RaiseWeapon(Player& player, const json::object& params)
{
    const auto id = params.at("id").to_number<int64_t>(), skill = params.at("esid").to_number<int64_t>();
    json::object& piece = player.Row("user_equip", id);
    const int64_t lv = Number(piece, "skillLv");
    if (const auto base = DBH().GetBaseData<Base_equip>(piece.at("eid").to_number<int32_t>());
        !base || !values::NamesId(base->skillid, skill))
        throw server::Refusal({ "This skill can't be raised now.", "该技能现在无法升级" });
    const auto row = DBH().SelectFirstDB<Base_wskill_lvup>("base_wskill_lvup", "id = ? and lv = ?", {}, { skill, lv });
    const auto next = DBH().SelectFirstDB<Base_wskill_lvup>("base_wskill_lvup", "id = ? and lv = ?", {}, { skill, lv + 1 });
    if (!row || !next)
        throw server::Refusal({ "This skill can't be raised any further.", "该技能已满级" });
    const std::string things = row->Resource(static_cast<int32_t>(player.Has("roleId")));
    player.Take(fmt::format("{}{}{}", row->skillCost, things.empty() ? "" : ",", things));
    player.Row("user_equip", id)["skillLv"] = lv + 1;
    return { { "success", "1" } };
}

/// Resets a hero's awakening skills, and returns their materials and skill points. The price rises with each reset.
json::object ForgetAwake(Player& player, const json::object& params)
{
    const auto pid = params.at("pid").to_number<int32_t>();
    const int64_t used = Number(HeroOf(player, pid), "resetwhnum");
    server::RequireRight(player, &Base_vip::wh_restTimes, used, { "No more today.", "今日次数已用完" });
    if (!HasAwake(player, pid))
        throw server::Refusal({ "There is nothing to reset yet.", "没有可重置的内容" });
    server::PayNext(player, Base_cost_get::DiscRefreshes, used);
    std::vector<std::string> back;
    int32_t points = 0;
    LearntSkills learnt(HeroOf(player, pid), Kind::Awake);
    const LearntSkills::Career& shared = learnt.All().front();
    for (size_t i = 0; i < shared.skills.size(); ++i) {
        int32_t lv = shared.levels[i];
        points += TakeBack(player, shared.skills[i], lv);
        json::value& fed = Fed(player, pid, shared.skills[i], lv);
        back.emplace_back(fed.as_string());
        fed = "";
        learnt.Equalize(i, /*lv=*/0);
    }
    learnt.Store();
    if (points > 0)
        ChangeRolePoints(player, pid, points);
    HeroOf(player, pid)["resetwhnum"] = used + 1;
    player.Give(values::Join(back));
    return {};
}

// ---- The spirit spring ----

/// Pours water into the spring, up to ten times. Its levels bring heroes, or cards of heroes whom the player has already.
json::object Pour(Player& player, const json::object& params)
{
    std::string awards;
    for (int64_t i = 0; i < std::clamp<int64_t>(params.at("type").to_number<int64_t>(), 1, 10); ++i) {
        const int64_t lv = player.Has("godOriginLv");
        const auto next = DBH().SelectFirstDB<Base_reiki>("base_reiki", "lv = ?", {}, { lv + 1 });
        if (!next) {
            if (i == 0)
                throw server::Refusal({ "The spring can't rise any higher.", "灵泉已满级" });
            break;
        }
        player.Take(fmt::format("reiki:{},gold:{}", next->CostReiki(), next->CostGold()));
        const int64_t exp = player.Has("godOriginExp") + next->addExp;
        json::object& user = player.Record("user");
        user["godOriginExp"] = exp < next->exp ? exp : exp - next->exp;
        if (exp < next->exp)
            continue;
        user["godOriginLv"] = lv + 1;
        awards += (awards.empty() ? "" : ",") + player.Give(next->unlock);
    }
    return awards.empty() ? json::object() : json::object { { "addWards", awards } };
}

// ---- Initial and daily values ----

/// Creates the skill points, the fuel for awakening skills and the spirit spring of a new player.
const server::Share skills("skills", server::After { "heroes", "settings" }, [](Player& player) {
    json::object& user = player.Record("user");
    user["skillCount"] = MostPoints(player);
    user["skillCountET"] = 0;
    user["buySkillTime"] = 0;
    user["skillNum2"] = std::to_string(player.HasHeadStart() ? 12 : firstPoints);
    user["godOriginLv"] = player.HasHeadStart() ? 1 : 0;
    user["godOriginExp"] = player.HasHeadStart() ? 60 : 0;
    user["reiki"] = player.HasHeadStart() ? 1200 : 100;
    player.Notes("spring")["day"] = player.DayZero();
    for (json::value& hero : player.Rows("user_pet"))
        if (hero.at("lv") != 0)
            hero.as_object()["wh"] = player.HasHeadStart() ? 40 : 5;
    RenewMasters(player);
});

/// Returns the number of nights since the last call, including those when the player was offline.
int64_t NightsSince(Player& player)
{
    constexpr int64_t day = 86'400;
    json::value& last = player.Notes("spring")["day"];
    const int64_t nights = last.is_int64() ? (player.DayZero() - last.get_int64()) / day : 1;
    last = player.DayZero();
    return std::max<int64_t>(nights, 1);
}

/// Runs each day: adds spirit for the spring, resets the day's purchases, and gives each hero some fuel (`wh`) for awakening skills.
const server::Daily day("skills", server::After { "residents" }, [](Player& player) { // residents may gain a hero
    const int64_t nights = NightsSince(player), most = Setting(player, "wh_max");
    player.Record("user")["buySkillTime"] = 0;
    player.Give(fmt::format("reiki:{}", 150 * nights));
    for (json::value& hero : player.Rows("user_pet")) {
        if (hero.at("lv") == 0)
            continue;
        json::object& row = hero.as_object();
        row["resetwhnum"] = 0;
        const int64_t fuel = Number(row, "wh");
        row["wh"] = std::max(fuel, std::min<int64_t>(most, fuel + 5 * nights)); // a hero who has more keeps it
    }
});

/// Unlocks the normal skills for which the hero's level and growth are high enough.
void OpenSkills(json::object& hero)
{
    const auto row = DBH().GetBaseData<Base_pet>(hero["pid"].to_number<int32_t>());
    const auto lv = static_cast<int32_t>(Number(hero, "lv")), grow = static_cast<int32_t>(Number(hero, "grow"));
    LearntSkills learnt(hero, Kind::Normal);
    for (LearntSkills::Career& career : learnt.All())
        for (size_t i = 0; i < career.levels.size(); ++i)
            if (career.levels[i] == 0 && IsSkillOpen(*row, static_cast<int32_t>(i), lv, grow))
                Open(career, i);
    learnt.Store();
}

/// A hero's new star can unlock skills.
const server::Watch stars("raise star", [](Player& player, const server::Deed& deed) { OpenSkills(HeroOf(player, deed.id)); });

/// Each new level of the player gives the main heroes a skill point.
const server::Watch levels("level", [](Player& player, const server::Deed& deed) {
    for (const int32_t role : RolesOf(player)) {
        OpenSkills(HeroOf(player, role));
        ChangeRolePoints(player, role, static_cast<int32_t>(deed.count));
    }
});

/// A new main hero gets the skill points for all levels that the player has reached already.
const server::Watch joins("role joins", [](Player& player, const server::Deed& deed) {
    ChangeRolePoints(player, deed.id, firstPoints + static_cast<int32_t>(player.Has("lv")) - 1);
    RenewMasters(player);
});

const server::Answers answers {
    { "Skill.UpdateSkillLv", "pid user_pet.pid, skillid number, career? number, type? 0-2", Raise },
    { "Skill.UpdateWeapenSkillLv", "id user_equip, esid number", RaiseWeapon },
    { "Skill.ResetAwakeSkillNum", "pid user_pet.pid", ForgetAwake },
    { "Skill.UnlockRoleSkill", "sort number", Learn },
    { "Skill.BuyNum", "", BuyPoints },
    { "Skill.ResetSkillNum", "", ForgetPoints },
    { "Skill.Restroe", "", PointComes },
    { "Reiki.upReiki", "type number", Pour },
    { "RedsNew.closeEquip", "eid user_equip_book.eid",
        [](Player& player, const json::object& params) -> json::object {
            player.Row("user_equip_book", params.at("eid").to_number<int64_t>(), "eid")["isOne"] = 0;
            return {};
        } },
};

}
