#pragma once

#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;

/// The preparation of a fight against the guild's boss. Today's featured heroes give a bonus if they are in the line-up.
class GuildBossReadyFight : public UIViewController<> {
public:
    /// Buys another choice of featured heroes.
    void OnClickRefresh();
    /// Starts the fight. If the line-up has free places, the player is asked first.
    void OnClickFight();
    void OnClickFormation();

private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void SuperHero();
    void updataUI();
    void Refresh();
    void GoFight();

    Ref<Widget> heros;
    Ref<Label> txt_power, txtFightNum, txtRefreshCost;
    Ref<CellItemList> cellItemList, cellHeroList;
    int32_t superRoleNum = 0;
};
