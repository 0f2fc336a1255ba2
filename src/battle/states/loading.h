#pragma once

#include "battle/flow/ingamemanager.h"

class Hatchpen;

namespace Tidewell {
class TidewellScript;
}

namespace M::Battle {

/// The steps that bring a battle into being. Each mode's state is a list of them, in an order of its own. A missing interface, camera or
/// chapter is told in the log, and the battle goes on without it.
class LoadingState : public ::State<InGameManager> {
public:
    void OnEnter() override;

protected:
    using Packs = std::vector<std::string>;

    virtual Routine LoadAsset() = 0;

    /// Adds "folder/name" in lower case, once.
    static void Add(Packs& packs, const std::string& folder, const std::string& name);
    /// Adds the packs that one hero needs.
    static void AddRolePath(Packs& packs, const FightRoleVo& role);
    /// Returns the packs of the interface, the pause menu and the stage.
    static Packs StagePacks();
    /// Loads packs while the progress bar goes on between two percentages. If one can't be loaded, the battle is given up.
    Routine Load(Packs packs, float from, float to);

    /// Loads the scene that the chapter names.
    Routine LoadScene();
    /// Creates the battle's interface and camera.
    void MakeView();
    Ref<GameObject> MakeChapter();
    Routine CreateHeroes(size_t first, size_t last);
    /// Returns whether there is a hero. Without one, the battle is given up.
    bool HasHero();
    Routine CreateSpawners(Ref<GameObject> chapter);
    Ref<Hatchpen> EnemyPool();

    /// Shows the hero, and ends the loading screen.
    Routine Open();
    Routine AwaitLook();
    void CloseScreen() const;
    /// Sends the interface a message and waits until it has shown that. Without a listener the battle goes on at once.
    Routine Show(std::string message, StartGameMessage what);
    void Progress(float percent) const;

private:
    Routine FillPool(std::map<std::string, int32_t> amounts);
};

/// How many fighters of each template may be there at once: spawners of one group come together, groups after each other.
std::map<std::string, int32_t> GetPreData(const std::vector<Ref<Tidewell::TidewellScript>>& spawners);

}
