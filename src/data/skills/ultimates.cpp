#include "data/skills/ultimates.h"

#include "data/base/rows.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/skills/records.h"
#include "data/skills/rows.h"
#include "data/skills/skillstate.h"

bool HasUltimate(const User_pet& hero)
{
    return std::ranges::any_of(hero.DicSkillAoyi(), [](const auto& career) {
        return std::ranges::any_of(career.second->listUser, [](const Ptr<User_skill>& skill) { return skill && skill->lv > 0; });
    });
}

bool IsMaster(int32_t pid)
{
    return std::ranges::any_of(Rows<Base_pet>().All(), [pid](const Ptr<Base_pet>& role) {
        return role->IsRole() && std::ranges::any_of(role->ListAoyiFrom(), [pid](const auto& career) {
            return std::ranges::any_of(career.second, [pid](const Ptr<Base_pet>& master) { return master->id == pid; });
        });
    });
}

Ptr<Base_skill> ChosenUltimate(const User_pet& role, int32_t career)
{
    const auto masters = role.BasePet()->ListAoyiFrom().find(career);
    const auto slots = role.DicAoyiStatus().find(career);
    const int32_t chosen = slots == role.DicAoyiStatus().end() ? -1 : slots->second.pos;
    if (masters == role.BasePet()->ListAoyiFrom().end() || chosen < 0 || chosen >= std::ssize(masters->second)
        || slots->second.GetCurStatus(chosen) == 0)
        return nullptr;
    const auto skills = masters->second[size_t(chosen)]->GetListAoyi(career);
    return skills.empty() ? nullptr : skills.front();
}
