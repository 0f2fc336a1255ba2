#pragma once

#include "platform/ease.h"

#include <glm/vec3.hpp>

namespace M::Common {

/// Easing functions for camera moves. Stored settings contain the numbers of the types.
class CustomEasetween {
public:
    enum class EaseType : int32_t {
        easeInQuad,
        easeOutQuad,
        easeInOutQuad,
        easeInCubic,
        easeOutCubic,
        easeInOutCubic,
        easeInQuart,
        easeOutQuart,
        easeInOutQuart,
        easeInQuint,
        easeOutQuint,
        easeInOutQuint,
        easeInSine,
        easeOutSine,
        easeInOutSine,
        easeInExpo,
        easeOutExpo,
        easeInOutExpo,
        easeInCirc,
        easeOutCirc,
        easeInOutCirc,
        linear,
        spring,
        easeInBounce,
        easeOutBounce,
        easeInOutBounce,
        easeInBack,
        easeOutBack,
        easeInOutBack,
        easeInElastic,
        easeOutElastic,
        easeInOutElastic,
        punch
    };

    /// Makes `easeType` the type that `ease` uses. `punch` is ignored, because it returns to its start.
    void GetEasingFunction();
    float ease(float start, float end, float value) const { return Eased(used_, start, end, value); }

    /// Returns the number between `start` and `end` for a share of the time, from 0 to 1.
    static float Eased(EaseType type, float start, float end, float value);
    /// Interpolates between angles in degrees by the shorter way: from 350 to 10 it passes 360.
    static float clerp(float start, float end, float value);
    /// Returns the angles `to`, changed by whole turns so that they are reached from `from` by the shorter way.
    static glm::vec3 ClerpEulerAngles(const glm::vec3& from, const glm::vec3& to);
    /// Swings around 0, less and less.
    static float punch(float amplitude, float value);

    EaseType easeType = EaseType::linear;
    float runningTime = 0, percentage = 0, duration = 0;

private:
    EaseType used_ = EaseType::linear;
};

}
