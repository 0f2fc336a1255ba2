#include "features/skills/server/learntskills.h"

#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "platform/values/lists.h"

using server::Player;

namespace heroskills {

LearntSkills::LearntSkills(json::object& hero, int32_t kind)
    : hero_(hero)
    , key_(kind == SkillKind::Ultimate   ? "skillaoyi"
              : kind == SkillKind::Awake ? "skillawake"
                                         : "skillnormal")
{
    const auto row = DBH().GetBaseData<Base_pet>(hero.at("pid").to_number<int32_t>());
    const std::string& skills = kind == SkillKind::Ultimate ? row->skillAoyiProperty
        : kind == SkillKind::Awake                          ? row->skillAwakeProperty
                                                            : row->skillProperty;
    for (const std::string& group : values::Split(skills, '|'))
        careers_.push_back({ values::Numbers(values::Entry(group, 0, ':')).at(0), values::Numbers(values::Entry(group, 1, ':')), {}, {} });
    for (const std::string& group : values::Split(hero[key_].as_string(), '|'))
        for (Career& career : careers_)
            if (group.starts_with(fmt::format("{}:", career.id))) {
                const std::string_view learnt = values::Entry(group, 1, ':');
                career.levels = values::Numbers(values::Entry(learnt, 0, '#'));
                career.places = values::Numbers(values::Entry(learnt, 1, '#'));
            }
    for (Career& career : careers_) {
        career.levels.resize(career.skills.size());
        career.places.resize(career.skills.size());
    }
}

void LearntSkills::Store()
{
    std::vector<std::string> groups;
    for (const Career& career : careers_)
        groups.push_back(fmt::format("{}:{}#{}", career.id, fmt::join(career.levels, ","), fmt::join(career.places, ",")));
    hero_[key_] = values::Join(groups, "|");
}

LearntSkills::Career& LearntSkills::Of(int64_t career)
{
    for (Career& each : careers_)
        if (each.id == career)
            return each;
    throw server::Refusal({ "This hero doesn't know that class.", "该武将没有这个职业" });
}

void LearntSkills::Equalize(size_t place, int32_t lv)
{
    for (Career& career : careers_)
        career.levels.at(place) = lv;
}

size_t LearntSkills::Career::PlaceOf(int64_t skill) const
{
    const auto found = std::ranges::find(skills, skill);
    return found != skills.end() ? found - skills.begin()
                                 : throw server::Refusal({ "This hero doesn't know that skill.", "该武将没有这个技能" });
}

json::object& HeroOf(Player& player, int64_t pid)
{
    json::object& hero = player.Row("user_pet", pid, "pid");
    if (hero["lv"] == 0)
        throw server::Refusal({ "That hero isn't with you yet.", "尚未拥有该武将" });
    return hero;
}

json::object& RoleOf(Player& player) { return HeroOf(player, player.Has("roleId")); }

int64_t Number(json::object& row, const char* key)
{
    const json::value* value = row.if_contains(key);
    return value ? ReadWhole(*value, INT32_MIN, INT32_MAX) : 0;
}

std::vector<int32_t> RolesOf(Player& player)
{
    const json::value* roles = player.Record("user").if_contains("haverole");
    return roles && roles->is_string() ? values::Numbers(roles->as_string()) : std::vector<int32_t>();
}

}
