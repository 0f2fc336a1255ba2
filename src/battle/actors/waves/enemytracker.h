#pragma once

#include "battle/actors/waves/formation.h"

namespace M::Battle {
class Character;
}

namespace Tidewell {

class TidewellScript;

/// Stores the spawner, spawn point and leader of a fighter. When the fighter is gone, its spawn point becomes free again.
class TidewellEnemyTracker : public Component {
public:
    void SetCharacter(Ref<TidewellScript> spawner, Ref<TidewellPointCheck> point);
    /// Makes the fighter follow a leader who has appeared at `point`, at the distance that their spawn points have. Null means no
    /// leader.
    void SetLeader(Ref<M::Battle::Character> leader, const Ref<TidewellPointCheck>& point);
    /// The position beside the leader, in the world, that this fighter should keep; zero without a living leader.
    glm::vec3 GetFollowPos() const;
    /// The nearest of nine positions to the left and right of the leader, relative to the leader; zero without a living leader.
    glm::vec3 GetFollowLocalPos() const;
    bool GetLeaderIsMove() const;
    /// Makes the fighter's spawn point free again. From then on, the spawner no longer counts the fighter.
    void ReleasePoint();
    /// Called when the fighter is gone. Its spawner then counts one fighter less, and its spawn point becomes free.
    void Close();

    Ref<TidewellScript> spawner;
    Ref<TidewellPointCheck> spawnPoint;
    Ref<M::Battle::Character> LeaderChar;
    Ref<GameObject> LeaderPoint; // the object to follow: the leader, or a point attached to it
    glm::vec3 RelativePos { 0 };

private:
    void OnEnable() override { isClose_ = false; }
    void OnDisable() override { Close(); }

    bool isClose_ = false;
};

}
