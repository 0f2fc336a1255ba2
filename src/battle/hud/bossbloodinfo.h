#pragma once

#include "battle/hud/bloodinfo.h"

class Image;

namespace M::UI {
class SliderValues;
}

namespace M::Battle::Controller {

/// A gauge of how many blows a fighter bears before one stops it. Once it is broken, it fills again in another colour.
class HitRecoverGauge : public Component {
public:
    void Show(BattleStageObject& owner);

private:
    Ref<Bar> hitRecover;
};

/// The large bar of a boss. It stands at its place on the screen, with a portrait, a name and a life of many layers.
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
