#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/actors/targetcontroller.h"

namespace M::Battle {

class Touches;

/// A volume in the scene that delivers one hit of a move, such as ground that burns. Its template holds colliders that are volumes:
///
///     <Object name="Quake"><M.Battle.HitTriggerController/><bodies.Collider shape="sphere 3" matter="volume" layer="10"/></Object>
class HitTriggerController : public Component {
public:
    /// The hit checks itself from now on if it has a time of its own; otherwise its move calls CheckHit in each step of its window.
    void Begin(const Ptr<MoveInfo>& move, const Ptr<Hit>& hit, const HitTriggerInfo& info, BaseClass::StageObject& owner);
    /// Strikes whom it may.
    void CheckHit();

private:
    void OnStep() override;
    void OnDisable() override;

    Ptr<MoveInfo> move_;
    Ptr<Hit> hit_;
    Ref<BaseClass::StageObject> owner_;
    BaseClass::TargetController::Marks lockTarget_; // whom the owner had locked when it came
    float duration_ = -1, delay_ = 0, activeTime_ = 0;
    Battle::Enum::Space forceSpace_ {};
};

}
