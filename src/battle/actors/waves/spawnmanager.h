#pragma once

#include "battle/actors/waves/spawner.h"

#include "core/managers.h"

namespace M::Battle {

class BaseTrap;
class TrapController;

/// Stores all spawners and traps of a battle, opens and closes them, and determines whether all waves are over.
class SpawnManager : public BaseISingleton<SpawnManager> {
public:
    using Spawner = Ref<Tidewell::TidewellScript>;

    /// Returns the battle's manager, which the first call creates.
    static SpawnManager& Get() { return *CreateInstance(); }

    /// Adds a spawner, unless it was added before.
    void AddTidewellScript(Spawner spawner);
    void RemoveTidewellScript(const Tidewell::TidewellScript& spawner);
    /// Returns the spawner with this spawnIndex, or null.
    Spawner GetTidewellScript(int32_t index) const;
    /// Sets up the spawners from a stage's `enemyData`. The first one in that data starts by itself. If the data marks no last wave, the
    /// last spawner that it names is the last wave.
    void Read(const json::object& enemyData);

    void OpenAllSpawn();
    /// Stops all spawners. Fighters who have already appeared stay.
    void CloseAllSpawn();
    /// Ends all waves at once, and removes or disables their spawners.
    void CloseAllSpawnImmediate();
    /// Activates the spawner with this index.
    void OpenSpawnActive(int32_t index);
    void KillAllEnemy();

    /// Returns -1 if there is no such spawner, 0 if it isn't active yet, 1 while it is active, and 2 if it has ended.
    int32_t GetSpawnStatus(int32_t index) const;
    /// Returns the spawner of the last wave, or null.
    Spawner GetLastSpawn() const;
    /// Whether the last waves have ended.
    bool IsSpawnEnd() const;
    /// Whether a last wave is active. If a fighter is given, it must belong to that wave.
    bool HashLastWaveAndActive(const GameObject* fighter = nullptr) const;

    /// Whether the stage contains a film for the beginning or end of a wave.
    bool HasPlayableDirector() const;

    /// The number of enemies of each type, of all spawners together.
    OrderedMap<int32_t, int32_t> TotalEnemyTypeDic() const;
    int32_t GetTotalEnemyNum() const;
    /// JSON with all fighters who are alive or haven't appeared yet: together with the settings of the spawners, or with the remaining life
    /// of the wounded. Empty without spawners.
    std::string GetJsonStrSpawn() const;
    std::string GetJsonStrLastSpawn() const;

    const std::vector<Spawner>& All() const { return allTidewellScript; }

    // Single traps and groups of traps

    void AddTrap(BaseTrap& trap);
    void AddTrapController(TrapController& traps);
    void RemoveTrapController(const TrapController& traps);
    void CloseAllTrap();

private:
    std::vector<Spawner> allTidewellScript;
    std::vector<Ref<BaseTrap>> allTraps;
    std::vector<Ref<TrapController>> allTrapController;
};

}
