#pragma once

#include "platform/room/player.h"

namespace M::Battle {

class Player;

/// One hero of a player in a room battle.
struct NetPlayerRoleInfo {
    /// The hero with `viewId`, or null if it doesn't exist yet.
    Ref<Player> player() const;

    int32_t viewId = 0;
    std::string characterName;

private:
    mutable Ref<Player> m_player;
};

/// The record of a player in a room battle, with the player's statistics. Every machine has one for each player. At the end, the master's
/// counters replace those of the others.
struct NetPlayerInfo {
    /// The statistics that the master sends. `Hurt` is a float, the others are integers.
    enum class ValueType : int32_t { TakeTimes, KillTimes, HelpTimes, MaxComboTimes, Hurt, DiedTimes, SkillScore };

    /// The player's hero with this view id, or null.
    Ref<Player> GetPlayer(int32_t viewId) const;
    /// The grade for `skillScore`: "SS", "S", "A", "B" or "C".
    std::string skillScoreStr() const;
    void Set(ValueType type, const room::Value& value);

    int32_t actorNumber = 0, UID = 0;
    std::string playerName;
    std::vector<std::string> heroName, heroURL; // heroURL: names of the models, which are also those of the portraits
    int32_t m_camp = -1, m_station = -1;
    /// `takeTimes` isn't counted; the scoreboard shows `diedTimes` in its place.
    int32_t takeTimes = 0, killTimes = 0, helpTimes = 0, diedTimes = 0, maxComboTimes = 0;
    float hurt = 0; // damage dealt to others
    int32_t skillScore = 0;
    std::vector<Ptr<NetPlayerRoleInfo>> roles;

    Ptr<room::Player> player; // null after the player has left the room
};

}
