#pragma once

#include "platform/component.h"
#include "platform/gameobject.h"
#include "platform/random.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace stage {
class Body;
}

// Small animals in the towns. They are only decoration, and each client moves them by itself.

namespace Quorl2::Walk {

/// A round area in which animals stay. The object's scale is its diameter.
class NoWalkArea : public Component {
public:
    bool IsArea(const glm::vec3& point) const;
};

/// The base class of animals that walk on the ground.
class Animal : public Component {
protected:
    void OnCreate() override;
    /// Returns a random point around the animal, or nothing if that point isn't walkable or lies outside the area. The caller tries
    /// again in the next step.
    std::optional<glm::vec3> Somewhere(float least, float most, const Ref<NoWalkArea>& area);
    void SetOut(const glm::vec3& target, float speed);
    /// Moves the animal for some seconds. Returns whether it has arrived.
    bool Walk(float seconds);

    Ref<stage::Body> body_;
    Random chance_;

private:
    glm::vec3 origin_ { 0 }, target_ { 0 };
    float taken_ = 0, needed_ = 0; // seconds since the animal has started to walk, and seconds for the whole way
};

/// An animal that waits, looks about, and runs to another place: `<Quorl2.Walk.RandomMove speed="3"/>`.
class RandomMove : public Animal {
public:
    float speed = 5;
    std::string area; // the name of an object with a NoWalkArea in which the animal stays; empty for none

private:
    void OnStart() override;
    void OnStep() override;

    bool isWalking_ = false;
    float waits_ = 0;
    Ref<NoWalkArea> area_;
};

/// An animal that idles, eats and walks within its area: `<Quorl2.Walk.ChickRandMove area="Meadow"/>`.
class ChickRandMove : public Animal {
public:
    glm::vec2 idleTimeRange { 1, 1 }, eatTimeRange { 1, 1 }; // seconds
    float distanceScale = 1; // scales the distance of each walk
    float walkSpeed = 3;
    std::string area;

private:
    enum class Action : uint8_t { Idle, Walk, Eat };

    void OnStart() override;
    void OnStep() override;
    void Next();

    Action action_ = Action::Idle;
    float left_ = 0; // seconds until the present action ends
    bool isTarget_ = false; // whether the animal has chosen a place to walk to
    Ref<NoWalkArea> area_;
};

/// Lets some of the rabbits among its child objects look out of their holes now and then.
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

/// A rabbit that comes out of its hole, looks about, and disappears again.
class RabbitMove : public Component {
private:
    void OnEnable() override;
    void Hide() { object->Active(false); }
};

}
