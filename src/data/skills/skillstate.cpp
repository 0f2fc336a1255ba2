#include "data/skills/skillstate.h"

#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace {

/// Returns the hero's skills of one kind: 3 ultimate ones, 5 awakened ones, and 0, 1 and 6 normal ones.
Base_pet::SkillsOfCareers SkillsOf(const Base_pet& hero, int32_t kind)
{
    switch (kind) {
    case 0:
    case 1:
    case 6: return hero.ListSkillProperty();
    case 3: return hero.ListSkillAoyiProperty();
    case 5: return hero.ListSkillAwakeProperty();
    default: return {};
    }
}

}

void SkillStatuVo::SetData(int32_t kind, std::string_view entry, const Base_pet& hero)
{
    skillType = kind;
    if (entry.empty())
        return;
    career = values::ParseInt(values::Entry(entry, 0, ':'));
    const std::string_view learnt = values::Entry(entry, 1, ':');
    lvs = values::Split(values::Entry(learnt, 0, '#'));
    putOns = values::Split(values::Entry(learnt, 1, '#'));

    const Base_pet::SkillsOfCareers skills = SkillsOf(hero, kind);
    if (const auto found = skills.find(career); found != skills.end())
        listBase = found->second;
    for (size_t i = 0; i < std::min(listBase.size(), lvs.size()); ++i) {
        const int32_t place = static_cast<int32_t>(i) + 1;
        listUser.push_back(New<User_skill>(values::ParseInt(lvs[i]), hero.id, listBase[i]->id, place));
        if (i < putOns.size())
            listUser.back()->pos = values::ParseInt(putOns[i]);
    }
}

void AoyiStatus::SetData(std::string_view entry)
{
    career = values::ParseInt(values::Entry(entry, 0, ':'));
    status = values::Entry(entry, 1, ':');
    pos = values::ParseInt(values::Entry(entry, 2, ':'));
}

int32_t AoyiStatus::GetCurStatus(int32_t slot) const
{
    const std::string_view state = values::Entry(status, slot);
    return state.empty() ? 0 : values::ParseInt(state);
}
