#pragma once

#include "battle/flow/ingamemanager.h"

namespace M::Battle {

/// A duel of two teams. Each side has one fighter on the field; when it dies, the next one enters. The stage's start points are named
/// "OPITr_0" for the player's side, "OPITr_1" for the other side, and "OCITr_0" for the camera.
class InGameManager_Arena : public InGameManager {
public:
    void GetSceneInfo(bool nextScene) override;
    void InitCameraPosition() override;
    Ref<Player> InitOpponent(const std::string& templet, const Ptr<FightRoleVo>& data, const std::string& ai) override;

protected:
    void Initialize() override;
    Routine StartBattle() override;
    /// Performs the first part of the start, until the opponents enter: places the camera and the player's first hero, and begins the
    /// fight without an entrance.
    Routine BeginDuel();
    /// Lets the next opponent enter at `place` or, if that is null, at its own position.
    virtual void SubstitutionOpponent(Character& fighter, const Ref<Transform>& place);
    void OnCharacterDied(const Message& message) override;
    void OnCharacterDestroy(const Message& message) override;

    Ref<Transform> opponentStart_;
};

}
