#include "battle/ai/siegecontroller.h"

#include "battle/fighter/character.h"
#include "platform/vectors.h"
#include "platform/world.h"

DESCRIBE(M::Battle::SiegeController, m_MaxPoint, m_MaxNum, m_FarMaxNum, m_Radius, m_DeltaChance, m_BodyRadius)

using glm::vec3;

namespace M::Battle {

namespace {

float Squared(const vec3& way) { return glm::dot(way, way); }

}

void SiegeController::Surround(const Character& fighter, int32_t max)
{
    if (Of(fighter.object))
        return;
    const Ref<SiegeController> ring = fighter.world.Create("Siege", fighter.object)->Add<SiegeController>();
    if (max > 0)
        ring->m_MaxNum = max;
}

Ref<SiegeController> SiegeController::Of(const Ref<GameObject>& fighter)
{
    const Ref<GameObject> ring = fighter ? fighter->transform->Find("Siege") : nullptr;
    return ring ? ring->Find<SiegeController>() : nullptr;
}

/// Creates the places for attackers, evenly around the fighter.
void SiegeController::OnStart()
{
    for (int32_t i = 0; i < m_MaxPoint; ++i) {
        const Ref<GameObject> place = world.Create("p" + std::to_string(i), object);
        place->transform->position = vectors::Turned(float(i) * 360 / float(m_MaxPoint)) * vectors::forward * m_Radius;
        pointList_.push_back({ place });
    }
}

/// Undoes the fighter's rotation, so that the places don't turn with it.
void SiegeController::OnStep()
{
    if (const Ref<GameObject> fighter = transform->Parent())
        transform->rotation = glm::inverse(fighter->transform->rotation);
}

/// Removes all attackers, so that the list is empty when the fighter appears in the scene again.
void SiegeController::OnDisable()
{
    for (Point& point : pointList_)
        point.attacker = nullptr;
    enemyList_.clear();
    farEnemyList_.clear();
}

float SiegeController::SquaredDistance(const Character& attacker) const
{
    return Squared(attacker.transform->WorldPosition() - transform->WorldPosition());
}

/// Whether the attacker's place belongs to this fighter, not to another one.
bool SiegeController::IsHeldBy(const Ref<Character>& attacker) const
{
    const int32_t at = attacker->SiegePoint;
    return at >= 0 && size_t(at) < pointList_.size() && pointList_[size_t(at)].attacker == attacker;
}

/// Frees the place that the attacker has around this fighter.
void SiegeController::Release(const Ref<Character>& attacker)
{
    if (IsHeldBy(attacker))
        pointList_[size_t(attacker->SiegePoint)].attacker = nullptr;
}

/// Removes dead attackers from the list, from its end, until one living attacker who is farther away than the newcomer has lost its place.
void SiegeController::MakeRoom(const Character& newcomer)
{
    const float distance = SquaredDistance(newcomer);
    for (size_t i = enemyList_.size(); i-- > 0;) {
        const Ref<Character> other = enemyList_[i];
        const bool isDead = !other || other->IsDied();
        if (!isDead && (SquaredDistance(*other) <= distance || !IsHeldBy(other)))
            continue;
        if (other)
            Release(other);
        enemyList_.erase(enemyList_.begin() + ptrdiff_t(i));
        if (!isDead)
            break;
    }
}

/// Chooses a random free place that the attacker can reach without crossing the fighter. The farthest one is tried first. Returns -1 if
/// there is none.
int32_t SiegeController::Choose(const Character& attacker) const
{
    struct Candidate {
        float distance;
        int32_t index;
    };
    std::vector<Candidate> candidates;
    const vec3 own = attacker.transform->WorldPosition(), toCentre = transform->WorldPosition() - own;
    for (size_t i = 0; i < pointList_.size(); ++i) {
        if (pointList_[i].attacker)
            continue;
        const vec3 toPlace = pointList_[i].place->transform->WorldPosition() - own;
        const float sine = glm::length(glm::cross(vectors::Direction(toPlace), vectors::Direction(toCentre)));
        // The distance to the centre is squared in the second test, too, so that places behind the fighter are easier to reach from afar.
        if (Squared(toPlace) < Squared(toCentre) || Squared(toCentre) * sine > m_BodyRadius)
            candidates.push_back({ Squared(toPlace), int32_t(i) });
    }
    if (candidates.empty())
        return -1;
    const int32_t nearest = std::ranges::min_element(candidates, {}, &Candidate::distance)->index;
    std::ranges::stable_sort(candidates, std::ranges::greater(), &Candidate::distance);
    float rest = 1, drawn = world.random.Share();
    for (size_t i = 0; i < candidates.size(); ++i) {
        const bool isLast = i > 0 && i + 1 == candidates.size();
        const float chance = isLast ? rest : rest * m_DeltaChance;
        if (drawn <= chance)
            return candidates[i].index;
        drawn -= chance;
        rest -= chance;
    }
    return nearest;
}

Ref<GameObject> SiegeController::PlaceOf(const Ref<Character>& attacker) const
{
    const auto held = std::ranges::find(pointList_, attacker, &Point::attacker);
    return held == pointList_.end() ? nullptr : held->place;
}

Ref<GameObject> SiegeController::Add(const Ref<Character>& attacker, float attackDis)
{
    if (!attacker || !object->ActiveInScene() || std::ranges::find(enemyList_, attacker) != enemyList_.end())
        return nullptr;
    if (int32_t(enemyList_.size()) >= m_MaxNum)
        MakeRoom(*attacker);
    const int32_t chosen = int32_t(enemyList_.size()) < m_MaxNum ? Choose(*attacker) : -1;
    if (chosen < 0)
        return nullptr;
    Point& point = pointList_[size_t(chosen)];
    const vec3 centre = transform->WorldPosition();
    point.place->transform->WorldPosition(centre + vectors::Direction(point.place->transform->WorldPosition() - centre) * attackDis);
    point.attacker = attacker;
    attacker->SiegePoint = chosen;
    enemyList_.push_back(attacker);
    return point.place;
}

bool SiegeController::AddFar(const Ref<Character>& attacker)
{
    if (!attacker || !object->ActiveInScene() || std::ranges::find(farEnemyList_, attacker) != farEnemyList_.end())
        return false;
    if (int32_t(farEnemyList_.size()) < m_FarMaxNum) {
        farEnemyList_.push_back(attacker);
        return true;
    }
    const float distance = SquaredDistance(*attacker);
    for (size_t i = farEnemyList_.size(); i-- > 0;) {
        const Ref<Character> other = farEnemyList_[i];
        const bool isDead = !other || other->IsDied();
        if (!isDead && SquaredDistance(*other) <= distance)
            continue;
        farEnemyList_.erase(farEnemyList_.begin() + ptrdiff_t(i));
        if (isDead)
            continue;
        farEnemyList_.push_back(attacker);
        return true;
    }
    return false;
}

}
