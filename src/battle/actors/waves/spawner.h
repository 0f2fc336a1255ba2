#pragma once

#include "battle/actors/waves/formation.h"

#include "platform/orderedmap.h"
#include "platform/room/view.h"

namespace M::Battle {
class Character;
}

namespace Tidewell {

/// Brings the enemies of one part of a stage, or comrades of its hero: who comes is told by the stage's `enemyData`, where they come by
/// the points below it in the chapter's template.
///
///     <Object position="0,0,8">
///       <Tidewell.TidewellScript spawnIndex="1"/>
///       <Object position="-2,0,0"><Tidewell.TidewellPointCheck pointIndex="0"/></Object>
///     </Object>
///
/// It opens with the battle, starts once it is active, and ends when everybody has come and gone.
class TidewellScript : public Component {
public:
    using Formation = std::vector<FormationData>;
    using Fighters = std::vector<Ref<M::Battle::Character>>;

    // Set-up, from `enemyData`

    /// `[{"id":2003,"amount":3}]`
    void InitFormationJson(const json::value& from);
    /// `{"auto":1,"last":1,"startWait":2,"nextList":"2,3"}`
    void InitSpawnJson(const json::object& from);
    /// Everybody is still to come: whom `enemyData` names, or else the spawner's own formation.
    void InitFormation();

    // States. In a room its master tells the others.

    enum class State : uint8_t { Active, Open, Start, End };
    void Set(State state, bool value);
    void RumqRPC_SetState(uint8_t state, bool value);
    void CloseImmediate();
    /// Kills all fighters of this spawner.
    void KillEnemy();
    void OpenNextWave();

    // Questions

    bool HasItem() const { return GetCurTotal() > 0; }
    /// How many are still to come.
    int32_t GetCurTotal() const;
    /// Returns whether all fighters of this spawner have come and died.
    bool GetSpawnResult() const;
    /// How many of each type of enemy belong to it.
    OrderedMap<int32_t, int32_t> GetEnemyTypeData() const;
    json::array GetJsonEnemyData() const { return Remaining(false); }
    /// Those who have lost life stand alone, with what is left of it.
    json::array GetJsonLastEnemyData() const { return Remaining(true); }
    json::object GetJsonSpawnData() const;

    /// Called when a fighter of this spawner has gone.
    void IncreaseSpawnerSpawns() { --tmpSpawnCount; }

    // From the template

    int32_t spawnIndex = 0;
    std::string enemies; // who comes where the stage names nobody: "2003:2,2005" are two and one
    std::string spawnFormation; // a text's formation, who comes unless the stage names others for this spawner
    std::string plot; // that is told before its fighters come, by its id
    std::string sceneName; // the battle moves to that scene before its fighters come
    bool autoLoadScene = true; // else it waits until something else has led the battle there
    float delayLoadTime = 0.5f; // seconds before the scene is loaded
    bool requireExterminateEffect = false; // a banner announces the move
    int32_t waveIndex = 0; // spawners of the same one may be there together
    bool autoActive = false, isTheLastWave = false;
    bool isDestroyOnWaveEnd = true, isFriend = false, isInvincible = false;
    bool isEndIfAllPointOpen = true, isEndIfAllItemDisable = false, isAutoResetAi = true, ignoreArrow = false, isJump = false;
    bool useConditions = true; // it waits before it starts
    float waitStartTime = 1, waitFirstSpawnerTime = 1;
    bool openNextOnStart = false, openNextOnComplete = false, openNextOnEnd = false;
    float openNextOnStartWaitTime = 0;
    float spawnCountdown = 0; // seconds between two; below 0 only the first come
    int32_t spawnCount = 1; // at once
    bool trackSpawnedObjects = true, useRandomPoint = false, useOpenSpawnPoints = false;
    float resetSpawnPointTime = 5;
    bool useWaveSpawning = false, resetWaveValuesAfterTime = false;
    int32_t maxWaveCount = 1; // below 1 they come for ever
    float waveResetTime = 30;
    bool useMaxSpawns = false;
    int32_t maxSpawnerSpawns = 0, minSpawnerSpawns = 0; // it goes on once so few are left
    bool UseWarning = false, WarningOnce = false, WarningPlayer = false; // few are left: others are called
    int32_t WarningAmount = 0;
    float WarningPercent = 0, WarningInterval = 0;
    std::vector<int32_t> WarningSpawnList; // by their spawnIndex
    bool UseLeader = true, UseEventOnStart = true, UseEventOnEnd = true;
    std::string nextList; // who follows, by their spawnIndex: "2,3". Those who have nobody to bring are passed over
    std::vector<Ref<GameObject>> EventList;
    std::string endsAfter; // those that must have ended before, by their spawnIndex
    std::vector<Ref<TidewellScript>> nextSpawnList, beforeSpawnEndCanEnd;
    /// Where the player is led while no way reaches the points. An object of that id in the template, or the first one below the spawner.
    Ref<TidewellGuide> GuidePoint;

    bool plotIsPlayed = false;
    bool isActive = false, isOpen = false, isStartSpawn = false, isEndSpawn = false;
    Fighters SpawnItemList; // all that it made
    Fighters EnemyList; // the enemies among them
    Formation tempFormation; // what is still to come

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    void Run(float seconds);
    /// Returns whether something keeps it from starting.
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
    /// Makes a new fighter one of this spawner's.
    void Enlist(const Ref<M::Battle::Character>& fighter, TidewellPointCheck& point, const FormationData& entry);
    /// Keeps the point for whoever has come there, until that one has gone.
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
    /// All who come with it, before anybody has.
    Formation Whole() const;

    std::optional<Formation> formation_; // that `enemyData` gives it
    std::vector<Ref<TidewellPointCheck>> points_;
    Ref<M::Battle::Character> leader_;
    Ref<TidewellPointCheck> leaderPoint_;
    int32_t tmpSpawnCount = 0; // alive
    int32_t currentWave_ = 0;
    float timer_ = 0, openNextTimer_ = 0, waveTimer_ = 0, warningTimer_ = 0, warningInterval_ = 0;
    float sceneTimer_ = 0;
    bool hasTestedTip_ = false, hasWarningTip_ = false, hasBegunPlot_ = false, hasAskedForScene_ = false, sceneIsLoad_ = false;
    bool hasSpawned_ = false, hasOpenedNext_ = false, hasWarned_ = false, hasToldStart_ = false, hasToldEnd_ = false;
    bool isFilling_ = false; // up to the most that may live
};

}
