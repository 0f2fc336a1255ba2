#pragma once

#include "battle/hud/bossbloodinfo.h"

namespace M::Battle::Controller {

/// One of the designs of SelectTargetInfoController: for normal enemies, commanders and bosses.
class SelectInfo : public Component {
public:
    /// Sets the target. If it or its maximum life has changed, the life bar is divided into layers again.
    void ShowTarget(BattleStageObject& target);
    /// Updates the life and, for bosses and commanders, the poise.
    void ShowValues(BattleStageObject& target);

private:
    Ref<UI::SliderValues> hpValueBar;
    Ref<Label> hpText;
    Ref<HitRecoverGauge> recover;
    Ref<BattleStageObject> target_; // the target for which the layers of the life bar were created
    float fullLife_ = 0; // the target's maximum life at that time
};

/// Shows the life of the enemy whom the player's hero has hit last. It disappears some seconds after the last hit, or when the target dies.
class SelectTargetInfoController : public Common::BaseBloodInfo {
public:
    void SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& parent, const Ref<Transform>& worldTr) override;
    /// Sets the enemy whose life is shown, and keeps the panel visible for some more seconds.
    void targetStateObject(const Ref<BattleStageObject>& target);
    Ref<BattleStageObject> targetStateObject() const { return m_targetStateObject; }
    void UpdatePosition() override;

    float duration = 5;

private:
    static constexpr int32_t DelayId = 99991; // identifies the delayed call that hides the panel

    void OnDestroy() override;
    void Forget();
    void ShowLook(const Ref<SelectInfo>& look);
    std::string Caption() const;

    Ref<Label> nameText;
    Ref<SelectInfo> normal, lieutenantGeneral, boss;
    Ref<BattleStageObject> m_targetStateObject;
};

}
