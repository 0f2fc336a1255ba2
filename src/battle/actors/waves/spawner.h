#pragma once

#include "battle/actors/waves/formation.h"

#include "platform/orderedmap.h"
#include "platform/room/view.h"

namespace M::Battle {
class Character;
}

namespace Tidewell {

/// Creates the enemies of one part of a stage, or friends of the player's hero. The stage's `enemyData` says who appears; the points below
/// this object in the chapter's template say where.
///
///     <Object position="0,0,8">
///       <Tidewell.TidewellScript spawnIndex="1"/>
///       <Object position="-2,0,0"><Tidewell.TidewellPointCheck pointIndex="0"/></Object>
///     </Object>
///
/// A spawner is opened with the battle, starts when it is active, and ends when all its fighters have appeared and died.
class TidewellScript : public Component {
public:
    using Formation = std::vector<FormationData>;
    using Fighters = std::vector<Ref<M::Battle::Character>>;

    // Setup from the stage's `enemyData`

    /// Sets the fighters: `[{"id":2003,"amount":3}]`
    void InitFormationJson(const json::value& from);
    /// Sets how the spawner works: `{"auto":1,"last":1,"startWait":2,"nextList":"2,3"}`
    void InitSpawnJson(const json::object& from);
    /// Starts again with the whole formation: that of `enemyData` or, if it has none for this spawner, that of `spawnFormation`.
    void InitFormation();

    // State of the spawner. In a room, the master sends it to all others.

    enum class State : uint8_t { Active, Open, Start, End };
    /// Sets a state on all machines of the room. Does nothing on machines that don't run the rules of the battle.
    void Set(State state, bool value);
    void RumqRPC_SetState(uint8_t state, bool value);
    /// Ends the wave at once, without opening the next one.
    void CloseImmediate();
    /// Kills all enemies of this spawner who are still alive.
    void KillEnemy();
    /// Activates the spawners that follow this one. Further calls do nothing.
    void OpenNextWave();

    // Queries

    bool HasItem() const { return GetCurTotal() > 0; }
    /// How many fighters haven't appeared yet.
    int32_t GetCurTotal() const;
    /// Returns whether all fighters of this spawner have appeared and died.
    bool GetSpawnResult() const;
    /// Returns the number of enemies of each type. Friends don't count.
    OrderedMap<int32_t, int32_t> GetEnemyTypeData() const;
    json::array GetJsonEnemyData() const { return Remaining(/*isByLife=*/false); }
    /// Like GetJsonEnemyData, but each wounded fighter has an entry of its own with its remaining life.
    json::array GetJsonLastEnemyData() const { return Remaining(/*isByLife=*/true); }
    /// Returns the settings in the format that `InitSpawnJson` reads.
    json::object GetJsonSpawnData() const;

    /// Called when a fighter of this spawner is gone. Decreases the number of those who are alive.
    void IncreaseSpawnerSpawns() { --tmpSpawnCount; }

    // Set by the template

