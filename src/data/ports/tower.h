#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/tables/challenges.h"
#include "data/tables/dungeons.h"
#include "data/ports/port.h"

struct FightStartTower;
struct User_copyActTower;
struct User_tower;

/// The tower: how high the player is, and the fight for the next floor.
class Port_Tower : public Port {
public:
    void Load(const json::value& value);
    void LoadTower(const json::value& value);
    void LoadTime(const json::value& reply);

    Ptr<User_copyActTower> getCurrLayer() const;
    const std::vector<Ptr<User_copyActTower>>& GetAll() const { return queue.All(); }
    /// The first record above that floor.
    Ptr<User_copyActTower> GetVoBuyLayer(int32_t layer) const;
    /// The player's own record.
    Ptr<User_tower> GetMainTower() const { return mineTower; }
    Ptr<Base_copyActivityTower> BaseMaxTower();
    const std::vector<Ptr<Base_copyActivityTower>>& ListBaseCopyActivity() { return floors_.All(); }
    const std::vector<Ptr<Base_towerRanking>>& ListBaseTowerRanking() { return ranking_.All(); }
    bool HasNextLayer() { return NextFloor() != nullptr; }

    /// Three heroes must stand in the tower's line-up: the saved one, or one that a screen is changing.
    static bool CanFight(bool isTip);
    static bool CanFight(int32_t heroes, bool isTip);
    void OnFight();
    void OnNextFight();

    void DestroyBaseTowerRanking() { ranking_.Clear(); }
    void DestroyBaseCopyActivityTower() { floors_.Clear(); }
    void Destroy() override;

    /// Server times of the next ranking, of its awards, and of the daily reset; -1 until they are known.
    int32_t refreshTime = -1, awardTime = -1, dayreset = -1;
    RecordList<User_copyActTower> queue;
    RecordList<User_tower> queueTower;
    Ptr<User_tower> mineTower;

private:
    void AddUserTower(const json::object& row);
    Ptr<Base_copyActivityTower> NextFloor();
    Ptr<FightStartTower> NextFight(const json::object& reply);
    void FightCB(const json::object& reply);
    void NextFightCB(const json::object& reply);

    CachedTable<Base_copyActivityTower> floors_ { "base_copyactivity_tower" };
    CachedTable<Base_towerRanking> ranking_ { "base_tower_ranking", "minRank" };
};
