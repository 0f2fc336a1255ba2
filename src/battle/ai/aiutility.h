#pragma once

#include "battle/actors/targetcontroller.h"

/// What a fighter sees, and whom it may strike.
namespace M::Battle::AIUtility {

/// From where somebody looks, and how far. Angles are whole widths of view, in degrees.
struct View {
    Ref<Transform> from;
    glm::vec3 offset { 0 }, targetOffset { 0 }; // of the eye, and of the point that it looks for, each in its own object
    float angle = 90, distance = 1000;
    float bestAngle = -1, bestDistance = 1; // what is in the middle of the view, or so much nearer, is preferred
    uint32_t sightLayers = 0; // what is on them can hide a target, or show it
    bool noSight = false; // nothing hides anybody
};

/// Returns the mask of the layers with these names.
uint32_t LayersOf(const std::vector<std::string>& names);
/// That object, if it is in view.
Ref<GameObject> WithinSight(const View& view, const Ref<GameObject>& target);
/// The best one on these layers.
Ref<GameObject> WithinSight(const View& view, uint32_t objectLayers);
/// The best fighter of those kinds, as the looker's side sees them.
Ref<GameObject> WithinSight(const View& view, const Ref<BaseClass::TagMark>& looker, BaseClass::GetTargetType type, bool seeCanAttack);
/// Adds all of them, once each.
void WithinSightList(std::vector<Ref<GameObject>>& to, const View& view, const Ref<BaseClass::TagMark>& looker,
    BaseClass::GetTargetType type, bool seeCanAttack);

/// Nothing else stands between them. False also when the target itself is on none of the layers.
bool LineOfSight(const Transform& from, const glm::vec3& offset, GameObject& target, const glm::vec3& targetOffset, uint32_t layers);

/// Returns false for whoever lies stunned on the ground.
bool TargetCanAttack(const BaseClass::TagMark& mark);
/// The same for the controller's first lock target, which it must have.
bool TargetCanAttack(const BaseClass::TargetController& controller);

}
