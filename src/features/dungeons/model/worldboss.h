#pragma once

#include "data/base/port.h"

struct Base_worldboss;
struct Base_worldboss_award;
struct User_worldboss;
struct User_worldboss_invite;

/// One entry of the damage ranking: a player with up to two allies.
struct WorldBossRank {
    /// `place` is the rank if the row contains none.
    WorldBossRank(const json::object& row, int32_t place);

    int32_t id = 0, uid = 0;
    /// Uids of the allies, separated by commas.
    std::string fid;
    /// Names of the player and the allies; empty for a missing ally.
    std::vector<std::string> name;
    /// Damage by the player and by each ally.
    std::vector<int32_t> hurt;
    int32_t lv = 0, rankNum = 0, roleId = 0, total = 0, times = 0, invite = 0, invite2 = 0;

private:
    void AddFriend(const json::object& row);
    void SetHurt(const std::vector<int32_t>& shares);
};

/// The world boss of the day, the damage ranking, and the log of who helped whom.
class Port_WorldBoss : public Port {
public:
    /// Load the tables of bosses and of awards, which the server sends.
    void GetBase_worldboss(const json::value& value);
    void GetBase_worldboss_award(const json::value& value);
    /// Loads the log of those who have helped this player against the boss. Entries of the player's own are left out.
    void LoadLog(const json::value& value);
    /// Loads the player's own entry of the ranking.
    void LoadUser(const json::value& value);
    /// Loads the damage ranking.
    void Load(const json::value& value);
    void LoadInviteLog(const json::value& value);
    void LoadBossToday(int32_t id);

    /// Returns how often the player can still help others today.
    int32_t HelpsLeft() const;
    const std::vector<Ptr<Base_worldboss>>& ListBaseWorldboss() const { return listBaseWorldboss; }
    const std::vector<Ptr<Base_worldboss_award>>& ListBaseWorldbossAward() const { return listBaseWorldbossAward; }

    std::vector<Ptr<WorldBossRank>> queueNotSort;
    std::vector<Ptr<User_worldboss>> queueNotSortLog;
    std::vector<Ptr<User_worldboss_invite>> queueNotSortInviteLog;
    Signal<> onValueChanged;
    Ptr<WorldBossRank> userWorldBossRank;
    Ptr<Base_worldboss> baseWorldbossToday;
    std::vector<Ptr<Base_worldboss_award>> listBaseWorldbossAward;
    std::vector<Ptr<Base_worldboss>> listBaseWorldboss;
};
