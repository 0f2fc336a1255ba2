#include "town/walk/animals.h"

#include "platform/stage/body.h"
#include "platform/vectors.h"
#include "platform/walk/agent.h"
#include "platform/world.h"

DESCRIBE(Quorl2::Walk::NoWalkArea)
DESCRIBE(Quorl2::Walk::RandomMove, speed, area)
DESCRIBE(Quorl2::Walk::ChickRandMove, idleTimeRange, eatTimeRange, distanceScale, walkSpeed, area)
DESCRIBE(Quorl2::Walk::RandomOutRabbit, maxRabbitNumber, minAppearTime, maxAppearTime)
DESCRIBE(Quorl2::Walk::RabbitMove, Hide)

using glm::vec2;
using glm::vec3;

namespace Quorl2::Walk {

namespace {

float Between(Random& chance, vec2 range) { return range.x + chance.Share() * (range.y - range.x); }

Ref<NoWalkArea> AreaNamed(const World& world, const std::string& name)
{
    const Ref<GameObject> place = name.empty() ? nullptr : world.Find(name);
    return place ? place->Find<NoWalkArea>() : nullptr;
}

}

bool NoWalkArea::IsArea(const vec3& point) const
{
    return glm::distance(transform->WorldPosition(), point) <= std::abs(transform->scale.x * 0.5f);
}

// ---- Animals on the ground ----

void Animal::OnCreate()
{
    body_ = object->Find<stage::Body>();
    chance_.Seed(Id());
}

std::optional<vec3> Animal::Somewhere(float least, float most, const Ref<NoWalkArea>& area)
{
    constexpr float near = 0.4f;
    // Without the square root, most of the points would be close to the animal.
    const float angle = chance_.Share() * glm::two_pi<float>(), distance = std::sqrt(chance_.Share()) * Between(chance_, { least, most });
    const vec3 wanted = transform->WorldPosition() + vec3(std::cos(angle), 0, std::sin(angle)) * distance;
    const auto ground = world.Get<walk::Mesh>().Nearest(wanted, near);
    if (!ground || (area && !area->IsArea(*ground)))
        return std::nullopt;
    return vec3(ground->x, transform->WorldPosition().y, ground->z);
}

/// Begins a walk to this place. Walk() then moves the animal.
void Animal::SetOut(const vec3& target, float speed)
{
    origin_ = transform->WorldPosition();
    target_ = target;
    taken_ = 0;
    needed_ = std::max(0.1f, glm::distance(origin_, target_) / speed);
}

bool Animal::Walk(float seconds)
{
    constexpr float turns = 540; // in degrees per second
    taken_ += seconds;
    body_->BeginStep();
    const float way = vectors::Yaw(target_ - origin_);
    transform->rotation = vectors::Turned(vectors::Towards(vectors::Yaw(transform->rotation), way, turns * seconds));
    transform->WorldPosition(glm::mix(origin_, target_, std::min(1.f, taken_ / needed_)));
    return taken_ > needed_;
}

void RandomMove::OnStart()
{
    area_ = AreaNamed(world, area);
    waits_ = Between(chance_, { 2, 4 });
}

/// The animal waits, runs to another place, and looks about there.
void RandomMove::OnStep()
{
    const float seconds = world.clock.StepLength();
    if (isWalking_) {
        if (!Walk(seconds))
            return;
        isWalking_ = false;
        body_->clip = "idle";
        body_->Play("look");
        waits_ = Between(chance_, { 2, 4 });
    }
    waits_ -= seconds;
    if (waits_ > 0)
        return;
    if (const auto target = Somewhere(2, 5, area_)) {
        SetOut(*target, speed);
        body_->clip = "run";
        isWalking_ = true;
    }
}

void ChickRandMove::OnStart()
{
    area_ = AreaNamed(world, area);
    Next();
}

/// Chooses at random what the animal does next.
void ChickRandMove::Next()
{
    action_ = Action(chance_.Below(3));
    isTarget_ = false;
    left_ = Between(chance_, action_ == Action::Eat ? eatTimeRange : idleTimeRange);
    if (action_ != Action::Walk)
        body_->clip = action_ == Action::Eat ? "eat" : "idle";
}

/// Continues the present action, and chooses the next one when it is over.
void ChickRandMove::OnStep()
{
    const float seconds = world.clock.StepLength();
    if (action_ != Action::Walk) {
        left_ -= seconds;
        if (left_ < 0)
            Next();
    } else if (isTarget_) {
        if (Walk(seconds))
            Next();
    } else if (const auto target = Somewhere(distanceScale, distanceScale, area_)) {
        SetOut(*target, walkSpeed);
        body_->clip = "walk";
        isTarget_ = true;
    }
}

// ---- Rabbits in holes ----

void RandomOutRabbit::OnStart()
{
    chance_.Seed(Id());
    waits_ = Between(chance_, { minAppearTime, maxAppearTime });
    for (size_t i = 0; i < transform->ChildCount(); ++i)
        transform->Child(i)->Active(false);
}

void RandomOutRabbit::OnFrame()
{
    waits_ -= world.clock.Delta();
    if (waits_ > 0)
        return;
    waits_ = Between(chance_, { minAppearTime, maxAppearTime });
    Appear();
}

/// Shows rabbits at some randomly chosen holes.
void RandomOutRabbit::Appear()
{
    if (maxRabbitNumber < 1)
        return;
    std::vector<size_t> holes(transform->ChildCount());
    std::iota(holes.begin(), holes.end(), 0);
    for (size_t count = 1 + chance_.Below(size_t(maxRabbitNumber)); count > 0 && !holes.empty(); --count) {
        const auto picked = holes.begin() + ptrdiff_t(chance_.Below(holes.size()));
        transform->Child(*picked)->Active(true);
        holes.erase(picked);
    }
}

/// Lets the rabbit come out of its hole, facing a random direction.
void RabbitMove::OnEnable()
{
    constexpr double appearance = 2.3; // seconds after which the rabbit is below the ground again
    const Ref<stage::Body> body = object->Find<stage::Body>();
    body->turn = float(Random(Id() + uint64_t(world.clock.Now() * 10)).Below(360));
    body->Play("appear", 0);
    CancelLater();
    Later(appearance, "Hide");
}

}
