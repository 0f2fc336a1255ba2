#include "boot/role/perspective.h"

#include "platform/device/acceleration.h"
#include "platform/stage/set.h"
#include "platform/world.h"

DESCRIBE(Perspective, isInput, basePosX, basePosY, rangePosX, rangePosY, rangeRotX, rangeRotY)

namespace {

/// Returns the position of a value in a range, from 0 to 1. The value is rounded to hundredths, because otherwise the noise of the sensor
/// would be visible.
float Share(float value, glm::vec2 range)
{
    const float low = std::min(range.x, range.y), high = std::max(range.x, range.y);
    return std::clamp((std::round(value * 100) / 100 - low) / (high - low), 0.f, 1.f);
}

}

float ShakeNot::Update(float wanted, float seconds, const Times& times)
{
    if (std::exchange(isNew_, false))
        cur_ = target_ = wanted;
    if (wanted != target_) {
        target_ = wanted;
        speed_ = std::abs(target_ - cur_) / (std::abs(target_ - cur_) > times.dis ? times.timeShort : times.timeLong);
    }
    const float before = cur_;
    cur_ += std::clamp(target_ - cur_, -speed_ * seconds, speed_ * seconds);
    return before;
}

void Perspective::OnStart()
{
    originalPosition = transform->position;
    originalRotation = transform->rotation;
    if (const auto eye = object->Find<stage::Eye>())
        originalTarget_ = eye->target;
}

/// Sets position and rotation of the object. If it is a camera, the point at which it looks turns with it.
void Perspective::Pose(const glm::vec3& position, const glm::quat& rotation)
{
    transform->position = position;
    transform->rotation = rotation;
    if (const auto eye = object->Find<stage::Eye>())
        eye->target = originalPosition + rotation * glm::inverse(originalRotation) * (originalTarget_ - originalPosition);
}

/// Moves and turns the picture when the player tilts the device.
void Perspective::OnFrame()
{
    if (isInput)
        acceleration = device::Acceleration();
    if (acceleration == glm::vec3(0))
        return;
    const float x = shakeNotX.Update(Share(acceleration.x, basePosX), world.clock.Delta(), smoothing);
    const float y = shakeNotY.Update(Share(acceleration.y, basePosY), world.clock.Delta(), smoothing);
    const glm::vec3 turn(glm::mix(rangeRotX.x, rangeRotX.y, y), glm::mix(rangeRotY.x, rangeRotY.y, x), 0);
    Pose(originalPosition + glm::vec3(glm::mix(rangePosX.x, rangePosX.y, x), glm::mix(rangePosY.x, rangePosY.y, y), 0),
        originalRotation * glm::quat(glm::radians(turn)));
}

Routine Perspective::Rest()
{
    Enabled(false);
    const glm::vec3 from = transform->position;
    const glm::quat turn = transform->rotation;
    co_await world.tweens.Value(
        *object, 0, 1, from == originalPosition ? 0 : 0.5, [self = Ref<Perspective>(*this), from, turn](float share) {
            self->Pose(glm::mix(from, self->originalPosition, share), glm::slerp(turn, self->originalRotation, share));
        });
}
