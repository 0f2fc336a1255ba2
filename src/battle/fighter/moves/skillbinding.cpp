#include "battle/fighter/moves/skillbinding.h"

#include "battle/actors/hits/hit.h"
#include "battle/flow/fightrolevo.h"
#include "core/constutility.h"
#include "data/records/skill.h"

#include <fmt/ranges.h>

namespace M {

std::string GetMoveInfoState(std::string_view state)
{
    return std::string(state.starts_with(ConstUtility::MOVEWEAPONSKILL) ? ConstUtility::MOVEWEAPONSKILL : state);
}

namespace {

using Moves = std::vector<Ptr<MoveInfo>>;

std::string SkillOf(const std::string& moveName, const FightRoleVo& fighter)
{
    for (const auto& [id, skill] : fighter.skills) {
        if (skill->us && !moveName.empty() && GetMoveInfoState(skill->state) == GetMoveInfoState(moveName))
            return id;
    }
    return {};
}

/// Goes back through the chain until a move has a skill. A chain that bites its tail has none.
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

void BindDamage(DamageValue& damage, const User_skill& skill)
{
    if (damage.damageId == -1 && !skill.DamageDic().empty())
        damage.damageId = skill.DamageDic().begin()->first;
}

void BindDamage(Projectile& projectile, const User_skill& skill)
{
    BindDamage(projectile.damageValue, skill);
    for (Projectile& next : projectile.P2PData)
        BindDamage(next, skill);
}

}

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
        std::vector<int32_t> buffs;
        for (const auto& buff : skill.UserSkillBuffs())
            buffs.push_back(buff->bid);
        for (BuffOption& option : move->buffOptions) {
            if (option.buffs.empty())
                option.buffs = fmt::format("{}", fmt::join(buffs, ","));
        }
    }
}

}
