#pragma once

#include "battle/hud/results/fightresult.h"

class CellItemList;

namespace M::Battle {

class FEExp;
class FEMission;
class FEStar;

/// The panel of a won stage: a banner with stars, then star missions, awards and experience.
class FEVictoryCommon : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;

    float waitPass = 2, waitAward = 1; // seconds for the banner, and for the awards to come
    bool delayBtn = false; // the buttons wait for the end of all this
    bool fullStar = false; // whatever the record says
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

/// The panel of a lost side story, whose hero isn't the player's own: what may help the next time.
class FEFailureGaiden : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;

private:
    Ref<Widget> tipRoot;
    Ref<Label> tips;
};

/// A line below "Defeat" that names what the players had to keep from happening. Hidden when the battle was lost in the usual way.
class DefeatCause : public Component {
    void OnStart() override;
};

/// The points that a battle has brought or cost, in words.
std::string PointsOf(const FightEndVo& record);

/// The panel of a lost battle: what it brought all the same, and the ways to grow stronger that are open to the player.
class FEFailureCommon : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;

    bool showsWays = true; // else the template has others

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