    int32_t spawnIndex = 0;
    static constexpr int32_t Unguided = 9999; // neither arrows nor robots lead to spawners whose `spawnIndex` is this or higher
    std::string enemies; // the fighters if the stage has no `enemyData`: "2003:2,2005" means two of id 2003 and one of 2005
    std::string spawnFormation; // name of the formation that appears if `enemyData` doesn't mention this spawner
    std::string plot; // id of the plot that is played before the fighters appear
    std::string sceneName; // name of the scene that the battle moves to before the fighters appear
    bool autoLoadScene = true; // false: waits until something else has loaded that scene
    float delayLoadTime = 0.5f; // seconds before the scene is loaded
    bool requireExterminateEffect = false; // true: a banner announces the new scene
    int32_t waveIndex = 0; // spawners with the same value may be active together; fighters for all of them are created in advance
    bool autoActive = false, isTheLastWave = false;
    bool isDestroyOnWaveEnd = true, isFriend = false, isInvincible = false;
    /// `isEndIfAllPointOpen`: the wave ends only when all its spawn points are free. `isEndIfAllItemDisable`: only when all its fighters
    /// are gone. `isJump`: the arrow that leads the player disappears at the end of the wave.
    bool isEndIfAllPointOpen = true, isEndIfAllItemDisable = false, isAutoResetAi = true, ignoreArrow = false, isJump = false;
    bool useConditions = true; // true: waits for `waitStartTime`, plot and scene before it starts
    float waitStartTime = 1, waitFirstSpawnerTime = 1;
    bool openNextOnStart = false, openNextOnComplete = false, openNextOnEnd = false;
    float openNextOnStartWaitTime = 0;
    float spawnCountdown = 0; // seconds between two fighters; if negative, none appear
    int32_t spawnCount = 1; // how many fighters appear at once
    bool trackSpawnedObjects = true, useRandomPoint = false, useOpenSpawnPoints = false;
    float resetSpawnPointTime = 5;
    bool useWaveSpawning = false, resetWaveValuesAfterTime = false;
    int32_t maxWaveCount = 1; // how often the formation appears; below 1: without end
    float waveResetTime = 30;
    bool useMaxSpawns = false;
    // most fighters who may live at once; new ones appear when no more than the minimum is left
    int32_t maxSpawnerSpawns = 0, minSpawnerSpawns = 0;
    // `UseWarning`: calls the fighters of other spawners to the player when few of these are left. `WarningOnce`: does so only once.
    // `WarningPlayer`: the message names the player, not only the player's position.
    bool UseWarning = false, WarningOnce = false, WarningPlayer = false;
    int32_t WarningAmount = 0;
    float WarningPercent = 0, WarningInterval = 0;
    std::vector<int32_t> WarningSpawnList; // spawnIndex of the spawners whose fighters are called
    bool UseLeader = true, UseEventOnStart = true, UseEventOnEnd = true;
    std::string nextList; // spawnIndex of the spawners that this one opens, such as "2,3"; those that don't exist are ignored
    std::vector<Ref<GameObject>> EventList;
    std::string endsAfter; // spawnIndex of the spawners that must have ended before this one can end
    std::vector<Ref<TidewellScript>> nextSpawnList, beforeSpawnEndCanEnd;
    /// Where the arrow leads the player while no path reaches the spawn points. By default the first TidewellGuide below the spawner.
    Ref<TidewellGuide> GuidePoint;

    bool plotIsPlayed = false;
    bool isActive = false, isOpen = false, isStartSpawn = false, isEndSpawn = false;
    Fighters SpawnItemList; // all fighters that the spawner has created
    Fighters EnemyList; // the enemies among them
    Formation tempFormation; // the fighters who haven't appeared yet

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    void Run(float seconds);
    /// Whether the spawner must still wait for a warning, a delay, a plot or a scene before it starts.
    bool IsWaiting(float seconds);
    bool IsTellingPlot();
    bool IsChangingScene(float seconds);
    void OnTold(const std::string& message);
    void Begin();
    void TestEnd();
    void Spawn();
    bool SpawnFormation();
    Ref<GameObject> Make(const FormationData& entry, const glm::vec3& at, const glm::quat& rotation) const;
    void SpawnItem(const Ref<TidewellPointCheck>& point, const FormationData& entry);
    /// Sets up a new fighter: its side, combat values and behaviour tree.
    void Enlist(const Ref<M::Battle::Character>& fighter, TidewellPointCheck& point, const FormationData& entry);
    /// Reserves the spawn point until the fighter is gone. With `UseLeader`, the fighter follows the one that came before it.
    void Track(GameObject& made, const Ref<M::Battle::Character>& fighter, const Ref<TidewellPointCheck>& point);
    Ref<TidewellPointCheck> GetPoint(int32_t index);
    Ref<TidewellPointCheck> GetRandomPoint();
    bool IsUsable(const TidewellPointCheck& point) const;
    bool IsAllSpawnPointOpen() const;
    void WarningNextWave(float seconds);
    void TellEvents(std::string_view name);
    void Close();
    void Finish(bool isAtOnce);
    void FindNext();
    json::array Remaining(bool isByLife) const;
    /// The whole formation, including those who have already appeared.
    Formation Whole() const;

    std::optional<Formation> formation_; // the formation in `enemyData`, if there is one for this spawner
    std::vector<Ref<TidewellPointCheck>> points_;
    Ref<M::Battle::Character> leader_;
    Ref<TidewellPointCheck> leaderPoint_;
    int32_t tmpSpawnCount = 0; // number of living fighters
    int32_t currentWave_ = 0;
    float timer_ = 0, openNextTimer_ = 0, waveTimer_ = 0, warningTimer_ = 0, warningInterval_ = 0;
    float sceneTimer_ = 0;
    bool hasTestedTip_ = false, hasWarningTip_ = false, hasBegunPlot_ = false, hasAskedForScene_ = false, sceneIsLoad_ = false;
    bool hasSpawned_ = false, hasOpenedNext_ = false, hasWarned_ = false, hasToldStart_ = false, hasToldEnd_ = false;
    bool isFilling_ = false; // true while new fighters appear until the maximum is reached
};

}
