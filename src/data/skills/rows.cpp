#include "data/skills/rows.h"

#include "data/base/derive.h"
#include "data/base/table.h"
#include "data/heroes/rows.h"
#include "data/texts/language.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

using namespace tables;

TABLE("base_skill", Base_skill, id, buffIds, damageIds, name, name2, state, state_info, type, atk_type, data_type, data, data_up, cd,
    cost_sp, fight, urlPic, info, sort, info2, parent_id, upneedgold, upneeditem, maxlv, upgetlv)

/// Reads one of the two numbers in the column `fight`; 0 if it is missing.
int32_t Base_skill::FightPart(size_t index) const
{
    const std::vector<int32_t>& parts = fightParts_([this] { return values::Numbers(fight); });
    return index < parts.size() ? std::max(parts[index], 0) : 0;
}

/// Returns the entry for the step to the next level. Beyond the last entry, the last one counts.
const std::string& Base_skill::Step(const std::vector<std::string>& steps, int32_t _lv) const
{
    const int32_t index = type == SkillType::Awake ? _lv : _lv - 1;
    return steps.at(std::clamp<size_t>(std::max(index, 0), 0, steps.size() - 1));
}

int32_t Base_skill::GoldGet(int32_t _lv) const
{
    const auto& steps = gold_([this] { return values::Split(upneedgold); });
    return steps.empty() ? 0 : values::ParseInt(Step(steps, _lv));
}

std::string Base_skill::ResourcesGet(int32_t _lv, int32_t _pid) const
{
    // SplitAll keeps empty entries, since some steps need no items
    const auto& steps = items_([this] { return values::SplitAll(upneeditem, '|'); });
    return upneeditem.empty() ? std::string() : SetResource(Step(steps, _lv), _pid);
}

int32_t Base_skill::ExpGet(int32_t _lv) const
{
    if (upgetlv.empty())
        return 0;
    const std::vector<std::string> parts = values::Split(upgetlv);
    return values::ToWhole(values::ParseFloat(parts.at(1)) * float(_lv - 1) + float(values::ParseInt(parts.at(0))));
}

std::string Base_skill::SetResource(std::string_view resources, int32_t pid)
{
    std::vector<std::string> items;
    for (const std::string& item : values::Split(resources)) {
        const std::vector<std::string> parts = values::Split(item, ':');
        const std::string code = parts.at(0) == "wh" ? fmt::format("wh_{}", pid) : parts[0];
        items.push_back(fmt::format("{}:{}", code, values::ParseInt(parts.at(1))));
    }
    return values::Join(items);
}

TABLE("base_skill_ani", Base_skill_ani, aid, career, skillID, urlPic)

const std::vector<Ptr<Base_skill>>& Base_skill_ani::ListSkills() const
{
    return skills_([this] { return RowsOf<Base_skill>(values::Numbers(skillID)); });
}

TABLE("base_skill_aoyiopen", Base_skill_aoyiopen, id, pid, type, property, info, video)

std::string Base_skill_aoyiopen::infoGet() const { return Replaced(info, "#glv", property); }

TABLE("base_skill_awakeopen", Base_skill_awakeopen, pid, needLv, price, openSkill)

TABLE("base_skill_buff", Base_skill_buff, id, name, type, trigger, ratio, ratio_up, data_type, data, data_up, duration, duration_up, freq,
    freq_up, cd, cd_up, eff1, eff2, eff3, eff4, eff5, info)

TABLE("base_skill_bufftype", Base_skill_bufftype, id, name, type, state, type_describe, urlPic, info)

TABLE("base_skill_damage", Base_skill_damage, id, buffIds, data_type, data, hitRecover_Hit, Percentage)

TABLE("base_skill_fight", Base_skill_fight, id, hurts)

TABLE("base_skill_lv", Base_skill_lv, lv, sort, pet_lv)

TABLE("base_skill_lvup", Base_skill_lvup, lead, career, heroType, quality, type, lv, skillCost, resource, ratio, reviveOp)

TABLE("base_skill_open", Base_skill_open, id, type, num, sort, lv, role, position, grow, upgrade)

/// Returns a text that says what unlocks the slot: the hero's level, stage of growth or grade of runes. `byLevel` and `byGrowth` are
/// numbers of texts; the text behind the second one depends on the phase of growth.
std::string Base_skill_open::HowItOpens(int32_t byLevel, int32_t byGrowth) const
{
    if (lv >= 1)
        return M::Language::DebugGet(byLevel, { int64_t(lv) });
    const Ptr<Base_grow> step = grow > 0 ? DBH().SelectFirstDB<Base_grow>("base_grow", "grow=?", {}, { grow }) : nullptr;
    if (step)
        return M::Language::DebugGet(byGrowth + step->phase, { step->rank });
    return upgrade < 1 ? std::string() : M::Language::DebugGet(byGrowth, { int64_t(upgrade) });
}

TABLE("base_skill_point", Base_skill_point, id, name, urlPic)

TABLE("base_skill_tactics", Base_skill_tactics, id, name, skills, info, property, urlPic, openlv, skillNum, CD)

TABLE("base_skill_tactics_open", Base_skill_tactics_open, index, pos, openlv)

TABLE("base_wskill_lvup", Base_wskill_lvup, id, lv, skillCost, resource)

std::string Base_wskill_lvup::Resource(int32_t pid) const { return Base_skill::SetResource(resource, pid); }
