#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModelEnemy;

/// Whose boss is fought: the player's own uid stands for the own boss.
struct WorldBossReadyFightData {
    int32_t fid = 0;
};

/// Prepares one battle against the boss of the day, or against that of another player who has asked for help.
class WorldBossReadyFight : public UIViewController<WorldBossReadyFightData> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;
    void OnRecordsChanged() override { updataUI(); }
    void init();
    void updataUI();
    void SuperHero();
    static std::string GetPetStr();
    bool IsOwn() const;
    int32_t Left() const;
    void OnClickFormation();
    void FormatCB();
    void OnClickFight();

    Ref<HeroModelEnemy> figure;
    Ref<Label> txtBossName, txtBossInfo, txt_power, txtNum;
    Ref<Widget> heros;
    Ref<CellItemList> cellItemList, cellHeroList;
    Ref<Button> btnFight;
    int32_t superRoleNum = 0; // heroes that the boss fears and that are in the line-up
};
