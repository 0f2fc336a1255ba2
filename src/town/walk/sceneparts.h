#pragma once

#include "platform/component.h"
#include "platform/transform.h"

#include <glm/vec3.hpp>

// Small components for objects of the towns.

namespace Quorl2 {

/// Destroys its object when the animation has played once.
class DelayAniDestroy : public Component {
private:
    void OnFrame() override;

    float share_ = 0; // the position in the clip at the last frame, from 0 to 1
};

/// Shows the object's name, which is a warning, while a player's character stands near it: `<Object position="-15,0,0"><PersonName text="No
/// way through" color="coral"/><RestrictedAreaTip/></Object>`
class RestrictedAreaTip : public Component {
public:
    float radius = 3.6f;

private:
    void OnFrame() override;
};

namespace Walk {

/// Moves its object up and down, as if it floated in water or air: `<Quorl2.Walk.AirStay scale="0.1"/>`.
class AirStay : public Component {
public:
    float scale = 1; // how far it moves in each direction, in metres

private:
    void OnStart() override { origin_ = transform->position; }
    void OnFrame() override;

    glm::vec3 origin_ { 0 };
    double sumtime_ = 0;
};

}

}

namespace Town {

/// Turns its object to the camera, for example a cat that watches the player.
class ItemLookAtMainCamera : public Component {
public:
    static constexpr int Order = 1000; // runs after the camera has moved

    bool lookAtCamera = true; // If false, the object faces the same direction as the camera.
    bool lockY = true; // If true, the object stays upright.
    glm::vec3 rotationOffset { 0 }; // in degrees; with 0, the camera sees the object's back

private:
    void OnAfterFrame() override;
};

}
