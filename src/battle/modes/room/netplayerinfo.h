#pragma once

#include "platform/room/player.h"

namespace M::Battle {

class Player;

/// One hero of a player in a room battle.
struct NetPlayerRoleInfo {
    /// Null while the room knows no hero of that number.
    Ref<Player> player() const;

    int32_t viewId = 0;
    std::string characterName;

private:
    mutable Ref<Player> m_player;
};

/// Who a player in a room battle is, and how the battle went for them. Every machine has a record of each; in the end the master's counters
/// replace the others.
struct NetPlayerInfo {
    /// The counters, as the master sends them. `Hurt` is a float, the others are integers.
    enum class ValueType : int32_t { TakeTimes, KillTimes, HelpTimes, MaxComboTimes, Hurt, DiedTimes, SkillScore };

    /// Null when the player has no such hero.
    Ref<Player> GetPlayer(int32_t viewId) const;
    /// "SS", "S", "A", "B" or "C".
    std::string skillScoreStr() const;
    void Set(ValueType type, const room::Value& value);

    int32_t actorNumber = 0, UID = 0;
    std::string playerName;
    std::vector<std::string> heroName, heroURL; // the models, which also name the pictures of their faces
    int32_t m_camp = -1, m_station = -1;
    int32_t takeTimes = 0, killTimes = 0, helpTimes = 0, diedTimes = 0, maxComboTimes = 0;
    float hurt = 0; // dealt to others
    int32_t skillScore = 0;
    std::vector<Ptr<NetPlayerRoleInfo>> roles;

    Ptr<room::Player> player; // null once they have left
};

}
