#pragma once

#include "battle/flow/ingamemanager.h"
#include "data/fights/fightstart.h"

namespace M::Battle {

/// The tutorial battle of a new player, who has no role yet: three legendary heroes defend a gate.
struct FightStartOpening : FightStartTypeVo {
    FightStartOpening();
};

/// The manager of the tutorial battle. After the fight, it shows a story instead of a result, and then opens the choice of a role.
class InGameManager_XuZhang : public InGameManager {
protected:
    void Initialize() override;
    Routine StartBattle() override;
    Routine ShowKillEffect() override { co_return; } // none, as the story begins immediately
    Routine FightEndImmediate(bool isWin, bool doClean) override;
    void OnCharacterDied(const Message& message) override;

private:
    /// Leaves the battle. Called when the story has ended or the player skips it.
    void OnPlotEnd();

    bool doKillBark_ = false; // true: a hero has commented on the third kill of the first hero
};

}
