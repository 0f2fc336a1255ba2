#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/ref.h"

#include <map>
#include <string>

struct FightRoleVo;

namespace M {

struct MoveInfo;

/// Statistics of one fighter in a battle, such as how often it was struck. Star missions, such as winning without being hit, are tested
/// with them.
struct CharacterBattleData {
    explicit CharacterBattleData(const FightRoleVo* fighter);

    /// Records that the fighter was struck. `attacker` may be null.
    void SetHurt(bool isDied, const FightRoleVo* attacker);
    /// Called with the fighter's state in each physics step. Counts how often it falls, not how long it lies.
    void SetFall(Enums::PossibleStates state);
    /// Records that the fighter has begun a move. Only the roll and the first move of each skill count.
    void SetSkill(const MoveInfo* move);
    int32_t GetBySkillName(std::string_view name) const;
    int32_t GetBySkillId(int32_t id) const;
    void Clear();

    int32_t Id = 0, KillerId = 0;
    int32_t lastAttackerId = 0; // counts as the killer if no attacker is known, such as after a death by poison
    double TimeBorn = 0, TimeDied = 0;
    int32_t countHurt = 0, countDown = 0;
    bool isDied = false;

private:
    std::map<int32_t, std::string> skillIdToName;
    std::map<std::string, int32_t, std::less<>> skillNameToCount;
    Enums::PossibleStates _states {};
};

}
