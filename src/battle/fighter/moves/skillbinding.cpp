#include "battle/fighter/moves/skillbinding.h"

#include "battle/actors/hits/hit.h"
#include "core/constutility.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"
#include "platform/values/lists.h"

namespace M {

std::string GetMoveInfoState(std::string_view state)
{
    return std::string(state.starts_with(ConstUtility::MOVEWEAPONSKILL) ? ConstUtility::MOVEWEAPONSKILL : state);
}

namespace {

using Moves = std::vector<Ptr<MoveInfo>>;

/// Returns the id of the fighter's skill that the move with this name plays, or an empty text.
std::string SkillOf(const std::string& moveName, const FightRoleVo& fighter)
{
    for (const auto& [id, skill] : fighter.skills) {
        if (skill->us && !moveName.empty() && GetMoveInfoState(skill->state) == GetMoveInfoState(moveName))
            return id;
    }
    return {};
}

/// Searches the previous moves of a chain until one has a skill. The loop is limited, as a chain may be circular.
std::string SkillOfChain(const MoveInfo& move, const Moves& moves, const FightRoleVo& fighter)
{
    const MoveInfo* at = &move;
    for (size_t i = 0; i < moves.size(); ++i) {
        if (std::string skill = SkillOf(at->moveName, fighter); !skill.empty())
            return skill;
        const auto before = at->previousMoves.empty()
            ? moves.end()
            : std::ranges::find(moves, at->previousMoves[0], [](const auto& each) { return each->moveName; });
        if (before == moves.end())
            return {};
        at = before->get();
    }
    return {};
}

/// Replaces a `damageId` below 0 by the id of a row of the skill: -1 is its first row of damage, -2 its second.
void BindDamage(DamageValue& damage, const User_skill& skill)
{
    const User_skill::Damages& rows = skill.DamageDic();
    if (damage.damageId < 0 && !rows.empty())
        damage.damageId = std::next(rows.begin(), std::min(-damage.damageId, int32_t(rows.size())) - 1)->first;
}

void BindDamage(Projectile& projectile, const User_skill& skill)
{
    BindDamage(projectile.damageValue, skill);
    for (Projectile& next : projectile.P2PData)
        BindDamage(next, skill);
}

/// Returns the ids of the buffs that the skill gives to its user, without passive ones and those for the targets of its hits.
std::string OwnBuffs(const User_skill& skill)
{
    std::vector<int32_t> own;
    for (const auto& buff : skill.UserSkillBuffs()) {
        const bool isForStruck = std::ranges::any_of(skill.DamageDic(),
            [&](const auto& row) { return std::ranges::find(row.second->BuffIds(), buff->bid) != row.second->BuffIds().end(); });
        if (buff->Trigger() != 0 && !isForStruck)
            own.push_back(buff->bid);
    }
    return values::Join(own);
}

}

/// Connects the moves to the fighter's skills, from which they take their damage and buffs.
void BindSkills(Moves& moves, const FightRoleVo* fighter)
{
    if (!fighter)
        return;
    for (const Ptr<MoveInfo>& move : moves) {
        if (move->dataId.empty() && !move->isDodge())
            move->dataId = SkillOfChain(*move, moves, *fighter);
        if (move->dataId.empty() && move->isAttack())
            move->dataId = SkillOf("Attack1", *fighter);
        const Ptr<SkillData>* data = fighter->skills.Find(move->CurrentDataID1());
        if (!data || !(*data)->us)
            continue;
        const User_skill& skill = *(*data)->us;
        for (Hit& hit : move->hits)
            BindDamage(hit.damageValue, skill);
        for (Projectile& projectile : move->projectiles)
            BindDamage(projectile, skill);
        for (BuffOption& option : move->buffOptions) {
            if (option.buffs.empty())
                option.buffs = OwnBuffs(skill);
        }
    }
}

}
