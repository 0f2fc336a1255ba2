#pragma once

#include "battle/actors/targetcontroller.h"

/// Tests which objects a fighter sees, and whom it can attack.
namespace M::Battle::AIUtility {

/// A field of view. Angles are in degrees, from one edge of the view to the other.
struct View {
    Ref<Transform> from;
    // `offset`: position of the eye, in the space of `from`; `targetOffset`: the point to look at, in the target's space
    glm::vec3 offset { 0 }, targetOffset { 0 };
    float angle = 90, distance = 1000;
    // Targets within `bestAngle` are preferred. Among these, the one nearest to the middle of the view is chosen, unless another is closer
    // by more than `bestDistance`.
    float bestAngle = -1, bestDistance = 1;
    uint32_t sightLayers = 0; // layers whose objects block the sight; the target must be on one of them, too
    bool noSight = false; // true: nothing blocks the sight
};

/// Returns the mask of the layers with these names.
uint32_t LayersOf(const std::vector<std::string>& names);
/// Returns the target if it is in view, otherwise null.
Ref<GameObject> WithinSight(const View& view, const Ref<GameObject>& target);
/// Returns the best object in view on these layers, or null.
Ref<GameObject> WithinSight(const View& view, uint32_t objectLayers);
/// Returns the best fighter in view of the given types (friend, opponent …) as seen from the looker's side, or null. `seeCanAttack` skips
/// those who lie stunned on the ground.
Ref<GameObject> WithinSight(const View& view, const Ref<BaseClass::TagMark>& looker, BaseClass::GetTargetType type, bool seeCanAttack);
/// Adds all these fighters to a list, without duplicates.
void WithinSightList(std::vector<Ref<GameObject>>& to, const View& view, const Ref<BaseClass::TagMark>& looker,
    BaseClass::GetTargetType type, bool seeCanAttack);

/// Whether no other object on these layers stands between the two points. False also if the target itself is on none of the layers.
bool LineOfSight(const Transform& from, const glm::vec3& offset, GameObject& target, const glm::vec3& targetOffset, uint32_t layers);

/// Returns false for whoever lies stunned on the ground.
bool TargetCanAttack(const BaseClass::TagMark& mark);
/// Returns false if the first locked target of the controller, whose list mustn't be empty, lies stunned on the ground. A target that is
/// switched off counts as one that can be attacked.
bool TargetCanAttack(const BaseClass::TargetController& controller);

}
