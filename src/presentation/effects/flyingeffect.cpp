#include "presentation/effects/flyingeffect.h"

#include "core/scene/extensions.h"
#include "platform/world.h"

DESCRIBE(M::Effect::FlyingEffect)

namespace M::Effect {

/// Sends position, velocity and rotation to the other machines.
void FlyingEffect::WriteState(room::StateWriter& to)
{
    const glm::vec3 before = std::exchange(at_, transform->WorldPosition());
    const double last = std::exchange(time_, world.clock.Now());
    velocity_ = last < 0 || time_ <= last ? glm::vec3(0) : (at_ - before) / float(time_ - last);
    to << at_ << velocity_ << TransformExtensions::Rotation(*object);
}

/// Receives position, velocity and rotation from the owner's machine.
void FlyingEffect::ReadState(room::StateReader& from)
{
    from >> at_ >> velocity_ >> rotation_;
    time_ = world.clock.Now();
    isCopy_ = true;
}

/// Moves the effect with its last known velocity until the next state arrives from its owner.
void FlyingEffect::OnFrame()
{
    if (!isCopy_)
        return;
    constexpr float haste = 15; // how much of the distance to its real position the effect moves, per second
    const float share = std::min(1.f, haste * float(world.clock.Delta()));
    const glm::vec3 now = at_ + velocity_ * float(world.clock.Now() - time_);
    transform->WorldPosition(glm::mix(transform->WorldPosition(), now, share));
    TransformExtensions::Rotation(*object, glm::slerp(TransformExtensions::Rotation(*object), rotation_, share));
}

}
