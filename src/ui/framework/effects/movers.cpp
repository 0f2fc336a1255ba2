#include "ui/framework/effects/movers.h"

#include "platform/random.h"
#include "platform/stage/set.h"
#include "platform/world.h"

DESCRIBE(Transformer, delay, life, transformType, moveSpeed, rotateSpeed, scaleSpeed, sinRange, sinFrequency, randomRange, randomFrequency,
    Appear, Expire)
DESCRIBE(LookAt, target, lockY)
DESCRIBE(UIAutoResize, initSize, endSize, speed)

namespace {

const glm::vec3 none { 0 };

/// Random numbers for effects only, so that the sequence for the game's rules doesn't change.
Random looks;

glm::quat WorldRotation(Ref<GameObject> object)
{
    glm::quat turned { 1, 0, 0, 0 };
    for (; object; object = object->transform->Parent())
        turned = object->transform->rotation * turned;
    return turned;
}

}

void Transformer::OnStart()
{
    tempTimer = 1 / randomFrequency;
    if (life > 0)
        Later(life, "Expire");
    if (delay > 0) {
        Later(delay, "Appear");
        object->Active(false);
    }
}

/// Continues the kind of movement that the template has chosen.
void Transformer::OnFrame()
{
    const float seconds = world.clock.Delta();
    if (transformType == TransformType::Transform)
        Go(seconds);
    else if (transformType == TransformType::randomTransform)
        Jump(seconds);
    else if (sinRange != none)
        transform->position = glm::sin(float(world.clock.Now()) * sinFrequency) * sinRange;
}

/// Moves the object or, if it has no speed, rotates and scales it.
void Transformer::Go(float seconds)
{
    if (moveSpeed != none) {
        transform->position += transform->rotation * (moveSpeed * seconds);
        return;
    }
    transform->rotation = glm::normalize(transform->rotation * glm::quat(glm::radians(rotateSpeed * seconds)));
    transform->scale += scaleSpeed * (seconds * 60);
}

/// Moves the object to a random place around its parent, if it is time for the next jump.
void Transformer::Jump(float seconds)
{
    tempTimer -= seconds;
    if (randomRange == none || tempTimer > 0)
        return;
    for (int axis = 0; axis < 3; ++axis)
        transform->position[axis] = (looks.Share() * 2 - 1) * randomRange[axis];
    tempTimer = 1 / randomFrequency;
}

/// Turns the object towards its target or, without one, towards the camera.
void LookAt::OnAfterFrame()
{
    if (!target) {
        const auto eye = world.Find<stage::Eye>();
        target = eye ? Ref<GameObject>(eye->object) : nullptr;
    }
    if (!target)
        return;
    glm::vec3 way = target->transform->WorldPosition() - transform->WorldPosition();
    if (lockY)
        way.y = 0;
    if (glm::length(way) < 0.0001f)
        return;
    const glm::quat wanted = glm::quatLookAt(-glm::normalize(way), glm::vec3(0, 1, 0)); // figures face along z
    transform->rotation = glm::inverse(WorldRotation(transform->Parent())) * wanted;
}

void UIAutoResize::OnFrame() { Resize(glm::mix(size_, endSize, std::min(1.f, world.clock.Delta() * speed))); }

void UIAutoResize::Resize(glm::vec2 size)
{
    size_ = size;
    const auto widget = object->Find<Widget>();
    widget->w = size.x;
    widget->h = size.y;
}
