#pragma once

#include "platform/gameobject.h"

namespace M::Battle {

class Character;

/// The places around a fighter from which others attack it, so that they don't crowd on one side. Only so many may stand near, and so
/// many more may wait farther out. It stands on an object of its own and follows the fighter until
/// that one is gone.
class SiegeController : public Component {
public:
    using Fighters = std::vector<Ref<Character>>;

    void SetTarget(Ref<Transform> target) { target_ = target; }
    /// A free place at that distance from the fighter, or null. Whoever is nearer takes the place of the one who is farthest off.
    Ref<GameObject> Add(const Ref<Character>& attacker, float attackDis);
    bool AddFar(const Ref<Character>& attacker);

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

    void Init();
    float SquaredDistance(const Character& attacker) const;
    bool IsHeldBy(const Ref<Character>& attacker) const;
    void Release(const Ref<Character>& attacker);
    void MakeRoom(const Character& newcomer);
    int32_t Choose(const Character& attacker) const;

    std::vector<Point> pointList_;
    Fighters enemyList_, farEnemyList_;
    Ref<Transform> target_;
    bool m_Run = false; // the fighter is in the scene
};

}
