#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

/// Directions and turns, as cameras and fighters need them. Up is y, and what isn't turned looks along z. Angles are degrees.
namespace vectors {

constexpr glm::vec3 up { 0, 1, 0 }, forward { 0, 0, 1 };
constexpr float nothing = 1e-6f;

/// Returns the horizontal part of a vector.
inline glm::vec3 Flat(const glm::vec3& way) { return { way.x, 0, way.z }; }

/// Returns the vector with length 1, or 0 if it has no length.
inline glm::vec3 Direction(const glm::vec3& way)
{
    const float length = glm::length(way);
    return length > nothing ? way / length : glm::vec3(0);
}

/// Returns the compass direction of a vector in degrees: 0 along z, 90 along x.
inline float Yaw(const glm::vec3& way) { return glm::degrees(std::atan2(way.x, way.z)); }
inline float Yaw(const glm::quat& rotation) { return Yaw(rotation * forward); }
/// Returns a rotation about the vertical axis.
inline glm::quat Turned(float yaw) { return glm::angleAxis(glm::radians(yaw), up); }
/// Returns the rotation of something upright that looks along `way`. If `way` has no horizontal part, it isn't rotated.
inline glm::quat Upright(const glm::vec3& way) { return glm::length(Flat(way)) > nothing ? Turned(Yaw(way)) : glm::quat(1, 0, 0, 0); }

/// Returns the rotation of something that looks along `way`, also up or down.
inline glm::quat Look(const glm::vec3& way)
{
    const glm::vec3 ahead = Direction(way);
    const float pitch = std::asin(glm::clamp(-ahead.y, -1.f, 1.f));
    return Upright(way) * glm::angleAxis(pitch, glm::vec3(1, 0, 0));
}

/// Returns the shortest turn between two angles, from -180 to 180 degrees.
inline float Difference(float from, float to) { return std::remainder(to - from, 360.f); }
/// Turns an angle towards another one, by `most` degrees at the most.
inline float Towards(float from, float to, float most) { return from + glm::clamp(Difference(from, to), -most, most); }

/// Rotates `from` towards `to`, by `most` degrees at the most.
inline glm::quat Towards(const glm::quat& from, const glm::quat& to, float most)
{
    const float angle = glm::degrees(2 * std::acos(glm::min(1.f, std::abs(glm::dot(from, to)))));
    return angle <= most ? to : glm::slerp(from, to, most / angle);
}

/// Moves a value towards its goal like a damped spring, without overshooting. It takes about `time` seconds. The caller stores `velocity`
/// between the calls.
template <class T>
T Smooth(const T& from, const T& goal, T& velocity, float time, float seconds)
{
    const float rate = 2 / glm::max(0.0001f, time), x = rate * seconds;
    const float left = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const T way = from - goal, next = (velocity + way * rate) * seconds;
    velocity = (velocity - next * rate) * left;
    const T there = goal + (way + next) * left;
    return there;
}

}
