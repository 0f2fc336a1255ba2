#pragma once

#include "battle/hud/bossbloodinfo.h"

namespace M::Battle::Controller {

/// One of the looks of the panel below.
class SelectInfo : public Component {
public:
    void ShowTarget(BattleStageObject& target);
    void ShowValues(BattleStageObject& target);

private:
    Ref<UI::SliderValues> hpValueBar;
    Ref<Label> hpText;
    Ref<HitRecoverGauge> recover;
    Ref<BattleStageObject> target_; // for whom its layers were made
    float whole_ = 0; // the target's full life then
};

/// The life of whom the steered hero has struck last. It goes a few seconds after the last blow, or when the target dies.
class SelectTargetInfoController : public Common::BaseBloodInfo {
public:
    void SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& parent, const Ref<Transform>& worldTr) override;
    void targetStateObject(const Ref<BattleStageObject>& target);
    Ref<BattleStageObject> targetStateObject() const { return m_targetStateObject; }
    void UpdatePosition() override;

    float duration = 5;

private:
    static constexpr int32_t DelayId = 99991; // the kind of its delayed hiding

    void OnDestroy() override;
    void Forget();
    void ShowLook(const Ref<SelectInfo>& look);
    std::string Caption() const;

    Ref<Label> nameText;
    Ref<SelectInfo> normal, lieutenantGeneral, boss;
    Ref<BattleStageObject> m_targetStateObject;
};

}
