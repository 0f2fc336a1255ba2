#pragma once

#include "platform/component.h"

namespace M::Battle::Cameras {

/// Computes the field of view in which a target has a suitable size, whatever its real size and distance are.
class TargetFieldOfView : public Component {
public:
    /// Sets the target, and measures its size.
    void SetTarget(const Ref<Transform>& target);
    /// Updates `fieldOfView` for the target's current position.
    void FollowTarget();

    float m_ZoomAmountMultiplier = 2; // with 2, the target fills the picture
    float fieldOfView = 60; // in degrees

private:
    void OnDisable() override { target_ = nullptr; }

    Ref<Transform> target_;
    float boundSize_ = 0; // half of the target's longest side
};

}
