#pragma once

#include "battle/hud/results/fightresult.h"

class CellItemList;

namespace M::Battle {

class FEExp;
class FEMission;
class FEStar;

/// The panel after a victory in a stage: a banner with stars, then star missions, rewards and experience.
class FEVictoryCommon : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;

    float waitPass = 2, waitAward = 1; // seconds for which the banner is shown, and until the rewards appear
    bool delayBtn = false; // true: the buttons appear only after all this
    bool fullStar = false; // true: always shows all stars
    bool waitExpEnd = false;

private:
    Routine Show(Ptr<const FightEndCommonVo> record);
    void Fill(const FightEndCommonVo& record);

    Ref<Widget> animePass, animeAward;
    Ref<Label> headline;
    Ref<FEStar> starCtrl;
    Ref<FEMission> missionCtrl;
    Ref<FEExp> expCtrl;
    Ref<CellItemList> itemCtrl;
    Ref<Label> expText, goldText;
};

/// The panel after a defeat in a side story. It shows hints for the next attempt.
class FEFailureGaiden : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;

private:
    Ref<Widget> tipRoot;
    Ref<Label> tips;
};

/// A line below the word "Defeat" that says what the players should have prevented. Hidden if the battle was lost for the usual reason.
class DefeatCause : public Component {
    void OnStart() override;
};

/// Returns a text with the points that a battle has won or lost.
std::string PointsOf(const FightEndVo& record);

/// The panel after a defeat: rewards that the player gets nevertheless, and buttons to screens where heroes get stronger.
class FEFailureCommon : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;

    bool showsWays = true; // false: hides the buttons to those screens, as the template has other buttons

private:
    void OnClickEquip() { Go(0, ResultBtnState::Equip); }
    void OnClickRider() { Go(1, ResultBtnState::Rider); }
    void OnClickFashion() { Go(2, ResultBtnState::Skill); }
    void OnClickExercise() { Go(3, ResultBtnState::GuildTrain); }
    static void Go(size_t way, ResultBtnState state);

    Ref<Widget> root, hint, gains;
    Ref<Label> points;
    Ref<CellItemList> awards;
    std::vector<Ref<Widget>> ways;
};

}
