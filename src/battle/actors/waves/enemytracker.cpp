/*
 * Links a fighter to its spawner, its spawn point and perhaps a leader. SetCharacter must come
 * before SetLeader, which measures the fighter's offset from the stored spawn point; the position
 * functions then work from the leader's current transform. Close and ReleasePoint both end the
 * link and call each other.
 */
#include "battle/actors/waves/enemytracker.h"

#include "battle/actors/waves/spawner.h"
#include "battle/fighter/character.h"

DESCRIBE(Tidewell::TidewellEnemyTracker, ReleasePoint)

namespace Tidewell {

void TidewellEnemyTracker::SetCharacter(Ref<TidewellScript> from, Ref<TidewellPointCheck> point)
{
    spawner = from;
    spawnPoint = point;
    isClose_ = false;
}

void TidewellEnemyTracker::SetLeader(Ref<M::Battle::Character> leader, const Ref<TidewellPointCheck>& point)
{
    LeaderChar = nullptr;
    LeaderPoint = nullptr;
    if (!leader || !point || !spawnPoint)
        return;
    LeaderChar = leader;
    // The offset is measured in the leader point's own axes, so it later turns with the leader.
    // With an unturned, unscaled point at (10, 0, 5) and this fighter's point at (12, 1, 5), it
    // becomes (2, 0, 0) once the height is dropped.
    RelativePos = glm::vec3(glm::inverse(point->transform->Matrix()) * glm::vec4(spawnPoint->transform->WorldPosition(), 1));
    RelativePos.y = 0;
    LeaderPoint = leader->object;
    if (spawnPoint->createFollowPoint) {
        LeaderPoint = world.Create(std::to_string(spawnPoint->pointIndex), leader->object);
        LeaderPoint->transform->WorldPosition(spawnPoint->transform->WorldPosition());
    }
}

glm::vec3 TidewellEnemyTracker::GetFollowPos() const
{
    return LeaderChar && !LeaderChar->IsDied() ? glm::vec3(LeaderChar->transform->Matrix() * glm::vec4(RelativePos, 1)) : glm::vec3(0);
}

glm::vec3 TidewellEnemyTracker::GetFollowLocalPos() const
{
    if (!LeaderChar || LeaderChar->IsDied())
        return glm::vec3(0);
    // Nine positions in one line with the leader, alternately to its right and left.
    const glm::mat4 leader = LeaderChar->transform->Matrix();
    const glm::vec3 own = transform->WorldPosition();
    glm::vec3 nearest(0);
    float least = std::numeric_limits<float>::max();
    for (int i = 0; i < 9; ++i) {
        // Gives x = -2, 2, -4, 4 and so on to -10, leaving out 0, where the leader stands.
        const glm::vec3 place { float(i % 2 ? 1 : -1) * float(i / 2 + 1) * 2, 0, 0 };
        const float distance = glm::distance(glm::vec3(leader * glm::vec4(place, 1)), own);
        if (distance < least) {
            least = distance;
            nearest = place;
        }
    }
    return nearest;
}

bool TidewellEnemyTracker::GetLeaderIsMove() const
{
    return LeaderChar && !LeaderChar->IsDied() && LeaderChar->currentSubState() == M::Enums::SubStates::MovingForward;
}

void TidewellEnemyTracker::Close()
{
    // The flag is set before ReleasePoint calls back into Close, so the spawner counts the loss
    // once.
    if (std::exchange(isClose_, true))
        return;
    if (spawner)
        spawner->IncreaseSpawnerSpawns(); // decreases the number of living fighters
    ReleasePoint();
    LeaderChar = nullptr;
}

void TidewellEnemyTracker::ReleasePoint()
{
    // spawnPoint is emptied first, so the ReleasePoint call inside Close finds nothing left to
    // free.
    if (const Ref<TidewellPointCheck> point = std::exchange(spawnPoint, nullptr)) {
        point->SetCanWeSpawn(true);
        Close();
    }
}

}
