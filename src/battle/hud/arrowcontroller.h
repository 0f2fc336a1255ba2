#pragma once

#include "core/managers.h"
#include "core/messagebus.h"

#include <glm/vec3.hpp>

namespace Tidewell {
class TidewellScript;
}

namespace M {

namespace BaseClass {
class StageObject;
}

namespace Battle {

class Character;

/// Shows the player where the enemies are: an arrow around the middle of the screen while none is near, a small arrow below the hero for
/// each of several enemies, and a ring below the enemy whom the hero has locked.
class ArrowController : public BaseISingleton<ArrowController> {
public:
    /// Sets the fighter whom the arrows surround. Null stands for the player's hero.
    void SetCharacter(const Ref<Character>& character);
    /// Hides all arrows and marks, and stops searching for enemies.
    void HideAll();

    static constexpr float FindInterval = 0.1f; // seconds between two searches for enemies
    static constexpr float GuideRadius = 5; // metres; closer enemies need no arrow
    static constexpr size_t MaxArrow = 5; // maximum number of small arrows
    static constexpr int32_t Order = 1500; // runs after the camera

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnAfterFrame() override;
    void OnPlayerChanged(const Message& message);
    void OnFightEnd() { HideAll(); }

    /// A small arrow at the hero's feet that points to one enemy.
    struct ArrowItem {
        Ref<BaseClass::StageObject> target;
        Ref<GameObject> arrow;
    };
    using Enemies = std::vector<Ref<BaseClass::StageObject>>;

    void FollowHero();
    void CheckGuide();
    void CheckLock();
    /// Shows a small arrow for each of the nearest enemies outside `GuideRadius`, and removes those of all others. A single enemy gets
    /// none.
    void ShowArrows(Enemies enemies);
    void TurnArrows();
    void RemoveArrows(const std::function<bool(const ArrowItem&)>& which);
    void GuideTo(const glm::vec3& goal);
    /// Guides to the first wave that isn't over. Returns false if there is none or no way to it.
    bool GuideToSpawner(bool onlyStarted);
    bool GuideTo(const Tidewell::TidewellScript& spawner);
    void PointArrow() const;

    Ref<Character> mainCharacter_;
    Ref<BaseClass::StageObject> lockTarget_;
    Ref<GameObject> guideMark_, lockMark_;
    std::vector<ArrowItem> arrows_;
    glm::vec3 guideTargetPos_ { 0 };
    float guideHeight_ = 0, lockHeight_ = 0; // height of the ground where the hero and the locked enemy stood last
    float sinceLook_ = 0;
    bool isRunning_ = false;
};

}

}
