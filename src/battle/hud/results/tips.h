#pragma once

#include "battle/hud/results/fightresult.h"

struct User_pet;

namespace M::Battle {

/// The word for a victory, and then as many stars as were earned: the film of the stars stops after the last of them. Music and sounds are
/// left to the battle's interface where no sound is set.
class FRTipWin : public FRTip {
public:
    enum class WinAnimatorState : int32_t { Null, ViewVictory, HoldVictory, ViewStar, HoldStar };

    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;
    void ViewVictory();
    void HoldVictory();
    void ViewStar();
    void HoldStar() { anState = WinAnimatorState::HoldStar; }

    WinAnimatorState anState = WinAnimatorState::Null;
    float seconds = 1.3f; // of each film
    std::string acWin;

private:
    static constexpr float StarFrameTotal = 40, StarFrame1 = 26, StarFrame2 = 31;

    void OnCreate() override;
    void OnFrame() override;
    void LandStars(float share);

    Ref<Widget> victory, star;
    std::vector<Ref<Widget>> stars;
    double begun_ = 0;
    bool isFinal_ = false; // the record says how many stars there are
};

/// Where to go after a defeat, as long as no lesson runs.
class FRTipLost : public FRTip {
public:
    void Reset(Ptr<const FightEndVo> record) override;
    void OnClickGetHero() { Go(ResultBtnState::Card); }
    void OnClickEquip() { Go(ResultBtnState::Hero); }
    void OnClickHero() { Go(ResultBtnState::Pet); }
    void OnClickShop() { Go(ResultBtnState::Shop); }

    std::string acLose;

private:
    static void Go(ResultBtnState state);
};

/// A hero, and how its experience grew in a battle of several players.
class FRContent_ExpCell : public Component {
public:
    /// `lastExp` is what the hero had in its level before the battle.
    void setData(const Ptr<User_pet>& pet, int32_t lastExp);

private:
    void ShowExp(int32_t exp, int32_t max);

    Ref<Label> txtExp, txtName, txtLv;
    Ref<Bar> imgExp;
    Ref<Widget> imgHead;
};

}
