#pragma once

#include "battle/flow/fightstart.h"
#include "battle/flow/ingamemanager.h"

namespace M::Battle {

/// The battle that a new player plays before there is a role: three heroes of old at a gate that will fall.
struct FightStartOpening : FightStartTypeVo {
    FightStartOpening();
};

/// It ends with a story instead of a result, and leads to the choice of a role.
class InGameManager_XuZhang : public InGameManager {
protected:
    void Initialize() override;
    Routine StartBattle() override;
    Routine ShowKillEffect() override { co_return; } // the story comes at once
    Routine FightEndImmediate(bool isWin, bool doClean) override;
    void OnCharacterDied(const Message& message) override;

private:
    /// Called when the story is over, or when the player skips it.
    void OnPlotEnd();

    bool doKillBark_ = false; // the first hero has commented on its third victim
};

}
