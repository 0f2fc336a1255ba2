#pragma once

#include "data/ports/worldboss.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModelEnemy;
class RankMark;

/// A line of the damage ranking: a player, up to two helpers, and what they did to the boss together.
class WorldBossCell : public UIDataController<WorldBossRank> {
private:
    void UpdateUI() override;

    Ref<RankMark> rank;
    Ref<Widget> helpers;
    std::vector<Ref<Label>> txtName, txtHurt;
    Ref<Label> txtHurtAll;
};

/// What one band of places earns, for both kinds of boss.
class WorldBossPrizeCell : public UIDataController<Base_worldboss_award> {
private:
    void UpdateUI() override;

    Ref<Label> txtName;
    std::vector<Ref<CellItemList>> awards;
};

/// The boss of the day, whom all players fight. Whoever hurts him most is paid most.
class WorldBossController : public UIViewController<> {
public:
    void OnClickFight();
    void OnClickHelp();
    void OnClickPrize();
    void OnClickExplain();
    /// Opens what is known of the boss, with its fight.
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
