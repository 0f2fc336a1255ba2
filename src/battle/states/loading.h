#pragma once

#include "battle/flow/ingamemanager.h"

class Hatchpen;

namespace Tidewell {
class TidewellScript;
}

namespace M::Battle {

/// Base class of the states that load a battle. It contains the single steps, and the state of each mode calls them in its own order. If an
/// interface, camera or chapter is missing, a warning is logged and the battle continues without it.
class LoadingState : public ::State<InGameManager> {
public:
    void OnEnter() override;

protected:
    using Packs = std::vector<std::string>;

    virtual Routine LoadAsset() = 0;

    /// Adds the pack "folder/name" in lower case, unless the list already contains it.
    static void Add(Packs& packs, const std::string& folder, const std::string& name);
    /// Adds the packs of a hero, and of the fighter whom the hero can summon.
    static void AddRolePath(Packs& packs, const FightRoleVo& role);
    /// Returns the packs of the interface, the pause menu and the stage.
    static Packs StagePacks();
    /// Loads packs while the progress bar goes on between two percentages. If one can't be loaded, the battle is given up.
    Routine Load(Packs packs, float from, float to);

    /// Loads the scene that the stage's template names, or else the one in the battle's settings.
    Routine LoadScene();
    /// Creates the battle's interface and camera.
    void MakeView();
    Ref<GameObject> MakeChapter();
    Routine CreateHeroes(size_t first, size_t last);
    /// Returns whether a hero has been created. If not, the battle is cancelled.
    bool HasHero();
    Routine CreateSpawners(Ref<GameObject> chapter);
    Ref<Hatchpen> EnemyPool();

    /// Shows the first hero, and closes the loading screen.
    Routine Open();
    Routine AwaitLook();
    void CloseScreen() const;
    /// Sends the interface a message and waits until it has been shown. If nothing listens to the message, this returns at once.
    Routine Show(std::string message, StartGameMessage what);
    void Progress(float percent) const;

private:
    Routine FillPool(std::map<std::string, int32_t> amounts);
};

/// Returns how many fighters of each template can be in the battle at the same time, at most 20. Spawners with the same `waveIndex` are
/// active together, the others one after the other.
std::map<std::string, int32_t> GetPreData(const std::vector<Ref<Tidewell::TidewellScript>>& spawners);

}
