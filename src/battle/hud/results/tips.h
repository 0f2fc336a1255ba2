#pragma once

#include "battle/hud/results/fightresult.h"

struct User_pet;

namespace M::Battle {

/// Shows the word "Victory" and then the earned stars. The animation of the stars stops after the last earned one. If `acWin` is empty, the
/// battle's user interface plays music and sounds instead.
class FRTipWin : public FRTip {
public:
    enum class WinAnimatorState : int32_t { Null, ViewVictory, HoldVictory, ViewStar, HoldStar };

    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;
    void ViewVictory();
    /// Called when the word "Victory" has been shown long enough. The stars follow, if the server has answered.
    void HoldVictory();
    void ViewStar();
    void HoldStar() { anState = WinAnimatorState::HoldStar; }

    WinAnimatorState anState = WinAnimatorState::Null;
    float seconds = 1.3f; // duration of each animation
    std::string acWin;

private:
    static constexpr float StarFrameTotal = 40, StarFrame1 = 26, StarFrame2 = 31;

    void OnCreate() override;
    void OnFrame() override;
    void LandStars(float share);

    Ref<Widget> victory, star;
    std::vector<Ref<Widget>> stars;
    double begun_ = 0;
    bool isFinal_ = false; // true: the number of stars is known
};

/// Buttons to other screens after a defeat. Hidden during a tutorial.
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

/// A hero and its gained experience, in a battle of several players.
class FRContent_ExpCell : public Component {
public:
    /// Shows the hero, and lets its bar rise from the old experience to the present one. `lastExp` is the hero's experience in its
    /// level before the battle.
    void setData(const Ptr<User_pet>& pet, int32_t lastExp);

private:
    void ShowExp(int32_t exp, int32_t max);

    Ref<Label> txtExp, txtName, txtLv;
    Ref<Bar> imgExp;
    Ref<Widget> imgHead;
};

}
