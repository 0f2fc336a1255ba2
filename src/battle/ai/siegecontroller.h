#pragma once

#include "platform/gameobject.h"

namespace M::Battle {

class Character;

/// The places around a fighter from which others attack it, so that they don't crowd on one side. Only so many may stand near, and so
/// many more may wait farther out. It stands on an object of its own below the fighter, and doesn't turn with it.
class SiegeController : public Component {
public:
    using Fighters = std::vector<Ref<Character>>;

    /// Adds a ring of `max` places to a fighter that has none yet; 0 means the usual number.
    static void Surround(const Character& fighter, int32_t max = 0);
    /// Null for a fighter whom nobody besieges.
    static Ref<SiegeController> Of(const Ref<GameObject>& fighter);

    /// A free place at that distance from the fighter, or null. If all are taken, a nearer attacker takes the place of one that stands
    /// farther off.
    Ref<GameObject> Add(const Ref<Character>& attacker, float attackDis);
    bool AddFar(const Ref<Character>& attacker);
    /// The place that it holds already, or null.
    Ref<GameObject> PlaceOf(const Ref<Character>& attacker) const;

    const Fighters& List(bool isFar) const { return isFar ? farEnemyList_ : enemyList_; }

    int32_t m_MaxPoint = 8;
    int32_t m_MaxNum = 8, m_FarMaxNum = 8;
    float m_Radius = 1;
    float m_DeltaChance = 0.25f; // how much places behind the fighter are preferred
    float m_BodyRadius = 0.5f; // of the fighter, whom nobody runs through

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
