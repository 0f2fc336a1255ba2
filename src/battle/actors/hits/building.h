#pragma once

#include "battle/fighter/controls/controlsscript.h"

namespace M {

/// Controls a building that can be struck. It plays moves like a fighter, but nothing moves it, and it regains no energy.
class ControlsScriptBuilding : public ControlsScript {
public:
    void GetHit(Ref<BaseClass::StageObject> from, const HitData& data) override;

protected:
    bool IsBuilding() const override { return true; }
    Routine DiedDestory(Ref<Battle::BattleStageObject> killer, bool wasDead) override;
};

}
