#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

// Small parts that objects of the towns carry.

namespace Quorl2 {

/// Destroys its object when the figure's animation has played once.
class DelayAniDestroy : public Component {
private:
    void OnFrame() override;

    float share_ = 0; // of its clip
};

/// Shows its object's name, which is a warning, as long as a player's figure stands there:
/// `<Object position="-15,0,0"><PersonName text="No way through" color="coral"/><RestrictedAreaTip/></Object>`
class RestrictedAreaTip : public Component {
public:
    float radius = 3.6f;

private:
    void OnFrame() override;
};

namespace Walk {

/// Moves its object up and down, as water or air does: `<Quorl2.Walk.AirStay scale="0.1"/>`.
class AirStay : public Component {
public:
    float scale = 1; // how far each way, in metres

private:
    void OnStart() override { origin_ = transform->position; }
    void OnFrame() override;

    glm::vec3 origin_ { 0 };
    double sumtime_ = 0;
};

}

}

namespace Town {

/// Turns its object to the camera, such as a cat that watches whoever looks at it.
class ItemLookAtMainCamera : public Component {
public:
    static constexpr int Order = 1000; // after the camera

    bool lookAtCamera = true; // otherwise it looks the same way as the camera
    bool lockY = true; // it stays upright
    glm::vec3 rotationOffset { 0 }; // degrees; 0 shows its back

private:
    void OnAfterFrame() override;
};

}
