#pragma once

#include "platform/gameobject.h"

namespace M::Battle {

class Character;

/// Assigns places around a fighter to its attackers, so that they don't crowd on one side. The number of attackers near the fighter is
/// limited, and so is the number of those who wait farther out. The component belongs to a child object that doesn't turn with the fighter.
class SiegeController : public Component {
public:
    using Fighters = std::vector<Ref<Character>>;

    /// Adds this component to a fighter, unless it has one already. `max` limits the number of attackers; 0 means the default.
    static void Surround(const Character& fighter, int32_t max = 0);
    /// Returns the component of a fighter, or null if it has none.
    static Ref<SiegeController> Of(const Ref<GameObject>& fighter);

    /// Assigns a free place at the given distance from the fighter, or returns null. If all are taken, an attacker who is farther away than
    /// the new one loses its place.
    Ref<GameObject> Add(const Ref<Character>& attacker, float attackDis);
    /// Adds an attacker to those who wait farther out. If there are too many already, it replaces one that is farther away than itself.
    /// Returns whether it was added.
    bool AddFar(const Ref<Character>& attacker);
    /// The place that the attacker already has, or null.
    Ref<GameObject> PlaceOf(const Ref<Character>& attacker) const;

    const Fighters& List(bool isFar) const { return isFar ? farEnemyList_ : enemyList_; }

    int32_t m_MaxPoint = 8;
    int32_t m_MaxNum = 8, m_FarMaxNum = 8;
    float m_Radius = 1;
    // free places are tried from the farthest to the nearest, each with this probability; the last one gets the rest
    float m_DeltaChance = 0.25f;
    float m_BodyRadius = 0.5f; // radius of the fighter in the middle, which attackers can't cross

private:
    struct Point {
        Ref<GameObject> place;
        Ref<Character> attacker;
    };

    void OnStart() override;
    void OnStep() override;
    void OnDisable() override;

    float SquaredDistance(const Character& attacker) const;
    bool IsHeldBy(const Ref<Character>& attacker) const;
    void Release(const Ref<Character>& attacker);
    void MakeRoom(const Character& newcomer);
    int32_t Choose(const Character& attacker) const;

    std::vector<Point> pointList_;
    Fighters enemyList_, farEnemyList_;
};

}
