#include "servers/game.h"

#include "data/tables/dbhandle.h"
#include "data/tables/heroes.h"
#include "data/tables/skills.h"
#include "platform/values/lists.h"

namespace {

using server::Player;

/// Raises one level in a text such as "1:9,8,5,0#0,1,2,3|2:…". The row's list tells which one it is.
void Raise(json::value& known, std::string_view row, int64_t career, int32_t skill, int64_t highest)
{
    const auto groupOf = [career](std::string_view text) {
        for (const std::string& group : values::Split(text, '|'))
            if (group.starts_with(fmt::format("{}:", career)))
                return group;
        throw server::Refusal("This hero doesn't know that skill.");
    };
    const std::string before = groupOf(known.as_string()), list = groupOf(row);
    const std::vector<int32_t> skills = values::Numbers(values::Entry(list, 1, ':'));
    const size_t place = std::ranges::find(skills, skill) - skills.begin();
    const std::string_view learnt = values::Entry(before, 1, ':');
    std::vector<std::string> levels = values::Split(values::Entry(learnt, 0, '#'));
    const int32_t lv = place < levels.size() ? values::Numbers(levels[place]).at(0) : 0;
    if (lv < 1 || lv >= highest)
        throw server::Refusal("This skill can't rise now.");
    levels[place] = std::to_string(lv + 1);
    std::string text(known.as_string());
    text.replace(text.find(before), before.size(), fmt::format("{}:{}#{}", career, values::Join(levels), values::Entry(learnt, 1, '#')));
    known = text;
}

int32_t LevelOf(const json::object& hero, const char* key, std::string_view row, int64_t career, int32_t skill)
{
    for (const std::string& group : values::Split(row, '|')) {
        const std::vector<int32_t> skills = values::Numbers(values::Entry(group, 1, ':'));
        const size_t place = std::ranges::find(skills, skill) - skills.begin();
        if (!group.starts_with(fmt::format("{}:", career)) || place == skills.size())
            continue;
        for (const std::string& known : values::Split(hero.at(key).as_string(), '|'))
            if (known.starts_with(fmt::format("{}:", career)))
                return values::Numbers(values::Entry(values::Entry(known, 1, ':'), 0, '#')).at(place);
    }
    throw server::Refusal("This hero doesn't know that skill.");
}

const server::Answers answers {
    { "Skill.UpdateSkillLv",
        [](Player& player, const json::object& wish) -> json::object {
            const auto pid = wish.at("pid").to_number<int32_t>(), id = wish.at("skillid").to_number<int32_t>();
            const auto career = wish.at("career").to_number<int64_t>();
            const auto row = DBH().GetBaseData<Base_pet>(pid);
            const auto skill = DBH().GetBaseData<Base_skill>(id);
            if (!row || !skill)
                throw server::Refusal("Nobody knows that skill.");
            const bool isUltimate = wish.at("type") == 1;
            const char* key = isUltimate ? "skillaoyi" : "skillnormal";
            const std::string& list = isUltimate ? row->skillAoyiProperty : row->skillProperty;
            const int32_t lv = LevelOf(player.Row("user_pet", pid, "pid"), key, list, career, id);
            const std::string things = skill->ResourcesGet(lv, pid);
            player.Take(fmt::format("gold:{}{}{}", skill->GoldGet(lv), things.empty() ? "" : ",", things));
            json::object& hero = player.Row("user_pet", pid, "pid");
            Raise(hero[key], list, career, id, std::min<int64_t>(skill->maxlv, hero["lv"].to_number<int64_t>()));
            const int32_t exp = skill->ExpGet(lv);
            return row->lead || exp < 1 ? json::object() : json::object { { "addWards", player.Give(fmt::format("exp:{}", exp)) } };
        } },
};

}
