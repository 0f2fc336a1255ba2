#include "core/scene/easetween.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace M::Common {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

/// Overshoots the end, and swings back to it.
float Spring(float t)
{
    t = std::clamp(t, 0.f, 1.f);
    return (std::sin(t * pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
}

}

void CustomEasetween::GetEasingFunction()
{
    if (easeType != EaseType::punch) // which returns to its start, and so leads nowhere
        used_ = easeType;
}

float CustomEasetween::Eased(EaseType type, float start, float end, float value)
{
    // The types are numbered in groups of three: in, out, and both. `linear` and `spring` stand between them and belong to no group.
    static constexpr std::array families { Ease::QuadIn, Ease::CubicIn, Ease::QuartIn, Ease::QuintIn, Ease::SineIn, Ease::ExpoIn,
        Ease::CircIn, Ease::BounceIn, Ease::BackIn, Ease::ElasticIn };
    const auto number = static_cast<size_t>(type);
    const size_t place = type > EaseType::spring ? number - 2 : number;
    const float share = type == EaseType::spring                   ? Spring(value)
        : type == EaseType::linear || place / 3 >= families.size() ? std::clamp(value, 0.f, 1.f)
                                                                   : ::Eased(Ease(int(families[place / 3]) + int(place % 3)), value);
    return start + (end - start) * share;
}

float CustomEasetween::clerp(float start, float end, float value)
{
    const float way = end - start;
    return start + (way < -180 ? way + 360 : way > 180 ? way - 360 : way) * value;
}

glm::vec3 CustomEasetween::ClerpEulerAngles(const glm::vec3& from, const glm::vec3& to)
{
    return { clerp(from.x, to.x, 1), clerp(from.y, to.y, 1), clerp(from.z, to.z, 1) };
}

float CustomEasetween::punch(float amplitude, float value)
{
    return value == 0 || value == 1 ? 0 : amplitude * std::exp2(-10 * value) * std::sin(value * 2 * pi / 0.3f);
}

}
