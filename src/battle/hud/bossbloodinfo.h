#pragma once

#include "battle/hud/bloodinfo.h"

class Image;

namespace M::UI {
class SliderValues;
}

namespace M::Battle::Controller {

/// Shows a fighter's poise, which protects it from being interrupted by blows. Broken poise has another colour while it recovers.
class HitRecoverGauge : public Component {
public:
    void Show(BattleStageObject& owner);

private:
    Ref<Bar> hitRecover;
};

/// The large life bar of a boss, at a fixed place on the screen, with portrait, name and several layers of life.
class BossBloodInfoController : public Common::BaseBloodInfo {
public:
    void SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& parent, const Ref<Transform>& worldTr) override;
    void UpdatePosition() override;

private:
    Ref<Image> icon, nameImg;
    Ref<UI::SliderValues> hpValueBar;
    Ref<Label> hpText, nameText;
    Ref<HitRecoverGauge> recover;
};

}
