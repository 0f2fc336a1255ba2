#pragma once

#include "platform/vectors.h"

/// Rotations given as pitch, yaw and roll in degrees, and functions that move a value to a goal with limited speed.
namespace M::Battle::Cameras {

/// Returns the rotation with this pitch, yaw and roll.
inline glm::quat Rotation(const glm::vec3& angles)
{
    return vectors::Turned(angles.y) * glm::angleAxis(glm::radians(angles.x), glm::vec3(1, 0, 0))
        * glm::angleAxis(glm::radians(angles.z), vectors::forward);
}

/// Returns pitch, yaw and roll of a rotation.
inline glm::vec3 Angles(const glm::quat& rotation)
{
    const glm::vec3 ahead = rotation * vectors::forward;
    const glm::quat roll = glm::inverse(vectors::Look(ahead)) * rotation;
    return { glm::degrees(std::asin(glm::clamp(-ahead.y, -1.f, 1.f))), vectors::Yaw(ahead), glm::degrees(2 * std::atan2(roll.z, roll.w)) };
}

inline float Length(float value) { return std::abs(value); }
inline float Length(const glm::vec3& value) { return glm::length(value); }

/// Like vectors::Smooth, but with the maximum speed `most`, and without going past the goal.
template <class T> T SmoothDamp(const T& from, const T& goal, T& velocity, float time, float most, float seconds)
{
    if (seconds <= 0)
        return from;
    const T way = goal - from;
    const float length = Length(way), limit = most * std::max(0.0001f, time);
    const T there = vectors::Smooth<T>(from, length > limit ? from + way * (limit / length) : goal, velocity, time, seconds);
    if (glm::dot(way, there - goal) <= 0)
        return there;
    velocity = T(0);
    return goal;
}

/// The same for an angle, which turns in the shorter direction.
inline float SmoothDampAngle(float from, float goal, float& velocity, float time, float most, float seconds)
{
    return SmoothDamp(from, from + vectors::Difference(from, goal), velocity, time, most, seconds);
}

/// Moves a value towards its goal, by at most `most`.
template <class T> T MoveTowards(const T& from, const T& goal, float most)
{
    const float length = Length(goal - from);
    return length <= most ? goal : from + (goal - from) * (most / length);
}

}
