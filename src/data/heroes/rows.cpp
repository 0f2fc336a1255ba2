#include "data/heroes/rows.h"

#include "data/base/derive.h"
#include "data/base/rows.h"
#include "data/base/table.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

using namespace tables;

TABLE("base_pet", Base_pet, id, name, lead, career, heroType, nation, sex, quality, grow, hp, energy, pAtk, mAtk, pDef, mDef, pArP, mArP,
    crit, tenacity, hpAdvanceRate, pAtkUp, mAtkUp, pDefUp, mDefUp, pArPUp, mArPUp, critUp, tenacityUp, hitRecover, mov, WalkForwardSpeed,
    RunForwardSpeed, RunToDashTime, DashForwardSpeed, RotateSpeed, ai, summon, need, info, urlSwf, urlPic, drawnRatio, source, sourceJump,
    sortId, isShow, fettersid, restraintid, issuit, callpet, info_trait, info_career, info_weapon, fuse, name_lang_hant, name_lang_en,
    name_lang_jp, name_lang_kr, name_lang_hans, info_lang_hant, info_lang_en, info_lang_jp, info_lang_kr, info_lang_hans, source_lang_hant,
    source_lang_en, source_lang_jp, source_lang_kr, source_lang_hans, runeChane, skillProperty, skillAoyiProperty, skillAwakeProperty,
    upgrade, viewDis, focusDis, status, card, type, sourceNum, radar, price, burstneed, burstrequire, bursttime, aoyi, resource, twosuit,
    foursuit, sixsuit, twosuit_info, foursuit_info, sixsuit_info, sharetype, tacticsSkill, aoyifrom)

const std::string& Base_pet::nameVertical() const
{
    return nameVertical_([this] { return Vertical(name); });
}

const std::vector<int32_t>& Base_pet::summonIds() const
{
    return summonIds_([this] { return values::Numbers(summon); });
}

const std::vector<std::string>& Base_pet::summonNames() const
{
    return summonNames_([this] { return ModelsOf<Base_pet>(summonIds()); });
}

const Base_pet::SkillsOfCareers& Base_pet::ListSkillProperty() const
{
    return skills_([this] { return GetListAttack(skillProperty); });
}
const Base_pet::SkillsOfCareers& Base_pet::ListSkillAoyiProperty() const
{
    return aoyi_([this] { return GetListAttack(skillAoyiProperty); });
}
const Base_pet::SkillsOfCareers& Base_pet::ListSkillAwakeProperty() const
{
    return awake_([this] { return GetListAttack(skillAwakeProperty); });
}

namespace {

/// Returns the skills for a career, or an empty list.
std::vector<Ptr<Base_skill>> Of(const Base_pet::SkillsOfCareers& skills, int32_t career)
{
    const auto found = skills.find(career);
    return found == skills.end() ? std::vector<Ptr<Base_skill>>() : found->second;
}

}

std::vector<Ptr<Base_skill>> Base_pet::GetListSkills(int32_t career) const { return Of(ListSkillProperty(), career); }
std::vector<Ptr<Base_skill>> Base_pet::GetListAoyi(int32_t career) const { return Of(ListSkillAoyiProperty(), career); }

const std::map<int32_t, std::vector<Ptr<Base_pet>>>& Base_pet::ListAoyiFrom() const
{
    return aoyiFrom_([this] { return GetListAoyiFrom(aoyifrom); });
}

const std::vector<Ptr<Base_skill_tactics>>& Base_pet::TSkills() const
{
    return tactics_([this] { return RowsOf<Base_skill_tactics>(values::Numbers(tacticsSkill)); });
}

Base_pet::SkillsOfCareers Base_pet::GetListAttack(std::string_view data)
{
    SkillsOfCareers skills;
    for (const std::string& group : values::Split(data, '|')) {
        const std::vector<std::string> parts = values::Split(group, ':');
        if (parts.empty())
            continue;
        const int32_t career = parts.size() > 1 ? values::ParseInt(parts[0]) : 1;
        skills[career] = RowsOf<Base_skill>(values::Numbers(parts.at(parts.size() > 1)));
    }
    return skills;
}

std::map<int32_t, std::vector<Ptr<Base_pet>>> Base_pet::GetListAoyiFrom(std::string_view data)
{
    std::map<int32_t, std::vector<Ptr<Base_pet>>> heroes;
    for (const std::string& group : values::Split(data, '|')) {
        const std::vector<std::string> parts = values::Split(group, ':');
        auto& list = heroes[values::ParseInt(parts.at(0))] = RowsOf<Base_pet>(values::Numbers(parts.at(1)));
        std::erase_if(list, [](const Ptr<Base_pet>& hero) { return hero->isShow != 1; });
    }
    return heroes;
}

