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

/// Shows the player the way to the enemies: an arrow round the middle of the screen while none is near, a ring below the hero with a
/// small arrow for each of several enemies further away, and a ring below the enemy that the hero has locked.
class ArrowController : public BaseISingleton<ArrowController> {
public:
    /// Guides this fighter; without one, the hero that the player steers.
    void SetCharacter(const Ref<Character>& character);
    void HideAll();

    static constexpr float FindInterval = 0.1f; // seconds between two looks round
    static constexpr float GuideRadius = 5; // an enemy so near needs no arrow
    static constexpr size_t MaxArrow = 5; // for single enemies
    static constexpr int32_t Order = 1500; // after the camera

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnAfterFrame() override;
    void OnPlayerChanged(const Message& message);
    void OnFightEnd() { HideAll(); }

    /// The arrow at the hero's feet that points to one enemy.
    struct ArrowItem {
        Ref<BaseClass::StageObject> target;
        Ref<GameObject> arrow;
    };
    using Enemies = std::vector<Ref<BaseClass::StageObject>>;

    void FollowHero();
    void CheckGuide();
    void CheckLock();
    /// Gives the nearest of these enemies an arrow each, and takes it from all others.
    void ShowArrows(Enemies enemies);
    void TurnArrows();
    void RemoveArrows(const std::function<bool(const ArrowItem&)>& which);
    void GuideTo(const glm::vec3& goal);
    /// Points the arrow at the place where the next enemies come. Returns false if there is none.
    bool GuideToSpawner(bool onlyStarted);
    bool GuideTo(const Tidewell::TidewellScript& spawner);
    void PointArrow() const;

    Ref<Character> mainCharacter_;
    Ref<BaseClass::StageObject> lockTarget_;
    Ref<GameObject> guideMark_, lockMark_;
    std::vector<ArrowItem> arrows_;
    glm::vec3 guideTargetPos_ { 0 };
    float guideHeight_ = 0, lockHeight_ = 0; // where they last stood on the ground
    float sinceLook_ = 0;
    bool isRunning_ = false;
};

}

}
