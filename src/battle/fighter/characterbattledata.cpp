#include "battle/fighter/characterbattledata.h"

#include "battle/fighter/moves/moveinfo.h"
#include "core/constutility.h"
#include "core/theworld.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"

namespace M {

CharacterBattleData::CharacterBattleData(const FightRoleVo* fighter)
    : Id(fighter ? fighter->eid : 0)
    , TimeBorn(TheWorld().clock.Now())
{
}

void CharacterBattleData::SetHurt(bool hasDied, const FightRoleVo* attacker)
{
    ++countHurt;
    lastAttackerId = attacker ? attacker->eid : lastAttackerId;
    if (!hasDied || isDied)
        return;
    isDied = true;
    TimeDied = TheWorld().clock.Now();
    if (attacker)
        KillerId = attacker->eid;
}

void CharacterBattleData::SetFall(Enums::PossibleStates state)
{
    if (state == _states)
        return;
    _states = state;
    if (state == Enums::PossibleStates::Down)
        ++countDown;
}

void CharacterBattleData::SetSkill(const MoveInfo* move)
{
    if (!move)
        return;
    if (move->skillData)
        skillIdToName.emplace(move->skillData->id, move->skillData->state);
    if (move->moveName == (move->skillData ? move->skillData->state : ConstUtility::MOVEROLL))
        ++skillNameToCount[move->moveName];
}

int32_t CharacterBattleData::GetBySkillName(std::string_view name) const
{
    const auto found = skillNameToCount.find(name);
    return found == skillNameToCount.end() ? 0 : found->second;
}

int32_t CharacterBattleData::GetBySkillId(int32_t id) const
{
    const auto found = skillIdToName.find(id);
    return found == skillIdToName.end() ? 0 : GetBySkillName(found->second);
}

void CharacterBattleData::Clear()
{
    skillIdToName.clear();
    skillNameToCount.clear();
}

}
