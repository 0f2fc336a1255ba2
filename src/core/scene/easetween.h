#pragma once

#include "platform/ease.h"

#include <glm/vec3.hpp>

namespace M::Common {

/// How camera moves run. The numbers are those of stored settings.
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

    /// Makes `easeType` the one in use; `punch`, which comes back, can't lead anywhere and changes nothing.
    void GetEasingFunction();
    float ease(float start, float end, float value) const { return Eased(used_, start, end, value); }

    static float Eased(EaseType type, float start, float end, float value);
    /// Angles in degrees, the short way round: from 350 to 10 it passes 360.
    static float clerp(float start, float end, float value);
    static glm::vec3 ClerpEulerAngles(const glm::vec3& from, const glm::vec3& to);
    /// There and back again, weaker each time.
    static float punch(float amplitude, float value);

    EaseType easeType = EaseType::linear;
    float runningTime = 0, percentage = 0, duration = 0;

private:
    EaseType used_ = EaseType::linear;
};

}
