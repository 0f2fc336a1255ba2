#include "features/skills/server/learntskills.h"

#include "data/base/dbhandle.h"
#include "data/equipment/rows.h"
#include "data/heroes/rows.h"
#include "data/skills/ultimates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"

// Requests that assign skills to a hero's buttons, and those about the ultimate skills that masters teach the main heroes.

namespace {

using namespace heroskills;
using server::Player;

/// Lets a main hero use the ultimate skill of a master; with index -1, the own one. "aoyiall" contains a text such as "1:1,0,0:-1" for each
/// career, where the chosen index stands at the end.
void ChooseMaster(json::object& role, int64_t career, int64_t index)
{
    std::vector<std::string> careers = values::Split(values::TextForm(role["aoyiall"]), '|');
    for (std::string& group : careers)
        if (values::Entry(group, 0, ':') == std::to_string(career)) {
            const std::string open(values::Entry(group, 1, ':'));
            if (index >= 0 && values::Entry(open, index) != "1")
                throw server::Refusal({ "An apprenticeship opens this ultimate.", "拜师后开启该奥义" });
            group = fmt::format("{}:{}:{}", career, open, index);
        }
    role["aoyiall"] = values::Join(careers, "|");
}

/// Assigns skills to the main hero's buttons. The keys are the buttons' numbers: "2": { "skillid": 100103 } or { "remove": "1" }. The last
/// button is for the ultimate skill.
json::object PutOn(Player& player, const json::object& params)
{
    constexpr int32_t ultimatePlace = 4;
    const auto career = params.at("career").to_number<int64_t>();
    json::object& role = RoleOf(player);
    const auto put = [&](int32_t kind, int32_t place, const json::value* skill) {
        LearntSkills learnt(role, kind);
        LearntSkills::Career& group = learnt.Of(career);
        // Whatever skill the button had is taken off it.
        for (int32_t& each : group.places)
            each = each == place ? 0 : each;
        if (skill) {
            const size_t at = group.PlaceOf(skill->to_number<int64_t>());
            if (group.levels[at] < 1)
                throw server::Refusal({ "This skill is still locked.", "该技能尚未开启" });
            group.places[at] = place;
        }
        learnt.Store();
    };
    // Buttons are emptied before others are filled, so that a skill can move to another button.
    for (const bool isPutting : { false, true })
        for (const auto& [key, what] : params) {
            const json::value* skill = what.is_object() ? what.as_object().if_contains("skillid") : nullptr;
            if (!what.is_object() || bool(skill) != isPutting)
                continue;
            const int32_t place = static_cast<int32_t>(std::stol(std::string(key)));
            place == ultimatePlace ? put(Kind::Ultimate, 1, skill) : put(Kind::Normal, place, skill);
            if (place == ultimatePlace)
                ChooseMaster(role, career, /*index=*/-1); // The button may have had a master's skill.
        }
    return {};
}

/// Chooses one of the hero's own ultimates for the fight, in place of one learnt from a master.
json::object PutUltimate(Player& player, const json::object& params)
{
    const auto career = params.at("career").to_number<int64_t>();
    LearntSkills learnt(RoleOf(player), Kind::Ultimate);
    LearntSkills::Career& group = learnt.Of(career);
    const size_t place = group.PlaceOf(params.at("skillid").to_number<int64_t>());
    if (group.levels[place] < 1)
        throw server::Refusal({ "This skill is still locked.", "该技能尚未开启" });
    std::ranges::fill(group.places, 0);
    group.places[place] = 1;
    learnt.Store();
    ChooseMaster(RoleOf(player), career, /*index=*/-1);
    return {};
}

/// Returns the career in which a hero fights, which depends on the weapon. The "position" of a piece is the hero who wears it.
int32_t CareerOf(Player& player, const json::object& hero)
{
    for (const json::value& piece : player.Rows("user_equip"))
        if (piece.at("position") == hero.at("pid") && !piece.as_object().contains("remove"))
            if (const auto row = DBH().GetBaseData<Base_equip>(piece.at("eid").to_number<int32_t>()); row && row->IsWeapon())
                return row->career;
    return DBH().GetBaseData<Base_pet>(hero.at("pid").to_number<int32_t>())->career;
}

/// Assigns skills to a hero's buttons. The keys are the buttons' numbers. If the new skill had another button, the two skills change
/// places. Without any button, all skills are removed.
json::object ChangePlaces(Player& player, const json::object& params)
{
    const json::value* pid = params.if_contains("pid");
    json::object& hero = pid ? HeroOf(player, pid->to_number<int64_t>()) : RoleOf(player);
    LearntSkills learnt(hero, Kind::Normal);
    const bool isAll = std::ranges::none_of(params, [](const auto& entry) { return entry.value().is_object(); });
    LearntSkills::Career& career = learnt.Of(CareerOf(player, hero));
    if (isAll)
        std::ranges::fill(career.places, 0);
    for (const auto& [key, what] : params) {
        if (!what.is_object())
            continue;
        const auto place = static_cast<int32_t>(std::stol(std::string(key)));
        const json::value* skill = what.as_object().if_contains("skillid");
        const size_t comes = skill ? career.PlaceOf(skill->to_number<int64_t>()) : 0;
        const int32_t from = skill ? career.places[comes] : 0;
        for (int32_t& each : career.places)
            each = each == place ? from : each;
        if (skill)
            career.places[comes] = place;
    }
    learnt.Store();
    return {};
}

// ---- The ultimate skills of masters ----

/// Returns whether the hero has learnt an ultimate skill.
bool HasUltimate(json::object& hero)
{
    return std::ranges::any_of(LearntSkills(hero, Kind::Ultimate).All(),
        [](const LearntSkills::Career& career) { return std::ranges::any_of(career.levels, std::identity()); });
}

/// Makes the player the apprentice of a hero. That unlocks the hero's own ultimate skill, so heroes who have one already teach nothing. If
/// the hero is a master, the main heroes can use it from then on, too.
json::object Apprentice(Player& player, const json::object& params)
{
    const auto pid = params.at("pid").to_number<int32_t>();
    const auto row = DBH().GetBaseData<Base_pet>(pid);
    if (Number(HeroOf(player, pid), "aoyistatus") == 1)
        throw server::Refusal({ "You are an apprentice already.", "你已拜师" });
    if (!IsMaster(pid) && HasUltimate(HeroOf(player, pid)))
        throw server::Refusal({ "This hero has nothing left to teach.", "该武将已没有可传授的奥义" });
    player.Take(row->resource);
    json::object& hero = HeroOf(player, pid);
    hero["aoyistatus"] = 1; // the main hero is this hero's apprentice now
    LearntSkills ultimate(hero, Kind::Ultimate);
    for (LearntSkills::Career& career : ultimate.All())
        for (size_t i = 0; i < career.skills.size(); ++i)
            if (career.levels[i] < 1)
                career.levels[i] = career.places[i] = 1;
    ultimate.Store();
    RenewMasters(player);
    return {};
}

/// With `type` 1, lets the main hero use a master's ultimate skill; with 0, the own one again.
json::object UseMaster(Player& player, const json::object& params)
{
    ChooseMaster(
        RoleOf(player), params.at("career").to_number<int64_t>(), params.at("type") == 1 ? params.at("index").to_number<int64_t>() : -1);
    return {};
}

const server::Answers answers {
    { "Skill.equipSKillOrAoyi",
        "career number, 1? { skillid? number }, 2? { skillid? number }, 3? { skillid? number }, 4? { skillid? number }", PutOn },
    { "Skill.equipAoyi", "career number, skillid number", PutUltimate },
    { "Skill.ChangeSkill",
        "pid? user_pet.pid, 1? { skillid? number }, 2? { skillid? number }, 3? { skillid? number }, 4? { skillid? number }", ChangePlaces },
    { "Pet.equipAoyi", "career number, index number, type 0-1", UseMaster },
    { "Pet.Apprentice", "pid user_pet.pid", Apprentice },
};

}

