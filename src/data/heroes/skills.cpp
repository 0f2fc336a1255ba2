#include "data/heroes/records.h"

#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dress/records.h"
#include "data/dress/rows.h"
#include "data/heroes/rows.h"
#include "data/heroes/starpartsport.h"
#include "data/player/port.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

// The skills that a hero has learnt, and which of them can be used in a battle.

namespace {

constexpr int32_t passive = 5; // a value of Base_skill::type

/// Returns the level of the skill at this index, or 0 if it isn't learnt.
int32_t LevelAt(const SkillStatuVo& state, size_t i) { return i < state.lvs.size() ? values::ParseInt(state.lvs[i]) : 0; }

template <class Test>
User_pet::SkillList Filtered(const User_pet::SkillList& skills, Test test)
{
    User_pet::SkillList list;
    std::ranges::copy_if(skills, std::back_inserter(list), [&](const auto& known) { return test(*known); });
    return list;
}

}

/// Reads the hero's skills of one kind, for each career, from a text with an entry for each career.
User_pet::Skillset User_pet::SkillsetOf(int32_t kind, std::string_view text) const
{
    Skillset careers;
    const Ptr<Base_pet> hero = BasePet();
    for (const std::string& entry : values::Split(text, '|')) {
        const Ptr<SkillStatuVo> state = New<SkillStatuVo>();
        state->SetData(kind, entry, *hero);
        if (hero->IsRole() || state->career == hero->career) // only the main role can change its career
            careers[state->career] = state;
    }
    return careers;
}

const User_pet::Skillset& User_pet::DicSkillNormal() const
{
    return derived_.normal([this] { return SkillsetOf(SkillStatuVo::Normal, skillNormal); });
}

const User_pet::Skillset& User_pet::DicSkillAoyi() const
{
    return derived_.aoyi([this] { return SkillsetOf(SkillStatuVo::Aoyi, skillAoyi); });
}

const User_pet::Skillset& User_pet::DicSkillAwake() const
{
    return derived_.awake([this] { return SkillsetOf(SkillStatuVo::Awake, skillawake); });
}

const std::map<int32_t, AoyiStatus>& User_pet::DicAoyiStatus() const
{
    return derived_.slots([this] {
        std::map<int32_t, AoyiStatus> careers;
        for (const std::string& entry : values::Split(aoyiall, '|')) {
            AoyiStatus status;
            status.SetData(entry);
            careers[status.career] = status;
        }
        return careers;
    });
}

/// Returns the normal skills, the equipped ultimate skills and the awakened skills of the current career.
User_pet::SkillList User_pet::UsableSkills() const
{
    SkillList list;
    if (const auto normal = DicSkillNormal().find(curCareer()); normal != DicSkillNormal().end()) {
        for (const auto& known : normal->second->listUser) {
            known->useless = known->lv < 1;
            list.push_back(known);
        }
    }
    if (const auto aoyi = DicSkillAoyi().find(curCareer()); aoyi != DicSkillAoyi().end()) {
        const SkillStatuVo& state = *aoyi->second;
        for (size_t i = 0; i < std::min(state.putOns.size(), state.listUser.size()); ++i) {
            if (state.putOns[i] != "0" && LevelAt(state, i) > 0)
                list.push_back(state.listUser[i]);
        }
    }
    const int32_t awakeCareer = IsRole() ? 1 : curCareer(); // the main role has the same awakened skills in all careers
    if (const auto awake = DicSkillAwake().find(awakeCareer); awake != DicSkillAwake().end()) {
        for (const auto& known : awake->second->listUser) {
            if (known->lv > 0)
                list.push_back(known);
        }
    }
    return list;
}

const User_pet::SkillList& User_pet::Skills() const
{
    return derived_.skills([this] { return belongings.skills.empty() ? UsableSkills() : belongings.skills; });
}

const User_pet::SkillList& User_pet::SkillsAoyi() const
{
    return derived_.ultimates([this] {
        SkillList list;
        const auto aoyi = DicSkillAoyi().find(curCareer());
        if (aoyi == DicSkillAoyi().end())
            return list;
        const SkillStatuVo& state = *aoyi->second;
        for (size_t i = 0; i < std::min(state.putOns.size(), state.listUser.size()); ++i) {
            state.listUser[i]->useless = state.putOns[i] == "0" || LevelAt(state, i) < 1;
            list.push_back(state.listUser[i]);
        }
        return list;
    });
}

User_pet::SkillList User_pet::EquipedSkills() const
{
    return Filtered(Skills(), [](const User_skill& known) { return known.equip >= 1 && known.lv > 0; });
}

User_pet::SkillList User_pet::AutoReleaseSkill() const
{
    return IsRole()
        ? SkillList()
        : Filtered(Skills(), [](const User_skill& known) { return known.lv >= 1 && known.equip == 0 && known.Type() != passive; });
}

User_pet::SkillList User_pet::PassiveSkills() const
{
    return Filtered(Skills(), [](const User_skill& known) { return known.Type() == passive && known.lv > 0; });
}

User_pet::SkillList User_pet::DressSkills() const
{
    SkillList list;
    if (!IsRole())
        return list;
    for (const auto& dress : UserDresses()) {
        const Ptr<Base_dress> row = dress->isequip ? dress->BaseDress() : nullptr;
        // `skillid` has two fields, separated by '#'; the second is the id of the skill.
        const std::string_view given = row ? values::Entry(row->skillid, 1, '#') : "";
        if (!given.empty())
            list.push_back(New<User_skill>(1, pid, values::ParseInt(given), static_cast<int32_t>(list.size()) + 1));
    }
    return list;
}

User_pet::SkillList User_pet::SkillsHeroStar() const
{
    SkillList list;
    if (!IsRole())
        return list;
    for (const std::string& id : PetStarPort::GetSkillID(IsPlayer() ? DataPort::petStar->GetUserAll() : belongings.starParts))
        list.push_back(New<User_skill>(1, pid, values::ParseInt(id), static_cast<int32_t>(list.size()) + 1));
    return list;
}

bool User_pet::hasOpenAoyi() const
{
    const Ptr<Base_skill_aoyiopen> rule = Rows<Base_skill_aoyiopen>().First([this](const auto& row) { return row.pid == pid; });
    return rule && upgrade >= values::ParseInt(rule->property);
}

Ptr<Base_skill_awakeopen> User_pet::SkillAwake() const
{
    return Rows<Base_skill_awakeopen>().First([this](const auto& row) { return row.pid == pid; });
}

std::vector<Ptr<User_skill_pointData>> User_pet::ListBurstNeed() const
{
    std::vector<Ptr<User_skill_pointData>> needs;
    for (const std::string& entry : values::Split(BasePet()->burstneed))
        needs.push_back(New<User_skill_pointData>(entry));
    return needs;
}

std::string User_pet::aoyiCurrID() const
{
    const auto aoyi = DicSkillAoyi().find(curCareer());
    if (aoyi == DicSkillAoyi().end())
        return "";
    const SkillStatuVo& state = *aoyi->second;
    const size_t used = std::ranges::find(state.putOns, "1") - state.putOns.begin();
    return used < std::min(state.putOns.size(), state.listUser.size()) ? std::to_string(state.listUser[used]->skillid) : "";
}

Ptr<User_skill_tactics> User_pet::SkillTactics() const
{
    return derived_.tactics([this]() -> Ptr<User_skill_tactics> {
        const std::string_view first = values::Entry(tactics, 0, '|');
        const int32_t id = first.empty() ? 0 : values::ParseInt(first);
        return id == 0 || !IsRole() ? nullptr : New<User_skill_tactics>(pid, id);
    });
}
