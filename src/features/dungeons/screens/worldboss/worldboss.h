#pragma once

#include "features/dungeons/model/worldboss.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModelEnemy;
class RankMark;

/// A row in the ranking of damage: a player with up to two helpers, and their damage.
class WorldBossCell : public UIDataController<WorldBossRank> {
private:
    void UpdateUI() override;

    Ref<RankMark> rank;
    Ref<Widget> helpers;
    std::vector<Ref<Label>> txtName, txtHurt;
    Ref<Label> txtHurtAll;
};

/// The prizes for a range of places, one for each of the two bosses.
class WorldBossPrizeCell : public UIDataController<Base_worldboss_award> {
private:
    void UpdateUI() override;

    Ref<Label> txtName;
    std::vector<Ref<CellItemList>> awards;
};

/// The world boss, which changes every day. All players fight against it, and those with the most damage get the best prizes.
class WorldBossController : public UIViewController<> {
public:
    /// Starts a fight against the boss. If no attempt is left, offers another one.
    void OnClickFight();
    void OnClickHelp();
    void OnClickPrize();
    void OnClickExplain();
    /// Opens the description of the boss, which has a button for the fight.
    void OnClickBoss();
    void OnClickClosePrize();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void Ask();
    void Redraw();
    void ShowAttempts();
    void ShowPrizes();
    int32_t AttemptsLeft() const;
    void GoFight();

    Ref<Label> txtBossName, txtHelp, txtFight, txt_summary, txt_btn_fight, txtInfo;
    std::vector<Ref<Label>> txt_boss_name;
    Ref<HeroModelEnemy> figure;
    Ref<CellItemList> awards;
    Ref<WorldBossCell> worldBossCell;
    Ref<List> list, prizes;
    Ref<Widget> obj_rank_award;
    Ref<Button> btnFight, btnHelp, btnPrize;
};
