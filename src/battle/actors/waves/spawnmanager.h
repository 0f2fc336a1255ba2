#pragma once

#include "battle/actors/waves/spawner.h"

#include "core/managers.h"

namespace M::Battle {

class BaseTrap;
class TrapController;

/// All spawners of a battle: opens and closes them, and knows whether the waves are over.
class SpawnManager : public BaseISingleton<SpawnManager> {
public:
    using Spawner = Ref<Tidewell::TidewellScript>;

    /// Returns the battle's manager, which the first call creates.
    static SpawnManager& Get() { return *CreateInstance(); }

    /// Adds a spawner, unless it was added before.
    void AddTidewellScript(Spawner spawner);
    void RemoveTidewellScript(const Tidewell::TidewellScript& spawner);
    /// Null for an unknown number.
    Spawner GetTidewellScript(int32_t index) const;
    /// What a stage's `enemyData` says of its spawners. The first that it names begins by itself; and if it names no last one, that is the
    /// last.
    void Read(const json::object& enemyData);

    void OpenAllSpawn();
    void CloseAllSpawn();
    void CloseAllSpawnImmediate();
    void OpenSpawnActive(int32_t index);
    void KillAllEnemy();

    /// -1 unknown, 0 not active yet, 1 active, 2 ended.
    int32_t GetSpawnStatus(int32_t index) const;
    Spawner GetLastSpawn() const;
    bool IsSpawnEnd() const;
    /// Whether the last waves have begun and, if a fighter is given, it belongs to them.
    bool HashLastWaveAndActive(const GameObject* fighter = nullptr) const;

    /// Whether the stage shows a film when one of its waves begins or ends.
    bool HasPlayableDirector() const;

    /// Enemies by their type, of all spawners.
    OrderedMap<int32_t, int32_t> TotalEnemyTypeDic() const;
    int32_t GetTotalEnemyNum() const;
    /// Who is still to come, and who is left. Empty without spawners.
    std::string GetJsonStrSpawn() const;
    std::string GetJsonStrLastSpawn() const;

    const std::vector<Spawner>& All() const { return allTidewellScript; }

    // Traps: single ones, and groups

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
