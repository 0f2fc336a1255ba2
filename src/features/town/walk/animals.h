#pragma once

#include "platform/component.h"
#include "platform/random.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace stage {
class Body;
}

// Small animals of the towns. They belong to nobody, and no rule depends on them.

namespace Quorl2::Walk {

/// A round piece of ground where animals stay, as wide as the object's scale says.
class NoWalkArea : public Component {
public:
    bool IsArea(const glm::vec3& point) const;
};

/// An animal on the ground, with what all of them do.
class Animal : public Component {
protected:
    void OnCreate() override;
    /// Returns a random point around the animal, or nothing if that point isn't walkable. The caller tries again in the next step.
    std::optional<glm::vec3> Somewhere(float least, float most, const Ref<NoWalkArea>& area);
    void SetOut(const glm::vec3& target, float speed);
    /// Moves the animal on for some seconds. Returns whether it has arrived.
    bool Walk(float seconds);

    Ref<stage::Body> body_;
    Random chance_;

private:
    glm::vec3 origin_ { 0 }, target_ { 0 };
    float taken_ = 0, needed_ = 0; // seconds since it set out, and for the whole way
};

/// Waits, looks about, and runs somewhere else: `<Quorl2.Walk.RandomMove speed="3"/>`.
class RandomMove : public Animal {
public:
    float speed = 5;
    std::string area; // the name of an object with a NoWalkArea, if it stays in one

private:
    void OnStart() override;
    void OnStep() override;

    bool isWalking_ = false;
    float waits_ = 0;
    Ref<NoWalkArea> area_;
};

/// Idles, eats and walks within its area: `<Quorl2.Walk.ChickRandMove area="Meadow"/>`.
class ChickRandMove : public Animal {
public:
    glm::vec2 idleTimeRange { 1, 1 }, eatTimeRange { 1, 1 }; // seconds
    float distanceScale = 1; // how far it goes at a time
    float walkSpeed = 3;
    std::string area;

private:
    enum class Action : uint8_t { Idle, Walk, Eat };

    void OnStart() override;
    void OnStep() override;
    void Next();

    Action action_ = Action::Idle;
    float left_ = 0; // seconds
    bool isTarget_ = false; // it has chosen where to walk
    Ref<NoWalkArea> area_;
};

/// Lets some of the rabbits below it look out of their holes now and then.
class RandomOutRabbit : public Component {
public:
    int32_t maxRabbitNumber = 2;
    float minAppearTime = 3, maxAppearTime = 9; // seconds

private:
    void OnStart() override;
    void OnFrame() override;
    void Appear();

    Random chance_;
    float waits_ = 0;
};

/// A rabbit that comes out, looks about, and is gone again.
class RabbitMove : public Component {
private:
    void OnEnable() override;
    void Hide() { object->Active(false); }
};

}
