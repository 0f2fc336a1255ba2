#pragma once

#include "battle/states/loading.h"

namespace M::Battle {

/// Loads a stage with waves of enemies, and then starts the fight.
class State_InGame_Initialize : public LoadingState {
private:
    Routine LoadAsset() override;
    Routine LoadOthers();
};

/// Loads a duel between two teams. All fighters are created before it begins.
class State_InGame_InitializeSolo : public LoadingState {
protected:
    Routine LoadAsset() override;
    /// These functions load and create the opponents.
    virtual void AddEnemyPacks(Packs& packs);
    virtual void CreateEnemies();
};

/// Loads a duel with one boss.
class State_InGame_InitializeSoloBoss : public State_InGame_InitializeSolo {
private:
    void AddEnemyPacks(Packs& packs) override;
    void CreateEnemies() override;
};

/// Continues a running battle in another scene: the enemies are removed, and the hero moves to the start position of the new scene.
class State_InGame_LoadNewScene : public ::State<InGameManager> {
public:
    void OnEnter() override;
    void OnExit() override;

    std::string newScene;
    Action<> OnComplete; // called once, when the hero is in the new scene

private:
    Routine LoadAsset();
    Routine ChangeScene();
    void DestroyEnemy();
    void SetPlayerPosition();
};

/// The fight itself. This state does nothing, as the fighters, spawners and the battle's manager update themselves.
class State_InGame_NormalBattle : public ::State<InGameManager> { };

/// The hero's entrance: cinema bars and the hero's name replace the user interface.
class State_InGame_PlayerMoveToIntro : public ::State<InGameManager> {
public:
    void OnEnter() override;
    void OnExit() override;

private:
    void Tell(bool isEntering) const;
};

}
