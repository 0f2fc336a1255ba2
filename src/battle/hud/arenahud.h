#pragma once

#include "battle/hud/ingameuimanager.h"

namespace M::Battle {

/// The interface of a fight against another player's team, whose heroes have panels as well.
class InGameUIManager_Arena : public InGameUIManager {
private:
    void OnCreate() override;
    void ShowHeroes(const InGameManager& battle, float cover) override;
    void ShowLieutenant(const InGameManager& battle) override;
    void UpdateBuffUI(const InGameManager& /*battle*/) override { }

    std::vector<Ref<RoleInfo>> enemyInfos;
};

/// The interface of the prologue, a new player's first battle: its fighters bring their own names and faces, buttons appear as
/// their moves are learnt, and a pause asks whether to skip it.
class InGameUIManager_XuZhang : public InGameUIManager {
private:
    void OnCreate() override;
    void ShowButton(AttackButton& button, Player& player) override;
    void PauseClick() override;
};

}
