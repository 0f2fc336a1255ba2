#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/actors/targetcontroller.h"

namespace M::Battle {

class Touches;

/// A volume in the scene that delivers one hit of a move, such as burning ground. Its template contains colliders with `matter="volume"`:
///
///     <Object name="Quake"><M.Battle.HitTriggerController/><bodies.Collider shape="sphere 3" matter="volume" layer="10"/></Object>
class HitTriggerController : public Component {
public:
    /// Called once after the volume was created. A volume with a duration checks for targets by itself; for others, the move calls CheckHit
    /// in each step in which its hit is active.
    void Begin(const Ptr<MoveInfo>& move, const Ptr<Hit>& hit, const HitTriggerInfo& info, BaseClass::StageObject& owner);
    /// Strikes all targets that touch the volume and may be struck now.
    void CheckHit();

private:
    void OnStep() override;
    void OnDisable() override;

    Ptr<MoveInfo> move_;
    Ptr<Hit> hit_;
    Ref<BaseClass::StageObject> owner_;
    BaseClass::TargetController::Marks lockTarget_; // the targets that the owner had locked when the volume was created
    float duration_ = -1, delay_ = 0, activeTime_ = 0;
    Battle::Enum::Space forceSpace_ {};
};

}