/// Updates the main heroes' lists of masters, whose ultimate skills they may use. The chosen masters stay.
void heroskills::RenewMasters(Player& player)
{
    for (const int32_t role : RolesOf(player)) {
        const auto row = DBH().GetBaseData<Base_pet>(role);
        if (!row || !player.HasRow("user_pet", role, "pid"))
            continue;
        json::value& known = player.Row("user_pet", role, "pid")["aoyiall"];
        std::vector<std::string> careers;
        for (const std::string& group : values::Split(row->aoyifrom, '|')) {
            const std::string_view career = values::Entry(group, 0, ':');
            std::vector<int32_t> open;
            for (const int32_t master : values::Numbers(values::Entry(group, 1, ':')))
                open.push_back(
                    player.HasRow("user_pet", master, "pid") && Number(player.Row("user_pet", master, "pid"), "aoyistatus") == 1);
            std::string place = "-1";
            if (known.is_string())
                for (const std::string& before : values::Split(known.as_string(), '|'))
                    if (values::Entry(before, 0, ':') == career)
                        place = values::Entry(before, 2, ':');
            careers.push_back(fmt::format("{}:{}:{}", career, fmt::join(open, ","), place));
        }
        player.Row("user_pet", role, "pid")["aoyiall"] = values::Join(careers, "|");
    }
}
