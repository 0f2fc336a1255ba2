#pragma once

#include "battle/states/loading.h"

namespace M::Battle {

/// Loads a stage with its waves; then it lets the fight begin.
class State_InGame_Initialize : public LoadingState {
private:
    Routine LoadAsset() override;
    Routine LoadOthers();
};

/// Loads a duel between two teams, who are all there from the beginning.
class State_InGame_InitializeSolo : public LoadingState {
protected:
    Routine LoadAsset() override;
    /// Packs and fighters of the other side.
    virtual void AddEnemyPacks(Packs& packs);
    virtual void CreateEnemies();
};

/// Loads a duel with one boss.
class State_InGame_InitializeSoloBoss : public State_InGame_InitializeSolo {
private:
    void AddEnemyPacks(Packs& packs) override;
    void CreateEnemies() override;
};

/// Moves a running battle into another scene: everybody on the other side goes, and the hero begins anew there.
class State_InGame_LoadNewScene : public ::State<InGameManager> {
public:
    void OnEnter() override;
    void OnExit() override;

    std::string newScene;
    Action<> OnComplete; // called once

private:
    Routine LoadAsset();
    Routine ChangeScene();
    void DestroyEnemy();
    void SetPlayerPosition();
};

/// The fight itself. Fighters, spawners and the manager's own clock do the work.
class State_InGame_NormalBattle : public ::State<InGameManager> { };

/// The hero enters, and the interface is that of a film.
class State_InGame_PlayerMoveToIntro : public ::State<InGameManager> {
public:
    void OnEnter() override;
    void OnExit() override;

private:
    void Tell(bool isEntering) const;
};

}
