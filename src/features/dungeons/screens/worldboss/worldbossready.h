#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class HeroModelEnemy;

/// The player whose boss is fought: the player's own id, or that of another player who needs help.
struct WorldBossReadyFightData {
    int32_t fid = 0;
};

/// The preparation of a battle against the world boss, for the player himself or to help another player.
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
    int32_t superRoleNum = 0; // number of heroes in the line-up that are strong against this boss
};
