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
    /// What one hero brings along.
    static void AddRolePath(Packs& packs, const FightRoleVo& role);
    /// The interface, the pause and the stage.
    static Packs StagePacks();
    /// If a pack can't be had, the battle is given up.
    Routine Load(Packs packs, float from, float to);

    /// The chapter tells which scene it stands in.
    Routine LoadScene();
    /// Interface and camera.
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
    /// Tells the interface, and waits until it has shown that. Without one it goes on at once.
    Routine Show(std::string message, StartGameMessage what);
    void Progress(float percent) const;

private:
    Routine FillPool(std::map<std::string, int32_t> amounts);
};

/// How many fighters of each template may be there at once: spawners of one group come together, groups after each other.
std::map<std::string, int32_t> GetPreData(const std::vector<Ref<Tidewell::TidewellScript>>& spawners);

}