TABLE("base_pet_basis", Base_pet_basis, id, quality, decomposition, max_lv)

TABLE("base_pet_expend", Base_pet_expend, id, card, crystalProperty, material, type, num, needLv, needLvD, needStar, limitLv)

TABLE("base_pet_refine", Base_pet_refine, id, refine_lv, success_rate, add_success_rate, sid_num, fixed_stone, lucky_stone, gold_num,
    soul_num, add_decomposition)

TABLE("base_pet_skill", Base_pet_skill, id, name, info)

TABLE("base_pet_star_item", Base_pet_star_item, id, name, pos, quality, pid, property, propertyUp, info)

std::string Base_pet_star_item::PropertyBuyLv(int32_t lv) const
{
    return levels_([this] { return values::Split(property, '|'); }).at(std::max(lv, 0));
}

const Ptr<Base_pet>& Base_pet_star_item::basePet() const
{
    return pet_([this] { return DBH().SelectFirstDB<Base_pet>("base_pet", "id=? and isShow=1", {}, { pid }); });
}

TABLE("base_grow", Base_grow, id, grow, pet_lv, star, star_type, phase, lvLimit, material, growUp, advanceRate, rank, addExp)

const std::vector<std::string>& Base_grow::Material() const
{
    return material_([this] { return values::Split(material, '|'); });
}

TABLE("base_fuse", Base_fuse, quality, two, three, sixran, four, sixapo)

TABLE("base_herotype", Base_herotype, id, type, upType, upValue, downType, downValue, info)

const std::vector<int32_t>& Base_herotype::UpTypes() const
{
    return upTypes_([this] { return values::Numbers(upType); });
}
const std::vector<int32_t>& Base_herotype::DownTypes() const
{
    return downTypes_([this] { return values::Numbers(downType); });
}
const std::vector<float>& Base_herotype::UpValues() const
{
    return upValues_([this] { return Decimals(upValue); });
}
const std::vector<float>& Base_herotype::DownValues() const
{
    return downValues_([this] { return Decimals(downValue); });
}

namespace {

int32_t IndexOf(const std::vector<int32_t>& list, int32_t value)
{
    const auto found = std::ranges::find(list, value);
    return found == list.end() ? -1 : int32_t(found - list.begin());
}

/// Returns the value that belongs to the type with this index. If there is only one value, it counts for all types.
std::optional<float> ValueFor(int32_t index, const std::vector<int32_t>& types, const std::vector<float>& values)
{
    if (index < 0 || values.empty())
        return std::nullopt;
    return values[values.size() == types.size() ? index : 0];
}

}

int32_t Base_herotype::GetUpTypeIndex(int32_t _type) const { return IndexOf(UpTypes(), _type); }
int32_t Base_herotype::GetDownTypeIndex(int32_t _type) const { return IndexOf(DownTypes(), _type); }

float Base_herotype::GetValue(int32_t _type) const
{
    if (const auto up = ValueFor(GetUpTypeIndex(_type), UpTypes(), UpValues()))
        return *up;
    return ValueFor(GetDownTypeIndex(_type), DownTypes(), DownValues()).value_or(1);
}

TABLE("base_formation_open", Base_formation_open, position, openlv)

TABLE("base_proficiency", Base_proficiency, id, lv, name, url_pic)

TABLE("base_power_award", Base_power_award, lv, fight, award)

TABLE("base_fetters", Base_fetters, id, name, prop, prop_up, lv_up, hero, info, title, type1, type2, role)

TABLE("base_fetters_restraint", Base_fetters_restraint, id, name, type, type2, prop, pid, info)

TABLE("base_career", Base_career, id, name, sort, weapon, info, star, isShow, gift)

const std::vector<Ptr<Base_career>>& Base_career::ListBase() { return Rows<Base_career, "sort">().All(); }

Ptr<Base_career> Base_career::getBaseBuyID(int32_t id) { return Rows<Base_career, "sort">().Find(id); }

std::string Base_career::GetName(int32_t id)
{
    const Ptr<Base_career> career = getBaseBuyID(id);
    return career ? career->name : std::string();
}

TABLE("base_cardshow", Base_cardShow, id, pid)

TABLE("base_reiki", Base_reiki, id, lv, exp, prop, cost, addExp, unlock)

int32_t Base_reiki::AmountOf(std::string_view costs, size_t index)
{
    return values::ParseInt(values::Split(values::Split(costs).at(index), ':').at(1));
}

const Ptr<Property>& Base_reiki::GetProperty() const
{
    return property_([this] { return prop.empty() ? nullptr : New<Property>(Property::Read(prop)); });
}

TABLE("base_revive", Base_revive, id, param, instr)

std::vector<std::string> Base_revive::paramArr() const { return values::Split(param); }
