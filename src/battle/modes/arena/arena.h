#pragma once

#include "battle/flow/ingamemanager.h"

namespace M::Battle {

/// A duel of two teams. Each side has one fighter on the field; when it falls, the next one enters.
///
/// The stage's places for it are named "OPITr_0" for the player's side, "OPITr_1" for the other one, and "OCITr_0" for the camera.
class InGameManager_Arena : public InGameManager {
public:
    void GetSceneInfo(bool nextScene) override;
    void InitCameraPosition() override;
    Ref<Player> InitOpponent(const std::string& templet, const Ptr<FightRoleVo>& data, const std::string& ai) override;

protected:
    void Initialize() override;
    Routine StartBattle() override;
    /// The steps up to the moment at which the other side enters.
    Routine BeginDuel();
    /// Lets an opponent enter where the last one fell, or at its own place.
    virtual void SubstitutionOpponent(Character& fighter, const Ref<Transform>& place);
    void OnCharacterDied(const Message& message) override;
    void OnCharacterDestroy(const Message& message) override;

    Ref<Transform> opponentStart_;
};

}
