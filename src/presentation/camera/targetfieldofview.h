#pragma once

#include "platform/component.h"

namespace M::Battle::Cameras {

/// Tells which field of view shows a target at a fitting size, however large the target is and wherever the camera's rig stands.
class TargetFieldOfView : public Component {
public:
    void SetTarget(const Ref<Transform>& target);
    /// Fits `fieldOfView` to where the target is now.
    void FollowTarget();

    float m_ZoomAmountMultiplier = 2; // 2 lets the target fill the picture
    float fieldOfView = 60; // in degrees

private:
    void OnDisable() override { target_ = nullptr; }

    Ref<Transform> target_;
    float boundSize_ = 0; // half of its longest side
};

}
