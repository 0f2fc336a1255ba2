#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/ref.h"

#include <map>
#include <string>

struct FightRoleVo;

namespace M {

struct MoveInfo;

/// What happened to one fighter in a battle. Star missions ask for it at the end.
struct CharacterBattleData {
    explicit CharacterBattleData(const FightRoleVo* fighter);

    /// Notes that the fighter was struck. The attacker may be unknown.
    void SetHurt(bool isDied, const FightRoleVo* attacker);
    /// Its state, in each physics step. A fall counts once, however long it lies.
    void SetFall(Enums::PossibleStates state);
    /// It used a move. Only a skill's own move counts, not those that follow it; and the roll.
    void SetSkill(const MoveInfo* move);
    int32_t GetBySkillName(std::string_view name) const;
    int32_t GetBySkillId(int32_t id) const;
    void Clear();

    int32_t Id = 0, KillerId = 0;
    int32_t lastAttackerId = 0; // is credited with a death by fire or poison
    double TimeBorn = 0, TimeDied = 0;
    int32_t countHurt = 0, countDown = 0;
    bool isDied = false;

private:
    std::map<int32_t, std::string> skillIdToName;
    std::map<std::string, int32_t, std::less<>> skillNameToCount;
    Enums::PossibleStates _states {};
};

}
