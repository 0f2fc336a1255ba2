#pragma once

#include "battle/flow/ingamemanager.h"

namespace M::Battle {

/// Loads a battle: packs, scene, interface, heroes and enemies; then it lets the fight begin.
class State_InGame_Initialize : public ::State<InGameManager> {
public:
    void OnEnter() override;

private:
    Routine LoadAsset();
    /// Those that there are. Missing ones are told in the log, and the battle goes on without them.
    Routine Load(std::vector<std::string> packs, float from, float to);
    Routine LoadScene();
    Routine CreateHeroes(size_t first, size_t last);
    Routine CreateSpawners(Ref<GameObject> chapter);
    /// Tells the interface, and waits until it has shown that. Without one it goes on at once.
    Routine Show(std::string message, StartGameMessage what);
    void Progress(float percent) const;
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
