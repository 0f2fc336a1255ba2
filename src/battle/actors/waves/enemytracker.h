#pragma once

#include "battle/actors/waves/formation.h"

namespace M::Battle {
class Character;
}

namespace Tidewell {

class TidewellScript;

/// Remembers where a fighter came from, frees its place when it goes, and knows whom it follows.
class TidewellEnemyTracker : public Component {
public:
    void SetCharacter(Ref<TidewellScript> spawner, Ref<TidewellPointCheck> point);
    /// Sets the fighter that this one follows, and that one's spawn point. Null follows nobody.
    void SetLeader(Ref<M::Battle::Character> leader, const Ref<TidewellPointCheck>& point);
    /// The place that it keeps beside its leader; zero without one.
    glm::vec3 GetFollowPos() const;
    /// The nearest of the places in a row that a leader offers, seen from the leader.
    glm::vec3 GetFollowLocalPos() const;
    bool GetLeaderIsMove() const;
    void ReleasePoint();
    void Close();

    Ref<TidewellScript> spawner;
    Ref<TidewellPointCheck> spawnPoint;
    Ref<M::Battle::Character> LeaderChar;
    Ref<GameObject> LeaderPoint; // what it follows
    glm::vec3 RelativePos { 0 };

private:
    void OnEnable() override { isClose_ = false; }
    void OnDisable() override { Close(); }

    bool isClose_ = false;
};

}
