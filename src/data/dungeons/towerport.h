#pragma once

#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/rows.h"

struct FightStartTower;
struct User_copyActTower;
struct User_tower;

/// The tower: the floor that the player has reached, and the fight for the next one.
class Port_Tower : public Port {
public:
    void Load(const json::value& value);
    void LoadTower(const json::value& value);
    /// Loads the times below from a reply.
    void LoadTime(const json::value& reply);

    /// Returns the record of the highest floor that the player has reached.
    Ptr<User_copyActTower> getCurrLayer() const;
    const std::vector<Ptr<User_copyActTower>>& GetAll() const { return queue.All(); }
    /// Returns the first record of a floor above this one.
    Ptr<User_copyActTower> GetVoBuyLayer(int32_t layer) const;
    /// Returns the player's own record.
    Ptr<User_tower> GetMainTower() const { return mineTower; }
    /// Returns the highest floor of the tower.
    Ptr<Base_copyActivityTower> BaseMaxTower();
    const std::vector<Ptr<Base_copyActivityTower>>& ListBaseCopyActivity() { return floors_.All(); }
    const std::vector<Ptr<Base_towerRanking>>& ListBaseTowerRanking() { return ranking_.All(); }
    bool HasNextLayer() { return NextFloor() != nullptr; }

    /// Returns whether the line-up has the three heroes that a fight in the tower needs. `heroes` is the number in a line-up that the
    /// player is still changing; without it, the saved one is checked.
    static bool CanFight(bool isTip);
    static bool CanFight(int32_t heroes, bool isTip);
    /// Start the fight for the next floor: from the town, or right after a fight in the tower.
    void OnFight();
    void OnNextFight();

    void DestroyBaseTowerRanking() { ranking_.Clear(); }
    void DestroyBaseCopyActivityTower() { floors_.Clear(); }
    void Destroy() override;

    /// When the next ranking appears, when its rewards are given, and when the daily reset is, in server seconds; -1 until the server has
    /// sent them.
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
