#pragma once

#include "battle/hud/results/fightresult.h"

class CellItemList;
class CommonCell;

namespace M::Battle {

class FEInfoItem;
class FEMission;
class FEStar;

/// Base class of most modes' panels. It hides the rewards at first; FEVictoryOf shows them when the server has answered.
class FEVictory : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override
    {
        FRContent::Init(std::move(record));
        animeAward->Shown(false);
    }

    Ref<Widget> animeAward;
};

/// Base class of panels for modes whose result has a class of its own. When the server has answered, it shows the rewards and calls
/// ViewAwake, but only if the data has that class.
template <class Record>
class FEVictoryOf : public FEVictory {
public:
    void Reset(Ptr<const FightEndVo> record) override
    {
        FRContent::Reset(record);
        if (const auto own = record.As<const Record>()) {
            animeAward->Shown(true);
            ViewAwake(*own);
        }
    }

protected:
    virtual void ViewAwake(const Record& record) = 0;
};

class FEVictoryArena : public FEVictoryOf<FightEndArenaVo> {
    void ViewAwake(const FightEndArenaVo& record) override;

    Ref<FEStar> starCtrl;
    Ref<Widget> iconSpar;
    Ref<Label> textBestRank, textCurRank, textBadge, textSpar;
};

/// The result against the boss of the day, that of a friend, or that of the guild.
class FEVictoryBossWorld : public FEVictoryOf<FightEndBossWorldVo> {
    void ViewAwake(const FightEndBossWorldVo& record) override;

    Ref<FEStar> starCtrl;
    Ref<CellItemList> itemCtrl;
    Ref<Widget> rankRow;
    Ref<Label> rankText, damageText;
};

class FEVictoryLadder : public FEVictoryOf<FightEndLadderVo> {
    void ViewAwake(const FightEndLadderVo& record) override;

    Ref<FEStar> starCtrl;
    Ref<Label> scoreUp, scoreTotal;
};

class FEVictoryNetRank : public FEVictoryOf<FightEndVo_Rank> {
    void ViewAwake(const FightEndVo_Rank& record) override;

    Ref<FEStar> starCtrl;
    Ref<Label> score1, score2, coin;
};

class FEVictoryNetBoss : public FEVictoryOf<FightEndVo_Boss> {
public:
    void Close() override;

private:
    void ViewAwake(const FightEndVo_Boss& record) override;
    void SetCellTip(int32_t index, const Ref<CommonCell>& cell) const;

    Ref<FEStar> starCtrl;
    Ref<CellItemList> itemCtrl;
    Ref<Image> headImg;
    Ref<Label> coinText, coin2Text, scoreText;
    std::vector<Ref<Widget>> playerPlanes; // one place for each player
};

class FEVictoryReward : public FEVictoryOf<FightEndRewardVo> {
    void ViewAwake(const FightEndRewardVo& record) override;

    Ref<FEStar> starCtrl;
    Ref<Image> iconImg;
    Ref<Label> goldText;
};

/// The result of a floor of the tower. The next floor starts after a countdown, unless the player leaves.
class FEVictoryTower : public FEVictoryOf<FightEndTowerVo> {
public:
    void Close() override { run_ = false; }

    int32_t countDown = 5;

private:
    void ViewAwake(const FightEndTowerVo& record) override;
    void OnFrame() override;
    void ShowCount();
    bool IsButtonPressed() const;

    Ref<CellItemList> itemCtrl;
    Ref<Widget> partObj, infoCenter;
    Ref<Label> coinText, foodText, infoTip;
    bool run_ = false;
    float deltaTime_ = 0;
};

class FEFailureCampaign : public FRContent {
public:
    void Init(Ptr<const FightEndVo> record) override;
    void Reset(Ptr<const FightEndVo> record) override;

private:
    Ref<Widget> animePass;
    Ref<FEMission> missionCtrl;
};

}
